#pragma once

#include "fr/modeler.h"

/// Memory for the length of a recognition run: while it is on, the convexity of each edge and
/// the coedges of each face of the body are worked out once. The answers are the same without.
/// One body at a time can have it.
class FR_API FRUtilAttrib {
 public:
  static void init(const MOD_BODY& body);
  static void cleanup(const MOD_BODY& body);
};

/// Keeps that memory on for as long as this lives.
class FRUtilAttribRun {
 public:
  explicit FRUtilAttribRun(const MOD_BODY& body) : m_body(body) { FRUtilAttrib::init(body); }
  ~FRUtilAttribRun() { FRUtilAttrib::cleanup(m_body); }
  FRUtilAttribRun(const FRUtilAttribRun&) = delete;
  FRUtilAttribRun& operator=(const FRUtilAttribRun&) = delete;

 private:
  MOD_BODY m_body;
};

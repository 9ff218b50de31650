#pragma once

#include "fr/modeler.h"

/// Settings of a scribing run, which is the host's.
class FRScribeControls {
 public:
  int GetScribeBase() const { return m_base; }
  void SetScribeBase(int base) { m_base = base; }
  int GetScribeConcavity() const { return m_concavity; }
  void SetScribeConcavity(int concavity) { m_concavity = concavity; }

 private:
  int m_base = 1;
  int m_concavity = 1;
};

/// The host's scriber. The library only defines what it carries.
class FRScriber {
  const FRScribeControls& GetScribeControls() const { return m_controls; }

  [[maybe_unused]] void* m_scribing = nullptr;
  FRScribeControls m_controls;
};

/// A coedge scribed on a base face.
class FRScribeSet {
 public:
  FRScribeSet(const FRFACE& base, const FRCOEDGE& coedge) : m_base(base), m_coedge(coedge) {}

  MOD_FACE GetBaseFace() const { return m_base; }
  MOD_COEDGE GetCoedge() const { return m_coedge; }

 private:
  MOD_FACE m_base;
  MOD_COEDGE m_coedge;
};

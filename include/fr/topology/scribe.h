#pragma once

#include "fr/modeler.h"

/// Settings of a scribing run, which is the host's.
class FRScribeControls {
 public:
  int GetScribeBase() const { return base_; }
  void SetScribeBase(int base) { base_ = base; }
  int GetScribeConcavity() const { return concavity_; }
  void SetScribeConcavity(int concavity) { concavity_ = concavity; }

 private:
  int base_ = 1;
  int concavity_ = 1;
};

/// The host's scriber. The library only defines what it carries.
class FRScriber {
  const FRScribeControls& GetScribeControls() const { return controls_; }

  void* scribing_ = nullptr;
  FRScribeControls controls_;
};

/// A coedge scribed on a base face.
class FRScribeSet {
 public:
  FRScribeSet(const FRFACE& base, const FRCOEDGE& coedge) : base_(base), coedge_(coedge) {}

  MOD_FACE GetBaseFace() const { return base_; }
  MOD_COEDGE GetCoedge() const { return coedge_; }

 private:
  MOD_FACE base_;
  MOD_COEDGE coedge_;
};

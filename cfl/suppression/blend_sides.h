#pragma once

#include "fr/cfl/chains.h"

struct BLEND_FACE_ITEM;

/// One side of an edge of a blend face: what it is for the face, and whether a step of the
/// suppression takes care of it.
struct BLEND_SIDE {
  CflCoedgeType kind = CflCoedgeType::None;
  int support = 0;  // 1 or 2 for sides along a support
  bool is_claimed = false;
  BLEND_FACE_ITEM* claimer = nullptr;

  bool IsSupport() const { return IsCflSupportCoedgeType(kind) != 0; }
};

/// The sides of the blend faces of some features, by coedge, and which face belongs to which feature.
class BLEND_SIDES {
 public:
  void Add(const AFRList<CflFeature*>& features);

  /// Null for an edge of none of the faces. The far side of a face's edge is there too.
  BLEND_SIDE* Find(const MOD_COEDGE& coedge) { return sides_.Find(coedge); }
  const CflFeature* FeatureOf(const MOD_FACE& face) const;
  /// Whether every side of the feature's face is taken care of.
  bool AreAllClaimed(const CflFeature& feature);

 private:
  void Add(CflFeature& feature);
  BLEND_SIDE& SideOf(const MOD_COEDGE& coedge);

  FRMap<FRCOEDGE, BLEND_SIDE> sides_;
  FRMap<FRFACE, CflFeature*> features_;
};

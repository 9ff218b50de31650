#pragma once

#include "fr/cfl/feature.h"

/// How a fillet or chamfer gets along with what is around it.
class CflInteractionChecker {
 public:
  explicit CflInteractionChecker(const CflFeature* feature) : m_feature(feature) {}

  /// 1 when the face has a hole, or, for a fillet, turns inwards at a corner beside a spring.
  int IsInteracting() const;
  /// 1 when an edge of the other convexity comes closer to the far side of its neighbour
  /// than the feature is deep.
  int IsIntruding() const;

 private:
  double GetCoedgeTurnAngle(const MOD_COEDGE& coedge) const;
  double GetFilletDepth(const MOD_COEDGE& coedge) const;
  double GetDepth(const MOD_COEDGE& coedge) const;
  int IsCoedgeIntruding(const MOD_COEDGE& coedge) const;

  const CflFeature* m_feature;
};

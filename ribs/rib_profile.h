#pragma once

#include "fr/ribs.h"

/// The surfaces of a rib's two sides, which outlive its faces.
class RibSides {
 public:
  explicit RibSides(const FRRibFeature& rib);
  ~RibSides();
  RibSides(const RibSides&) = delete;
  RibSides& operator=(const RibSides&) = delete;

  /// At the start, middle and end of a coedge; all zero unless the coedge runs halfway between them.
  void ComputeRibWidth(const MOD_COEDGE& coedge, double width[3]) const;

 private:
  MOD_SURFACE m_sides[2];
};

/// Gives a removed rib its outline: the section of its solid with its middle plane, and on which
/// faces of the body each edge of that outline stood.
void BuildRibProfile(FRRibFeature& rib, const RibSides& sides, const MOD_BODY& body, const AFREntList<FRFACE>& foot);

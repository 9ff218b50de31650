#pragma once

#include "fr/foundation.h"
#include "fr/modeler.h"

/// The space that a feature's faces take up. It is measured along the main directions of the part, so that the same
/// faces lie in it wherever the part lies.
class FRFeatureRoom {
 public:
  explicit FRFeatureRoom(const AFREntList<FRFACE>& faces);
  /// Along the face and its longest side.
  explicit FRFeatureRoom(const MOD_FACE& face);

  /// On all sides, by a share of its diagonal.
  FRFeatureRoom& Grow(double share);

  bool Holds(const FRPosition& point) const { return m_box >> (point * m_toFrame); }
  bool Holds(const MOD_FACE& face) const;
  bool Holds(const MOD_BODY& body) const;
  /// The face reaches out of it at two opposite sides.
  bool IsPassedBy(const MOD_FACE& face) const;

 private:
  FRTransf m_toFrame;
  FRBox m_box;
};

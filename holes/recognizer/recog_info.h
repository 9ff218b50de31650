#pragma once

#include <memory>

#include "fr/holes.h"
#include "fr/topology.h"
#include "holes/model/feature_kinds.h"

/// What the recogniser has found out about one candidate. Axis convention: it points from
/// the lower to the upper extent; end 1 is the upper end, extent 1 the upper extent.
struct FRHoleRecogInfo {
  AFREntList<FRFACE> ShellFaces;
  AFREntList<FRCOEDGE> EndCoedges1, EndCoedges2;
  AFREntList<FRFACE> EndFaces1, EndFaces2;                // square to the axis, closing an end
  AFREntList<FRFACE> SupportEndFaces1, SupportEndFaces2;  // anything else met at an end
  AFREntList<FRFACE> VirtualEndFaces;                     // end faces that reach beyond the rim
  AFREntList<FRCOEDGE> EndSearchCoedges;                  // on the end faces, along the rim

  FRHoleFeatureType FeatureType = FRHoleFeatureType::None;
  FRHoleVolumeType VolumeType = FRHoleVolumeType::None;
  FRUnitVector Axis;
  FRPosition AxisPosition;
  double Radius = 0;
  double DraftOrMinorRadius = 0;
  double WrapAngle = 0;
  FRPosition FeatureUpperMaxExtent, FeatureLowerMaxExtent;
  double RadiusAtExtent1 = 0, RadiusAtExtent2 = 0;
  FRPosition FirstEndMaxExtent, FirstEndMinExtent, SecondEndMaxExtent, SecondEndMinExtent;
  FRHoleEndType EndType1 = FRHoleEndType::None, EndType2 = FRHoleEndType::None;
  FRFACE End1UptoFace, End2UptoFace;

  bool Partial = false;
  bool InteractingProtrusion = false;
  bool HasInteractions = false;
  bool AxisPointFound = false;  // a rim point lies on the axis
  FRPosition AxisPoint;
  std::unique_ptr<FRBoundary> HoleBoundary;  // the rim of a partial wall
  AFRList<FRBoundary*> Boundaries;           // of a spherical wall, owned by its region

  FRPosition OnAxis(const FRPosition& p) const { return p.project(AxisPosition, Axis); }
  /// From a point towards the axis.
  FRUnitVector TowardsAxis(const FRPosition& p) const { return normalise(OnAxis(p) - p); }
};

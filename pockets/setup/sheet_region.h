#pragma once

#include "fr/pockets/feature.h"
#include "fr/topology.h"
#include "pockets/setup/visible_groups.h"

/// What the numbers of regions and sheets mean. They are the types of the pockets that come of them.
enum SheetKind {
  kLevel = static_cast<int>(FRMcFeatureType::Floor),
  kOpening = static_cast<int>(FRMcFeatureType::Through),  // nothing is seen there
  kRaised = static_cast<int>(FRMcFeatureType::Island),    // inside an inner boundary of a level
};

/// A candidate for a level of the view along a set-up direction.
struct McPocketSheetRegion {
  using FaceGroups = AFRList<McPocketVisibleFaceGroup*>;
  using EdgeGroups = AFRList<McPocketVisibleEdgeGroup*>;

  McPocketSheetRegion() = default;
  McPocketSheetRegion(const McPocketSheetRegion&) = delete;
  McPocketSheetRegion& operator=(const McPocketSheetRegion&) = delete;
  ~McPocketSheetRegion();

  McPocketVisibleFaceGroup* Group = nullptr;
  int Kind = 0;
  FRUnitVector Direction;
  int ShallowerNeighbour = 0;
  FRBoundary Boundary;
  FRBoundary OuterBoundary;              // grown over the fillets of the floor
  AFRList<FRBoundary*> InnerBoundaries;  // owned
  FaceGroups FloorGroups;
  EdgeGroups WallEdgeGroups, OtherEdgeGroups;
  AFREntList<FRFACE> SharedEndFaces;
  FaceGroups SupportGroups, FloorFilletGroups, SupportFilletGroups;
  int HasFloorFillets = 0;
  int CliffFlag = 0;
};

#pragma once

#include "fr/topology.h"
#include "pockets/setup/visible_groups.h"

/// A candidate for a level of the view along a set-up direction.
struct McPocketSheetRegion {
  using FaceGroups = AFRList<McPocketVisibleFaceGroup*>;
  using EdgeGroups = AFRList<McPocketVisibleEdgeGroup*>;

  McPocketSheetRegion() = default;
  McPocketSheetRegion(const McPocketSheetRegion&) = delete;
  McPocketSheetRegion& operator=(const McPocketSheetRegion&) = delete;
  ~McPocketSheetRegion();

  McPocketVisibleFaceGroup* Group = nullptr;
  int Kind = 0;  // 1 a level, 2 at no depth, 4 inside an inner boundary of a level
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

#pragma once

#include "modeler/boundary/face_region.h"

/// Finds where a general surface is locally farthest along a direction, within the extent
/// of a region but not on its border.
class SummitSearch {
 public:
  SummitSearch(const MDLSurface& surface, const FaceRegion& region);
  std::vector<FRParPosition> Along(const FRUnitVector& direction) const;

 private:
  const MDLSurface& surface_;
  const FaceRegion& region_;
  std::vector<double> u_, v_;
  std::vector<FRPosition> grid_;  // v runs fastest
};

#pragma once

#include "modeler/boundary/face_region.h"

/// Finds where a general surface is locally farthest along a direction, within the extent
/// of a region but not on its border.
class SummitSearch {
 public:
  SummitSearch(const MDLSurface& surface, const FaceRegion& region);
  std::vector<FRParPosition> Along(const FRUnitVector& direction) const;

 private:
  const MDLSurface& m_surface;
  const FaceRegion& m_region;
  std::vector<double> m_u, m_v;
  std::vector<FRPosition> m_grid;  // v runs fastest
};

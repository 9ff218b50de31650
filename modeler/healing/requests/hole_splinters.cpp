#include "modeler/healing/requests/hole_splinters.h"

#include <algorithm>

#include "modeler/faces/face_moments.h"
#include "modeler/healing/bumps/bump_ground.h"

MODENT_LIST WithSplinters(const MODENT_LIST& faces) {
  constexpr double kHardlySeen = 0.05;  // of the faces
  FaceGroup walls;
  for (const MOD_FACE face : faces)
    if (Live(face)) walls.push_back(Live(face));
  const double area = AreaOf(walls);
  const auto isSplinter = [&](MDLFace* next) {
    return MomentsOf(next).area < kHardlySeen * area &&
           std::any_of(walls.begin(), walls.end(), [next](MDLFace* wall) { return AreInOneHole(wall, next); });
  };
  MODENT_LIST all = faces;
  for (const MDLFace* wall : walls)
    ForEachSide(wall, [&](MDLCoEdge* side) {
      if (side->partner[0] && isSplinter(side->partner[0]->loop->face)) all.add(MOD_FACE(side->partner[0]->loop->face));
    });
  return all;
}

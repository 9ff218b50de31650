#include "parameterisers/slot_outline.h"

#include <algorithm>
#include <cmath>

#include "parameterisers/extrude_faces.h"

namespace {

using Faces = AFREntList<FRFACE>;

FRInterval ReachFrom(const FRPosition& point, const Faces& faces, const FRUnitVector& along) {
  const CoedgeReach reach = ReachOf(faces, along);
  const double from = (point - FRPosition()) % along;
  return {reach.low - from, reach.high - from};
}

/// Upright and flat, each in the plane of the first or in another one that faces it.
bool AreTwoParallelWalls(const Faces& walls, const FRUnitVector& axis, const FRPosition& onFirst, double width) {
  const FRUnitVector normal = MOD_FACE(walls[0]).planar_normal();
  const auto isOneOfTwo = [&](const MOD_FACE& wall) {
    const int side = parallel(normal, wall.planar_normal());
    const double at = (wall.get_point_on_face() - onFirst) % normal;
    return wall.is_planar() && side != 0 && std::abs(at - (side > 0 ? 0 : width)) < FR_KERN_RESABS;
  };
  return std::abs(normal % axis) < FR_RESANG && std::abs(width) > FR_KERN_RESABS &&
         std::all_of(walls.begin(), walls.end(), isOneOfTwo);
}

}  // namespace

Outline OutlineBetweenTwoWalls(const TXPExtrudeFeature& feature) {
  const Faces& walls = feature.ShellFaces;
  if (walls.Count() < 2 || !MOD_FACE(walls[0]).is_planar()) return {};
  const FRUnitVector across = MOD_FACE(walls[0]).planar_normal();
  const FRUnitVector along = normalise(FRVector(across) * FRVector(feature.Axis));
  const FRPosition corner =
      MOD_FACE(walls[0]).get_point_on_face().project_on_plane(feature.BottomPosition, feature.Axis);
  const FRInterval gap = ReachFrom(corner, walls, across), length = ReachFrom(corner, feature.FeatureFaces, along);
  const double width = gap.low() + gap.high();  // one of them is 0
  if (!AreTwoParallelWalls(walls, feature.Axis, corner, width)) return {};

  const FRPosition start = corner + along * length.low(), end = corner + along * length.high();
  FRPosition corners[] = {start, start + across * width, end + across * width, end};
  Outline outline;
  outline.sheet = mil_modeler->CreateSheetBody(4, corners, feature.Axis, nullptr, nullptr, nullptr);
  return outline;
}

/*
 * Checks a face's own axis against a given one, or finds an axis from the surface, else from a
 * circle in the border.
 */
#include "turned_faces.h"

#include <algorithm>
#include <cmath>

#include "../faces.h"
#include "fr/interactive.h"

namespace {

/// A ball has any.
bool HasOneAxis(const Axis& axis) {
  return axis.direction.len() > 0.5;
}

}  // namespace

bool GoesAround(const MOD_FACE& face, const Axis& axis) {
  // As a cosine this allows about 0.0045 radians, a quarter of a degree; for the root it is a
  // distance.
  constexpr double kSame = 1e-5;
  if (face.is_planar()) return std::abs(face.planar_normal() % axis.direction) > 1 - kSame;
  Axis own;
  if (const std::optional<Cone> cone = ConeOf(face))
    own = {cone->root, cone->axis};
  else if (!GetFaceRevolveAxis(face, own.direction, &own.root))
    return false;
  return (!HasOneAxis(own) || std::abs(own.direction % axis.direction) > 1 - kSame) && axis.Radius(own.root) < kSame;
}

bool FindAxis(const MOD_FACE& face, Axis& axis) {
  // A ball fails here, so a circle in its border must overwrite root and direction.
  if (GetFaceRevolveAxis(face, axis.direction, &axis.root) && HasOneAxis(axis)) return true;
  const std::vector<MOD_COEDGE> border = OuterEdges(face);
  double radius;
  return AnyOf(border, [&](const MOD_COEDGE& edge) {
    return edge.edge().getAnalyticCircleParams(axis.root, axis.direction, radius);
  });
}

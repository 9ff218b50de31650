#include <algorithm>
#include <cmath>

#include "../print.h"

// A lip at the end of an arm, or along the edge of a plate, is as wide as these: a single corner parts it from them.
// All that lies beside it would pass for a step.

namespace {

bool LiesOver(const MOD_FACE& floor, const MOD_FACE& face) {
  constexpr double kRoughness = 0.01;  // millimetres
  return AllOf(PointsAround(face), [&, root = floor.get_point_on_face()](const FRPosition& point) {
    return (point - root) % floor.planar_normal() > -kRoughness;
  });
}

/// From its wall over its top, up to the sides with which it is flush.
Faces LipAbove(const MOD_COEDGE& foot) {
  const MOD_FACE floor = foot.owner_face();
  return GrownFrom(Faces().Append(foot.owner_face_partner()), [&](const MOD_COEDGE& edge) {
    return !IsHollowCorner(edge) && LiesOver(floor, edge.owner_face_partner());
  });
}

double ReachFrom(const FRPosition& start, const FRVector& way, const Faces& faces) {
  double reach = 0;
  for (const FRPosition& point : PointsAround(faces)) reach = std::max(reach, (point - start) % way);
  return reach;
}

/// Walls that turn are those of a ledge around something.
bool RunStraight(const Faces& step, const MOD_COEDGE& foot) {
  constexpr double kStraight = 0.01;
  return AllOf(step, [&](const MOD_FACE& face) {
    return std::abs(face.normal(face.get_point_on_face()) % foot.mid_tangent()) < kStraight;
  });
}

bool StandsUpright(const MOD_COEDGE& foot) {
  constexpr double kSteep = 0.5;  // cosine
  return std::abs(foot.mid_norm() % foot.partner().mid_norm()) < kSteep;
}

bool HasTop(const Faces& lip, const FRVector& up) {
  constexpr double kFlat = 0.7;  // cosine
  return AnyOf(lip, [&](const MOD_FACE& face) { return face.normal(face.get_point_on_face()) % up > kFlat; });
}

/// The floor goes on for many times as far as it is thick or high.
bool IsLip(const Faces& faces, const MOD_COEDGE& foot) {
  constexpr double kFar = 5;
  const FRVector up = foot.owner_face().planar_normal();
  const FRVector inwards = normalise(up * foot.mid_tangent());
  const FRPosition start = foot.mid_pos();
  const double size = std::max(ReachFrom(start, up, faces), ReachFrom(start, -inwards, faces));
  return StandsUpright(foot) && HasTop(faces, up) &&
         ReachFrom(start, inwards, Faces().Append(foot.owner_face())) > kFar * size;
}

}  // namespace

Faces LipBeside(const Faces& step) {
  for (const MOD_FACE floor : step) {
    if (!floor.is_planar()) continue;
    for (const MOD_COEDGE& foot : OuterEdges(floor)) {
      if (!IsHollowCorner(foot) || !step.Contains(foot.owner_face_partner())) continue;
      const Faces lip = LipAbove(foot);
      if (RunStraight(step, foot) && IsLip(lip, foot)) return lip;
    }
  }
  return {};
}

#include <algorithm>
#include <cmath>
#include <vector>

#include "../print.h"

// A groove may go around something that isn't round, as for the seal of a plug or a strap. It parts that in two, and
// the upper part would be seen as a boss on the lower one.

namespace {

struct Belt {
  Faces walls;  // at its bottom
  MOD_FACE below, above;
  double width = 0;
};

/// Free all around, such as the underside of a head.
bool EndsInRim(const MOD_FACE& side) {
  return NoneOf(OuterEdges(side), IsHollowCorner);
}

/// The other side of the groove, on which the wall stands too; null if there is none.
MOD_FACE SideAcross(const MOD_FACE& wall, const MOD_FACE& side) {
  for (const MOD_COEDGE& edge : EdgesOf(wall)) {
    const MOD_FACE other = edge.owner_face_partner();
    if (IsHollowCorner(edge) && LooksTo(-side.planar_normal(), other)) return other;
  }
  return {};
}

/// What stands in the middle of a side, up to another that looks at it. No wider than that is thick: longer ones are
/// necks, and shallower ones sides of the part between its ends.
bool FindBelt(const MOD_LOOP& foot, Belt& belt) {
  constexpr double kShallowest = 8;  // times as wide as deep
  MODENT_LIST edges;
  foot.all_coedges(edges);
  belt = {{}, MOD_COEDGE(edges[0]).owner_face(), {}};
  for (const MOD_COEDGE edge : edges) {
    const MOD_FACE wall = edge.owner_face_partner(), above = SideAcross(wall, belt.below);
    if (!IsHollowCorner(edge) || above.isNULL() || (!belt.above.isNULL() && above != belt.above)) return false;
    belt.walls.AddUnique(wall);
    belt.above = above;
  }
  const FRPosition from = belt.below.get_point_on_face();
  belt.width = (belt.above.get_point_on_face() - from) % belt.below.planar_normal();
  const double around = LengthOf(std::vector<MOD_COEDGE>(edges.begin(), edges.end()));
  const double depth = (LengthOf(OuterEdges(belt.below)) - around) / 8;  // as around a rectangle
  return belt.width > FR_RESABS && belt.width < std::min(around / FR_PI, kShallowest * depth) && EndsInRim(belt.above);
}

/// Both sides have nearly the same outline: a head on a stem is wider.
bool GoesOnAbove(const Belt& belt) {
  constexpr double kSame = 0.8;
  const auto [less, more] = std::minmax({LengthOf(OuterEdges(belt.below)), LengthOf(OuterEdges(belt.above))});
  return less > kSame * more;
}

/// Those around a shaft are known by that.
bool IsRound(const Belt& belt) {
  const std::vector<MOD_COEDGE> rim = OuterEdges(belt.below);
  return SideOfAxis(belt.walls[0]) > 0 &&
         AllOf(rim, [](const MOD_COEDGE& edge) { return !edge.owner_face_partner().is_planar(); });
}

}  // namespace

void PrintBelts(Part& part) {
  for (const MOD_FACE& side : FacesOn(part.body)) {
    if (!side.is_live() || !side.is_planar() || !EndsInRim(side)) continue;
    for (MOD_LOOP loop = side.loop(); !loop.isNULL(); loop = loop.next()) {
      Belt belt;
      if (loop.external() || !FindBelt(loop, belt) || !GoesOnAbove(belt) || IsRound(belt)) continue;
      Faces groove = belt.walls;
      for (const MOD_FACE& flank : {belt.below, belt.above}) groove.AddUnique(flank);
      const Faces plain = groove;
      part.blends.AddThoseBetween(groove, false);
      if (!part.Fill(plain)) continue;
      part.Print("groove", part.FacesToFill(groove), Word("width", belt.width));
      break;
    }
  }
  part.FollowMerges();
}

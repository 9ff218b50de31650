#include <algorithm>
#include <cmath>

#include "../print.h"

// A cast rib has rounds along its back and its foot. Where these run into each other they can't be taken off, and it
// isn't seen as a wall between faces that meet: it shows by its two sides, which a narrow back joins over the rounds.

namespace {

/// On the other side of its edges that stick out, and of the rounds along these.
Faces OverEdges(const Faces& faces, const Blends& blends) {
  Faces beyond;
  for (const MOD_COEDGE& edge : OuterEdges(faces))
    if (IsSharpEdge(edge) || blends.IsConvex(edge.owner_face_partner()))
      beyond.AddUnique(blends.Beyond(edge).owner_face());
  return beyond;
}

bool StandsOnRound(const MOD_FACE& side, const Blends& blends) {
  return AnyOf(OuterEdges(side), [&](const MOD_COEDGE& foot) {
    const MOD_FACE round = foot.owner_face_partner();
    return IsHollowCorner(foot) && blends.Contain(round) && !blends.IsConvex(round);
  });
}

/// The way from one side to the other through the rib; 0 if they aren't both of one. What is larger on one side may be
/// any wall.
double ThicknessBetween(const MOD_FACE& side, const MOD_FACE& other) {
  constexpr double kThin = 2, kAlike = 0.8;
  if (!LooksTo(-side.planar_normal(), other)) return 0;
  const double thickness = (side.get_point_on_face() - other.get_point_on_face()) % side.planar_normal();
  const auto [smaller, larger] = std::minmax({side.area(1e-3), other.area(1e-3)});
  return thickness > 0 && kThin * thickness < std::sqrt(smaller) && smaller > kAlike * larger ? thickness : 0;
}

}  // namespace

Faces PrintRoundedRibs(Part& part) {
  Faces ribs;
  for (const MOD_FACE& side : FacesOn(part.body)) {
    if (!side.is_planar() || part.known.Contains(side) || !StandsOnRound(side, part.blends)) continue;
    const Faces around = OverEdges(Faces().Append(side), part.blends);
    for (const MOD_FACE other : OverEdges(around, part.blends)) {
      const double thickness = ThicknessBetween(side, other);
      if (thickness == 0 || part.known.Contains(other) || !StandsOnRound(other, part.blends)) continue;
      const Faces beside = OverEdges(Faces().Append(other), part.blends);
      Faces rib = Those(
          around, [&](const MOD_FACE& back) { return beside.Contains(back) && back.area(1e-3) < side.area(1e-3); });
      rib.Append(side).Append(other);
      part.known.AddUniqueList(rib);
      ribs.AddUniqueList(rib);
      part.Print("rib", part.FacesToTakeOff(rib), Word("width", thickness));
    }
  }
  return ribs;
}

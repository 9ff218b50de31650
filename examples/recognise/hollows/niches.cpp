#include <algorithm>
#include <cmath>

#include "../print.h"
#include "../rooms.h"

// The wall of a hollow may be cut back, as for the contact of a cell. With a
// floor of its own such a niche is seen besides the hollow; with the same floor
// it is one more corner of it.

namespace {

Faces WallsOn(const MOD_FACE& floor, const Faces& hollow) {
  return FacesBeyond(OuterEdges(floor), [&](const MOD_COEDGE& foot) {
    return IsHollowCorner(foot) && hollow.Contains(foot.owner_face_partner());
  });
}

/// Else it is deeper inside, as where the seat of a nut gets narrower.
bool ReachesMouth(const MOD_FACE& wall, const Faces& hollow) {
  return AnyOf(OuterEdges(wall), [&](const MOD_COEDGE& edge) {
    return !IsHollowCorner(edge) && !hollow.Contains(edge.owner_face_partner());
  });
}

/// Beside the niche the wall goes on in front of its back, and not down to its floor.
bool EndsAtShoulder(const MOD_FACE& side, const MOD_FACE& back, const Faces& niche, const Faces& hollow) {
  return AnyOf(OuterEdges(side), [&](const MOD_COEDGE& edge) {
    const MOD_FACE shoulder = edge.owner_face_partner();
    return !IsHollowCorner(edge) && hollow.Contains(shoulder) && !niche.Contains(shoulder) && shoulder.is_planar() &&
           shoulder.planar_normal() % back.planar_normal() > 0.99;
  });
}

/// Two walls of the niche look at each other beside it, and none at the back: there it opens into the hollow.
bool IsBack(const MOD_FACE& back, const Faces& niche, const Faces& hollow) {
  const auto isSide = [&](const MOD_FACE& side) {
    return side.is_planar() && std::abs(side.planar_normal() % back.planar_normal()) < 0.1 &&
           ReachesMouth(side, hollow) && EndsAtShoulder(side, back, niche, hollow);
  };
  const auto looksAtBack = [&](const MOD_FACE& wall) { return LookAtEachOther(wall, back); };
  return back.is_planar() && NoneOf(niche, looksAtBack) && AnyOf(niche, [&](const MOD_FACE& a) {
           return isSide(a) && AnyOf(niche, [&](const MOD_FACE& b) { return isSide(b) && LookAtEachOther(a, b); });
         });
}

}  // namespace

void PrintNichesIn(const Faces& hollow, const Part& part) {
  constexpr int kMostWalls = 8;  // around the floor of a niche
  for (const MOD_FACE floor : hollow) {
    if (!floor.is_planar() || ReachesMouth(floor, hollow)) continue;
    Faces niche = WallsOn(floor, hollow);
    const auto isBack = [&](const MOD_FACE& back) { return IsBack(back, niche, hollow); };
    if (niche.Count() > kMostWalls || NoneOf(niche, isBack)) continue;
    niche.Append(floor);
    part.Print("slot", niche, WidthOf(niche));
  }
}

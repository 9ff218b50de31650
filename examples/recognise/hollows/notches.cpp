#include <algorithm>
#include <cmath>

#include "../print.h"
#include "../rooms.h"

// A notch in the wall of a box, as for a cable, often goes through the seat of the lid too. With its rim on two levels
// it parts the hollow of the box and the seat, which the library then finds in pieces. So it is filled before.

namespace {

constexpr double kDraft = 0.1;  // cosine; the walls of moulded boxes lean back

/// The faces that hang together in hollow corners; empty unless they are few, and nothing goes on beyond them.
Faces NotchAround(const MOD_FACE& seed) {
  constexpr int kMost = 5;
  Faces notch;
  notch.Append(seed);
  for (int i = 0; i < notch.Count(); ++i) {
    for (const MOD_COEDGE& coedge : EdgesOf(MOD_FACE(notch[i]))) {
      if (!coedge.loop().external() || notch.Count() > kMost) return {};
      if (!IsSharpEdge(coedge)) notch.AddUnique(coedge.owner_face_partner());
    }
  }
  return notch;
}

Faces FlatFacesAround(const Faces& notch) {
  Faces around;
  for (const MOD_COEDGE& edge : OuterEdges(notch)) {
    const MOD_FACE beyond = edge.owner_face_partner();
    if (beyond.is_planar() && !notch.Contains(beyond)) around.AddUnique(beyond);
  }
  return around;
}

/// Beside it, below it and at its other end something stands on it.
bool IsWallOfBox(const MOD_FACE& side) {
  constexpr int kLeast = 3;
  const std::vector<MOD_COEDGE> border = OuterEdges(side);
  return std::count_if(border.begin(), border.end(), IsHollowCorner) >= kLeast;
}

bool Touches(const MOD_FACE& side, const Faces& notch) {
  return AllOf(notch, [&](const MOD_FACE& face) { return !face.find_common_coedge(side).isNULL(); });
}

/// The inside of the wall that all of it is cut through; null if there is none, as at the bend of a lead.
MOD_FACE InsideOfWall(const Faces& notch, const Faces& around) {
  const Faces sides = Those(around, [&](const MOD_FACE& side) { return Touches(side, notch); });
  for (const MOD_FACE a : sides)
    for (const MOD_FACE b : sides)
      if (a.planar_normal() % b.planar_normal() < -0.99 && IsWallOfBox(a)) return a;
  return {};
}

/// The highest level of the wall's top; null if it has one only.
MOD_FACE TopOfSteps(const MOD_FACE& inside, const Faces& around) {
  constexpr double kLowest = 0.01;  // millimetres
  const auto isStepAbove = [&](const MOD_FACE& top, const MOD_FACE& lower) {
    return LooksTo(lower.planar_normal(), top) &&
           (top.get_point_on_face() - lower.get_point_on_face()) % top.planar_normal() > kLowest;
  };
  const auto top = std::find_if(around.begin(), around.end(), [&](const MOD_FACE& face) {
    return std::abs(face.planar_normal() % inside.planar_normal()) < kDraft &&
           AnyOf(around, [&](const MOD_FACE& lower) { return isStepAbove(face, lower); }) &&
           NoneOf(around, [&](const MOD_FACE& higher) { return isStepAbove(higher, face); });
  });
  return top == around.end() ? MOD_FACE() : MOD_FACE(*top);
}

}  // namespace

void PrintNotches(Part& part) {
  Faces known = part.known;
  for (const MOD_FACE& face : FacesOn(part.body)) {
    if (!face.is_live() || known.Contains(face)) continue;
    const Faces notch = NotchAround(face);
    const bool isNew = Without(notch, known).Count() == notch.Count();
    known.AddUniqueList(notch);
    if (notch.Count() < 3 || !isNew || IsClosedAround(notch) || !LiesBetweenWalls(notch)) continue;
    const Faces around = FlatFacesAround(notch);
    const MOD_FACE inside = InsideOfWall(notch, around);
    const MOD_FACE top = inside.isNULL() ? MOD_FACE() : TopOfSteps(inside, around);
    if (top.isNULL()) continue;
    const std::string sizes = WidthOf(notch) + DepthAlong(top.planar_normal(), DepthBehind(top, notch));
    const Picked faces = part.FacesToFill(notch);
    if (part.Fill(notch)) part.Print("slot", faces, sizes);
  }
}

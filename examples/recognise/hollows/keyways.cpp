#include <algorithm>
#include <cmath>

#include "../print.h"
#include "../rooms.h"

// A key in a hub lies in a slot along its bore, which runs right through or ends at a wall.

namespace {

constexpr double kMostDraft = 0.1;  // radians, of a moulded hub

bool IsAcross(const MOD_FACE& face, const Cone& bore) {
  return face.is_planar() && std::abs(face.planar_normal() % bore.axis) < kMostDraft;
}

/// In which a wall ends along the axis; null for others.
MOD_FACE BoreBeside(const MOD_FACE& wall) {
  for (const MOD_COEDGE& edge : OuterEdges(wall)) {
    const MOD_FACE beyond = edge.owner_face_partner();
    if (IsHollowCorner(edge) || SideOfAxis(beyond) >= 0) continue;
    const Cone bore = *ConeOf(beyond);
    if (std::abs(bore.halfAngle) < kMostDraft && IsAcross(wall, bore)) return beyond;
  }
  return {};
}

/// The walls on a floor.
Faces WallsOn(const MOD_FACE& floor) {
  return FacesBeyond(OuterEdges(floor), IsHollowCorner);
}

/// The floor of a blind hole, or a shoulder in it, ends the keyway as well.
bool EndsBore(const MOD_FACE& end) {
  return AnyOf(WallsOn(end), [](const MOD_FACE& wall) { return SideOfAxis(wall) < 0; });
}

/// Square, no deeper than wide, and not as narrow as what relieves a printed bore.
bool IsForKey(const MOD_FACE& floor, const Faces& walls) {
  constexpr double kNarrowest = 1.5;  // millimetres
  const MOD_FACE a = walls[0], b = walls[1];
  const double width = std::abs((a.get_point_on_face() - b.get_point_on_face()) % a.planar_normal());
  return std::abs(floor.planar_normal() % a.planar_normal()) < 0.01 && width > kNarrowest &&
         AreaOf(walls) < 2 * floor.area(1e-3);
}

/// Two walls that lead from the floor to one bore, and what ends the slot between them. Empty for other floors.
Faces KeywayOver(const MOD_FACE& floor) {
  const Faces walls = WallsOn(floor);
  Faces keyway;
  for (const MOD_FACE a : walls) {
    const MOD_FACE bore = a.is_planar() ? BoreBeside(a) : MOD_FACE();
    if (bore.isNULL() || !IsAcross(floor, *ConeOf(bore))) continue;
    for (const MOD_FACE b : walls) {
      const MOD_FACE other = b.is_planar() && StandFaceToFace(a, b) ? BoreBeside(b) : MOD_FACE();
      if (!other.isNULL() && other.geometry_is_same(bore)) keyway.AddUniqueList(Faces().Append(a).Append(b));
    }
  }
  if (keyway.Count() != 2 || !IsForKey(floor, keyway)) return {};
  keyway.Append(floor);
  for (int i = 0; i < 3; ++i)
    for (const FRFACE& end : WallsOn(keyway[i]))
      if (!EndsBore(end)) keyway.AddUnique(end);
  return keyway;
}

}  // namespace

void PrintKeyways(Part& part) {
  Faces holes, filled;
  for (const MOD_FACE& face : FacesOn(part.body)) {
    if (!face.is_live() || !face.is_planar()) continue;
    const Faces keyway = KeywayOver(face);
    if (keyway.Count() == 0) continue;
    if (filled.Count() == 0) holes = FacesOfHoles(part.body);
    filled.AddUniqueList(keyway);
    part.Print("slot", part.FacesToFill(keyway), WidthOf(keyway));
    if (!part.Fill(keyway)) part.known.AddUniqueList(keyway);
  }
  if (filled.Count() > 0) PrintOtherHoles(part, holes);  // that end in the part beside their keyway
}

#include <algorithm>
#include <cmath>

#include "../print.h"
#include "../rooms.h"

// The slit in a clamping ring leads from its bore to its outside. It has two walls and nothing else, so that a keyway
// in the same bore would be taken for a part of it.

namespace {

/// The bore in which a flat wall ends; null for others, and for walls that stand on something.
MOD_FACE BoreBeside(const MOD_FACE& wall) {
  if (!wall.is_planar()) return {};
  MOD_FACE bore;
  for (const MOD_COEDGE& edge : OuterEdges(wall)) {
    const MOD_FACE beyond = edge.owner_face_partner();
    if (IsHollowCorner(edge)) return {};
    const std::optional<Cone> cone = SideOfAxis(beyond) < 0 ? ConeOf(beyond) : std::nullopt;
    if (cone && std::abs(cone->halfAngle) < FR_RESANG && std::abs(wall.planar_normal() % cone->axis) < 0.01)
      bore = beyond;
  }
  return bore;
}

bool AreAcrossSlit(const MOD_FACE& a, const MOD_FACE& b) {
  const MOD_FACE bore = BoreBeside(a), other = BoreBeside(b);
  return !bore.isNULL() && !other.isNULL() && bore.geometry_is_same(other) && LookAcrossBore(a, b, bore);
}

/// Walls that stand on something, beside either half of the bore.
bool HasKeyway(const MOD_FACE& a, const MOD_FACE& b) {
  for (const MOD_FACE& bore : {BoreBeside(a), BoreBeside(b)})
    for (const MOD_COEDGE& edge : OuterEdges(bore)) {
      const MOD_FACE wall = edge.owner_face_partner();
      if (!wall.is_planar() || std::abs(wall.planar_normal() % ConeOf(bore)->axis) > 0.01) continue;
      const std::vector<MOD_COEDGE> border = OuterEdges(wall);
      if (!IsHollowCorner(edge) && AnyOf(border, IsHollowCorner)) return true;
    }
  return false;
}

std::vector<Faces> SlitsIn(const FRBODY& body) {
  std::vector<MOD_FACE> walls;
  for (const MOD_FACE& face : FacesOn(body))
    if (!BoreBeside(face).isNULL()) walls.push_back(face);
  std::vector<Faces> slits;
  for (std::size_t i = 0; i < walls.size(); ++i)
    for (std::size_t j = i + 1; j < walls.size(); ++j) {
      if (!AreAcrossSlit(walls[i], walls[j]) || !HasKeyway(walls[i], walls[j])) continue;
      slits.emplace_back().Append(walls[i]);
      slits.back().Append(walls[j]);
    }
  return slits;
}

}  // namespace

void PrintSlits(Part& part) {
  for (const Faces& slit : SlitsIn(part.body)) {
    part.Print("slot", slit, WidthOf(slit));
    part.known.AddUniqueList(slit);
  }
}

#include <algorithm>
#include <cmath>

#include "../faces_by_surface.h"
#include "../print.h"
#include "round_bosses.h"

// A slit or a notch that comes through the wall of a round boss leaves it open, or in several pieces. Its foot still
// goes most of the way round, or the rims of a hub at the end of an arm do.

namespace {

struct SlitBoss {
  Faces walls, tops;
  double foot = 0, rim = 0;  // lengths
};

/// From the ground up to the top. Walls that stand on the other side of a plate aren't its own.
SlitBoss BossAround(const Faces& round, const FRUnitVector& up) {
  SlitBoss boss;
  for (const MOD_FACE wall : round)
    for (const MOD_COEDGE& edge : OuterEdges(wall)) {
      const MOD_FACE beyond = edge.owner_face_partner();
      if (!LooksTo(up, beyond)) continue;
      boss.walls.AddUnique(wall);
      (IsHollowCorner(edge) ? boss.foot : boss.rim) += edge.edge().length();
      if (!IsHollowCorner(edge)) boss.tops.AddUnique(beyond);
    }
  return boss;
}

/// A column may also end in the top of the part.
bool HasOwnTop(const SlitBoss& boss, double radius) {
  constexpr double kRim = 0.6;
  const double whole = 2 * FR_PI * radius;
  return boss.rim > kRim * whole && AreaOf(boss.tops) < whole * radius / 2;
}

bool GoesRound(const SlitBoss& boss, double radius) {
  constexpr double kFoot = 0.75;
  return boss.foot > kFoot * 2 * FR_PI * radius && HasOwnTop(boss, radius);
}

/// Free at both ends, and no ring that clips around something.
bool IsHub(const SlitBoss& one, const SlitBoss& other, double radius) {
  constexpr double kThinRing = 0.4;
  return HasOwnTop(one, radius) && HasOwnTop(other, radius) &&
         std::min(AreaOf(one.tops), AreaOf(other.tops)) > kThinRing * FR_PI * radius * radius;
}

SlitBoss BossWith(const Faces& walls, const Cone& cone, const Blends& blends) {
  SlitBoss one = BossAround(walls, cone.axis), other = BossAround(walls, -cone.axis);
  for (const SlitBoss& boss : {one, other})
    if (GoesRound(boss, cone.radius)) return boss;
  if (!IsHub(one, other, cone.radius) || !HaveFoot(walls, walls, 2 * cone.radius, blends)) return {};
  one.walls.AddUniqueList(other.walls);
  one.tops.AddUniqueList(other.tops);
  return one;
}

}  // namespace

void PrintSlitBosses(Part& part) {
  const FacesBySurface bySurface(part.body, Blends());
  Faces seen;
  for (const MOD_FACE& face : FacesOn(part.body)) {
    if (seen.Contains(face) || part.known.Contains(face) || face.is_planar() || SideOfAxis(face) != 1) continue;
    const Cone cone = *ConeOf(face);
    if (std::abs(cone.halfAngle) > FR_RESANG) continue;
    const Faces walls = Without(bySurface.Beside(face), part.known);
    seen.AddUniqueList(walls);
    const SlitBoss boss = BossWith(walls, cone, part.blends);
    if (boss.walls.Count() == 0) continue;
    Faces faces = boss.walls;
    faces.AddUniqueList(boss.tops);
    part.Print("boss", part.FacesToTakeOff(faces), Word("diameters", 2 * cone.radius) + HeightOf(faces));
    part.Print(FlatsIn(faces, part.number));
    part.known.AddUniqueList(faces);
  }
}

#include <algorithm>
#include <cmath>
#include <iostream>

#include "../faces_by_surface.h"
#include "../print.h"

// A slit or a notch that comes through the wall of a round boss leaves it open, or in several pieces. Its foot still
// goes most of the way round.

namespace {

struct SlitBoss {
  Faces walls, tops;
  double foot = 0, rim = 0;  // lengths
};

/// From the ground up to the top. Walls that stand on the other side of a plate aren't its own.
SlitBoss BossAround(const Faces& round, const FRUnitVector& up) {
  SlitBoss boss;
  for (const MOD_FACE wall : round)
    for (const MOD_COEDGE& edge : EdgesOf(wall)) {
      const MOD_FACE beyond = edge.owner_face_partner();
      if (!beyond.is_planar() || beyond.planar_normal() % up < 0.999) continue;
      boss.walls.AddUnique(wall);
      (IsHollowCorner(edge) ? boss.foot : boss.rim) += edge.edge().length();
      if (!IsHollowCorner(edge)) boss.tops.AddUnique(beyond);
    }
  return boss;
}

/// Its top is its own: a column may also end in that of the part.
bool GoesRound(const SlitBoss& boss, double radius) {
  constexpr double kFoot = 0.75, kRim = 0.6;
  const double whole = 2 * FR_PI * radius;
  return boss.foot > kFoot * whole && boss.rim > kRim * whole && AreaOf(boss.tops) < whole * radius / 2;
}

}  // namespace

void PrintSlitBosses(const FRBODY& body, const Numbering& number, const Blends& blends, Faces& known) {
  const FacesBySurface bySurface(body, Blends());
  MODENT_LIST all;
  MOD_BODY(body).all_faces(all);
  Faces seen;
  for (const MOD_FACE face : all) {
    if (seen.Contains(face) || known.Contains(face) || face.is_planar() || SideOfAxis(face) != 1) continue;
    const Cone cone = *ConeOf(face);
    if (std::abs(cone.halfAngle) > FR_RESANG) continue;
    const Faces walls = Without(bySurface.Beside(face), known);
    seen.AddUniqueList(walls);
    for (const FRUnitVector& up : {cone.axis, -cone.axis}) {
      const SlitBoss boss = BossAround(walls, up);
      if (!GoesRound(boss, cone.radius)) continue;
      Faces faces = boss.walls;
      faces.AddUniqueList(boss.tops);
      std::cout << "boss faces=" << FacesToTakeOff(faces, number, blends) << " diameters=" << 2 * cone.radius
                << HeightOf(faces) << std::endl;
      known.AddUniqueList(faces);
    }
  }
}

#include <algorithm>
#include <iostream>

#include "print.h"

namespace {

using Faces = AFREntList<FRFACE>;

/// The faces that hang together in hollow corners, without the known ones.
Faces HollowAround(const MOD_FACE& seed, const Faces& known) {
  Faces hollow;
  hollow.Append(seed);
  for (int i = 0; i < hollow.Count(); ++i) {
    MODENT_LIST coedges;
    MOD_FACE(hollow[i]).all_coedges(&coedges, nullptr);
    for (const MOD_COEDGE coedge : coedges) {
      const MOD_FACE beyond = coedge.owner_face_partner();
      if (coedge.edge_mid_convexity() == mil_ed_convexity::concave && !known.Contains(beyond)) hollow.AddUnique(beyond);
    }
  }
  return hollow;
}

bool LookAtEachOther(const MOD_FACE& a, const MOD_FACE& b) {
  if (!a.is_planar() || !b.is_planar()) return false;
  const FRUnitVector out = a.planar_normal();
  return parallel(out, b.planar_normal()) == -1 && (b.get_point_on_face() - a.get_point_on_face()) % out > FR_RESABS;
}

bool LiesBetweenWalls(const Faces& hollow) {
  return std::any_of(hollow.begin(), hollow.end(), [&](const FRFACE& a) {
    return std::any_of(hollow.begin(), hollow.end(), [&](const FRFACE& b) { return LookAtEachOther(a, b); });
  });
}

}  // namespace

void PrintOpenHollows(const FRBODY& body, const Numbering& number, Faces known) {
  MODENT_LIST all;
  MOD_BODY(body).all_faces(all);
  for (const MOD_FACE face : all) {
    if (known.Contains(face)) continue;
    const Faces hollow = HollowAround(face, known);
    known.AddUniqueList(hollow);
    if (LiesBetweenWalls(hollow)) std::cout << "pocket faces=" << number(hollow) << std::endl;
  }
}

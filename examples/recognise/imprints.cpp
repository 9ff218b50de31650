#include <algorithm>

#include "fr/topology.h"
#include "print.h"
#include "rooms.h"

namespace {

/// The face in whose plane, and inside whose border, a face lies; null if there is none.
MOD_FACE FaceAround(const MOD_FACE& face) {
  const std::vector<MOD_COEDGE> coedges = OuterEdges(face);
  if (coedges.empty()) return {};  // a whole ball or ring
  const MOD_FACE around = coedges[0].owner_face_partner();
  const bool isInside = std::all_of(coedges.begin(), coedges.end(),
                                    [&](const MOD_COEDGE& coedge) { return coedge.owner_face_partner() == around; });
  return isInside && face.is_planar() && face.geometry_is_same(around) ? around : MOD_FACE();
}

}  // namespace

void ErasePrint(const FRBODY& body) {
  MODENT_LIST all;
  MOD_BODY(body).all_faces(all);
  for (const MOD_FACE face : all) {
    const MOD_FACE around = FaceAround(face);
    if (around.isNULL()) continue;
    AFREntList<FRFACE> both, left;
    both.Append(around);
    both.Append(face);
    FRSimplifyTopology::MergeFacesOfRegion(both, left);
  }
}

#include <algorithm>

#include "fr/topology.h"
#include "print.h"

namespace {

/// The face in whose plane, and inside whose border, a face lies; null if there is none.
MOD_FACE FaceAround(const MOD_FACE& face) {
  const std::vector<MOD_COEDGE> coedges = OuterEdges(face);
  if (coedges.empty()) return {};  // a whole ball or ring
  const MOD_FACE around = coedges[0].owner_face_partner();
  const bool isInside = AllOf(coedges, [&](const MOD_COEDGE& coedge) { return coedge.owner_face_partner() == around; });
  return isInside && face.is_planar() && face.geometry_is_same(around) ? around : MOD_FACE();
}

/// The pieces of one round wall.
Faces WithOtherPieces(const MOD_FACE& wall) {
  return GrownFrom(Faces().Append(wall),
                   [&](const MOD_COEDGE& edge) { return edge.owner_face_partner().geometry_is_same(wall); });
}

}  // namespace

void JoinRoundWalls(const FRBODY& body) {
  for (const MOD_FACE& face : FacesOn(body)) {
    if (!face.is_live() || face.is_planar() || SideOfAxis(face) == 0) continue;
    const Faces pieces = WithOtherPieces(face);
    Faces left;
    if (pieces.Count() > 1) FRSimplifyTopology::MergeFacesOfRegion(pieces, left);
  }
}

void ErasePrint(const FRBODY& body) {
  for (const MOD_FACE& face : FacesOn(body)) {
    const MOD_FACE around = FaceAround(face);
    if (around.isNULL()) continue;
    Faces both, left;
    both.Append(around);
    both.Append(face);
    FRSimplifyTopology::MergeFacesOfRegion(both, left);
  }
}

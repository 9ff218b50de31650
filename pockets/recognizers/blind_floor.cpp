/*
 * Grows a floor from one flat face across smooth edges to its neighbours in the same plane, then
 * splits the loops of the result into one outer boundary and the islands. A single face reads its
 * islands from its own inner loops; several pieces need a region, because a loop may then run over
 * more than one of them.
 */
#include "foundation/entity_lists.h"
#include "fr/topology.h"
#include "pockets/recognizers/blind_steps.h"

// Several cuts to one depth leave a floor in pieces: flat faces of one plane, side by side. They are
// one floor, with one boundary and the islands on it.

namespace {

bool Continues(const MOD_FACE& face, const MOD_COEDGE& coedge) {
  if (FREdgeUtil::GetMidConvexity(coedge.edge()) != mil_ed_convexity::smooth) return false;
  const MOD_FACE next = coedge.owner_face_partner();
  return next.is_planar() && next.geometry_is_same(face);
}

AFREntList<FRFACE> PiecesOfFloor(const MOD_FACE& face) {
  AFREntList<FRFACE> pieces;
  pieces.Append(face);
  // The walk counts on reaching faces appended on the way, so pieces that touch the first only
  // through others are found too. Adding each face once is what ends it.
  for (const MOD_FACE piece : pieces) {
    MODENT_LIST coedges, inner;
    FRFaceUtil::GetAllCoedges(piece, &coedges, &inner);
    // A neighbouring piece may also lie inside an inner loop.
    coedges.push(inner);
    for (const MOD_COEDGE coedge : coedges) {
      if (Continues(piece, coedge)) pieces.AddUnique(coedge.owner_face_partner());
    }
  }
  return pieces;
}

void AddIslandsOfFace(const MOD_FACE& face, std::vector<MODENT_LIST>& islands) {
  MODENT_LIST outer, inner;
  face.all_loops(outer, inner);
  for (const MOD_LOOP loop : inner) loop.all_coedges(islands.emplace_back());
}

void AddIslandsOfPieces(const AFREntList<FRFACE>& pieces, const MODENT_LIST& boundary,
                        std::vector<MODENT_LIST>& islands) {
  const FRRegion region(pieces);
  for (const FRBoundary* loop : region.GetOuterLoops()) {
    AFREntList<FRCOEDGE> coedges;
    loop->GetBoundaryCoedges(coedges);
    if (!boundary.find(coedges[0])) islands.push_back(EntitiesOf(coedges));
  }
}

}  // namespace

PocketFloor FloorAround(const MOD_FACE& face) {
  PocketFloor floor;
  floor.faces = PiecesOfFloor(face);
  AFREntList<FRCOEDGE> boundary;
  FRFaceUtil::GetOuterBoundaryCoEdges(floor.faces, boundary);
  floor.boundary = EntitiesOf(boundary);
  if (floor.faces.Count() == 1) {
    AddIslandsOfFace(face, floor.islands);
  } else {
    AddIslandsOfPieces(floor.faces, floor.boundary, floor.islands);
  }
  return floor;
}

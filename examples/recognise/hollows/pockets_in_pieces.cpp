#include <algorithm>

#include "neighbourhood.h"

// Ledges and layers in a pocket part its volume, and the library finds the pieces. That they are one is seen at the
// mouth: no piece holds all the walls around it.

namespace {

bool IsMouth(const MOD_LOOP& loop) {
  MODENT_LIST rim;
  loop.all_coedges(rim);
  return AllOf(rim, [](const MOD_COEDGE& coedge) { return coedge.edge_mid_convexity() == mil_ed_convexity::convex; });
}

Faces WallsAround(const MOD_LOOP& mouth) {
  MODENT_LIST ring;
  mouth.all_adjacent_faces(ring);
  Faces walls;
  for (const MOD_FACE wall : ring) walls.Append(wall);
  return walls;
}

/// Nothing leads from its walls to the outside but the mouth and holes.
bool OpensOnlyAt(const MOD_LOOP& mouth, const Faces& walls, const Faces& round) {
  const MOD_FACE outside = mouth.face();
  Faces inside = walls;
  for (int i = 0; i < inside.Count(); ++i) {
    for (const MOD_COEDGE& coedge : EdgesOf(MOD_FACE(inside[i]))) {
      const MOD_FACE beyond = coedge.owner_face_partner();
      if (beyond == outside && coedge.partner().loop() != mouth) return false;
      if (beyond == outside || round.Contains(beyond)) continue;
      if ((coedge.mid_pos() - outside.get_point_on_face()) % outside.planar_normal() > FR_RESABS) return false;
      inside.AddUnique(beyond);
    }
  }
  return true;
}

/// In hollow corners: what stands on the floor isn't the pocket's.
Faces PocketFrom(Faces walls, const MOD_FACE& outside, const Faces& round) {
  for (int i = 0; i < walls.Count(); ++i)
    for (const MOD_COEDGE& coedge : OuterEdges(walls[i])) {
      const MOD_FACE beyond = coedge.owner_face_partner();
      if (IsHollowCorner(coedge) && beyond != outside && !round.Contains(beyond)) walls.AddUnique(beyond);
    }
  return walls;
}

/// Some of it is known, but no hollow that was found has all of it.
bool IsInPieces(const Faces& pocket, const Neighbourhood& shapes) {
  bool isKnown = false;
  for (const FRFACE& wall : pocket)
    for (const Shape* shape : shapes.On(wall)) {
      if (!shape->found->is_negative_vol()) continue;
      if (Without(pocket, shape->faces).Count() == 0) return false;
      isKnown = true;
    }
  return isKnown;
}

}  // namespace

std::vector<WholePocket> PocketsInPieces(const FRBODY& body, const Neighbourhood& shapes, const Faces& round) {
  std::vector<WholePocket> pockets;
  for (const MOD_FACE& face : FacesOn(body)) {
    MODENT_LIST external, inner;
    if (face.is_planar()) face.all_loops(external, inner);
    for (const MOD_LOOP mouth : inner) {
      const Faces walls = WallsAround(mouth);
      if (!IsMouth(mouth) || !OpensOnlyAt(mouth, walls, round)) continue;
      const Faces pocket = PocketFrom(walls, face, round);
      if (IsInPieces(pocket, shapes)) pockets.push_back({pocket, face});
    }
  }
  return pockets;
}

#include "afr/adjacency.h"
#include "afr/model/walk.h"
#include "afr/searches/end_face_search.h"
#include "afr/searches/searches.h"
#include "afr/searches/shared_tests.h"

namespace {

/// The faces around the floor, by whether they are simple and rise from it.
struct Surroundings {
  FaceList walls;
  FaceList falling;        // simple, but not rising
  FaceList open;           // not simple and falling away
  FaceList risingComplex;  // not simple, rising
};

/// An edge must not change between convex and concave where it runs straight on.
bool is_convexity_change_smooth(AFR_COEDGE* coedge) {
  if (!coedge || !coedge->next()) return false;
  const auto differs = [=](AFR_COEDGE* other) {
    return other != coedge && other->get_edge_type() != coedge->get_edge_type();
  };
  const MOD_COEDGE part = coedge->get_part_coedge();
  AFR_COEDGE *next = coedge->next(), *previous = coedge->previous();
  return !(differs(next) && part.end_dir() == next->get_part_coedge().end_dir()) &&
         !(differs(previous) && part.start_dir() == previous->get_part_coedge().start_dir());
}

/// Whether the face across this edge and the one before it meet at the floor's corner.
bool DoNeighboursMeet(const AFR_COEDGE* coedge) {
  const AFR_COEDGE* partner = coedge->get_partner();
  return partner->next()->get_neighbour() == coedge->previous()->get_neighbour();
}

/// Inner loops of a neighbour are another feature's, except on one that rises from inside it.
bool AreInnerLoopsHarmless(const AFR_COEDGE* coedge, const AFR_FACE* neighbour, const Surroundings& ring) {
  const AFR_COEDGE* partner = coedge->get_nonfillet_partner();
  if (partner && !partner->get_afrloop()->is_external())
    return ring.risingComplex.has(neighbour) && neighbour->get_dts3() == 1;
  return neighbour->get_dts3() == 0 || (!ring.risingComplex.has(neighbour) && !ring.walls.has(neighbour));
}

bool classify_ring_neighbours(const AFR_FACE* floor, Surroundings& ring) {
  const std::vector<AFR_COEDGE*> border = Ring(floor->loop());
  for (AFR_COEDGE* coedge : border) {
    AFR_FACE* neighbour = coedge->get_neighbour();
    if (!neighbour || !DoNeighboursMeet(coedge)) return false;
    const ANGLE_TYPE edge = coedge->get_edge_type();
    if (neighbour->get_dts6() > 0 || !IsSimple(neighbour))
      (edge == AFR_EDGE_CONVEX ? ring.open : ring.risingComplex).add(neighbour);
    else
      (edge == AFR_EDGE_NOT_CONVEX ? ring.walls : ring.falling).add(neighbour);
    if (!AreInnerLoopsHarmless(coedge, neighbour, ring)) return false;
    if (!is_convexity_change_smooth(coedge) || !is_convexity_change_smooth(coedge->get_partner())) return false;
  }
  return !border.empty();
}

/// The walls that reach an end have to meet it in a convex edge, and one has to.
bool side_faces_meet_end_faces_with_kind(const FaceList& ends, const FaceList& sides) {
  bool found = false;
  for (const AFR_FACE* end : ends)
    for (const AFR_FACE* side : sides) {
      if (side->get_dts6() != 0 || HasTwoRims(side) || !is_adjacent_face(side, end)) continue;
      if (get_edge_type_between(side, end) != AFR_EDGE_CONVEX) return false;
      found = true;
    }
  return found;
}

}  // namespace

Candidate search_new_virtual_feature(AFR_FACE* floor) {
  Surroundings ring;
  if (!floor || !classify_ring_neighbours(floor, ring)) return nullptr;
  FaceList open = ring.open;
  open.push(ring.falling);
  const bool isSlot = open.size() == 1 && get_edge_type_between(floor, open[0]) == AFR_EDGE_CONVEX;
  const bool isCorner = open.size() == 2 && get_edge_type_between(open[0], open[1]) == AFR_EDGE_CONVEX;
  if (!isSlot && !isCorner) return nullptr;

  FaceList around = ring.walls;
  around.push(ring.risingComplex);
  around.push(open);
  const FaceList ends = find_virtual_feature_end_faces(floor, around, open);
  if (ends.empty()) return nullptr;

  FaceList openSides = ring.risingComplex;
  openSides.push(open);
  for (AFR_FACE* wall : ring.walls.take_if([&](const AFR_FACE* face) {
         for (const AFR_FACE* end : ends)
           if (is_nonfillet_adjacent_face(face, end)) return false;
         return true;
       })) {
    wall->set_face_type(AFR_FACE_WALL_TO_OPEN_SIDE);
    openSides.add(wall);
  }
  for (const AFR_FACE* side : openSides)
    if (side->get_face_type() == AFR_FACE_WALL_TO_OPEN_SIDE && !IsPlane(side)) return nullptr;
  if (!ring.walls.empty() && !side_faces_meet_end_faces_with_kind(ends, ring.walls)) return nullptr;
  if (!check_closed_contour(floor, ring.walls, openSides, ends)) return nullptr;
  const FEA_TYPE type = isSlot ? FEA_VIRTUAL_SLOT : FEA_VIRTUAL_CORNER_SLOT;
  return std::make_unique<FEATURE_CANDIDATE>(
      FEATURE_CANDIDATE{{floor}, ends, ring.walls, openSides, {type, FEA_BLIND, FEA_DEPRESSION}});
}

/*
 * Makes corner slot candidates from a floor with two open sides and one end. The entry function
 * first tries a neighbouring or better base face by calling itself, and falls back on the floor it
 * was given. SearchCorner gathers walls, sides and end, reads how they meet into a CornerEdges,
 * and lets a table of known combinations decide between depression and protrusion. Ends that are
 * like the floor have a table of their own, and a combination that its table lacks gives no
 * candidate.
 */
#include <cmath>

#include "afr/adjacency.h"
#include "afr/searches/searches.h"
#include "afr/searches/shared_tests.h"

namespace {

bool IsBoxFace(const AFR_FACE* face) {
  return IsPlane(face) && face->is_face_four_edged() && face->all_edges_linear() && face->get_dts3() == 0;
}

bool ArePerpendicular(const AFR_FACE* face, const AFR_FACE* plane) {
  const AFR_COEDGE* common = get_adjacency_coedge(face, plane);
  if (!common) return false;
  // The other face may be curved, so its normal is taken at one place, the start of the shared
  // edge, and the answer holds only there.
  const FRUnitVector normal = face->get_part_face().normal(common->get_part_coedge().start_pos());
  return std::abs(normal % plane->get_part_face().planar_normal()) < FR_RESABS;
}

/// A face next to a curved or box-like floor that describes the corner better: if possible one
/// at right angles to it.
AFR_FACE* FindBetterNeighbour(const AFR_FACE* floor) {
  const bool isBox = IsBoxFace(floor);
  AFR_FACE* found = nullptr;
  for (AFR_FACE* face : FacesBeyondFillets(floor)) {
    if (!IsPlane(face) || face->get_face_type() != AFR_FACE_CLUE || face->get_clue_type() != AFR_CLUE_CORNER_SLOT)
      continue;
    // Two box faces side by side would otherwise name each other, and search_corner_slot_feature,
    // which calls itself for the face found, would never come to an end.
    if (isBox && IsBoxFace(face)) continue;
    // A later match replaces this one, so without a face at right angles to the floor the last
    // match is returned.
    found = face;
    if (ArePerpendicular(floor, face)) break;
  }
  return found;
}

/// How the faces of a corner meet.
struct CornerEdges {
  int sides;          // the two open sides with each other
  int endToSides[2];  // the end with each of them
  int floorToWall;
  int endToWall;
  int floorToSides[2];
};

/// In the first pass the three outer faces have to meet in one way, in the second two of their edges.
bool IsClearInThisPass(const CornerEdges& edges) {
  // With convex sides, one convex and one concave end edge give 1: too few for pass 0, enough for
  // pass 1. From pass 2 on everything goes through, and without the global state pass 0 holds.
  const int alike = (edges.sides == edges.endToSides[0]) + (edges.sides == edges.endToSides[1]);
  const int pass = afr_glob_ptr ? afr_glob_ptr->pass : 0;
  return pass == 0 ? alike == 2 : pass == 1 ? alike > 0 : true;
}

constexpr int kEither = -1;

/// How many of the two are convex.
int CountConvex(const int (&edges)[2]) {
  // The sum is a count only as long as concave is 0 and convex 1, so an unknown edge must not get
  // here; SearchCorner turns those away first.
  return edges[0] + edges[1];
}

bool FindDoubleBlindVolume(const CornerEdges& edges, VOLUME_TYPE& volume) {
  constexpr struct {
    int sides, floorToWall, convexEndEdges;
    VOLUME_TYPE volume;
  } kKnown[] = {
      {kConcave, kConcave, 1, FEA_DEPRESSION}, {kConcave, kConcave, 2, FEA_DEPRESSION},
      {kConcave, kConvex, 0, FEA_PROTRUSION},  {kConvex, kConvex, 0, FEA_PROTRUSION},
      {kConvex, kConcave, 2, FEA_DEPRESSION},
  };
  for (const auto& known : kKnown) {
    // No two rows share the same three values, so their order doesn't matter; a combination
    // without a row leaves volume untouched.
    if (known.sides != edges.sides || known.floorToWall != edges.floorToWall ||
        known.convexEndEdges != CountConvex(edges.endToSides))
      continue;
    volume = known.volume;
    return true;
  }
  return false;
}

bool FindBlindVolume(const CornerEdges& edges, int changesRoundFloor, VOLUME_TYPE& volume) {
  enum FloorEdges { any, alike, bothConvex, different };
  const bool areAlike = edges.floorToSides[0] == edges.floorToSides[1];
  const auto holds = [&](FloorEdges wanted) {
    switch (wanted) {
      case alike:
        return areAlike;
      case bothConvex:
        return areAlike && edges.floorToSides[0] == AFR_EDGE_CONVEX;
      case different:
        return !areAlike;
      default:
        return true;
    }
  };
  // Convex sides, two convex end edges, a concave floor-wall edge and a convex end-wall edge match
  // the first row if the floor meets both sides alike, whatever the changes are; if it doesn't, no
  // row fits and the search gives up.
  constexpr struct {
    int sides, convexEndEdges, floorToWall, endToWall, changes;
    FloorEdges floorToSides;
    VOLUME_TYPE volume;
  } kKnown[] = {
      {kConvex, 2, kConcave, kConvex, kEither, alike, FEA_DEPRESSION},
      {kConvex, 2, kConvex, kConvex, kEither, different, FEA_PROTRUSION},
      {kConvex, 2, kConvex, kConcave, 0, any, FEA_PROTRUSION},
      {kConvex, 1, kConvex, kConcave, 2, any, FEA_PROTRUSION},
      {kConvex, 1, kConcave, kConcave, 2, alike, FEA_DEPRESSION},
      {kConvex, 1, kConcave, kConvex, 2, any, FEA_DEPRESSION},
      {kConvex, 0, kConcave, kConcave, kEither, any, FEA_DEPRESSION},
      {kConvex, 0, kConcave, kConvex, 0, any, FEA_DEPRESSION},
      {kConvex, 0, kConvex, kConcave, kEither, any, FEA_PROTRUSION},
      {kConcave, 2, kConcave, kConvex, kEither, bothConvex, FEA_DEPRESSION},
      {kConcave, 2, kConvex, kConvex, kEither, any, FEA_PROTRUSION},
      {kConcave, 2, kConvex, kConcave, 0, any, FEA_DEPRESSION},
      {kConcave, 1, kConcave, kConvex, 2, any, FEA_DEPRESSION},
      {kConcave, 1, kConvex, kEither, 2, any, FEA_PROTRUSION},
      {kConcave, 0, kConcave, kConcave, kEither, any, FEA_DEPRESSION},
      {kConcave, 0, kConvex, kConcave, kEither, any, FEA_PROTRUSION},
  };
  for (const auto& known : kKnown) {
    // The rows exclude one another. A new one that overlaps a row above it would be hidden by that
    // row.
    if (known.sides != edges.sides || known.convexEndEdges != CountConvex(edges.endToSides) ||
        known.floorToWall != edges.floorToWall || (known.endToWall != kEither && known.endToWall != edges.endToWall) ||
        (known.changes != kEither && known.changes != changesRoundFloor) || !holds(known.floorToSides))
      continue;
    volume = known.volume;
    return true;
  }
  return false;
}

/// The two sides and the floor meet in one corner only if their edges agree.
bool DoSidesFit(const AFR_FACE* floor, const FaceList& sides, ANGLE_TYPE floorToWall) {
  AFR_COEDGE* between = get_adjacency_coedge(sides[0], sides[1]);
  AFR_COEDGE* first = get_adjacency_coedge(floor, sides[0]);
  AFR_COEDGE* second = get_adjacency_coedge(floor, sides[1]);
  // Without a shared edge there is nothing that could disagree.
  if (!between || !first || !second) return true;
  // Sides that meet the floor differently can't both agree with the edge between them, so only the
  // wall counts. If they meet it alike, that edge must be of the same kind: two convex ones with a
  // concave one between are refused.
  if (first->get_fillet_edge_type() != second->get_fillet_edge_type()) return floorToWall != AFR_EDGE_NOT_CONVEX;
  return between->get_fillet_edge_type() == first->get_fillet_edge_type();
}

/// A four-edged floor like its end may as well be a wall of the slot along the first wall.
Candidate SearchAlongWall(const FaceList& walls) {
  AFR_FACE* wall = walls[0];
  for (AFR_FACE* face : walls) {
    if (!IsPlane(face)) continue;
    wall = face;
    break;
  }
  if (!wall) return nullptr;
  wall->set_face_type(AFR_FACE_CLUE);
  return search_slot_feature(wall);
}

Candidate SearchCorner(AFR_FACE* floor, FaceList walls) {
  FaceList sides = get_open_neighbour_faces(floor);
  if (sides.size() != 2) return nullptr;
  const ANGLE_TYPE floorToWall = get_nonfillet_edge_type_between(floor, walls[0]);
  if (!DoSidesFit(floor, sides, floorToWall)) return nullptr;
  const FaceList ends = collect_end_faces(walls, floor);
  const AFR_FACE* end = ends[0];
  if (ends.size() != 1 || !is_nonfillet_adjacent_face(end, sides[0]) || !is_nonfillet_adjacent_face(end, sides[1]))
    return nullptr;

  const CornerEdges edges = {
      get_nonfillet_edge_type_between(sides[0], sides[1]),
      {get_nonfillet_edge_type_between(end, sides[0]), get_nonfillet_edge_type_between(end, sides[1])},
      floorToWall,
      get_nonfillet_edge_type_between(end, walls[0]),
      {get_nonfillet_edge_type_between(sides[0], floor), get_nonfillet_edge_type_between(sides[1], floor)}};
  // This comes before IsClearInThisPass and CountConvex, which take each value for convex or
  // concave.
  for (const int edge : {edges.sides, edges.floorToWall, edges.endToSides[0], edges.endToSides[1]})
    if (edge == AFR_ANGLE_UNKNOWN) return nullptr;
  if (!IsClearInThisPass(edges)) return nullptr;

  FEATURE_TYPE_INFO info{FEA_CORNER_SLOT, FEA_BLIND, FEA_DEPRESSION};
  if (floor->are_DTS_values_identical(end)) {
    if (floor->get_dts1() == 4) return SearchAlongWall(walls);
    info.subType = FEA_DOUBLE_BLIND;
    if (!IsAllowed(info.subType) || !FindDoubleBlindVolume(edges, info.volume)) return nullptr;
  } else {
    if (!IsAllowed(info.subType) || !check_end_faces(ends, walls)) return nullptr;
    // Only FindBlindVolume looks at these three edges, so an unknown one does no harm in the
    // double blind case.
    for (const int edge : {edges.endToWall, edges.floorToSides[0], edges.floorToSides[1]})
      if (edge == AFR_ANGLE_UNKNOWN) return nullptr;
    if (!FindBlindVolume(edges, floor->get_dts4(), info.volume)) return nullptr;
  }
  if (!IsAllowed(info.volume)) return nullptr;

  collect_fillet_faces(floor, walls, ends, sides);
  if (!check_closed_contour(floor, walls, sides, ends)) return nullptr;
  return std::make_unique<FEATURE_CANDIDATE>(FEATURE_CANDIDATE{{floor}, ends, walls, sides, info});
}

}  // namespace

Candidate search_corner_slot_feature(AFR_FACE* floor, bool mayMove) {
  if (!floor) return nullptr;
  const FaceList walls = get_simple_neighbour_faces(floor);
  AFR_FACE* neighbour = IsPlane(floor) && !IsBoxFace(floor) ? nullptr : FindBetterNeighbour(floor);
  if (neighbour) {
    // When a neighbour leads to nothing, find_better_base_face isn't tried either: the search goes
    // back to the given floor.
    if (Candidate found = search_corner_slot_feature(neighbour, false)) return found;
  } else if (AFR_FACE* better = mayMove ? find_better_base_face(floor, walls) : nullptr) {
    if (Candidate found = search_corner_slot_feature(better)) return found;
  }
  return SearchCorner(floor, walls);
}

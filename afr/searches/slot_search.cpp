/*
 * Looks for a slot around a floor and sorts the faces into a candidate, or gives null at the first
 * test that fails. Leaning walls are set apart first, then a wall that makes a better floor may
 * take over through a nested search. Only after that are open sides and ends gathered, the subtype
 * and volume settled, and stray neighbours ruled out. The lists are passed on and changed from
 * step to step, and the tests read their first entries, so fillets are added last.
 */
#include <cmath>

#include "afr/adjacency.h"
#include "afr/model/walk.h"
#include "afr/searches/searches.h"
#include "afr/searches/shared_tests.h"

namespace {

bool IsRightAngle(const AFR_COEDGE* coedge) {
  return coedge && std::abs(coedge->angle_with_next_coed() - FR_PI_by_2) < FR_RESABS;
}

/// Takes out the walls that lean or bend where another face comes to the floor's corner: there the
/// floor is open as well.
FaceList separate_skewed_side_faces(const AFR_FACE* floor, FaceList& walls) {
  FaceList atCorners;
  // For other face types the list stays empty and no wall is taken out.
  if (floor->get_face_type() == AFR_FACE_CLUE) floor->get_vtx_adj_faces_on_ext_loop(atCorners);
  return walls.take_if([&](const AFR_FACE* wall) {
    for (const AFR_FACE* face : atCorners) {
      if (!is_adjacent_face(face, wall)) continue;
      const AFR_COEDGE* common = get_adjacency_coedge(wall, floor);
      // Both corners of the wall at its edge to the floor are measured, one on the previous coedge
      // and one on this. A plane with corners of 90 and 100 degrees is taken out; one with two
      // right angles stays.
      if (!IsPlane(wall) || !common || !IsRightAngle(common->previous()) || !IsRightAngle(common)) return true;
    }
    return false;
  });
}

/// The feature as seen from a better floor.
Candidate SearchFromWall(const AFR_FACE* floor, const FaceList& walls) {
  if (floor->get_mil_face_type() == mil_surf_type::none) return nullptr;
  if (IsPlane(floor)) {
    // The better wall needs a strictly smaller dts4 than the floor, so the nested searches can't
    // go round in circles between planar faces.
    AFR_FACE* better = find_better_base_face(floor, walls);
    return better ? search_slot_feature(better) : nullptr;
  }
  // A curved floor hands over to the first planar wall with a slot clue, and no other wall is
  // tried if that search fails.
  for (AFR_FACE* wall : walls)
    if (IsPlane(wall) && wall->get_clue_type() == AFR_CLUE_SLOT) return search_slot_feature(wall);
  return nullptr;
}

/// At least one open side doesn't rise from the floor like a wall.
bool IsOpen(const AFR_FACE* floor, const FaceList& openSides) {
  // Anything but a concave edge counts as open, an unknown one too.
  for (const AFR_FACE* openSide : openSides)
    if (get_nonfillet_edge_type_between(openSide, floor) != AFR_EDGE_NOT_CONVEX) return true;
  return false;
}

AFR_FACE* EndThatMeetsAll(const FaceList& ends, const FaceList& walls) {
  for (AFR_FACE* end : ends) {
    bool meetsAll = true;
    for (const AFR_FACE* wall : walls) meetsAll = meetsAll && is_nonfillet_adjacent_face(end, wall);
    if (meetsAll) return end;
  }
  return nullptr;
}

/// A slot between two like ends is cut into the open side, or stands on it.
bool LiesInside(const AFR_FACE* openSide, const FaceList& walls) {
  for (const AFR_FACE* wall : walls) {
    const AFR_COEDGE* common = get_adjacency_coedge(openSide, wall);
    if (common && !common->get_afrloop()->is_external()) return true;
    // Meeting the first wall at the outer border settles it; for later walls the search goes on to
    // the next.
    if (common && wall == walls[0]) return false;
  }
  return false;
}

/// Told by the edges of the floor, the end and the open side towards the walls, and of the last
/// two with each other.
bool FindVolume(const AFR_FACE* floor, const AFR_FACE* end, const AFR_FACE* openSide, const FaceList& walls,
                VOLUME_TYPE& volume) {
  // A usual cut slot gives concave at the floor, convex at the end, then concave twice, which is
  // the first row. If the open side meets the walls with mixed edges, the last value is unknown,
  // fits no row, and the slot is refused.
  const int edges[] = {get_nonfillet_edge_type_between(floor, walls[0]), get_edge_kind_to_faces(end, walls),
                       get_nonfillet_edge_type_between(openSide, end), get_edge_kind_to_faces(openSide, walls, true)};
  constexpr struct {
    int edges[4];
    VOLUME_TYPE volume;
  } kKnown[] = {
      {{kConcave, kConvex, kConcave, kConcave}, FEA_DEPRESSION},
      {{kConcave, kConvex, kConvex, kConvex}, FEA_DEPRESSION},
      {{kConvex, kConcave, kConcave, kConcave}, FEA_PROTRUSION},
      {{kConvex, kConvex, kConvex, kConcave}, FEA_PROTRUSION},
      {{kConvex, kConcave, kConvex, kConvex}, FEA_PROTRUSION},
  };
  for (const auto& known : kKnown) {
    if (!std::equal(std::begin(edges), std::end(edges), known.edges)) continue;
    volume = known.volume;
    return true;
  }
  return false;
}

/// How many faces a wall's border passes, each counted as often as the border comes back to it.
int CountNeighbourRuns(const AFR_FACE* wall) {
  const std::vector<AFR_COEDGE*> ring = RingThroughFillets(wall->loop());
  int changes = 0;
  for (std::size_t i = 0; i < ring.size(); ++i)
    changes += ring[i]->get_neighbour() != ring[(i + 1) % ring.size()]->get_neighbour();
  // Neighbours A, B, A, C change four times around the ring, so A counts twice. A single neighbour
  // all around gives no change, yet is still one run.
  return std::max(changes, ring.empty() ? 0 : 1);
}

bool IsCleanDepression(const FaceList& walls) {
  // A four-sided wall borders on the floor, the end and one face at either side. A fifth run means
  // that something else touches it.
  constexpr int kSides = 4;
  for (const AFR_FACE* wall : walls)
    if (CountNeighbourRuns(wall) > kSides) return false;
  return true;
}

bool IsCleanProtrusion(const AFR_FACE* top, const FaceList& skewed, const FaceList& walls, const FaceList& ends,
                       const FaceList& openSides) {
  // One leaning wall is tolerated in any case, several only if the top's dts4 is 0.
  if (skewed.size() > 1 && top->get_dts4() != 0) return false;
  for (const AFR_FACE* face : FacesBeyondFillets(top, Around::all_loops))
    if (face != top && !ends.has(face) && !walls.has(face) && !openSides.has(face)) return false;
  return true;
}

}  // namespace

Candidate search_slot_feature(AFR_FACE* floor) {
  if (!floor) return nullptr;
  FaceList walls = get_simple_neighbour_faces(floor);
  const FaceList skewed = separate_skewed_side_faces(floor, walls);
  // If the better floor leads to nothing, the search goes on with the given one.
  if (Candidate better = SearchFromWall(floor, walls)) return better;
  FaceList openSides = get_open_neighbour_faces(floor);
  FaceList ends = collect_end_faces(walls, floor);
  // Without walls there are no ends, so this also makes sure that walls[0] exists below.
  if (openSides.empty() || ends.empty()) return nullptr;
  // Added only after the test above, so that leaning walls alone don't make a slot, and behind the
  // others, so that openSides[0] is a true open neighbour.
  openSides.add(skewed);
  const ANGLE_TYPE atFloor = get_nonfillet_edge_type_between(floor, walls[0]);
  if (atFloor == AFR_EDGE_NOT_CONVEX && !IsOpen(floor, openSides)) return nullptr;

  // Ends that touch the floor at a vertex aren't the far end. They leave the list before the end
  // is chosen, and the candidate only notes that there were some.
  const FaceList atCorners = ends.take_if([=](const AFR_FACE* end) { return faces_share_vertex(floor, end); });
  const AFR_FACE* end = EndThatMeetsAll(ends, walls);
  if (!end) return nullptr;

  FEATURE_TYPE_INFO info{FEA_SLOT, FEA_BLIND, FEA_DEPRESSION};
  // A sole end with the same numbers as the floor could serve as the floor just as well, so the
  // edges can't tell the volume by the table.
  if (ends.size() == 1 && floor->are_DTS_values_identical(end)) {
    info = {FEA_SLOT, FEA_DOUBLE_BLIND, atFloor == AFR_EDGE_CONVEX ? FEA_PROTRUSION : FEA_DEPRESSION};
    if (!IsAllowed(info.subType) || floor->get_dts6() > 0 || !LiesInside(openSides[0], walls) ||
        atFloor == AFR_ANGLE_UNKNOWN)
      return nullptr;
  } else if (!IsAllowed(info.subType) || !check_end_faces(ends, walls) ||
             !FindVolume(floor, end, openSides[0], walls, info.volume)) {
    return nullptr;
  }
  if (!IsAllowed(info.volume)) return nullptr;
  if (info.volume == FEA_DEPRESSION ? !IsCleanDepression(walls)
                                    : !IsCleanProtrusion(floor, skewed, walls, ends, openSides))
    return nullptr;

  // Fillets join the walls and open sides only now, since the tests above would take them for real
  // ones.
  collect_fillet_faces(floor, walls, ends, openSides);
  if (!check_closed_contour(floor, walls, openSides, ends)) return nullptr;
  return std::make_unique<FEATURE_CANDIDATE>(
      FEATURE_CANDIDATE{{floor}, ends, walls, openSides, info, !atCorners.empty()});
}

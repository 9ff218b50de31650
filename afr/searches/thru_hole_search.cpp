#include <algorithm>

#include "afr/adjacency.h"
#include "afr/model/walk.h"
#include "afr/searches/searches.h"
#include "afr/searches/shared_tests.h"

namespace {

enum class HoleKind { closed, withOpenSides };

struct Walls {
  FaceList simple;
  FaceList openSides;  // only of a hole that may have some
};

/// False when the mouth's edges differ or a closed hole has something cut into its wall.
bool collect_hole_wall_faces(const AFR_LOOP* mouth, HoleKind kind, Walls& walls) {
  ANGLE_TYPE edges = AFR_ANGLE_UNKNOWN;
  bool isFirst = true;
  for (AFR_COEDGE* coedge : Ring(mouth)) {
    AFR_FACE* wall = coedge->get_nonfillet_neighbour();
    if (!wall) continue;
    if (!isFirst && coedge->get_fillet_edge_type() != edges) return false;
    edges = coedge->get_fillet_edge_type();
    isFirst = false;
    if (!IsSimple(wall) && kind == HoleKind::withOpenSides) {
      walls.openSides.add(wall);
    } else if (IsSimple(wall) || (wall->get_dts3() == 0 && wall->get_dts6() == 0)) {
      walls.simple.add(wall);
    } else {
      return false;
    }
  }
  return !isFirst;
}

/// The end in which the hole comes out, among several: one that a wall meets inside.
AFR_FACE* ChooseExit(const FaceList& ends, const Walls& walls, HoleKind kind) {
  for (AFR_FACE* end : ends) {
    for (const AFR_FACE* wall : walls.simple) {
      const AFR_COEDGE* common = get_adjacency_coedge(end, wall);
      if (!common || common->get_afrloop()->is_external()) continue;
      if (kind == HoleKind::closed) return end;
      const FaceList around = FacesAround(end, Around::all_loops);
      bool meetsAll = true;
      for (const AFR_FACE* other : walls.simple) meetsAll = meetsAll && around.has(other);
      if (meetsAll) return end;
      break;
    }
  }
  return nullptr;
}

/// Whether a loop lies between the same surfaces as these walls.
bool IsBetween(const AFR_LOOP* loop, const FaceList& walls) {
  int count = 0;
  for (AFR_COEDGE* coedge : Ring(loop)) {
    const AFR_FACE* wall = coedge->get_nonfillet_neighbour();
    const auto isSame = [&](const AFR_FACE* other) {
      return wall && wall->get_part_face().geometry_is_same(other->get_part_face());
    };
    if (!std::any_of(walls.begin(), walls.end(), isSame)) return false;
    ++count;
  }
  return count == walls.size();
}

/// The exit of a hole out of which others took so much that no wall leads there any more: a mouth between the
/// same surfaces.
AFR_FACE* FindOppositeMouth(const AFR_FACE* face, const FaceList& walls) {
  constexpr int kFarthest = 100;  // faces on the way
  FaceList reached = walls;
  for (int i = 0; i < reached.size() && reached.size() < kFarthest; ++i) {
    for (AFR_FACE* beyond : FacesAround(reached[i], Around::all_loops)) {
      if (beyond == face) continue;
      const AFR_LOOP* loop = beyond->get_dts3() > 0 ? beyond->adjacency_loop(reached[i]) : nullptr;
      if (loop && !loop->is_external() && IsBetween(loop, walls)) return beyond;
      reached.add(beyond);
    }
  }
  return nullptr;
}

/// Leaves the exit as the only end, and makes the others walls, unless one of them has inner loops
/// as well.
void KeepExit(AFR_FACE* exit, FaceList& ends, FaceList& walls) {
  ends.remove(exit);
  for (const AFR_FACE* end : ends) {
    if (end->get_dts3() == 0) continue;
    ends.push(exit);
    return;
  }
  walls.push(ends);
  ends = {exit};
}

bool FindExit(FaceList& ends, Walls& walls, HoleKind kind) {
  constexpr int kManyWalls = 4;
  if (ends.size() == 1) {
    if (kind == HoleKind::withOpenSides) return true;
    const AFR_COEDGE* exit = get_adjacency_coedge(ends[0], walls.simple[0]);
    return exit && !exit->get_afrloop()->is_external();
  }
  if (kind == HoleKind::closed && ends.size() == walls.simple.size() && walls.simple.size() >= kManyWalls &&
      !extend_multi_chain_side_faces(walls.simple, ends))
    return false;
  AFR_FACE* const exit = ChooseExit(ends, walls, kind);
  if (exit && kind == HoleKind::withOpenSides)
    ends = {exit};  // all walls reach it, so the others belong to what cuts into the open sides
  else if (exit)
    KeepExit(exit, ends, walls.simple);
  return true;
}

Candidate Search(const AFR_LOOP* mouth, HoleKind kind) {
  AFR_FACE* face = mouth ? mouth->get_owner() : nullptr;
  if (!face || !IsMouthAllowed(mouth)) return nullptr;
  Walls walls;
  if (!collect_hole_wall_faces(mouth, kind, walls)) return nullptr;
  FaceList around = walls.simple;
  around.push(walls.openSides);
  FaceList ends = collect_end_faces(around, face);
  if (afr_controls::m_bVirtualThruHoleFeatureTypePreference) {
    AFR_FACE* const exit = FindOppositeMouth(face, around);
    if (exit && !ends.has(exit)) {  // the hole goes on beyond what cuts it
      kind = HoleKind::withOpenSides;
      walls = {{}, around};
      ends = {exit};
    }
  }
  if (kind == HoleKind::withOpenSides && walls.openSides.empty()) return nullptr;
  if (ends.empty() || (kind == HoleKind::closed && !check_end_faces(ends, walls.simple))) return nullptr;
  if (!FindExit(ends, walls, kind)) return nullptr;
  if (get_nonfillet_edge_type_between(face, around[0]) != AFR_EDGE_CONVEX) return nullptr;
  if (kind == HoleKind::closed && get_edge_kind_to_faces(ends[0], walls.simple) != AFR_EDGE_CONVEX) return nullptr;

  collect_hole_fillet_faces({face}, ends, walls.simple, walls.openSides);
  const FEA_TYPE type = kind == HoleKind::closed ? FEA_HOLE : FEA_VIRTUAL_HOLE;
  auto found = std::make_unique<FEATURE_CANDIDATE>(
      FEATURE_CANDIDATE{{face}, ends, walls.simple, walls.openSides, {type, FEA_THROUGH, FEA_DEPRESSION}});
  if (kind == HoleKind::withOpenSides) found->mode = BuildMode::twoEnds;
  return found;
}

}  // namespace

void collect_hole_fillet_faces(const FaceList& bases, const FaceList& ends, FaceList& sides, FaceList& openSides) {
  if (!afr_controls::m_bFilletedFeature) return;
  FaceList between, around;
  for (const FaceList* faces : {&bases, &ends})
    for (const AFR_FACE* face : *faces)
      for (const AFR_FACE* openSide : openSides)
        for (AFR_FACE* fillet : get_fillets_between(openSide, face)) between.add(fillet);
  for (const AFR_FACE* side : sides) around.add(FacesAround(side, Around::borderAndCorners));
  sides.add(around.take_if([&](const AFR_FACE* face) { return face->isFilletFace() && !between.has(face); }));
  openSides.add(between);
}

Candidate search_thru_hole_feature(const AFR_LOOP* mouth) {
  return Search(mouth, HoleKind::closed);
}

Candidate search_virtual_thru_hole_feature(const AFR_LOOP* mouth) {
  return Search(mouth, HoleKind::withOpenSides);
}

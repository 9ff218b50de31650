/*
 * Sorts the faces of a candidate into created and shared ones and gives them the types that the
 * feature's entries take over later. The build mode is settled first, from the type of the
 * candidate and the sizes of its lists. With two ends to build, one face is then chosen to close
 * an end, which can drop other ends, turn walls into open sides or empty the candidate. Some types
 * that faces bring along are read on the way, so they must not be overwritten before.
 */
#include <algorithm>
#include <cmath>

#include "afr/adjacency.h"
#include "afr/features/confirmation.h"
#include "afr/model/walk.h"

namespace {

BuildMode resolve_build_mode(const FEATURE_CANDIDATE& c) {
  constexpr int kMany = 4;
  if (c.info.type == FEA_HOLE && c.base.size() == 1 && c.end.size() == 1) return BuildMode::oneEnd;
  if (c.info.type == FEA_SLOT && c.info.subType == FEA_DOUBLE_BLIND) return BuildMode::oneEnd;
  if (IsVirtual(c.info.type) && !c.end.empty()) return BuildMode::twoEnds;
  const int sides = c.openSide.size();
  // Open sides count towards both ends: one base, two ends and one open side make 2 and 3, which
  // is few; with a third end it is 4, and the mode becomes twoEnds.
  return c.base.size() + sides < kMany && c.end.size() + sides < kMany ? BuildMode::fewFaces : BuildMode::twoEnds;
}

/// How many walls fall off to the face.
int CountFallingWalls(const FaceList& walls, const AFR_FACE* face) {
  const auto falls = [=](const AFR_FACE* wall) {
    for (const AFR_LOOP* loop = wall->loop(); loop; loop = loop->next())
      for (AFR_COEDGE* coedge : Ring(loop))
        if (coedge->get_neighbour() == face && !coedge->is_concave()) return true;
    return false;
  };
  return static_cast<int>(std::count_if(walls.begin(), walls.end(), falls));
}

AFR_FACE* SelectFirstEnd(const FEATURE_CANDIDATE& c) {
  AFR_FACE* best = c.base[0];
  for (AFR_FACE* base : c.base)
    if (CountFallingWalls(c.side, base) > CountFallingWalls(c.side, best)) best = base;
  return best;
}

/// The end nearest to the base among those parallel to it.
AFR_FACE* select_second_end_face(const FEATURE_CANDIDATE& c) {
  const AFR_FACE* reference = c.firstEnd ? c.firstEnd : c.base[0];
  if (c.end.size() == 1 || !reference || !IsPlane(reference)) return c.end[0];
  const MOD_FACE plane = reference->get_part_face();
  const FRUnitVector normal = plane.planar_normal();
  AFR_FACE* nearest = nullptr;
  double least = 0.0;
  for (AFR_FACE* end : c.end) {
    const MOD_FACE face = end->get_part_face();
    // The order of the tests matters, as only a plane has a normal to compare.
    if (!IsPlane(end) || !parallel(face.planar_normal(), normal)) continue;
    // Measured along the normal, so a sideways offset between the two points doesn't count, and
    // neither does the side on which the end lies. Distances of 8, 5 and 6 give the one at 5.
    const double distance = std::abs((face.get_point_on_face() - plane.get_point_on_face()) % normal);
    if (nearest && (distance <= FR_RESABS || distance >= least)) continue;
    nearest = end;
    least = distance;
  }
  return nearest ? nearest : c.end[0];
}

/// Leaves only the ends on the chosen end's surface, and opens the walls that don't reach one. A
/// wall that rises from the end of a feature that passes through spoils it: nothing is left then.
void FitToSecondEnd(FEATURE_CANDIDATE& c) {
  const MOD_FACE surface = c.secondEnd->get_part_face();
  // These ends were added to the shared faces already, so they have to leave both lists; otherwise
  // they would still get entries in the feature.
  for (AFR_FACE* end : c.end.take_if([&](const AFR_FACE* face) {
         return face != c.secondEnd && !face->get_part_face().geometry_is_same(surface);
       }))
    c.shared.remove(end);
  for (const AFR_FACE* wall : c.side) {
    if (c.info.subType != FEA_THROUGH || !is_adjacent_face(wall, c.secondEnd) ||
        get_edge_type_between(wall, c.secondEnd) == AFR_EDGE_CONVEX)
      continue;
    // The base and end lists keep their faces. With both chosen ends null, MarkEnd has nothing to
    // mark and lets the candidate pass.
    for (FaceList* faces : {&c.shared, &c.created, &c.side, &c.openSide}) faces->clear();
    c.firstEnd = c.secondEnd = nullptr;
    return;
  }
  // Looks at the ends that are left, so it has to run after the others were taken out.
  const auto isShort = [&](const AFR_FACE* wall) {
    for (const AFR_FACE* end : c.end)
      if (is_adjacent_face(wall, end)) return false;
    return true;
  };
  for (AFR_FACE* wall : c.side.take_if(isShort)) {
    if (wall->get_face_type() != AFR_FACE_WALL_TO_OPEN_SIDE) wall->set_face_type(AFR_FACE_OPEN_SIDE);
    c.openSide.add(wall);
  }
}

void choose_two_end_faces(FEATURE_CANDIDATE& c) {
  // With a single base no first end is chosen, and the base stays a through base.
  if (c.info.subType == FEA_THROUGH && c.base.size() >= 2) {
    c.firstEnd = SelectFirstEnd(c);
    c.firstEnd->set_face_type(AFR_FACE_FIRST_END);
  }
  if (c.end.size() < 2 && !IsVirtual(c.info.type)) return;
  c.secondEnd = select_second_end_face(c);
  if (!c.secondEnd) return;
  c.secondEnd->set_face_type(AFR_FACE_SECOND_END);
  if (c.end.size() >= 2 && IsVirtual(c.info.type)) FitToSecondEnd(c);
}

}  // namespace

void distribute_candidate_faces(FEATURE_CANDIDATE& c) {
  if (c.mode == BuildMode::unresolved) c.mode = resolve_build_mode(c);
  const bool mayShareBase = c.info.type == FEA_VIRTUAL_SLOT || c.info.type == FEA_VIRTUAL_CORNER_SLOT;
  for (AFR_FACE* base : c.base) {
    // A shared base keeps the type it came with, since fir_end_feaface looks for just that among
    // the shared faces.
    if (mayShareBase && base->get_face_type() == AFR_FACE_SHARED_BASE) {
      c.shared.add(base);
    } else if (c.info.subType == FEA_THROUGH) {
      c.shared.add(base);
      base->set_face_type(AFR_FACE_THROUGH_BASE);
    } else {
      c.created.push(base);
      base->set_face_type(AFR_FACE_CLUE);
    }
  }
  for (AFR_FACE* end : c.end) {
    // Created ends keep their type too: MarkEnd passes over them by it, as they have no shared
    // entry.
    const bool hangsOver = c.info.type == FEA_VIRTUAL_HOLE && end->get_face_type() == AFR_FACE_CREATED_END;
    if (hangsOver || c.info.subType == FEA_DOUBLE_BLIND) {
      c.created.push(end);
    } else {
      c.shared.add(end);
      end->set_face_type(AFR_FACE_END);
    }
  }
  for (AFR_FACE* wall : c.side) {
    c.created.push(wall);
    wall->set_face_type(AFR_FACE_SIMPLE);
  }
  for (AFR_FACE* openSide : c.openSide) {
    c.shared.add(openSide);
    if (openSide->get_face_type() != AFR_FACE_WALL_TO_OPEN_SIDE) openSide->set_face_type(AFR_FACE_OPEN_SIDE);
  }
  // Has to come last: it picks from the filled lists and replaces types that were set above.
  if (c.mode == BuildMode::twoEnds) choose_two_end_faces(c);
}

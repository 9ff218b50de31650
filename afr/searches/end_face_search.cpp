/*
 * Looks past the walls of a planar floor for the parallel faces that close the feature. Run goes
 * round the floor's border, crosses each wall and sorts the faces behind it into m_across and
 * m_along. The nearest parallel faces of m_across become the ends, and they stand only if neither
 * m_along nor the obstacles met on the way come before them. The steps fill these member lists in
 * turn, so an object is good for one Run.
 */
#include "afr/searches/end_face_search.h"

#include <cmath>
#include <optional>

#include "afr/adjacency.h"
#include "afr/model/walk.h"
#include "topology/coedges.h"

namespace {

struct Plane {
  FRPosition root;
  FRUnitVector normal;
};

std::optional<Plane> PlaneOf(const MOD_FACE& face) {
  const FRUnitVector normal = face.planar_normal();
  if (normal == FRNullVector) return std::nullopt;
  return Plane{face.get_point_on_face(), normal};
}

class EndFaceSearch {
 public:
  // Empty surroundings leave m_plane unset just as a curved floor does, and Run then finds
  // nothing.
  EndFaceSearch(const AFR_FACE* floor, const FaceList& around, bool isProtrusion)
      : m_floor(floor),
        m_around(around),
        m_plane(around.empty() ? std::nullopt : PlaneOf(floor->get_part_face())),
        m_isProtrusion(isProtrusion),
        m_mayHangOver(isProtrusion && afr_controls::m_bVBHPOverhangFeatureTypePreference) {}

  EndFaces Run(const FaceList& openSides) {
    EndFaces found;
    if (!m_plane || !collect_faces_beyond_walls(openSides)) return found;
    found.numAcrossWalls = m_across.size();
    // On failure nearest stays empty, though m_ends may be filled. The count above is taken before
    // this choice, so it includes faces that turn out to be obstacles.
    if (select_end_faces()) found.nearest = m_ends;
    found.overhanging = m_overhanging;
    return found;
  }

 private:
  /// How far the point lies on the feature's side of a plane.
  double Height(const FRPosition& point, const Plane& over) const {
    // A protrusion's end 5 below the floor plane gives -5 and so height 5; both kinds can then
    // look for the smallest positive height.
    const double height = (point - over.root) % over.normal;
    return m_isProtrusion ? -height : height;
  }

  bool IsOverFloor(const FRPosition& point) const {
    return m_floor->get_part_face().isOnFace(point.project_on_plane(m_plane->root, m_plane->normal));
  }

  bool is_shadow_on_base_face(const AFR_COEDGE* coedge) const {
    const MOD_COEDGE part = coedge->get_part_coedge();
    if (IsOverFloor(part.mid_pos())) return true;
    constexpr int kSteps = 10;
    double start = 0, end = 0;
    part.start_end_params_pos(start, end);
    // The middle was tried already; these are the nine inner tenths, for parameters from 0 to 20
    // the values 2, 4 and so on to 18. The end points aren't tried.
    for (int i = 1; i < kSteps; ++i) {
      FRPosition point;
      FRUnitVector tangent;
      if (part.extract_info(start + i * (end - start) / kSteps, point, tangent) && IsOverFloor(point)) return true;
    }
    return false;
  }

  /// Sorts the faces across the other edges of each wall by whether the wall turns the same way
  /// there as at the floor, and keeps those that lie over the floor.
  bool collect_faces_beyond_walls(const FaceList& openSides) {
    const std::vector<AFR_COEDGE*> border = RingThroughFillets(m_floor->loop());
    for (const AFR_COEDGE* coedge : border) {
      if (openSides.has(coedge->get_nonfillet_neighbour())) continue;
      AFR_COEDGE* rim = coedge->get_nonfillet_partner();
      if (!rim) return false;
      for (AFR_COEDGE* edge : RingThroughFillets(rim->get_afrloop())) {
        AFR_FACE* beyond = edge->get_nonfillet_neighbour();
        if (!beyond) return false;
        if (beyond == m_floor || m_around.has(beyond)) continue;
        (edge->get_fillet_edge_type() == rim->get_fillet_edge_type() ? m_along : m_across).add(beyond);
      }
    }
    // This goes first because keep_same_kind_face asks what is left in m_across: a face dropped
    // here may still be kept in m_along.
    m_across = m_across.take_if([this](const AFR_FACE* face) { return keep_other_kind_face(face); });
    m_along = m_along.take_if([this](const AFR_FACE* face) { return keep_same_kind_face(face); });
    return !border.empty();
  }

  bool keep_other_kind_face(const AFR_FACE* face) const {
    const FaceList met =
        FacesBeyondFillets(face, Around::all_loops).take_if([this](const AFR_FACE* f) { return m_around.has(f); });
    // A face that meets two or more of the surroundings is kept as it is; with just one, their
    // common edge has to lie over the floor.
    if (met.size() != 1) return !met.empty();
    const AFR_COEDGE* common = get_adjacency_coedge(face, met[0]);
    return common && is_shadow_on_base_face(common);
  }

  bool keep_same_kind_face(const AFR_FACE* face) const {
    if (m_across.has(face)) return false;
    bool isKept = false;
    for (const AFR_LOOP* loop = face->loop(); loop; loop = loop->next()) {
      isKept = true;
      for (const AFR_COEDGE* coedge : RingThroughFillets(loop)) {
        if (m_around.has(coedge->get_nonfillet_neighbour())) continue;
        if (is_shadow_on_base_face(coedge)) return true;
        isKept = false;
      }
    }
    return isKept;
  }

  bool select_end_faces() {
    FaceList obstacles;
    double nearest = 0.0;
    for (AFR_FACE* face : m_across) {
      const std::optional<Plane> plane = PlaneOf(face->get_part_face());
      if (!plane) {
        if (face_stays_outside_feature(face->get_part_face(), m_floor->get_part_face())) obstacles.push(face);
        continue;
      }
      const double height = Height(plane->root, *m_plane);
      if (height <= FR_RESABS) continue;
      if (plane->normal % m_plane->normal < -FR_RESABS || !parallel(plane->normal, m_plane->normal)) {
        obstacles.push(face);
        continue;
      }
      // Heights 5, 3, 3 give first the face at 5, then the one at 3 in its place, then both at 3.
      // A face farther away is passed over.
      if (m_ends.empty() || height < nearest - FR_RESABS) {
        m_ends = {face};
        nearest = height;
      } else if (height <= nearest + FR_RESABS) {
        m_ends.push(face);
      }
    }
    // check_faces_beyond_end_faces reads m_ends[0], so the test for an empty list has to come
    // first.
    return !m_ends.empty() && check_faces_beyond_end_faces(m_along) && check_faces_beyond_end_faces(obstacles);
  }

  bool check_faces_beyond_end_faces(const FaceList& faces) {
    const MOD_FACE end = m_ends[0]->get_part_face();
    const std::optional<Plane> endPlane = PlaneOf(end);
    if (!endPlane) return false;
    for (AFR_FACE* face : faces) {
      const std::optional<Plane> plane = PlaneOf(face->get_part_face());
      if (!plane || !parallel(plane->normal, endPlane->normal)) {
        if (!face_stays_outside_feature(face->get_part_face(), end)) return false;
        continue;
      }
      // With the end at 10, a parallel face at 8 gives -2 and comes between, so there is no end at
      // all; one at 12 is out of the way, and one at 10 passes only for a protrusion that may hang
      // over.
      const double height = Height(plane->root, *endPlane);
      if (height < -FR_RESABS) return false;
      if (height > FR_RESABS) continue;
      if (!m_mayHangOver) return false;
      m_overhanging.push(face);
    }
    return true;
  }

  /// Whether no point of the face's border lies both over the floor and on the feature's side of
  /// the reference.
  bool face_stays_outside_feature(const MOD_FACE& face, const MOD_FACE& reference) const {
    for (const MOD_COEDGE& coedge : CoedgesOf(face)) {
      // The end point is left out because the next coedge of the loop starts there.
      for (const FRPosition& point : {coedge.start_pos(), coedge.mid_pos()}) {
        const FRPosition closest = reference.get_closest_point(point);
        if (Height(point, {closest, reference.normal(closest)}) < -FR_RESABS && IsOverFloor(point)) return false;
      }
    }
    return true;
  }

  const AFR_FACE* m_floor;
  // Refers to the caller's list, which has to outlive the search.
  const FaceList& m_around;
  const std::optional<Plane> m_plane;
  const bool m_isProtrusion;
  const bool m_mayHangOver;
  FaceList m_across;  // where a wall turns the other way than at the floor
  FaceList m_along;   // where it turns the same way
  FaceList m_ends;
  FaceList m_overhanging;
};

}  // namespace

EndFaces find_blind_hole_end_faces(const AFR_FACE* floor, const FaceList& around, bool isProtrusion) {
  // With no open sides, every edge of the floor's border counts as leading to a wall.
  return EndFaceSearch(floor, around, isProtrusion).Run({});
}

FaceList find_virtual_feature_end_faces(const AFR_FACE* floor, const FaceList& around, const FaceList& openSides) {
  return EndFaceSearch(floor, around, false).Run(openSides).nearest;
}

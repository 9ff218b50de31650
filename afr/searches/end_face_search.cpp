#include "afr/searches/end_face_search.h"

#include <cmath>
#include <optional>

#include "afr/adjacency.h"
#include "afr/model/walk.h"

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
  EndFaceSearch(const AFR_FACE* floor, const FaceList& around, bool is_protrusion)
      : floor_(floor),
        around_(around),
        plane_(around.empty() ? std::nullopt : PlaneOf(floor->get_part_face())),
        is_protrusion_(is_protrusion),
        may_hang_over_(is_protrusion && afr_controls::m_bVBHPOverhangFeatureTypePreference) {}

  EndFaces Run(const FaceList& open_sides) {
    EndFaces found;
    if (!plane_ || !collect_faces_beyond_walls(open_sides)) return found;
    found.num_across_walls = across_.size();
    if (select_end_faces()) found.nearest = ends_;
    found.overhanging = overhanging_;
    return found;
  }

 private:
  /// How far the point lies on the feature's side of a plane.
  double Height(const FRPosition& point, const Plane& over) const {
    const double height = (point - over.root) % over.normal;
    return is_protrusion_ ? -height : height;
  }

  bool IsOverFloor(const FRPosition& point) const {
    return floor_->get_part_face().isOnFace(point.project_on_plane(plane_->root, plane_->normal));
  }

  bool is_shadow_on_base_face(const AFR_COEDGE* coedge) const {
    const MOD_COEDGE part = coedge->get_part_coedge();
    if (IsOverFloor(part.mid_pos())) return true;
    constexpr int kSteps = 10;
    double start = 0, end = 0;
    part.start_end_params_pos(start, end);
    for (int i = 1; i < kSteps; ++i) {
      FRPosition point;
      FRUnitVector tangent;
      if (part.extract_info(start + i * (end - start) / kSteps, point, tangent) && IsOverFloor(point)) return true;
    }
    return false;
  }

  /// Sorts the faces across the other edges of each wall by whether the wall turns the same way
  /// there as at the floor, and keeps those that lie over the floor.
  bool collect_faces_beyond_walls(const FaceList& open_sides) {
    const std::vector<AFR_COEDGE*> border = RingThroughFillets(floor_->loop());
    for (const AFR_COEDGE* coedge : border) {
      if (open_sides.has(coedge->get_nonfillet_neighbour())) continue;
      AFR_COEDGE* rim = coedge->get_nonfillet_partner();
      if (!rim) return false;
      for (AFR_COEDGE* edge : RingThroughFillets(rim->get_afrloop())) {
        AFR_FACE* beyond = edge->get_nonfillet_neighbour();
        if (!beyond) return false;
        if (beyond == floor_ || around_.has(beyond)) continue;
        (edge->get_fillet_edge_type() == rim->get_fillet_edge_type() ? along_ : across_).add(beyond);
      }
    }
    across_ = across_.take_if([this](const AFR_FACE* face) { return keep_other_kind_face(face); });
    along_ = along_.take_if([this](const AFR_FACE* face) { return keep_same_kind_face(face); });
    return !border.empty();
  }

  bool keep_other_kind_face(const AFR_FACE* face) const {
    const FaceList met =
        FacesBeyondFillets(face, Around::all_loops).take_if([this](const AFR_FACE* f) { return around_.has(f); });
    if (met.size() != 1) return !met.empty();
    const AFR_COEDGE* common = get_adjacency_coedge(face, met[0]);
    return common && is_shadow_on_base_face(common);
  }

  bool keep_same_kind_face(const AFR_FACE* face) const {
    if (across_.has(face)) return false;
    bool is_kept = false;
    for (const AFR_LOOP* loop = face->loop(); loop; loop = loop->next()) {
      is_kept = true;
      for (const AFR_COEDGE* coedge : RingThroughFillets(loop)) {
        if (around_.has(coedge->get_nonfillet_neighbour())) continue;
        if (is_shadow_on_base_face(coedge)) return true;
        is_kept = false;
      }
    }
    return is_kept;
  }

  bool select_end_faces() {
    FaceList obstacles;
    double nearest = 0.0;
    for (AFR_FACE* face : across_) {
      const std::optional<Plane> plane = PlaneOf(face->get_part_face());
      if (!plane) {
        if (face_stays_outside_feature(face->get_part_face(), floor_->get_part_face())) obstacles.push(face);
        continue;
      }
      const double height = Height(plane->root, *plane_);
      if (height <= FR_RESABS) continue;
      if (plane->normal % plane_->normal < -FR_RESABS || !parallel(plane->normal, plane_->normal)) {
        obstacles.push(face);
        continue;
      }
      if (ends_.empty() || height < nearest - FR_RESABS) {
        ends_ = {face};
        nearest = height;
      } else if (height <= nearest + FR_RESABS) {
        ends_.push(face);
      }
    }
    return !ends_.empty() && check_faces_beyond_end_faces(along_) && check_faces_beyond_end_faces(obstacles);
  }

  bool check_faces_beyond_end_faces(const FaceList& faces) {
    const MOD_FACE end = ends_[0]->get_part_face();
    const std::optional<Plane> end_plane = PlaneOf(end);
    if (!end_plane) return false;
    for (AFR_FACE* face : faces) {
      const std::optional<Plane> plane = PlaneOf(face->get_part_face());
      if (!plane || !parallel(plane->normal, end_plane->normal)) {
        if (!face_stays_outside_feature(face->get_part_face(), end)) return false;
        continue;
      }
      const double height = Height(plane->root, *end_plane);
      if (height < -FR_RESABS) return false;
      if (height > FR_RESABS) continue;
      if (!may_hang_over_) return false;
      overhanging_.push(face);
    }
    return true;
  }

  /// Whether no point of the face's border lies both over the floor and on the feature's side of
  /// the reference.
  bool face_stays_outside_feature(const MOD_FACE& face, const MOD_FACE& reference) const {
    MODENT_LIST coedges;
    face.GetAllCoedges(coedges);
    for (int i = 0; i < coedges.num_ents(); ++i) {
      const MOD_COEDGE coedge(coedges[i]);
      for (const FRPosition& point : {coedge.start_pos(), coedge.mid_pos()}) {
        const FRPosition closest = reference.get_closest_point(point);
        if (Height(point, {closest, reference.normal(closest)}) < -FR_RESABS && IsOverFloor(point)) return false;
      }
    }
    return true;
  }

  const AFR_FACE* floor_;
  const FaceList& around_;
  const std::optional<Plane> plane_;
  const bool is_protrusion_;
  const bool may_hang_over_;
  FaceList across_;  // where a wall turns the other way than at the floor
  FaceList along_;   // where it turns the same way
  FaceList ends_;
  FaceList overhanging_;
};

}  // namespace

EndFaces find_blind_hole_end_faces(const AFR_FACE* floor, const FaceList& around, bool is_protrusion) {
  return EndFaceSearch(floor, around, is_protrusion).Run({});
}

FaceList find_virtual_feature_end_faces(const AFR_FACE* floor, const FaceList& around, const FaceList& open_sides) {
  return EndFaceSearch(floor, around, false).Run(open_sides).nearest;
}

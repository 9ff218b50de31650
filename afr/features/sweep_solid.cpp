#include <algorithm>
#include <cmath>

#include "afr/adjacency.h"
#include "afr/features/open_side.h"
#include "afr/features/solid_creator.h"
#include "afr/part_links.h"
#include "modeler/faces/faces_near.h"
#include "modeler/intersections/winding.h"

namespace {

/// Where the outline of the volume starts on the first end.
MOD_COEDGE FindOutline(const ATOMIC_FORM_FEATURE& feature, const MOD_FACE& end) {
  if (feature.get_feature_sub_type() != FEA_THROUGH) return end.loop().start();
  MOD_COEDGE outline;
  const FEA_FACE* side = feature.get_feature_type() == FEA_VIRTUAL_HOLE ? feature.shared_face() : nullptr;
  while (side && side->type != AFR_FACE_OPEN_SIDE) side = side->next;
  if (side) outline = end.find_common_coedge(side->face);
  return outline.isNULL() && feature.created_face() ? end.find_common_coedge(feature.created_face()->face) : outline;
}

/// How far the walls lean out of the sweep, from their angle to the end.
double Draft(const ATOMIC_FORM_FEATURE& feature) {
  double angle = feature.get_sweep_angle();
  if (angle > FR_PI + FR_RESABS) angle -= FR_PI;
  const double draft = angle - FR_PI_by_2;
  if (std::abs(draft) < FR_RESABS) return 0.0;
  return feature.get_volume_type() == FEA_PROTRUSION ? -draft : draft;
}

/// A pin that stands in a pocket, or a hole drilled into a boss: what is swept runs through it.
bool HoldsAnother(const MOD_FACE& end, VOLUME_TYPE volume) {
  const ANGLE_TYPE foreign = volume == FEA_DEPRESSION ? AFR_EDGE_NOT_CONVEX : AFR_EDGE_CONVEX;
  MODENT_LIST loops;
  end.all_loops(loops);
  return std::any_of(loops.begin(), loops.end(), [&](const MOD_LOOP& loop) {
    return !loop.external() && compute_edge_angle_type(loop.start(), nullptr) == foreign;
  });
}

/// A hole that comes from below ends inside a boss, and its faces with it.
bool HoldsHollow(const MOD_BODY& boss, const MOD_BODY& body) {
  MODENT_LIST near;
  FacesNear(body, boss.get_box(), near);
  return std::any_of(near.begin(), near.end(),
                     [&](const MOD_FACE& face) { return IsInside(boss, face.get_point_on_face()) == true; });
}

std::vector<MOD_FACE> FacesOn(const MOD_FACE& surface, const MODENT_LIST& faces) {
  std::vector<MOD_FACE> found;
  for (const MOD_FACE face : faces)
    if (surface.geometry_is_same(face)) found.emplace_back(face);
  return found;
}

bool HoldsEdgeOf(const MOD_FACE& face, const MOD_FACE& other) {
  MODENT_LIST edges;
  other.all_edges(edges);
  for (const MOD_EDGE edge : edges)
    if (face.isOnFace(edge.mid_pos())) return true;
  return false;
}

/// The solid's faces that lie on the feature's face; if none does, those that touch it.
std::vector<MOD_FACE> FacesWithin(FEA_FACE& face, const std::vector<MOD_FACE>& onSurface) {
  std::vector<MOD_FACE> found;
  for (const MOD_FACE& other : onSurface)
    if (face.face.isOnFace(other.get_point_on_face())) found.push_back(other);
  if (!found.empty()) {
    if (IsOpenSide(face)) face.type = AFR_FACE_WALL_TO_OPEN_SIDE;
    return found;
  }
  for (const MOD_FACE& other : onSurface)
    if (HoldsEdgeOf(face.face, other)) found.push_back(other);
  return found;
}

/// Pairs the faces of a list with the solid's. A face that several of these lie on gets an entry
/// for each, which `add` makes.
template <class Add>
void Pair(FEA_FACE* list, const MODENT_LIST& solidFaces, const Add& add) {
  std::vector<std::pair<const FEA_FACE*, MOD_FACE>> further;
  for (FEA_FACE* face = list; face; face = face->next) {
    const std::vector<MOD_FACE> onSurface = FacesOn(face->face, solidFaces);
    if (onSurface.empty()) continue;
    const std::vector<MOD_FACE> within = FacesWithin(*face, onSurface);
    face->second_face = within.empty() ? onSurface.front() : within.front();
    for (std::size_t i = 1; i < within.size(); ++i) further.emplace_back(face, within[i]);
  }
  for (const auto& [face, second_face] : further) add(face->face, second_face, face->type);
}

}  // namespace

void LeaveRoom(MOD_BODY& solid, const MOD_BODY& body, VOLUME_TYPE volume) {
  MOD_BODY others = body.copy();
  lnk_cleanup_partlink_attribs(others);
  if (volume == FEA_PROTRUSION) {
    MOD_BODY voids = solid.copy();
    if (!voids.subtract(others)) others.delete_body();
    others = voids;
  }
  if (!solid.subtract(others)) others.delete_body();
}

MOD_BODY SWEEP_SOLID_CREATOR::Create() {
  const MOD_FACE *first = m_feature.fir_end_face(), *second = m_feature.sec_end_face();
  const MOD_COEDGE outline = first && second ? FindOutline(m_feature, *first) : MOD_COEDGE();
  if (outline.isNULL()) return {};
  const FRUnitVector normal = first->planar_normal();
  const double height = (second->loop().start().start_pos() - outline.start_pos()) % normal;
  MOD_BODY solid = outline.loop().sweep(normal * height, Draft(m_feature), m_caps);
  const VOLUME_TYPE volume = m_feature.get_volume_type();
  if (solid.isNULL()) return solid;
  if (HoldsAnother(*first, volume) || (volume == FEA_PROTRUSION && HoldsHollow(solid, first->body())))
    LeaveRoom(solid, first->body(), volume);
  return solid;
}

bool SWEEP_SOLID_CREATOR::Validate(const MOD_BODY& solid) {
  MODENT_LIST faces;
  solid.all_faces(faces);
  Pair(m_feature.shared_face(), faces, [this](const MOD_FACE& face, const MOD_FACE& second, AFR_FACE_TYPE type) {
    m_feature.add_to_shf_list(face, second, type);
  });
  Pair(m_feature.created_face(), faces, [this](const MOD_FACE& face, const MOD_FACE& second, AFR_FACE_TYPE type) {
    m_feature.add_to_crf_list(face, second, type);
  });
  const struct {
    FEA_FACE* end;
    const MOD_FACE& cap;
  } ends[] = {{m_feature.fir_end_feaface(), m_caps[1]}, {m_feature.sec_end_feaface(), m_caps[0]}};
  for (const auto& pair : ends)
    if (pair.end && pair.end->second_face.isNULL()) pair.end->second_face = pair.cap;
  return HaveSolidFaces(m_feature);
}

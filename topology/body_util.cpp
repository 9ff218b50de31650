/*
 * Answers three questions about bodies: whether one lies within another, whether a body is a prism
 * between two flat caps, and whether edges, coedges or faces involve a non-manifold edge.
 * Containment tries a cheap comparison first and unites copies only if that does not settle it.
 * The prism search pairs opposite caps that share their side faces and keeps the pair with the
 * largest area.
 */
#include "fr/topology/body_util.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "foundation/entity_lists.h"
#include "fr/topology/face_util.h"
#include "topology/body_volume.h"

namespace {

double VolumeOf(const MOD_BODY& body) {
  double volume = 0.0;
  body.get_mass_properties(nullptr, &volume);
  return volume;
}

/// Whether a point of each face and the middle of each edge lie on the other body.
bool LiesOnFacesOf(const MOD_BODY& body, const MOD_BODY& other) {
  MODENT_LIST faces, edges, around;
  body.all_faces(faces);
  body.all_edges(edges);
  other.all_faces(around);
  std::vector<FRPosition> points;
  for (const MOD_FACE face : faces) points.push_back(face.get_point_on_face());
  for (const MOD_EDGE edge : edges) points.push_back(edge.mid_pos());
  // A point may lie on any of the faces, but no point may miss them all. This looks one way only,
  // so the caller asks again with the bodies exchanged.
  return std::all_of(points.begin(), points.end(), [&](const FRPosition& point) {
    return std::any_of(around.begin(), around.end(), [&](const MOD_FACE& face) { return face.isOnFace(point); });
  });
}

/// Both caps border the same faces, none of which has an opening.
int ShareTheirSides(const MOD_FACE& cap, const MOD_FACE& other) {
  MODENT_LIST sides, otherSides;
  cap.get_adjacent_faces(sides);
  other.get_adjacent_faces(otherSides);
  // With equal counts, finding each side among the others is enough to show that the two sets
  // match.
  if (sides.num_ents() != otherSides.num_ents()) return 0;
  for (const MOD_FACE face : sides) {
    if (!otherSides.find(face) || face.num_internal_loops()) return 0;
  }
  return 1;
}

// Opposite unit normals have a product of -1. The cheap tests come first, so that adjacent faces
// are collected only for likely pairs.
int IsOppositeCap(const MOD_FACE& cap, const MOD_FACE& other) {
  return other.is_planar() && cap.planar_normal() % other.planar_normal() <= -1 + FR_RESABS &&
         other.num_edges() == cap.num_edges() && ShareTheirSides(cap, other);
}

// Any vertex of each cap will do, since only the part of the distance along the normal counts. A
// start at z = 0 facing down and an end at z = 10 give direction +z and depth -10 * -1 = 10. Caps
// that face each other give a negative depth.
FRExtrudeParams Prism(const MOD_FACE& start, const MOD_FACE& end) {
  const FRVector across = start.loop().start().start_pos() - end.loop().start().start_pos();
  return {-start.planar_normal(), across % start.planar_normal(), start, end};
}

}  // namespace

/// A union of two equal bodies takes minutes, and fails, when their faces are free-form.
int FRBodyUtil::IsBody1ContainedInBody2(const MOD_BODY& body1, const MOD_BODY& body2) {
  constexpr double kSameVolume = 1e-5;  // as well as free-form solids are measured
  const double alone = VolumeOf(body2);
  // Equal volume alone says nothing about place or shape, so the faces and edges must also
  // coincide in both directions.
  if (std::fabs(VolumeOf(body1) / alone - 1) < kSameVolume && LiesOnFacesOf(body1, body2) &&
      LiesOnFacesOf(body2, body1))
    return 1;
  MOD_BODY together = body2.copy(), tool = body1.copy();
  const int united = together.unite(tool);
  // If body1 lies inside, the union adds nothing and the ratio is 1; a part of 1 sticking out of a
  // body of 100 gives 1.01. A failed union counts as 0 and so as not contained.
  const double ratio = united ? VolumeOf(together) / alone : 0.0;
  together.delete_body();
  if (!united) tool.delete_body();
  return std::fabs(ratio - 1) < FR_RESABS;
}

// Leaves params untouched unless it returns 1.
int FRBodyUtil::IsExtrude(const MOD_BODY& body, FRExtrudeParams& params) {
  MODENT_LIST faces;
  body.all_faces(faces);
  const int count = faces.num_ents();
  std::vector<bool> paired(static_cast<std::size_t>(count));
  FRExtrudeParams best;
  double largest = -1.0;
  for (int i = 0; i < count; ++i) {
    const MOD_FACE cap = faces[i];
    // One side face stands on each edge of a cap, so few faces of a large body come further.
    if (paired[i] || !cap.is_planar() || cap.num_edges() + 2 != count) continue;
    // Earlier faces have already had their turn as the first cap, so the search for a partner
    // starts after this one.
    int end = i + 1;
    while (end < count && (paired[end] || !IsOppositeCap(cap, faces[end]))) ++end;
    if (end == count || !FRFaceUtil::AreAllSideFacesVertical(cap)) continue;
    paired[end] = true;
    const double area = cap.area(0.001);
    // A block of 2 by 3 by 5 has three pairs of caps, with areas 6, 10 and 15; the last wins and
    // the depth is 2.
    if (IsLarger(area, largest)) best = Prism(cap, faces[end]), largest = area;
  }
  // The start face is still null if no pair was found. A negative depth means that the best caps
  // face each other across a gap rather than enclose material.
  if (best.start_face.isNULL() || best.depth < -FR_RESABS) return 0;
  params = best;
  return 1;
}

int FRNonManifoldUtil::IsNonManifoldEntityPresent(const AFREntList<FREDGE>& edges) {
  return std::any_of(edges.begin(), edges.end(), [](const MOD_EDGE& edge) { return edge.IsNonManifold(); });
}

int FRNonManifoldUtil::IsNonManifoldEntityPresent(const AFREntList<FRCOEDGE>& coedges) {
  return std::any_of(coedges.begin(), coedges.end(), [](const MOD_COEDGE& c) { return c.edge().IsNonManifold(); });
}

int FRNonManifoldUtil::IsNonManifoldEntityPresent(const AFREntList<FRFACE>& faces) {
  return IsNonManifoldEntityPresent(EntitiesOf(faces));
}

// An edge shared by two listed faces may be looked at twice, which does no harm as the first hit
// ends the search. An empty list gives 0.
int FRNonManifoldUtil::IsNonManifoldEntityPresent(const MODENT_LIST& faces) {
  for (const MOD_FACE face : faces) {
    MODENT_LIST edges;
    face.all_edges(edges);
    for (const MOD_EDGE edge : edges) {
      if (edge.IsNonManifold()) return 1;
    }
  }
  return 0;
}

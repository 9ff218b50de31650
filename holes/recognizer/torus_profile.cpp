/*
 * Makes a sheet from the first shell face, cuts it in two and reads the middle, end and centre of
 * the arc along the cut. The values are kept in m_profile, from which later calls are answered.
 * The sheet and its halves are temporary bodies and are deleted once they have been used.
 */
#include "fr/holes/feature.h"
#include "fr/topology.h"

// The section of a toroidal or spherical wall, worked out when it is first asked for: the
// wall is cut by a plane through its axis.

namespace {

struct SectionPlane {
  FRPosition point;
  FRUnitVector normal;
};

SectionPlane PlaneThroughAxis(const FRHoleFeature& feature, const FRHoleParam& param) {
  FRPosition reference = param.FirstEndMaxExtent();
  if (feature.GetEndCoedges2().Count() != 0)
    reference = MOD_COEDGE(feature.GetEndCoedges2()[0]).mid_pos();
  else if (feature.GetEndCoedges1().Count() != 0)
    reference = MOD_COEDGE(feature.GetEndCoedges1()[0]).mid_pos();
  const FRUnitVector axis = param.Axis();
  FRPosition point = param.FeatureUpperMaxExtent();
  // Null when the reference lies on the axis and so cannot fix the plane. The lower extent and the
  // second end are tried then.
  FRUnitVector outwards = normalise(reference - reference.project(point, axis));
  if (outwards.len() == 0) {
    point = param.FeatureLowerMaxExtent();
    outwards = normalise(param.SecondEndMaxExtent() - point);
  }
  // Square to both the axis and the outward direction, so the plane contains both.
  return {point, normalise(outwards * axis)};
}

/// The edge that both halves of the cut sheet share.
MOD_EDGE CommonEdge(const MOD_BODY& a, const MOD_BODY& b) {
  // The halves are bodies of their own, so the cut has an edge in each, and the two are matched by
  // their middles.
  MODENT_LIST ofA, ofB;
  a.all_edges(ofA);
  b.all_edges(ofB);
  for (const MOD_EDGE edge : ofA)
    for (const MOD_EDGE other : ofB)
      if (edge.mid_pos() == other.mid_pos()) return edge;
  return {};
}

void DeleteBodies(const MODENT_LIST& bodies) {
  for (MOD_BODY body : bodies) body.delete_body();
}

}  // namespace

const FRHoleTorusParam::TorusProfile& FRHoleTorusParam::Profile() {
  const FRPosition none;
  FRHoleFeature* feature = nullptr;
  GetFeature(feature);
  // A profile whose three points all still have their default value counts as unknown, so after a
  // cut without a result the next call tries again.
  const bool known = m_profile.centre != none || m_profile.end != none || m_profile.intermediate != none;
  if (known || !feature || feature->GetShellFaces().Count() == 0) return m_profile;

  MOD_BODY sheet = MOD_FACE(feature->GetShellFaces()[0]).make_sheet();
  if (sheet.isNULL()) return m_profile;
  const SectionPlane plane = PlaneThroughAxis(*feature, *this);
  MODENT_LIST front, back;
  sheet.section(plane.point, plane.normal, front, back);
  sheet.delete_body();
  const MOD_EDGE arc = CommonEdge(MOD_BODY(front[0]), MOD_BODY(back[0]));
  if (arc.data()) {
    FRPosition points[] = {arc.start_pos(), arc.mid_pos(), arc.end_pos()}, centre;
    FRVector spoke;
    FRUnitVector normal;
    m_profile.intermediate = points[1];
    m_profile.end = points[2];
    if (simArePointsCircular(points, 3, centre, spoke, normal)) m_profile.centre = centre;
  }
  DeleteBodies(front);
  DeleteBodies(back);
  return m_profile;
}

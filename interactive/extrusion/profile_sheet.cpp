#include "fr/topology.h"
#include "interactive/extrusion/extrusion.h"
#include "interactive/extrusion/extrusion_roles.h"

namespace {

bool IsSameCircle(const MOD_EDGE& a, const MOD_EDGE& b) {
  FRPosition centreA, centreB;
  FRUnitVector axisA, axisB;
  double radiusA = 0, radiusB = 0;
  return a.getAnalyticCircleParams(centreA, axisA, radiusA) && b.getAnalyticCircleParams(centreB, axisB, radiusB) &&
         centreA == centreB && parallel(axisA, axisB) != 0 && std::abs(radiusA - radiusB) < FR_KERN_RESABS;
}

/// The whole disc of the circle on which all edges lie; null when there is none.
MOD_BODY DiscAround(const MODENT_LIST& edges, const MOD_FACE& face) {
  const MOD_EDGE first(edges[0]);
  for (const MOD_EDGE edge : edges) {
    if (!IsSameCircle(first, edge)) return {};
  }
  FRPosition centre;
  FRUnitVector axis;
  double radius = 0;
  first.getAnalyticCircleParams(centre, axis, radius);
  MOD_BODY cylinder = mil_modeler->create_body_from_cyl(centre, axis, radius, 10 * radius);
  MODENT_LIST faces;
  cylinder.all_faces(faces);
  MOD_BODY disc;
  for (const MOD_FACE candidate : faces) {
    if (disc.isNULL() && candidate.geometry_is_same(face)) disc = candidate.make_sheet();
  }
  cylinder.delete_body();
  return disc;
}

}  // namespace

MOD_BODY CreateExtrusionProfileSheet(const ExtrusionWork& work, const MODENT_LIST& edges, const MOD_FACE& face) {
  MOD_BODY sheet;
  if (work.extendArcs) sheet = DiscAround(edges, face);
  return sheet.isNULL() ? mil_modeler->CreateProfileSheetBody(edges, nullptr, 0, face.planar_normal()) : sheet;
}

FROutcome SweepProfileSheet(ExtrusionWork& work, const ExtrusionProfile& profile, const FRVector& sweep, double draft,
                            const MOD_BODY& sheet) {
  work.StartAfresh();
  double components[3];
  sweep.get(components);
  work.feature.SetSweepDir(components);
  work.feature.SetDraftAngle(draft);
  work.feature.SetSheetBody(sheet);
  MOD_BODY solid;
  if (!sheet.Sweep(sweep, draft, solid)) return FRMsg::IFR_ERROR_sweep_failed;
  work.feature.SetSolid(solid);
  ClassifyExtrusionFaces(work, profile);
  return {};
}

#include "suppression/smart/coincidence.h"
#include "suppression/smart/extended_geometry.h"
#include "suppression/smart/opposite_search.h"

namespace {

double ParameterOf(const MOD_CURVE& curve, const FRPosition& point) {
  double t = 0;
  curve.GetParam(point, t);
  return t;
}

/// A trailing edge has no length yet; only its direction counts.
EdgeExtension CheckTrail(const FRExternalEdge& trail, const MOD_CURVE& curve, const FRPosition& point) {
  const FRPosition vertex = trail.GetVertex().get_point();
  if (IsClosed(curve) || Coincide(point, vertex)) return EdgeExtension::Ahead;
  FRUnitVector tangent;
  const double atPoint = ParameterOf(curve, point);
  curve.GetTangent(atPoint, tangent);
  const bool runsAlong = tangent % trail.coedge.end_dir() > 0;
  const bool liesAfter = atPoint - ParameterOf(curve, vertex) > FR_RESNOR;
  return liesAfter == runsAlong ? EdgeExtension::Ahead : EdgeExtension::Behind;
}

bool IsCornerAtStart(const MOD_COEDGE& coedge) {
  return coedge.owner_face_partner() != coedge.previous().owner_face_partner();
}

}  // namespace

EdgeExtension CheckEdgeExtension(const FRSmartRun& run, const FRExternalEdge& edge, const FRPosition& point) {
  const MOD_CURVE curve = GetExternalEdgeGeometry(run, edge).curve;
  if (edge.trailing) return CheckTrail(edge, curve, point);

  const FRPosition vertex = edge.GetVertex().get_point(), start = edge.coedge.start_pos();
  const bool atStart = Coincide(point, start), atVertex = Coincide(point, vertex);
  if (atStart && IsCornerAtStart(edge.coedge)) return EdgeExtension::Behind;
  bool within = !atVertex && edge.GetEdge().is_on_edge(point);
  if (!IsClosed(curve)) {
    const double tPoint = ParameterOf(curve, point), tVertex = ParameterOf(curve, vertex);
    const double tStart = ParameterOf(curve, start);
    if ((tStart - tPoint) * (tVertex - tStart) > FR_RESNOR && !atStart) return EdgeExtension::Behind;
    within |= (tVertex - tStart) * (tVertex - tPoint) > FR_RESNOR && !atVertex;
  }
  return within ? EdgeExtension::Within : EdgeExtension::Ahead;
}

int AreExternalEdgesCodefined(const FRSmartRun& run, const FRExternalEdge& a, const FRExternalEdge& b) {
  const auto onOneSurface = [](const FRExternalFace* one, const FRExternalFace* other) {
    return one && other && one->face.geometry_is_same(other->face);
  };
  if (!onOneSurface(a.left, b.right) || !onOneSurface(a.right, b.left)) return 0;
  return PassesThrough(GetExternalEdgeGeometry(run, a).curve, b.GetVertex().get_point(),
                       run.controls.PositionTolerance);
}

#include "suppression/smart/extended_geometry.h"

#include <optional>

#include "fr/topology.h"
#include "modeler/intersections/branch_through.h"
#include "suppression/smart/coincidence.h"

namespace {

/// The sense in which the edge runs along a new curve, so that it keeps its direction.
int SenseOn(const MOD_CURVE& curve, const MOD_EDGE& edge) {
  const FRPosition middle = edge.mid_pos();
  const auto tangentAtMiddle = [&](const MOD_CURVE& on) {
    double t = 0;
    FRUnitVector tangent;
    on.GetParam(middle, t);
    on.GetTangent(t, tangent);
    return tangent;
  };
  const bool sameWay = tangentAtMiddle(curve) % tangentAtMiddle(edge.geometry()) >= 0;
  return sameWay ? edge.sense() : !edge.sense();
}

struct ParameterLine {
  MOD_COEDGE coedge;
  MIL_PARAM_ENUM kind = MIL_PARAM_ENUM::constantU;
  double value = 0, across = 0;
};

std::optional<ParameterLine> ParameterLineAlong(const MOD_COEDGE& coedge) {
  ParameterLine line{coedge};
  if (coedge.owner_face().analytic_type() == mil_surf_type::plane) return {};
  if (!FRCoedgeUtil::CheckIsoParametericCoedge(coedge, line.value, line.kind, FR_KERN_RESABS)) return {};
  FRCoedgeCrvt curvature;
  FRCoedgeUtil::GetCoedgeCrvts(coedge, 0.5, &curvature);
  line.across = curvature.AcrossCurvature();
  return line;
}

/// Of two parameter lines along a smooth edge, the one on the more strongly curved face
/// comes first: the other face may continue in any direction there.
std::vector<ParameterLine> ParameterLinesAlong(const MOD_EDGE& edge) {
  const auto own = ParameterLineAlong(edge.coedge()), other = ParameterLineAlong(edge.coedge().partner());
  if (!own && !other) return {};
  if (!own || !other) return {own ? *own : *other};
  const bool ownFlat = std::abs(own->across) < FR_RESABS, otherFlat = std::abs(other->across) < FR_RESABS;
  if ((ownFlat && otherFlat) || own->across == other->across) return {};
  const bool ownFirst = ownFlat != otherFlat ? otherFlat : own->across > other->across;
  if (ownFirst) return {*own, *other};
  return {*other, *own};
}

std::optional<FREdgeCurve> ComputeIsoEdgeGeometry(const MOD_EDGE& edge, double tolerance) {
  for (const ParameterLine& line : ParameterLinesAlong(edge)) {
    const MOD_CURVE curve = line.coedge.owner_face().geometry().getConstParamCurve(line.kind, line.value);
    if (curve.isNULL()) continue;
    for (const FRPosition& point : {edge.mid_pos(), edge.end_pos(), edge.start_pos()})
      if (!PassesThrough(curve, point, tolerance)) return {};
    return FREdgeCurve{curve, SenseOn(curve, edge)};
  }
  return {};
}

/// As far as an edge has to run on to close the gap.
FRBox RegionOf(const FRSmartRun& run) {
  FRBox region = run.gap;
  region.expand((run.gap.high() - run.gap.low()).len());
  return region;
}

/// Where the faces' surfaces meet, on the branch that passes through the edge's middle.
std::optional<FREdgeCurve> ComputeIntersectedEdgeGeometry(const FRSmartRun& run, const MOD_EDGE& edge) {
  MOD_FACE first, second;
  edge.adjacent_faces(first, second);
  FRBox region = RegionOf(run), own;
  if (edge.GetBox(own)) region |= own;
  const MOD_CURVE branch = BranchThrough(first.geometry(), second.geometry(), edge.mid_pos(), region);
  if (!PassesThrough(branch, edge.mid_pos(), run.controls.PositionTolerance)) return {};
  return FREdgeCurve{branch, SenseOn(branch, edge)};
}

/// The edge's own curve as far as it goes, for want of a better one.
FREdgeCurve OwnCurveInFull(const MOD_EDGE& edge) {
  const MOD_CURVE curve = edge.geometry().copy();
  mil_modeler->SetMaxLimits(curve);
  return {curve, edge.sense()};
}

int ExtendBaseFaces(const FRSmartRun& run) {
  FRBox box = FRFaceUtil::GetUnionBox(run.baseFaces);
  box.expand(FR_RESABS);
  for (const MOD_FACE face : run.baseFaces) {
    const MOD_SURFACE surface = face.geometry();
    MOD_SURFACE extended;
    mil_modeler->CreateExtendedSurface(run.body, surface, box, extended);
    if (extended.isNULL() || extended == surface) continue;
    if (!MilSetGeometry::SetFaceGeometry(face, extended, face.sense())) return 0;
  }
  return 1;
}

}  // namespace

int ExtendSurfaces(FRSmartRun& run, FRLoopHole& hole) {
  if (!ExtendBaseFaces(run)) return 0;
  const double tolerance = run.controls.PositionTolerance;
  for (const auto& external : hole.edges) {
    if (external->IsDummy() || run.extendedEdges.Find(external->GetEdge())) continue;
    const MOD_EDGE edge = external->GetEdge();
    std::optional<FREdgeCurve> geometry;
    if (FREdgeUtil::IsSmooth(edge)) geometry = ComputeIsoEdgeGeometry(edge, tolerance);
    external->iso = geometry.has_value();
    if (!geometry) geometry = ComputeIntersectedEdgeGeometry(run, edge);
    run.extendedEdges.Add(edge, geometry ? *geometry : OwnCurveInFull(edge));
  }
  return 1;
}

FREdgeCurve GetExternalEdgeGeometry(const FRSmartRun& run, const MOD_EDGE& edge, bool trailing) {
  const FRExtendedEdges::Entry* const extended = trailing ? nullptr : run.extendedEdges.Find(edge);
  return extended ? extended->geometry : FREdgeCurve{edge.geometry(), edge.sense()};
}

int ComputeExtendedEdgeGeometry(const FRSmartRun& run, const MOD_EDGE& newEdge, const FRExternalEdge& continued,
                                const MOD_VERTEX& start, bool ahead) {
  const FREdgeCurve geometry = GetExternalEdgeGeometry(run, continued);
  const bool alongCurve = continued.coedge.sense() == geometry.sense;
  const bool startsAtVertex = newEdge.start_vertex() == start;
  const int sense = (alongCurve == startsAtVertex) == ahead;
  return MilSetGeometry::SetEdgeGeometry(newEdge, geometry.curve, sense);
}

void SetExternalEdgeGeometry(const FRSmartRun& run) {
  for (const auto& [edge, geometry] : run.extendedEdges)
    if (edge.is_live()) MilSetGeometry::SetEdgeGeometry(edge, geometry.curve, geometry.sense);
}

namespace {

/// Whether a line, circle or other curve lies on a face's surface.
bool LiesOnSurface(const MOD_CURVE& curve, const MOD_FACE& face, double tolerance) {
  FRInterval range;
  if (!curve.getInterval(range)) return false;
  for (const double part : {0.0, 0.3, 0.5, 1.0}) {
    FRPosition point;
    curve.eval_position(range.low() + part * range.length(), point);
    if (!POSEQ(face.geometry().GetClosestPoint(point), point, tolerance)) return false;
  }
  return true;
}

void AddSharedParameterLines(const MOD_FACE& face, const MOD_FACE& other, const FRPosition& point, double tolerance,
                             std::vector<MOD_CURVE>& shared) {
  double u = 0, v = 0;
  const MOD_SURFACE surface = face.geometry();
  if (!surface.param(point, u, v)) return;
  for (const MOD_CURVE& line : {surface.getConstParamCurve(MIL_PARAM_ENUM::constantU, u),
                                surface.getConstParamCurve(MIL_PARAM_ENUM::constantV, v)})
    if (!line.isNULL() && LiesOnSurface(line, other, tolerance)) shared.push_back(line);
}

}  // namespace

FRSharpCurves ComputeSharpEdgeGeometry(const FRSmartRun& run, const MOD_FACE& face1, const MOD_FACE& face2,
                                       const FRPosition& point) {
  const double tolerance = run.controls.PositionTolerance;
  FRSharpCurves found;
  if (parallel(face1.geometry().EvalNormalAtPos(point), face2.geometry().EvalNormalAtPos(point),
               run.controls.DirectionTolerance)) {
    AddSharedParameterLines(face1, face2, point, tolerance, found.curves);
    AddSharedParameterLines(face2, face1, point, tolerance, found.curves);
    found.iso = !found.curves.empty();
  }
  if (!found.iso) found.curves = BranchesNear(face1.geometry(), face2.geometry(), point, RegionOf(run));
  const auto missesPoint = [&](const MOD_CURVE& curve) { return !PassesThrough(curve, point, tolerance); };
  found.curves.erase(std::remove_if(found.curves.begin(), found.curves.end(), missesPoint), found.curves.end());
  return found;
}

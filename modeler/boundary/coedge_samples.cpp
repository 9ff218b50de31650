#include "modeler/boundary/coedge_samples.h"

#include <Geom_BSplineSurface.hxx>
#include <Geom_Plane.hxx>
#include <cmath>

#include "modeler/boundary/loop_trace.h"
#include "modeler/geometry/geometry.h"
#include "modeler/geometry/surface_evaluation.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

double StartParameter(const MDLCoEdge* coedge) {
  return coedge->along ? coedge->edge->t0 : coedge->edge->t1;
}
double EndParameter(const MDLCoEdge* coedge) {
  return coedge->along ? coedge->edge->t1 : coedge->edge->t0;
}

namespace {

FRPosition EndPoint(const MDLVertex* vertex, const MDLEdge* edge, double t) {
  if (vertex && vertex->placed) return vertex->point;
  return edge->curve ? FromOcct(edge->curve->geom->Value(t)) : FRPosition();
}

FRVector Chord(const MDLEdge* edge) {
  return EndPoint(edge->end, edge, edge->t1) - EndPoint(edge->start, edge, edge->t0);
}

}  // namespace

FRPosition PointAt(const MDLEdge* edge, double t) {
  if (edge->curve) return FromOcct(edge->curve->geom->Value(t));
  return interpolate(EndPoint(edge->start, edge, 0), EndPoint(edge->end, edge, 0), 0.5);
}

FRUnitVector TangentAt(const MDLCoEdge* coedge, double t) {
  const MDLEdge* edge = coedge->edge;
  if (!edge->curve) return normalise(coedge->along ? Chord(edge) : -Chord(edge));
  FRPosition point;
  FRUnitVector tangent;
  MOD_CURVE(edge->curve.get()).eval_position(t, point, &tangent);
  return coedge->along == edge->along ? tangent : -tangent;
}

namespace {

constexpr int kSteps = 8;          // from the middle to an end, to tell the period
constexpr double kInwards = 1e-3;  // of the range, where an end itself has no direction

/// Moves `uv` by whole periods next to `near`.
void Follow(const MDLSurface& surface, const double near[2], double uv[2]) {
  const double periods[] = {PeriodU(surface.geom), PeriodV(surface.geom)};
  for (int d : {0, 1})
    if (periods[d] != 0) uv[d] = near[d] + std::remainder(uv[d] - near[d], periods[d]);
}

/// One parameter of a pole runs round a point: there it is the limit along the coedge.
void LeavePole(const MDLCoEdge* coedge, double t, double uv[2]) {
  const MDLSurface& surface = *coedge->loop->face->surface;
  gp_Pnt point;
  gp_Vec du, dv;
  surface.geom->D1(uv[0], uv[1], point, du, dv);
  const bool pole[] = {du.Magnitude() < FR_KERN_RESABS, dv.Magnitude() < FR_KERN_RESABS};
  if (!pole[0] && !pole[1]) return;
  const double middle = (coedge->edge->t0 + coedge->edge->t1) / 2;
  double inside[2];
  if (!ParametersAt(coedge, t + kInwards * (middle - t), inside)) return;
  for (int d : {0, 1})
    if (pole[d]) uv[d] = inside[d];
}

}  // namespace

bool SurfaceParametersAt(const MDLCoEdge* coedge, double t, double& u, double& v) {
  const MDLFace* face = coedge->loop->face;
  if (!face->surface || !coedge->edge->curve) return false;
  const MDLSurface& surface = *face->surface;
  double at[2];
  if (!ParametersAt(coedge, t, at)) return false;
  const double periods[] = {PeriodU(surface.geom), PeriodV(surface.geom)};
  if (periods[0] != 0 || periods[1] != 0) {
    const double middle = (coedge->edge->t0 + coedge->edge->t1) / 2;
    double way[2];
    if (!ParametersAt(coedge, middle, way)) return false;
    way[0] = IntoPeriod(way[0], surface.window.u_range().low(), periods[0]);
    way[1] = IntoPeriod(way[1], surface.window.v_range().low(), periods[1]);
    const int steps = coedge->edge->curve->type == mil_curve_type::line ? 0 : kSteps;
    for (int i = 1; i < steps; ++i) {
      double next[2];
      if (!ParametersAt(coedge, middle + (t - middle) * i / steps, next)) continue;
      Follow(surface, way, next);
      way[0] = next[0], way[1] = next[1];
    }
    LeavePole(coedge, t, at);
    Follow(surface, way, at);
  }
  u = at[0], v = at[1];
  return true;
}

FRUnitVector NormalAt(const MDLCoEdge* coedge, double t) {
  const MDLFace* face = coedge->loop->face;
  if (!face->surface) return FRNullUnitVector;
  double uv[2] = {0, 0};
  const bool flat = face->surface->geom->IsKind(STANDARD_TYPE(Geom_Plane));
  if (!flat && (!coedge->edge->curve || !ParametersAt(coedge, t, uv))) return FRNullUnitVector;
  const gp_Vec normal = FirstOrder(*face->surface, uv[0], uv[1]).normal;
  const FRUnitVector own(normal.X(), normal.Y(), normal.Z());
  return face->along ? own : -own;
}

namespace {

/// A spline that was extended beyond its face runs straight on there, so that its curvature at the border is that of
/// either side.
void StepIntoFace(const MDLCoEdge* coedge, double t, double uv[2]) {
  constexpr double kStep = 1e-4;  // of the window
  const MDLSurface& surface = *coedge->loop->face->surface;
  if (!surface.geom->IsKind(STANDARD_TYPE(Geom_BSplineSurface))) return;
  const SurfaceJet jet = FirstOrder(surface, uv[0], uv[1]);
  const FRVector inwards = NormalAt(coedge, t) * TangentAt(coedge, t);
  const FRVector along[] = {FromOcct(jet.u), FromOcct(jet.v)};
  const double ranges[] = {surface.window.u_range().length(), surface.window.v_range().length()};
  const double skew = along[0] % along[1], size[] = {along[0] % along[0], along[1] % along[1]};
  const double area = size[0] * size[1] - skew * skew;
  if (area < FR_RESABS * size[0] * size[1]) return;
  double way[2];
  for (int d : {0, 1}) way[d] = (size[1 - d] * (inwards % along[d]) - skew * (inwards % along[1 - d])) / area;
  const double longest = std::max(std::abs(way[0]) / ranges[0], std::abs(way[1]) / ranges[1]);
  for (int d : {0, 1}) uv[d] += kStep * way[d] / longest;
}

}  // namespace

double CurvatureAt(const MDLCoEdge* coedge, double t, const FRUnitVector& direction) {
  const MDLFace* face = coedge->loop->face;
  double uv[2];
  if (!face->surface || !coedge->edge->curve || !ParametersAt(coedge, t, uv)) return 0;
  StepIntoFace(coedge, t, uv);
  const PrincipalCurvatures curvatures = CurvaturesOf(SecondOrder(*face->surface, uv[0], uv[1]));
  double sum = 0;
  for (int i : {0, 1}) {
    const double share = direction % curvatures.direction[i];
    sum += curvatures.curvature[i] * share * share;
  }
  return face->along ? sum : -sum;
}

double OffFace(const MDLCoEdge* coedge) {
  std::optional<double>& known = FactsOf(coedge).offFace;
  if (known) return *known;
  known = 0;
  const MDLFace* face = coedge->loop->face;
  const MDLEdge* edge = coedge->edge;
  for (const double part : {0.05, 0.3, 0.5, 0.7, 0.95}) {
    const double t = edge->t0 + part * (edge->t1 - edge->t0);
    double uv[2];
    if (!face->surface || !ParametersAt(coedge, t, uv)) break;
    known = std::max(*known, FromOcct(face->surface->geom->Value(uv[0], uv[1])).distance(PointAt(edge, t)));
  }
  return *known;
}

double OffFaces(const MDLEdge* edge) {
  double largest = 0;
  for (const MDLCoEdge* side : edge->coedges) largest = std::max(largest, OffFace(side));
  return largest;
}

const CoEdgeFacts::Sample& SampleAt(const MDLCoEdge* coedge, Place place) {
  CoEdgeFacts& facts = FactsOf(coedge);
  auto& sample = place == Place::start ? facts.start : place == Place::end ? facts.end : facts.middle;
  if (sample) return *sample;
  const MDLEdge* edge = coedge->edge;
  const double start = StartParameter(coedge), end = EndParameter(coedge);
  const double t = place == Place::start ? start : place == Place::end ? end : (start + end) / 2;
  const MDLVertex* first = coedge->along ? edge->start : edge->end;
  const MDLVertex* last = coedge->along ? edge->end : edge->start;
  sample = Guarded([&]() -> CoEdgeFacts::Sample {
    const FRPosition point = place == Place::middle  ? PointAt(edge, t)
                             : place == Place::start ? EndPoint(first, edge, t)
                                                     : EndPoint(last, edge, t);
    return {point, TangentAt(coedge, t), NormalAt(coedge, t)};
  });
  return *sample;
}

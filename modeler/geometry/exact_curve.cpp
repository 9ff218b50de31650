#include <GeomConvert.hxx>
#include <Geom_BSplineCurve.hxx>
#include <Geom_BezierCurve.hxx>
#include <Geom_Circle.hxx>
#include <Geom_Ellipse.hxx>
#include <Geom_Line.hxx>
#include <Geom_OffsetCurve.hxx>
#include <gp_Circ.hxx>
#include <math_Householder.hxx>

#include "modeler/geometry/geometry.h"
#include "modeler/geometry/nearest_on_curve.h"
#include "modeler/geometry/slivers.h"
#include "modeler/records/occt_values.h"
#include "values/point_sets.h"

// Lines, circles and ellipses written as splines become what they are, so that kinds,
// parameters and extension need no second, simplified reading.

namespace {

/// A short piece of any smooth curve lies within tolerance of some ellipse: one that turns
/// less than this has to lie on it.
constexpr double kTellingTurn = 0.5;
constexpr double kOnIt = 1e-9;
/// One that hardly bends at all fits conics of any size, even ones too large to reckon with: it stays as it is.
constexpr double kLeastTurn = 1e-3;

using Points = std::vector<FRPosition>;

/// Closed curves shift into their first period, since stored ranges may lie anywhere.
void ShiftIntoPeriod(const Handle(Geom_Curve) & geom, double& t0, double& t1, bool& changed) {
  const double period = Period(geom);
  if (period == 0) return;
  const double shift = period * std::floor((t0 - geom->FirstParameter()) / period + FR_RESNOR);
  if (shift == 0) return;
  t0 -= shift, t1 -= shift;
  changed = true;
}

/// A closed circle starts at its edge's vertex.
void StartAtVertex(CurveState& curve, double& t0, double& t1, bool& changed) {
  const auto circle = Handle(Geom_Circle)::DownCast(curve.geom);
  if (!circle || t0 == 0 || std::fabs(t1 - t0 - 2 * FR_PI) > FR_RESNOR) return;
  gp_Circ turned = circle->Circ();
  turned.Rotate(turned.Axis(), t0);
  curve.geom = new Geom_Circle(turned);
  t0 = 0, t1 = 2 * FR_PI;
  changed = true;
}

/// Enough to tell most splines from lines and conics: those of an intersection may have thousands of
/// pieces, where every point costs as much as there are pieces.
Points SomeAlong(const CurveState& curve, double t0, double t1) {
  constexpr int kParts = 16;
  Points points;
  for (int i = 0; i <= kParts; ++i) points.push_back(FromOcct(curve.geom->Value(t0 + (t1 - t0) * i / kParts)));
  return points;
}

/// Points along the stretch, more where a spline has more pieces.
Points Along(const CurveState& curve, double t0, double t1) {
  std::vector<double> stops{t0};
  SamplesOf(curve).Between(t0, t1, [&](double t, const CurveSamples::Sample&) { stops.push_back(t); });
  stops.push_back(t1);
  const int parts = std::max(2, static_cast<int>(16 / stops.size()));
  Points points;
  for (size_t i = 1; i < stops.size(); ++i)
    for (int k = 0; k < parts; ++k) {
      points.push_back(FromOcct(curve.geom->Value(stops[i - 1] + (stops[i] - stops[i - 1]) * k / parts)));
    }
  points.push_back(FromOcct(curve.geom->Value(t1)));
  return points;
}

/// Runs through the parameters of points on a closed conic, starting with the first one's.
/// False when they turn back, as then the curve is only drawn on the conic, or hardly turn.
template <class ParameterOf>
bool Unwrap(const Points& points, const ParameterOf& parameterOf, double& t0, double& t1) {
  t0 = t1 = parameterOf(points.front());
  for (size_t i = 1; i < points.size(); ++i) {
    const double step = std::remainder(parameterOf(points[i]) - t1, 2 * FR_PI);
    if (step <= 0) return false;
    t1 += step;
  }
  return t1 - t0 > kLeastTurn && t1 - t0 < 2 * FR_PI + FR_RESANG;
}

void CloseTurn(const Points& points, double t0, double& t1) {
  if (points.front() == points.back()) t1 = t0 + 2 * FR_PI;
}

Handle(Geom_Curve) AsLine(const Points& points, double& t0, double& t1) {
  const FRPosition &from = points.front(), &to = points.back();
  const FRUnitVector direction = normalise(to - from);
  if (direction.len() == 0) return nullptr;
  double reached = 0;
  for (const FRPosition& p : points) {
    const double t = (p - from) % direction;
    if (!p.is_on_line(direction, from, FR_KERN_RESABS) || t < reached - FR_KERN_RESABS) return nullptr;
    reached = t;
  }
  t0 = 0, t1 = from.distance(to);
  return new Geom_Line(ToPnt(from), ToDir(direction));
}

Handle(Geom_Curve) AsCircle(const Points& points, double& t0, double& t1) {
  FRPosition centre;
  FRVector out;
  FRUnitVector axis;
  if (!LieOnCircle(points.data(), static_cast<int>(points.size()), FR_KERN_RESABS, centre, out, axis)) return nullptr;
  const FRVector x = normalise(out), y = axis * x;
  const auto angle = [&](const FRPosition& p) { return std::atan2((p - centre) % y, (p - centre) % x); };
  if (!Unwrap(points, angle, t0, t1)) return nullptr;
  CloseTurn(points, t0, t1);
  return new Geom_Circle(gp_Ax2(ToPnt(centre), ToDir(axis), ToDir(normalise(x))), out.len());
}

/// The conic a(x^2 - y^2) + bxy + dx + ey + f = -y^2 of least squares: a form that every
/// ellipse has.
bool FitConic(const std::vector<std::pair<double, double>>& points, double conic[5]) {
  math_Matrix rows(1, static_cast<int>(points.size()), 1, 5);
  math_Vector right(1, rows.RowNumber());
  for (int i = 1; i <= rows.RowNumber(); ++i) {
    const auto [x, y] = points[i - 1];
    const double row[] = {x * x - y * y, x * y, x, y, 1};
    for (int k = 0; k < 5; ++k) rows(i, k + 1) = row[k];
    right(i) = -y * y;
  }
  const math_Householder solver(rows, right);
  if (!solver.IsDone()) return false;
  math_Vector solution(1, 5);
  solver.Value(solution);
  for (int k = 0; k < 5; ++k) conic[k] = solution(k + 1);
  return true;
}

Handle(Geom_Curve) AsEllipse(const Points& points, double& t0, double& t1) {
  const int n = static_cast<int>(points.size());
  FRUnitVector normal;
  if (n < 6 || !LieInPlane(points.data(), n, FR_KERN_RESABS, normal) || normal.len() == 0) return nullptr;

  // In the plane, in units of the curve's size.
  const FRPosition root = points[n / 3];
  double size = 0;
  for (const FRPosition& p : points) size = std::max(size, p.distance(root));
  const FRVector x = normalise(points.front() - root), y = normal * x;
  std::vector<std::pair<double, double>> flat;
  for (const FRPosition& p : points) flat.push_back({(p - root) % x / size, (p - root) % y / size});
  double conic[5];
  if (!FitConic(flat, conic)) return nullptr;
  const double a = conic[0], b = conic[1], c = 1 - conic[0], d = conic[2], e = conic[3], f = conic[4];
  const double determinant = 4 * a * c - b * b;
  if (determinant < FR_RESABS) return nullptr;  // a parabola or hyperbola

  const double u = (b * e - 2 * c * d) / determinant, v = (b * d - 2 * a * e) / determinant;
  const double level = -(f + (d * u + e * v) / 2);
  const double mean = (a + c) / 2, spread = std::hypot((a - c) / 2, b / 2);
  if (level <= 0 || mean <= spread) return nullptr;
  const double turn = std::atan2(b, a - c) / 2 + FR_PI_by_2;  // of the larger axis, where the form grows slowest
  const double major = size * std::sqrt(level / (mean - spread)), minor = size * std::sqrt(level / (mean + spread));

  const FRPosition centre = root + (x * u + y * v) * size;
  const FRVector along = x * std::cos(turn) + y * std::sin(turn), across = normal * along;
  const auto angle = [&](const FRPosition& p) {
    return std::atan2((p - centre) % across / minor, (p - centre) % along / major);
  };
  if (!Unwrap(points, angle, t0, t1)) return nullptr;
  const double tolerance = t1 - t0 < kTellingTurn ? kOnIt : FR_KERN_RESABS;
  for (const FRPosition& p : points) {
    const double t = angle(p);
    const FRPosition on = centre + along * (major * std::cos(t)) + across * (minor * std::sin(t));
    if (on.distance(p) >= tolerance) return nullptr;
  }
  CloseTurn(points, t0, t1);
  return new Geom_Ellipse(gp_Ax2(ToPnt(centre), ToDir(normal), ToDir(normalise(along))), major, minor);
}

}  // namespace

Handle(Geom_Curve) PeriodicIfClosed(const Handle(Geom_Curve) & geom) {
  const auto bounded = Handle(Geom_BoundedCurve)::DownCast(geom);
  if (!bounded || geom->IsPeriodic() || bounded->StartPoint().Distance(bounded->EndPoint()) >= FR_KERN_RESABS) {
    return geom;
  }
  const Handle(Geom_BSplineCurve) spline = geom->IsKind(STANDARD_TYPE(Geom_BezierCurve))
                                               ? GeomConvert::CurveToBSplineCurve(geom)
                                               : Handle(Geom_BSplineCurve)::DownCast(geom->Copy());
  if (spline.IsNull()) return geom;
  spline->SetPeriodic();
  return Handle(Geom_Curve)(spline);
}

CurveState ExactCurve(const Handle(Geom_Curve) & geom, double& t0, double& t1, bool& changed) {
  changed = false;
  CurveState curve = NaturalCurve(geom);
  if (curve.geom->IsKind(STANDARD_TYPE(Geom_BoundedCurve)) || curve.geom->IsKind(STANDARD_TYPE(Geom_OffsetCurve))) {
    const Points some = SomeAlong(curve, t0, t1);
    Points all;
    for (const auto as : {AsLine, AsCircle, AsEllipse}) {
      double from, to;
      if (as(some, from, to).IsNull()) continue;
      if (all.empty()) all = Along(curve, t0, t1);
      const Handle(Geom_Curve) exact = as(all, from, to);
      if (exact.IsNull()) continue;
      curve = NaturalCurve(exact);
      curve.isFitted = true;
      t0 = from, t1 = to;
      changed = true;
      break;
    }
    if (!changed) curve.geom = PeriodicIfClosed(WithoutSlivers(curve.geom));
  }
  ShiftIntoPeriod(curve.geom, t0, t1, changed);
  StartAtVertex(curve, t0, t1, changed);
  curve.low = t0;
  curve.high = t1;
  return curve;
}

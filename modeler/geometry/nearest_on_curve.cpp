#include "modeler/geometry/nearest_on_curve.h"

#include <ElCLib.hxx>
#include <GeomAdaptor_Curve.hxx>
#include <Geom_BSplineCurve.hxx>
#include <Geom_Circle.hxx>
#include <Geom_Line.hxx>

#include "modeler/geometry/geometry.h"
#include "modeler/records/occt_values.h"

namespace {

constexpr double kTurn = 0.4;  // radians of tangent between two samples
constexpr int kHalvings = 8;

/// The adaptor remembers the piece of a spline in which it was last: finding it takes longer than all else
/// when there are thousands.
CurveSamples::Sample SampleAt(const GeomAdaptor_Curve& curve, double t) {
  CurveSamples::Sample sample{t, {}, {}};
  curve.D1(t, sample.point, sample.tangent);
  return sample;
}

bool TurnsLittle(const gp_Vec& a, const gp_Vec& b) {
  const double size = a.Magnitude() * b.Magnitude();
  return size < 1e-20 || a.Dot(b) > std::cos(kTurn) * size;
}

/// Appends the samples behind `a` up to `b`.
void Subdivide(const GeomAdaptor_Curve& curve, const CurveSamples::Sample& a, const CurveSamples::Sample& b,
               int halvings, std::vector<CurveSamples::Sample>& out) {
  if (halvings > 0 && !TurnsLittle(a.tangent, b.tangent)) {
    const CurveSamples::Sample middle = SampleAt(curve, (a.t + b.t) / 2);
    Subdivide(curve, a, middle, halvings - 1, out);
    Subdivide(curve, middle, b, halvings - 1, out);
    return;
  }
  out.push_back(b);
}

/// Where to sample at least: between two knots a polynomial bends at most `degree` times.
std::vector<double> Stops(const CurveState& curve) {
  std::vector<double> stops;
  const auto divide = [&](double a, double b, int parts) {
    for (int i = 0; i < parts; ++i) stops.push_back(a + (b - a) * i / parts);
  };
  if (const auto spline = Handle(Geom_BSplineCurve)::DownCast(curve.geom)) {
    for (int i = spline->FirstUKnotIndex(); i < spline->LastUKnotIndex(); ++i) {
      divide(spline->Knot(i), spline->Knot(i + 1), spline->Degree());
    }
  } else {
    divide(curve.low, curve.high, 16);
  }
  stops.push_back(curve.high);
  return stops;
}

/// The parameter of `p` on a circle: in the first turn from `low`, or 0 with `p` on the axis.
bool AngleOnCircle(const gp_Circ& circle, const FRPosition& p, double low, double& t) {
  const gp_Vec out(circle.Location(), ToPnt(p));
  const double x = out.Dot(gp_Vec(circle.XAxis().Direction())), y = out.Dot(gp_Vec(circle.YAxis().Direction()));
  if (std::hypot(x, y) < FR_RESABS) return false;
  t = IntoPeriod(std::atan2(y, x), low, 2 * FR_PI);
  return true;
}

}  // namespace

const CurveSamples& SamplesOf(const CurveState& curve) {
  if (curve.samples) return *curve.samples;
  const CurveState whole = NaturalCurve(curve.geom);
  const GeomAdaptor_Curve along(whole.geom);
  auto made = std::make_shared<CurveSamples>();
  made->period = Period(whole.geom);
  std::vector<CurveSamples::Sample>& samples = made->samples;
  for (double stop : Stops(whole)) {
    const CurveSamples::Sample next = SampleAt(along, stop);
    if (samples.empty()) {
      samples.push_back(next);
    } else {
      Subdivide(along, CurveSamples::Sample(samples.back()), next, kHalvings, samples);
    }
  }
  curve.samples = made;
  return *made;
}

double NearestBetween(const CurveState& curve, double low, double high, const FRPosition& p) {
  if (const auto line = Handle(Geom_Line)::DownCast(curve.geom)) {
    return std::clamp(ElCLib::Parameter(line->Lin(), ToPnt(p)), low, high);
  }
  if (const auto circle = Handle(Geom_Circle)::DownCast(curve.geom)) {
    double t = low;
    if (!AngleOnCircle(circle->Circ(), p, low, t) || t <= high) return t;
    return t - high < low + 2 * FR_PI - t ? high : low;  // the end that is fewer radians away
  }
  return NearestOn(curve.geom, SamplesOf(curve), low, high, ToPnt(p).XYZ(),
                   [](const gp_Pnt& point, const gp_Vec& tangent) {
                     return CurvePoint{point.XYZ(), tangent.XYZ()};
                   });
}

bool NearestWithin(const MDLCurve& curve, double low, double high, const FRPosition& p, FRPosition& foot, double& t) {
  if (curve.geom.IsNull()) return false;
  t = NearestBetween(curve, std::min(low, high), std::max(low, high), p);
  foot = FromOcct(curve.geom->Value(t));
  return true;
}

/// Beyond its limits a curve runs on as far as it naturally does. On a closed one a point
/// at the seam belongs to the start, also when rounding puts it just before.
bool NearestParameter(const MDLCurve& curve, const FRPosition& p, double& t) {
  if (curve.geom.IsNull()) return false;
  if (const auto line = Handle(Geom_Line)::DownCast(curve.geom)) {
    t = ElCLib::Parameter(line->Lin(), ToPnt(p));
    return true;
  }
  const double period = Period(curve.geom);
  if (period == 0) {
    const CurveState whole = NaturalCurve(curve.geom);
    t = NearestBetween(curve, std::min(whole.low, curve.low), std::max(whole.high, curve.high), p);
    return true;
  }
  t = NearestBetween(curve, curve.low, curve.low + period, p);
  const double speed = curve.geom->DN(t, 1).Magnitude();
  if ((curve.low + period - t) * speed < FR_KERN_RESABS) t = curve.low;
  return true;
}

#include "modeler/boundary/extremes.h"

#include <GeomAdaptor_Curve.hxx>
#include <Geom_Circle.hxx>
#include <Geom_Ellipse.hxx>
#include <cmath>

#include "modeler/geometry/geometry.h"
#include "modeler/geometry/nearest_on_curve.h"
#include "modeler/records/occt_values.h"

namespace {

constexpr double kLevel = 1e-8;  // radians: a summit isn't missed by more than the square of this

/// Where the curve runs level with respect to the direction, strictly inside the edge.
std::vector<double> Summits(const MDLEdge* edge, const gp_Vec& direction) {
  const MDLCurve& curve = *edge->curve;
  const double low = std::min(edge->t0, edge->t1), high = std::max(edge->t0, edge->t1);
  std::vector<double> summits;
  if (curve.type == mil_curve_type::line) return summits;
  if (curve.type == mil_curve_type::circle || curve.type == mil_curve_type::ellipse) {
    const auto conic = Handle(Geom_Conic)::DownCast(curve.geom);
    const auto ellipse = Handle(Geom_Ellipse)::DownCast(curve.geom);
    const double ratio = ellipse ? ellipse->MinorRadius() / ellipse->MajorRadius() : 1;
    const gp_Ax2& frame = conic->Position();
    const double top =
        std::atan2(ratio * direction.Dot(gp_Vec(frame.YDirection())), direction.Dot(gp_Vec(frame.XDirection())));
    for (double t : {top, top + FR_PI}) {
      const double inside = IntoPeriod(t, low, 2 * FR_PI);
      if (inside < high) summits.push_back(inside);
    }
    return summits;
  }

  const GeomAdaptor_Curve quick(curve.geom);  // evaluates splines faster than the curve itself
  const auto rise = [&](double t) {
    gp_Pnt point;
    gp_Vec tangent;
    quick.D1(t, point, tangent);
    const double up = tangent.Dot(direction);
    return std::fabs(up) < kLevel * tangent.Magnitude() ? 0 : up;
  };
  double before = low, riseBefore = rise(low);
  const auto look = [&](double t) {
    const double riseHere = rise(t);
    if ((riseBefore > 0) != (riseHere > 0)) summits.push_back(ZeroBetween(before, riseBefore, t, riseHere, rise));
    before = t, riseBefore = riseHere;
  };
  SamplesOf(curve).Between(low, high, [&](double t, const CurveSamples::Sample&) { look(t); });
  look(high);
  return summits;
}

}  // namespace

Extremes ExtremesOf(const MDLEdge* edge, const FRVector& direction) {
  const MOD_EDGE handle(const_cast<MDLEdge*>(edge));
  const FRPosition start = handle.start_pos(), end = handle.end_pos();
  Extremes extremes{start, start};
  const auto look = [&](const FRPosition& p) {
    if ((p - extremes.farthest) % direction > 0) extremes.farthest = p;
    if ((p - extremes.nearest) % direction < 0) extremes.nearest = p;
  };
  look(end);
  if (edge->curve)
    for (double t : Summits(edge, ToVec(direction))) look(FromOcct(edge->curve->geom->Value(t)));
  return extremes;
}

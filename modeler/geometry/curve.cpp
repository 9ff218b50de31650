#include <Geom_Circle.hxx>
#include <Geom_Ellipse.hxx>
#include <Geom_Line.hxx>

#include "modeler/geometry/geometry.h"
#include "modeler/geometry/nearest_on_curve.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

namespace {

template <class Kind>
opencascade::handle<Kind> As(const MOD_CURVE& curve) {
  const MDLCurve* record = curve.data();
  return record ? opencascade::handle<Kind>::DownCast(record->geom) : nullptr;
}

/// The direction of travel. Where the derivative vanishes, as at a cusp or a doubled
/// control point, it is the chord to a point a little further on.
FRUnitVector TangentAt(const CurveState& curve, double t, const gp_Pnt& point, const gp_Vec& derivative) {
  const FRVector speed = FromOcct(derivative) * (curve.high - curve.low);
  if (speed.len() >= FR_KERN_RESABS) return normalise(speed);
  const double step = (curve.high - curve.low) * (t < (curve.low + curve.high) / 2 ? 1e-3 : -1e-3);
  const FRVector chord = FromOcct(curve.geom->Value(t + step)) - FromOcct(point);
  return normalise(step > 0 ? chord : -chord);
}

}  // namespace

mil_curve_type MOD_CURVE::type() const {
  return IsDefined(data()) ? data()->type : mil_curve_type::general;
}

int MOD_CURVE::GetType(MILCurveType& kind) const {
  if (!IsDefined(data())) return 0;
  kind = data()->type;
  return 1;
}

int MOD_CURVE::getInterval(FRInterval& range, const FRPosition* start, const FRPosition* end) const {
  if (!IsDefined(data())) return 0;
  if (!start || !end) {
    range = {data()->low, data()->high};
    return 1;
  }
  double from, to;
  if (!GetParam(*start, from) || !GetParam(*end, to)) return 0;
  const double period = Period(data()->geom);
  if (period == 0) {
    range = {std::min(from, to), std::max(from, to)};
    return 1;
  }
  // Coinciding ends mean the whole turn, also when they fall to both sides of the seam.
  to = *start == *end ? from + period : IntoPeriod(to, from, period);
  range = {from, to};
  return 1;
}

int MOD_CURVE::eval_position(double t, FRPosition& point, FRUnitVector* tangent) const {
  if (!IsDefined(data())) return 0;
  return Guarded([&] {
    gp_Pnt p;
    gp_Vec derivative;
    data()->geom->D1(t, p, derivative);
    point = FromOcct(p);
    if (tangent) *tangent = TangentAt(*data(), t, p, derivative);
    return 1;
  });
}

int MOD_CURVE::GetTangent(double t, FRUnitVector& tangent) const {
  FRPosition point;
  return eval_position(t, point, &tangent);
}

int MOD_CURVE::GetParam(const FRPosition& p, double& t) const {
  if (!IsDefined(data())) return 0;
  return Guarded([&] { return int(NearestParameter(*data(), p, t)); });
}

int MOD_CURVE::GetClosestPoint(const FRPosition& p, FRPosition& q) const {
  if (!IsDefined(data())) return 0;
  double t;
  return Guarded([&] { return int(NearestWithin(*data(), data()->low, data()->high, p, q, t)); });
}

int MOD_CURVE::TestPointOnCurve(const FRPosition& p, int unbounded) const {
  FRPosition foot;
  double t;
  const int found = unbounded ? GetParam(p, t) && eval_position(t, foot) : GetClosestPoint(p, foot);
  return found && foot.distance(p) < FR_KERN_RESABS;
}

double MOD_CURVE::length(double t0, double t1) const {
  if (!IsDefined(data())) return 0;
  if (data()->type == mil_curve_type::line) return std::fabs(t1 - t0);
  if (const auto circle = As<Geom_Circle>(*this)) return std::fabs(t1 - t0) * circle->Radius();
  return Guarded([&] { return LengthOf(*data(), std::min(t0, t1), std::max(t0, t1)); });
}

int MOD_CURVE::getLineParams(FRPosition& point, FRUnitVector& dir) const {
  const auto line = As<Geom_Line>(*this);
  if (!line) return 0;
  point = FromOcct(line->Position().Location());
  dir = FromOcct(line->Position().Direction());
  return 1;
}

int MOD_CURVE::getCircleParams(FRPosition& centre, FRUnitVector& normal, double& radius) const {
  const auto circle = As<Geom_Circle>(*this);
  if (!circle) return 0;
  centre = FromOcct(circle->Location());
  normal = FromOcct(circle->Axis().Direction());
  radius = circle->Radius();
  return 1;
}

int MOD_CURVE::getEllipseParams(FRPosition& centre, double& r1, FRUnitVector& axis1, double& r2,
                                FRUnitVector& axis2) const {
  const auto ellipse = As<Geom_Ellipse>(*this);
  if (!ellipse) return 0;
  centre = FromOcct(ellipse->Location());
  r1 = ellipse->MajorRadius();
  axis1 = FromOcct(ellipse->XAxis().Direction());
  r2 = ellipse->MinorRadius();
  axis2 = FromOcct(ellipse->YAxis().Direction());
  return 1;
}

MOD_CURVE MOD_CURVE::copy() const {
  return IsDefined(data()) ? FreeCurve(*data()) : MOD_CURVE();
}

int MOD_CURVE::delete_curve() {
  *this = MOD_CURVE();
  return 1;
}

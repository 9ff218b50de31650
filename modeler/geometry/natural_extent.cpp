#include <Geom_Circle.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_Ellipse.hxx>
#include <Geom_Hyperbola.hxx>
#include <Geom_Line.hxx>
#include <Geom_Parabola.hxx>
#include <Geom_Plane.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>
#include <Geom_TrimmedCurve.hxx>
#include <Precision.hxx>
#include <cmath>

#include "modeler/geometry/geometry.h"

// How far curves and surfaces reach. Everything is finite, since callers make sheets of
// whole surfaces and cut with them.

namespace {

constexpr double kFar = 1e5;  // to each side of the root in an unbounded direction

mil_curve_type TypeOf(const Handle(Geom_Curve) & geom) {
  if (geom->IsKind(STANDARD_TYPE(Geom_Line))) return mil_curve_type::line;
  if (geom->IsKind(STANDARD_TYPE(Geom_Circle))) return mil_curve_type::circle;
  if (geom->IsKind(STANDARD_TYPE(Geom_Ellipse))) return mil_curve_type::ellipse;
  return mil_curve_type::general;
}

/// The parameter at which an unbounded curve has gone `kFar` from its root.
double FarParameter(const Handle(Geom_Curve) & geom) {
  if (const auto parabola = Handle(Geom_Parabola)::DownCast(geom)) return std::sqrt(4 * parabola->Focal() * kFar);
  if (const auto hyperbola = Handle(Geom_Hyperbola)::DownCast(geom)) {
    return std::asinh(kFar / std::max(hyperbola->MajorRadius(), hyperbola->MinorRadius()));
  }
  return kFar;
}

FRInterval Finite(double low, double high, double far = kFar) {
  return {Precision::IsInfinite(low) ? -far : low, Precision::IsInfinite(high) ? far : high};
}

}  // namespace

double PeriodU(const Handle(Geom_Surface) & geom) {
  return geom->IsUPeriodic() ? geom->UPeriod() : 0;
}
double PeriodV(const Handle(Geom_Surface) & geom) {
  return geom->IsVPeriodic() ? geom->VPeriod() : 0;
}
double Period(const Handle(Geom_Curve) & geom) {
  return geom->IsPeriodic() ? geom->Period() : 0;
}

double IntoPeriod(double t, double low, double period) {
  if (period == 0) return t;
  const double shifted = t - period * std::floor((t - low) / period);
  return shifted < low + period ? shifted : low;  // rounding may reach the end
}

CurveState NaturalCurve(const Handle(Geom_Curve) & geom) {
  if (const auto trimmed = Handle(Geom_TrimmedCurve)::DownCast(geom)) return NaturalCurve(trimmed->BasisCurve());
  const FRInterval range = Finite(geom->FirstParameter(), geom->LastParameter(), FarParameter(geom));
  return {geom, range.low(), range.high(), TypeOf(geom), nullptr};
}

SurfaceState NaturalSurface(const Handle(Geom_Surface) & geom) {
  if (const auto trimmed = Handle(Geom_RectangularTrimmedSurface)::DownCast(geom)) {
    return NaturalSurface(trimmed->BasisSurface());
  }
  double u0, u1, v0, v1;
  geom->Bounds(u0, u1, v0, v1);
  FRInterval u = Finite(u0, u1), v = Finite(v0, v1);
  if (const auto cone = Handle(Geom_ConicalSurface)::DownCast(geom)) {
    const double apex = -cone->RefRadius() / std::sin(cone->SemiAngle());
    cone->SemiAngle() > 0 ? v.set_low(apex) : v.set_high(apex);  // never the half beyond it
  }
  return {geom, {u, v}, SplineFit::none, nullptr};
}

bool HasPole(const Handle(Geom_Surface) & geom, int direction, bool high) {
  const double period = direction == 0 ? PeriodU(geom) : PeriodV(geom);
  if (!period || (direction == 0 ? PeriodV(geom) : PeriodU(geom))) return false;
  const FRParBox whole = NaturalSurface(geom).window;
  const FRInterval other = direction == 0 ? whole.v_range() : whole.u_range();
  const double end = high ? other.high() : other.low();
  const auto at = [&](double turn) {
    return direction == 0 ? geom->Value(turn * period, end) : geom->Value(end, turn * period);
  };
  return at(0).Distance(at(0.5)) < 10 * FR_KERN_RESABS && at(0).Distance(at(0.25)) < 10 * FR_KERN_RESABS;
}

bool HasNoBorder(const Handle(Geom_Surface) & geom) {
  for (int d : {0, 1})
    if (HasPole(geom, d, false) && HasPole(geom, d, true)) return true;
  return PeriodU(geom) && PeriodV(geom);
}

MOD_SURFACE FreeSurface(const SurfaceState& state) {
  auto* record = new MDLSurface;
  static_cast<SurfaceState&>(*record) = state;
  return MOD_SURFACE(record);
}

MOD_CURVE FreeCurve(const CurveState& state) {
  auto* record = new MDLCurve;
  static_cast<CurveState&>(*record) = state;
  return MOD_CURVE(record);
}

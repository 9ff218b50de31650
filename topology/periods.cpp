#include "topology/periods.h"

namespace {

/// Whether the two ends of a surface's range coincide. Two lines across are compared, as a
/// single one may run into a pole.
template <class PointAt>
int EndsMeet(const FRInterval& along, const FRInterval& across, PointAt pointAt) {
  for (const double part : {0.3, 0.6}) {
    const double side = across.low() + part * across.length();
    if (pointAt(along.low(), side) != pointAt(along.high(), side)) return 0;
  }
  return 1;
}

}  // namespace

Periods PeriodsOf(const MOD_SURFACE& surface) {
  constexpr double kTurn = 2 * FR_PI;
  switch (surface.type()) {
    case mil_surf_type::plane:
    case mil_surf_type::none:
      return {};
    case mil_surf_type::cone:
    case mil_surf_type::sphere:
      return {kTurn, 0.0};
    case mil_surf_type::torus:
      return {kTurn, kTurn};
    case mil_surf_type::general:
      break;
  }
  FRParBox range;
  surface.getUVRange(range);
  const FRInterval u = range.u_range(), v = range.v_range();
  const auto at = [&](double u, double v) {
    FRPosition point;
    surface.eval_UVparam(u, v, &point);
    return point;
  };
  Periods periods;
  if (EndsMeet(u, v, at)) periods.u = u.length();
  if (EndsMeet(v, u, [&](double v, double u) { return at(u, v); })) periods.v = v.length();
  return periods;
}

Periods PeriodsOf(const MOD_FACE& face) {
  Periods periods = PeriodsOf(face.geometry());
  double bounds[4] = {};
  if (!periods.u && !periods.v) return periods;
  face.GetUVBounds(bounds);
  if (bounds[1] - bounds[0] < periods.u - FR_RESABS) periods.u = 0.0;
  if (bounds[3] - bounds[2] < periods.v - FR_RESABS) periods.v = 0.0;
  return periods;
}

double TurnsTowards(double target, double from, double period) {
  return period ? period * std::round((target - from) / period) : 0.0;
}

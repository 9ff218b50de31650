#include "topology/parameter_plane.h"

ParameterPlane::ParameterPlane(const MOD_FACE& face, const FRCoedgeParam& reference)
    : u_(reference.ParamU()),
      v_(reference.ParamV()),
      scale_u_(reference.surface().derivs().deriv_u().len()),
      scale_v_(reference.surface().derivs().deriv_v().len()),
      periods_(PeriodsOf(face)) {}

FRVector ParameterPlane::To(double u, double v) const {
  return {(u - u_) * scale_u_, (v - v_) * scale_v_, 0};
}

FRParPosition ParameterPlane::At(const FRVector& offset) const {
  return {u_ + offset.x() / scale_u_, v_ + offset.y() / scale_v_};
}

ParameterPlane::Trace ParameterPlane::Of(const MOD_COEDGE& coedge) const {
  double t0 = 0.0, t1 = 0.0;
  coedge.start_end_params_pos(t0, t1);
  double u[3] = {}, v[3] = {};
  for (int i = 0; i < 3; ++i) coedge.GetSurfaceParams(t0 + (t1 - t0) * i / 2, u[i], v[i]);
  const double turn_u = TurnsTowards(u_, u[1], periods_.u), turn_v = TurnsTowards(v_, v[1], periods_.v);
  return {To(u[0] + turn_u, v[0] + turn_v), To(u[1] + turn_u, v[1] + turn_v), To(u[2] + turn_u, v[2] + turn_v)};
}

std::vector<FRVector> ParameterPlane::Repeats() const {
  std::vector<FRVector> shifts{FRNullVector};
  const FRVector once_u(periods_.u * scale_u_, 0, 0), once_v(0, periods_.v * scale_v_, 0);
  if (periods_.u) shifts.insert(shifts.end(), {once_u, -once_u});
  if (periods_.v) shifts.insert(shifts.end(), {once_v, -once_v});
  return shifts;
}

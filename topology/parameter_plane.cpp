#include "topology/parameter_plane.h"

ParameterPlane::ParameterPlane(const MOD_FACE& face, const FRCoedgeParam& reference)
    : m_u(reference.ParamU()),
      m_v(reference.ParamV()),
      m_scaleU(reference.surface().derivs().deriv_u().len()),
      m_scaleV(reference.surface().derivs().deriv_v().len()),
      m_periods(PeriodsOf(face)) {}

FRVector ParameterPlane::To(double u, double v) const {
  return {(u - m_u) * m_scaleU, (v - m_v) * m_scaleV, 0};
}

FRParPosition ParameterPlane::At(const FRVector& offset) const {
  return {m_u + offset.x() / m_scaleU, m_v + offset.y() / m_scaleV};
}

ParameterPlane::Trace ParameterPlane::Of(const MOD_COEDGE& coedge) const {
  double t0 = 0.0, t1 = 0.0;
  coedge.start_end_params_pos(t0, t1);
  double u[3] = {}, v[3] = {};
  for (int i = 0; i < 3; ++i) coedge.GetSurfaceParams(t0 + (t1 - t0) * i / 2, u[i], v[i]);
  const double turnU = TurnsTowards(m_u, u[1], m_periods.u), turnV = TurnsTowards(m_v, v[1], m_periods.v);
  return {To(u[0] + turnU, v[0] + turnV), To(u[1] + turnU, v[1] + turnV), To(u[2] + turnU, v[2] + turnV)};
}

std::vector<FRVector> ParameterPlane::Repeats() const {
  std::vector<FRVector> shifts{FRNullVector};
  const FRVector onceU(m_periods.u * m_scaleU, 0, 0), onceV(0, m_periods.v * m_scaleV, 0);
  if (m_periods.u) shifts.insert(shifts.end(), {onceU, -onceU});
  if (m_periods.v) shifts.insert(shifts.end(), {onceV, -onceV});
  return shifts;
}

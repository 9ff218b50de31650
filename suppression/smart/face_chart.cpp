#include "suppression/smart/face_chart.h"

#include <cmath>

#include "fr/topology/coedge_util.h"
#include "topology/periods.h"

FaceChart::FaceChart(const MOD_FACE& face) : m_face(face), m_planar(face.analytic_type() == mil_surf_type::plane) {
  if (m_planar) {
    m_up = face.planar_normal();
  } else {
    m_up = face.sense() ? FRZAxis : -FRZAxis;
  }
}

FRUnitVector FaceChart::TangentAt(const MOD_COEDGE& coedge, double parameter) const {
  FRCoedgeParam at;
  FRCoedgeUtil::GetCoedgeParam(coedge, parameter, m_face, &at);
  return at.ParametricTangent();
}

FRUnitVector FaceChart::StartTangent(const MOD_COEDGE& coedge) const {
  double start = 0, end = 0;
  if (m_planar) return coedge.start_dir();
  coedge.start_end_params_pos(start, end);
  return TangentAt(coedge, start);
}

FRUnitVector FaceChart::EndTangent(const MOD_COEDGE& coedge) const {
  double start = 0, end = 0;
  if (m_planar) return coedge.end_dir();
  coedge.start_end_params_pos(start, end);
  return TangentAt(coedge, end);
}

FRVector FaceChart::Chord(const FRPosition& from, const FRPosition& to) const {
  if (m_planar) return to - from;
  const MOD_SURFACE surface = m_face.geometry();
  double u = 0, v = 0, uTo = 0, vTo = 0;
  if (!surface.param(from, u, v) || !surface.param(to, uTo, vTo)) return FRNullVector;
  const Periods periods = PeriodsOf(surface);
  uTo += TurnsTowards(u, uTo, periods.u);
  vTo += TurnsTowards(v, vTo, periods.v);
  FRPosition point;
  FRVector derivatives[4];
  surface.Evaluate(u, v, 1, 1, point, derivatives);
  return {(uTo - u) * derivatives[1].len(), (vTo - v) * derivatives[2].len(), 0};
}

double FaceChart::SignedAngle(const FRVector& from, const FRVector& to) const {
  const FRVector cross = from * to;
  const double angle = std::atan2(cross.len(), from % to);
  return cross % m_up < -FR_RESABS ? -angle : angle;
}

#include "fr/topology/surface_util.h"

namespace {

/// How a surface bends at a point, seen in two perpendicular tangent directions of which the
/// first runs along u. Working there, instead of along u and v, keeps each curvature with its
/// own direction and depends on no tolerance.
struct Bending {
  FRUnitVector x, y;
  double xx, xy, yy;
};

/// 0 without second derivatives and where the parametrisation is singular.
int GetBending(const FRSurfParam& at, Bending& out) {
  if (at.num_derivs() < 2) return 0;
  const FRSurfDerivs& d = at.derivs();
  const FRVector across = d.deriv_v() - d.deriv_u() * ((d.deriv_u() % d.deriv_v()) / (d.deriv_u() % d.deriv_u()));
  const FRUnitVector x = normalise(d.deriv_u()), y = normalise(across);
  if (x == FRNullUnitVector || y == FRNullUnitVector) return 0;

  // Each direction as a combination of Su and Sv.
  const double xu = 1 / d.deriv_u().len();
  const double yv = 1 / across.len(), yu = -yv * xu * xu * (d.deriv_u() % d.deriv_v());
  const double uu = at.normal() % d.deriv_uu(), uv = at.normal() % d.deriv_uv(), vv = at.normal() % d.deriv_vv();
  out = {x, y, xu * xu * uu, xu * (yu * uu + yv * uv), yu * yu * uu + 2 * yu * yv * uv + yv * yv * vv};
  return 1;
}

/// Curvature of a parameter line from its first and second derivative.
double LineCurvature(const FRVector& first, const FRVector& second, const FRVector& up) {
  const double square = first % first;
  if (first.len() <= FR_RESABS) return 0.0;
  const FRVector bend = first * second * first / (square * square);
  return up % bend < 0 ? -bend.len() : bend.len();
}

}  // namespace

void FRSurfaceUtil::GetSurfaceParam(const MOD_SURFACE& surface, int numDerivs, const FRParPosition& uv,
                                    FRSurfParam* out) {
  if (!out) return;
  double grid[3 * 16] = {};  // up to the third derivatives
  FRPosition point;
  FRUnitVector normal;
  surface.evaluate(uv.u(), uv.v(), numDerivs, numDerivs, &point, grid, &normal);

  const auto derivative = [&](int u, int v) { return FRVector(grid + 3 * ((numDerivs + 1) * v + u)); };
  FRSurfDerivs derivs;
  if (numDerivs == 1) derivs = {derivative(1, 0), derivative(0, 1), {}, {}, {}};
  if (numDerivs == 2) {
    derivs = {derivative(1, 0), derivative(0, 1), derivative(2, 0), derivative(0, 2), derivative(1, 1)};
  }
  *out = {uv, point, normal, numDerivs, derivs};
}

void FRSurfaceUtil::GetPrincipalCrvts(const FRSurfParam& at, FRSurfPrinCrvts* out) {
  Bending b;
  if (!out || !GetBending(at, b)) return;
  // Turn by at most 45 degrees, so that the first direction is always the one nearer to u.
  const double difference = b.xx - b.yy;
  const double angle = std::atan2(std::copysign(2 * b.xy, b.xy * difference), std::fabs(difference)) / 2;
  const double slope = std::tan(angle);
  *out = {b.xx + slope * b.xy, normalise(b.x + slope * b.y), b.yy - slope * b.xy, normalise(b.y - slope * b.x)};
}

void FRSurfaceUtil::GetParamCrvts(const FRSurfParam& at, FRSurfParamCrvts* out) {
  if (!out || at.num_derivs() < 2) return;
  const FRSurfDerivs& d = at.derivs();
  const FRVector up = d.deriv_u() * d.deriv_v();
  *out = {LineCurvature(d.deriv_u(), d.deriv_uu(), up), LineCurvature(d.deriv_v(), d.deriv_vv(), up)};
}

double FRSurfaceUtil::GetGaussianCrvt(const FRSurfParam& at) {
  Bending b;
  return GetBending(at, b) ? b.xx * b.yy - b.xy * b.xy : 0.0;
}

double FRSurfaceUtil::GetMeanCrvt(const FRSurfParam& at) {
  Bending b;
  return GetBending(at, b) ? (b.xx + b.yy) / 2 : 0.0;
}

FRUnitVector FRCoedgeParam::ParametricTangent() const {
  return {tangent() % UDirection(), tangent() % VDirection(), 0};
}

int FRCoedgeParam::GetParametricUV() const {
  const FRUnitVector along = ParametricTangent();
  if (std::fabs(along.x()) > std::fabs(along.y())) return along.x() < 0 ? -1 : 1;
  return along.y() < 0 ? -2 : 2;
}

FRUnitVector FRCoedgeParam::AlongUVDeriv() const {
  return std::abs(GetParametricUV()) == 1 ? UDirection() : VDirection();
}

FRUnitVector FRCoedgeParam::AcrossUVDeriv() const {
  return std::abs(GetParametricUV()) == 1 ? VDirection() : UDirection();
}

int FRCoedgeCrvt::GetPrincipal() const {
  return std::fabs(m_tangent % PrincipalDirection1()) > std::fabs(m_tangent % PrincipalDirection2()) ? 1 : 2;
}

const FRUnitVector& FRCoedgeCrvt::AlongPrincipalDirection() const {
  return GetPrincipal() == 1 ? PrincipalDirection1() : PrincipalDirection2();
}

const FRUnitVector& FRCoedgeCrvt::AcrossPrincipalDirection() const {
  return GetPrincipal() == 1 ? PrincipalDirection2() : PrincipalDirection1();
}

double FRCoedgeCrvt::AlongCurvature() const {
  return PrincipalCurvature(GetPrincipal());
}

double FRCoedgeCrvt::AcrossCurvature() const {
  return PrincipalCurvature(GetPrincipal() == 1 ? 2 : 1);
}

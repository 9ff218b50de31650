#include "modeler/geometry/spline_piece.h"

#include <BSplCLib_CacheParams.hxx>
#include <BSplSLib.hxx>
#include <algorithm>

// Thousands of points are asked for on each piece, so this is written for speed: all sums run over short rows of
// numbers that lie side by side, and only those derivatives are worked out that were asked for. Each step rounds as
// Open CASCADE's own does, so that both give the same to the last digit.

namespace {

constexpr int kMostFactors = 4 * (25 + 1);  // 25 is the highest degree of a spline

/// The polynomial whose factors are rows of numbers, and its derivatives, at one place. Those above the first are
/// divided by the factorial of their order.
template <int kOrder>
void Sum(const double* factors, int degree, int width, double t, double (*sums)[kMostFactors]) {
  std::copy(factors + degree * width, factors + (degree + 1) * width, sums[0]);
  for (int k = 1; k <= kOrder; ++k) std::fill(sums[k], sums[k] + width, 0);
  for (int power = degree - 1; power >= 0; --power) {
    for (int k = kOrder; k > 0; --k)
      for (int i = 0; i < width; ++i) sums[k][i] = sums[k][i] * t + sums[k - 1][i];
    const double* const row = factors + power * width;
    for (int i = 0; i < width; ++i) sums[0][i] = sums[0][i] * t + row[i];
  }
}

/// Of the point and its derivatives, from those of the sum of weighted poles and of the weights.
template <int kOrder>
void Divide(gp_XYZ (&at)[kOrder + 1][kOrder + 1], const double (&weights)[kOrder + 1][kOrder + 1]) {
  if constexpr (kOrder == 0) {
    at[0][0] /= weights[0][0];
  } else {
    const double part = 1 / weights[0][0];
    at[0][0] *= part;
    at[0][1] = (at[0][1] - at[0][0] * weights[0][1]) * part;
    if constexpr (kOrder > 1) at[0][2] = (at[0][2] - at[0][0] * weights[0][2] - at[0][1] * (2 * weights[0][1])) * part;
    at[1][0] = (at[1][0] - at[0][0] * weights[1][0]) * part;
    if constexpr (kOrder > 1) {
      at[1][1] = (at[1][1] - at[0][0] * weights[1][1] - at[1][0] * weights[0][1] - at[0][1] * weights[1][0]) * part;
      at[2][0] = (at[2][0] - at[0][0] * weights[2][0] - at[1][0] * (2 * weights[1][0])) * part;
    }
  }
}

}  // namespace

SplinePiece::Way SplinePiece::WayAt(double t, int degree, bool isPeriodic, const TColStd_Array1OfReal& knots,
                                    int& span) {
  BSplCLib_CacheParams place(degree, isPeriodic, knots);
  place.LocateParameter(t, knots);
  span = place.SpanIndex;
  return {degree, place.SpanStart + place.SpanLength / 2, place.SpanLength / 2};
}

SplinePiece::SplinePiece(const Geom_BSplineSurface& s, double u, double v) : m_isRational(s.Weights() != nullptr) {
  int spanU = 0, spanV = 0;
  m_u = WayAt(u, s.UDegree(), s.IsUPeriodic(), s.UKnotSequence(), spanU);
  m_v = WayAt(v, s.VDegree(), s.IsVPeriodic(), s.VKnotSequence(), spanV);
  const auto [low, high] = std::minmax(m_u.degree, m_v.degree);
  const int width = (m_isRational ? 4 : 3) * (low + 1);
  m_factors.resize((high + 1) * width);
  TColStd_Array2OfReal factors(m_factors.front(), 1, high + 1, 1, width);
  BSplSLib::BuildCache(m_u.middle, m_v.middle, m_u.half, m_v.half, s.IsUPeriodic(), s.IsVPeriodic(), m_u.degree,
                       m_v.degree, spanU, spanV, s.UKnotSequence(), s.VKnotSequence(), s.Poles(), s.Weights(), factors);
}

template <int kOrder, int kWidth>
void SplinePiece::Derive(double u, double v, gp_XYZ (&at)[kOrder + 1][kOrder + 1]) const {
  const bool isUHigh = m_u.degree > m_v.degree;
  const Way &high = isUHigh ? m_u : m_v, &low = isUHigh ? m_v : m_u;
  const double partU = 1 / m_u.half, partV = 1 / m_v.half;
  const double placeU = kOrder ? (u - m_u.middle) * partU : (u - m_u.middle) / m_u.half;
  const double placeV = kOrder ? (v - m_v.middle) * partV : (v - m_v.middle) / m_v.half;
  const double s = isUHigh ? placeU : placeV, t = isUHigh ? placeV : placeU;
  double rows[kOrder + 1][kMostFactors], sums[kOrder + 1][kMostFactors], weights[kOrder + 1][kOrder + 1];
  Sum<kOrder>(m_factors.data(), high.degree, kWidth * (low.degree + 1), s, rows);
  for (int i = 0; i <= kOrder; ++i) {
    Sum<kOrder>(rows[i], low.degree, kWidth, t, sums);
    for (int j = 0; i + j <= kOrder; ++j) {
      const int a = isUHigh ? i : j, b = isUHigh ? j : i, factorial = i == 2 || j == 2 ? 2 : 1;
      at[a][b].SetCoord(sums[j][0] * factorial, sums[j][1] * factorial, sums[j][2] * factorial);
      weights[a][b] = sums[j][kWidth - 1] * factorial;
    }
  }
  if (kWidth == 4) Divide<kOrder>(at, weights);
  if constexpr (kOrder > 0) at[1][0] *= partU, at[0][1] *= partV;
  if constexpr (kOrder > 1) at[2][0] *= partU * partU, at[0][2] *= partV * partV, at[1][1] *= partU * partV;
}

template <int kOrder>
void SplinePiece::Derive(double u, double v, gp_XYZ (&at)[kOrder + 1][kOrder + 1]) const {
  m_isRational ? Derive<kOrder, 4>(u, v, at) : Derive<kOrder, 3>(u, v, at);
}

void SplinePiece::D0(double u, double v, gp_Pnt& p) const {
  gp_XYZ at[1][1];
  Derive<0>(u, v, at);
  p.SetXYZ(at[0][0]);
}

void SplinePiece::D1(double u, double v, gp_Pnt& p, gp_Vec& du, gp_Vec& dv) const {
  gp_XYZ at[2][2];
  Derive<1>(u, v, at);
  p.SetXYZ(at[0][0]);
  du.SetXYZ(at[1][0]);
  dv.SetXYZ(at[0][1]);
}

void SplinePiece::D2(double u, double v, gp_Pnt& p, gp_Vec& du, gp_Vec& dv, gp_Vec& duu, gp_Vec& dvv,
                     gp_Vec& duv) const {
  gp_XYZ at[3][3];
  Derive<2>(u, v, at);
  p.SetXYZ(at[0][0]);
  du.SetXYZ(at[1][0]);
  dv.SetXYZ(at[0][1]);
  duu.SetXYZ(at[2][0]);
  dvv.SetXYZ(at[0][2]);
  duv.SetXYZ(at[1][1]);
}

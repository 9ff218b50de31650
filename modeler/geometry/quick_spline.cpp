#include "modeler/geometry/quick_spline.h"

#include <algorithm>

#include "modeler/geometry/geometry.h"

namespace {

TColStd_Array2OfReal WeightsOf(const Geom_BSplineSurface& spline) {
  TColStd_Array2OfReal weights(1, spline.NbUPoles(), 1, spline.NbVPoles());
  weights.Init(1);
  if (spline.Weights()) weights = *spline.Weights();
  return weights;
}

/// The piece between two knots that holds the parameter, counted from 0. Beyond the ends the outer ones go on.
int PieceOf(const TColStd_Array1OfReal& knots, double t) {
  const double* const begin = &knots.First();
  const double* const next = std::upper_bound(begin + 1, begin + knots.Length() - 1, t);
  return static_cast<int>(next - begin) - 1;
}

/// Never before it, not even by rounding: the pieces would take that for the end of the turn.
double InFirstTurn(const TColStd_Array1OfReal& knots, double t) {
  return std::max(IntoPeriod(t, knots.First(), knots.Last() - knots.First()), knots.First());
}

double MiddleOf(const TColStd_Array1OfReal& knots, int piece) {
  return (knots(knots.Lower() + piece) + knots(knots.Lower() + piece + 1)) / 2;
}

}  // namespace

QuickSpline::QuickSpline(const Geom_BSplineSurface& s)
    : Geom_BSplineSurface(s.Poles(), WeightsOf(s), s.UKnots(), s.VKnots(), s.UMultiplicities(), s.VMultiplicities(),
                          s.UDegree(), s.VDegree(), s.IsUPeriodic(), s.IsVPeriodic()),
      m_pieces((s.NbUKnots() - 1) * (s.NbVKnots() - 1)) {}

const SplinePiece& QuickSpline::PieceAt(double& u, double& v) const {
  if (IsUPeriodic()) u = InFirstTurn(UKnots(), u);
  if (IsVPeriodic()) v = InFirstTurn(VKnots(), v);
  const int i = PieceOf(UKnots(), u), j = PieceOf(VKnots(), v);
  std::unique_ptr<const SplinePiece>& piece = m_pieces[i * (NbVKnots() - 1) + j];
  if (!piece) piece = std::make_unique<SplinePiece>(*this, MiddleOf(UKnots(), i), MiddleOf(VKnots(), j));
  return *piece;
}

#pragma once

#include <Geom_BSplineSurface.hxx>
#include <vector>

/// The part of a spline surface between two knots each way, as polynomials. These go on beyond the knots.
class SplinePiece {
 public:
  /// The piece that holds these parameters.
  SplinePiece(const Geom_BSplineSurface& spline, double u, double v);

  void D0(double u, double v, gp_Pnt& p) const;
  void D1(double u, double v, gp_Pnt& p, gp_Vec& du, gp_Vec& dv) const;
  void D2(double u, double v, gp_Pnt& p, gp_Vec& du, gp_Vec& dv, gp_Vec& duu, gp_Vec& dvv, gp_Vec& duv) const;

 private:
  /// The parameters of a direction run from -1 to 1 over the piece.
  struct Way {
    int degree;
    double middle, half;
  };
  static Way WayAt(double t, int degree, bool isPeriodic, const TColStd_Array1OfReal& knots, int& span);
  template <int kOrder>
  void Derive(double u, double v, gp_XYZ (&at)[kOrder + 1][kOrder + 1]) const;
  template <int kOrder, int kWidth>
  void Derive(double u, double v, gp_XYZ (&at)[kOrder + 1][kOrder + 1]) const;

  Way m_u, m_v;
  bool m_isRational;
  std::vector<double> m_factors;  // for each power of the way of higher degree those of the other, x y z [weight]
};

#pragma once

#include <memory>
#include <vector>

#include "modeler/geometry/spline_piece.h"

/// A spline surface as the layer keeps it, for thousands of evaluations. The usual one works out each point from the
/// poles; this one keeps the polynomials of all pieces in which it has been asked for points. To Open CASCADE it is a
/// spline like any other, so it has no type of its own there. Never change one: what it keeps would not follow.
class QuickSpline : public Geom_BSplineSurface {
 public:
  explicit QuickSpline(const Geom_BSplineSurface& spline);

  void D0(Standard_Real u, Standard_Real v, gp_Pnt& p) const override { PieceAt(u, v).D0(u, v, p); }
  void D1(Standard_Real u, Standard_Real v, gp_Pnt& p, gp_Vec& du, gp_Vec& dv) const override {
    PieceAt(u, v).D1(u, v, p, du, dv);
  }
  void D2(Standard_Real u, Standard_Real v, gp_Pnt& p, gp_Vec& du, gp_Vec& dv, gp_Vec& duu, gp_Vec& dvv,
          gp_Vec& duv) const override {
    PieceAt(u, v).D2(u, v, p, du, dv, duu, dvv, duv);
  }

 private:
  /// Brings parameters of closed directions into the first turn.
  const SplinePiece& PieceAt(double& u, double& v) const;

  mutable std::vector<std::unique_ptr<const SplinePiece>> m_pieces;  // v runs fastest
};

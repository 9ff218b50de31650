#pragma once

#include <Geom_SurfaceOfRevolution.hxx>
#include <gp_XYZ.hxx>

/// A surface of revolution as the layer keeps it. The usual one makes a matrix for each point; this one turns the
/// profile's point by a sine and a cosine. To Open CASCADE it is a surface like any other. Never change one: what it
/// keeps would not follow.
class QuickRevolution : public Geom_SurfaceOfRevolution {
 public:
  explicit QuickRevolution(const Geom_SurfaceOfRevolution& surface);

  void D0(Standard_Real u, Standard_Real v, gp_Pnt& p) const override;
  void D1(Standard_Real u, Standard_Real v, gp_Pnt& p, gp_Vec& du, gp_Vec& dv) const override;
  void D2(Standard_Real u, Standard_Real v, gp_Pnt& p, gp_Vec& du, gp_Vec& dv, gp_Vec& duu, gp_Vec& dvv,
          gp_Vec& duv) const override;

 private:
  class Turn;

  const Handle(Geom_Curve) m_profile;
  const gp_XYZ m_root, m_axis;
};

#include "modeler/geometry/quick_revolution.h"

#include <Geom_Curve.hxx>
#include <cmath>

class QuickRevolution::Turn {
 public:
  Turn(const gp_XYZ& axis, double angle) : m_axis(axis), m_cos(std::cos(angle)), m_sin(std::sin(angle)) {}

  gp_XYZ operator()(const gp_XYZ& way) const {
    return way * m_cos + Across(way) * m_sin + m_axis * (m_axis.Dot(way) * (1 - m_cos));
  }
  /// The way in which a turned point moves on.
  gp_XYZ Across(const gp_XYZ& way) const { return m_axis.Crossed(way); }

 private:
  const gp_XYZ& m_axis;
  const double m_cos, m_sin;
};

QuickRevolution::QuickRevolution(const Geom_SurfaceOfRevolution& surface)
    : Geom_SurfaceOfRevolution(surface.BasisCurve(), surface.Axis()),
      m_profile(BasisCurve()),
      m_root(Location().XYZ()),
      m_axis(Direction().XYZ()) {}

void QuickRevolution::D0(Standard_Real u, Standard_Real v, gp_Pnt& p) const {
  m_profile->D0(v, p);
  p = gp_Pnt(m_root + Turn(m_axis, u)(p.XYZ() - m_root));
}

void QuickRevolution::D1(Standard_Real u, Standard_Real v, gp_Pnt& p, gp_Vec& du, gp_Vec& dv) const {
  m_profile->D1(v, p, dv);
  const Turn turn(m_axis, u);
  const gp_XYZ fromRoot = turn(p.XYZ() - m_root);
  p = gp_Pnt(m_root + fromRoot);
  du = gp_Vec(turn.Across(fromRoot));
  dv = gp_Vec(turn(dv.XYZ()));
}

void QuickRevolution::D2(Standard_Real u, Standard_Real v, gp_Pnt& p, gp_Vec& du, gp_Vec& dv, gp_Vec& duu, gp_Vec& dvv,
                         gp_Vec& duv) const {
  m_profile->D2(v, p, dv, dvv);
  const Turn turn(m_axis, u);
  const gp_XYZ fromRoot = turn(p.XYZ() - m_root);
  p = gp_Pnt(m_root + fromRoot);
  du = gp_Vec(turn.Across(fromRoot));
  duu = gp_Vec(turn.Across(du.XYZ()));
  dv = gp_Vec(turn(dv.XYZ()));
  dvv = gp_Vec(turn(dvv.XYZ()));
  duv = gp_Vec(turn.Across(dv.XYZ()));
}

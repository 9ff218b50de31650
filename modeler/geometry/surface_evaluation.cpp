#include "modeler/geometry/surface_evaluation.h"

#include <Geom_OffsetSurface.hxx>
#include <cmath>

#include "modeler/geometry/geometry.h"
#include "modeler/records/occt_values.h"

namespace {

/// Both iso lines through the point have a length, and they cross.
bool IsRegular(SurfaceJet& jet, const FRParBox& window) {
  const double du = jet.u.Magnitude(), dv = jet.v.Magnitude();
  if (du * std::fabs(window.u_range().length()) < FR_KERN_RESABS) return false;
  if (dv * std::fabs(window.v_range().length()) < FR_KERN_RESABS) return false;
  jet.normal = jet.u.Crossed(jet.v);
  const double size = jet.normal.Magnitude();
  if (!(size > FR_RESNOR * du * dv)) return false;
  jet.normal /= size;
  return true;
}

template <class Evaluate>
SurfaceJet RegularJet(const SurfaceState& surface, double u, double v, const Evaluate& evaluate) {
  SurfaceJet jet;
  evaluate(u, v, jet);
  if (IsRegular(jet, surface.window)) return jet;
  const gp_Pnt point = jet.point;
  const double uMiddle = surface.window.u_range().mid_pt(), vMiddle = surface.window.v_range().mid_pt();
  for (double step = 1e-6; step < 0.1; step *= 10) {
    evaluate(u + (uMiddle - u) * step, v + (vMiddle - v) * step, jet);
    if (IsRegular(jet, surface.window)) break;
  }
  jet.point = point;
  return jet;
}

}  // namespace

SurfaceJet FirstOrder(const SurfaceState& surface, double u, double v) {
  return RegularJet(surface, u, v,
                    [&](double s, double t, SurfaceJet& jet) { surface.geom->D1(s, t, jet.point, jet.u, jet.v); });
}

SurfaceJet SecondOrder(const SurfaceState& surface, double u, double v) {
  return RegularJet(surface, u, v, [&](double s, double t, SurfaceJet& jet) {
    surface.geom->D2(s, t, jet.point, jet.u, jet.v, jet.uu, jet.vv, jet.uv);
  });
}

bool LacksNormals(const Handle(Geom_Surface) & surface) {
  const auto offset = Handle(Geom_OffsetSurface)::DownCast(surface);
  if (offset.IsNull()) return false;
  constexpr int kSteps = 24;
  const FRParBox range = NaturalSurface(offset->BasisSurface()).window;
  for (int i = 1; i < kSteps; ++i)
    for (int j = 1; j < kSteps; ++j) {
      gp_Pnt point;
      gp_Vec du, dv;
      offset->BasisSurface()->D1(range.u_range().low() + range.u_range().length() * i / kSteps,
                                 range.v_range().low() + range.v_range().length() * j / kSteps, point, du, dv);
      if (!(du.Crossed(dv).Magnitude() > FR_RESNOR * du.Magnitude() * dv.Magnitude())) return true;
    }
  return false;
}

/// The second fundamental form in an orthonormal frame of the tangent plane is a symmetric
/// matrix; half the angle of its deviation from a circle turns the frame onto its axes. At
/// an umbilic point any frame will do, and the one along u comes out.
PrincipalCurvatures CurvaturesOf(const SurfaceJet& jet) {
  const gp_Vec e1 = jet.u.Normalized(), e2 = jet.normal.Crossed(e1);
  const double a = jet.u.Magnitude(), b = jet.v.Dot(e1), c = jet.v.Dot(e2);
  const double uu = jet.uu.Dot(jet.normal), uv = jet.uv.Dot(jet.normal), vv = jet.vv.Dot(jet.normal);
  const double h11 = uu / (a * a);
  const double h12 = (uv / a - b * h11) / c;
  const double h22 = (vv - 2 * b * uv / a + b * b * h11) / (c * c);

  const double mean = (h11 + h22) / 2, spread = std::hypot((h11 - h22) / 2, h12);
  const double turn = std::atan2(2 * h12, h11 - h22) / 2;
  const gp_Vec first = e1 * std::cos(turn) + e2 * std::sin(turn);
  const FRUnitVector direction(FromOcct(first));
  return {{direction, FRUnitVector(FromOcct(jet.normal.Crossed(first)))}, {-(mean + spread), -(mean - spread)}};
}

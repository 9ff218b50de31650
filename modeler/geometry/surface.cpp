#include <Geom_ConicalSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Plane.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_ToroidalSurface.hxx>

#include "modeler/geometry/geometry.h"
#include "modeler/geometry/surface_evaluation.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

namespace {

/// The surface as a `Kind` of Open CASCADE, null when it is another one or missing.
template <class Kind>
opencascade::handle<Kind> As(const MOD_SURFACE& surface) {
  const MDLSurface* record = surface.data();
  return record ? opencascade::handle<Kind>::DownCast(record->geom) : nullptr;
}

/// The iso line at an apex or pole.
bool IsPoint(const CurveState& curve) {
  const auto at = [&](double part) { return FromOcct(curve.geom->Value(curve.low + part * (curve.high - curve.low))); };
  return at(0) == at(0.3) && at(0) == at(0.7);
}

template <class T>
void Put(T* out, const T& value) {
  if (out) *out = value;
}

}  // namespace

bool operator==(const MOD_SURFACE& a, const MOD_SURFACE& b) {
  if (IsDefined(a.data()) && IsDefined(b.data())) return a.data()->geom == b.data()->geom;
  return a.data() == b.data();
}

MOD_SURFACE MOD_SURFACE::copy() const {
  return IsDefined(data()) ? FreeSurface(*data()) : MOD_SURFACE();
}

void MOD_SURFACE::delete_surf() {
  *this = MOD_SURFACE();
}

mil_surf_type MOD_SURFACE::type() const {
  if (!IsDefined(data())) return mil_surf_type::none;
  const Handle(Standard_Type)& type = data()->geom->DynamicType();
  if (type == STANDARD_TYPE(Geom_Plane)) return mil_surf_type::plane;
  if (type == STANDARD_TYPE(Geom_CylindricalSurface)) return mil_surf_type::cone;
  if (type == STANDARD_TYPE(Geom_ConicalSurface)) return mil_surf_type::cone;
  if (type == STANDARD_TYPE(Geom_ToroidalSurface)) return mil_surf_type::torus;
  if (type == STANDARD_TYPE(Geom_SphericalSurface)) return mil_surf_type::sphere;
  return mil_surf_type::general;
}

int MOD_SURFACE::get_plane_params(FRPosition& root, FRUnitVector& normal) const {
  const auto plane = As<Geom_Plane>(*this);
  if (!plane) return 0;
  const gp_Ax3& frame = plane->Position();
  root = FromOcct(frame.Location());
  normal = FRUnitVector(FromOcct(gp_Vec(frame.XDirection().Crossed(frame.YDirection()))));
  return 1;
}

int MOD_SURFACE::get_cyl_params(FRPosition& root, double& radius, double& halfAngle, FRUnitVector& axis) const {
  if (const auto cylinder = As<Geom_CylindricalSurface>(*this)) {
    root = FromOcct(cylinder->Location());
    radius = cylinder->Radius();
    halfAngle = 0;
    axis = FromOcct(cylinder->Axis().Direction());
    return 1;
  }
  const auto cone = As<Geom_ConicalSurface>(*this);
  if (!cone) return 0;
  root = FromOcct(cone->Location());
  radius = cone->RefRadius();
  halfAngle = std::fabs(cone->SemiAngle());
  const FRUnitVector along = FromOcct(cone->Axis().Direction());
  axis = cone->SemiAngle() > 0 ? along : -along;  // towards the wider end
  return 1;
}

int MOD_SURFACE::get_sphere_params(FRPosition& centre, double& radius) const {
  const auto sphere = As<Geom_SphericalSurface>(*this);
  if (!sphere) return 0;
  centre = FromOcct(sphere->Location());
  radius = sphere->Radius();
  return 1;
}

/// The axis about which u runs: that of the circles which `getConstParamCurve` gives.
int MOD_SURFACE::get_torus_params(FRPosition& centre, double& major, double& minor, FRUnitVector& axis) const {
  const auto torus = As<Geom_ToroidalSurface>(*this);
  if (!torus) return 0;
  centre = FromOcct(torus->Location());
  major = torus->MajorRadius();
  minor = torus->MinorRadius();
  axis = FromOcct(torus->Position().Ax2().Direction());
  return 1;
}

FRPosition MOD_SURFACE::root_point() const {
  if (const auto elementary = As<Geom_ElementarySurface>(*this)) return FromOcct(elementary->Location());
  FRPosition middle;
  if (IsDefined(data())) {
    eval_UVparam(data()->window.u_range().mid_pt(), data()->window.v_range().mid_pt(), &middle);
  }
  return middle;
}

int MOD_SURFACE::getUVRange(FRParBox& range) const {
  if (!IsDefined(data())) return 0;
  range = data()->window;
  return 1;
}

int MOD_SURFACE::param(const FRPosition& p, double& u, double& v) const {
  if (!IsDefined(data())) return 0;
  return Guarded([&] { return int(NearestParameters(*data(), p, u, v)); });
}

FRPosition MOD_SURFACE::GetClosestPoint(const FRPosition& p) const {
  FRPosition closest;
  double u, v;
  if (param(p, u, v)) eval_UVparam(u, v, &closest);
  return closest;
}

int MOD_SURFACE::evaluate(double u, double v, int nu, int nv, FRPosition* p, double* derivs,
                          FRUnitVector* normal) const {
  FRPosition point;
  FRVector grid[16];
  if (!Evaluate(u, v, derivs ? nu : 0, derivs ? nv : 0, point, grid)) return 0;
  if (normal && !eval_UVparam(u, v, nullptr, normal)) return 0;
  Put(p, point);
  for (int i = 0; derivs && i < (nu + 1) * (nv + 1); ++i) grid[i].get(derivs + 3 * i);
  return 1;
}

int MOD_SURFACE::Evaluate(double u, double v, int nu, int nv, FRPosition& p, FRVector* derivs) const {
  constexpr int kHighest = 3;
  if (!IsDefined(data()) || std::min(nu, nv) < 0 || std::max(nu, nv) > kHighest) return 0;
  return Guarded([&] {
    const Geom_Surface& geom = *data()->geom;
    gp_Pnt point;
    gp_Vec by[3][3];  // order in v, then in u
    if (nu + nv == 0) {
      geom.D0(u, v, point);
    } else if (nu <= 1 && nv <= 1 && nu + nv < 2) {
      geom.D1(u, v, point, by[0][1], by[1][0]);
    } else {
      geom.D2(u, v, point, by[0][1], by[1][0], by[0][2], by[2][0], by[1][1]);
    }
    by[0][0] = gp_Vec(point.XYZ());
    for (int i = 0; derivs && i <= nv; ++i)
      for (int j = 0; j <= nu; ++j) derivs[j + (nu + 1) * i] = FromOcct(i + j <= 2 ? by[i][j] : geom.DN(u, v, j, i));
    p = FromOcct(point);
    return 1;
  });
}

int MOD_SURFACE::eval_UVparam(double u, double v, FRPosition* p, FRUnitVector* normal) const {
  return eval_UVparam_deriv(u, v, p, nullptr, nullptr, normal);
}

int MOD_SURFACE::eval_UVparam_deriv(double u, double v, FRPosition* p, FRUnitVector* du, FRUnitVector* dv,
                                    FRUnitVector* normal) const {
  if (!IsDefined(data())) return 0;
  return Guarded([&] {
    if (!du && !dv && !normal) {
      Put(p, FromOcct(data()->geom->Value(u, v)));
      return 1;
    }
    const SurfaceJet jet = FirstOrder(*data(), u, v);
    Put(p, FromOcct(jet.point));
    Put(du, FRUnitVector(FromOcct(jet.u.Normalized())));
    Put(dv, FRUnitVector(FromOcct(jet.v.Normalized())));
    Put(normal, FRUnitVector(FromOcct(jet.normal)));
    return 1;
  });
}

int MOD_SURFACE::EvalAtUVParam(double u, double v, FRPosition& p, FRUnitVector& normal) const {
  return eval_UVparam(u, v, &p, &normal);
}

int MOD_SURFACE::EvalAtUVParam(double u, double v, FRUnitVector& dir1, double& k1, FRUnitVector& dir2, double& k2,
                               FRUnitVector& normal) const {
  if (!IsDefined(data())) return 0;
  return Guarded([&] {
    const SurfaceJet jet = SecondOrder(*data(), u, v);
    const PrincipalCurvatures principal = CurvaturesOf(jet);
    dir1 = principal.direction[0], k1 = principal.curvature[0];
    dir2 = principal.direction[1], k2 = principal.curvature[1];
    normal = FRUnitVector(FromOcct(jet.normal));
    return 1;
  });
}

int MOD_SURFACE::eval_position(const FRPosition& p, FRUnitVector* dir1, double* k1, FRUnitVector* dir2, double* k2,
                               FRUnitVector* normal) const {
  double u, v, curvature1, curvature2;
  FRUnitVector direction1, direction2, up;
  if (!param(p, u, v) || !EvalAtUVParam(u, v, direction1, curvature1, direction2, curvature2, up)) return 0;
  Put(dir1, direction1), Put(k1, curvature1);
  Put(dir2, direction2), Put(k2, curvature2);
  Put(normal, up);
  return 1;
}

FRUnitVector MOD_SURFACE::EvalNormalAtPos(const FRPosition& p) const {
  FRUnitVector normal;
  double u, v;
  if (param(p, u, v)) eval_UVparam(u, v, nullptr, &normal);
  return normal;
}

MOD_CURVE MOD_SURFACE::getConstParamCurve(MIL_PARAM_ENUM kind, double value) const {
  if (!IsDefined(data())) return {};
  return Guarded([&]() -> MOD_CURVE {
    const bool constantU = kind == MIL_PARAM_ENUM::constantU;
    CurveState curve = NaturalCurve(constantU ? data()->geom->UIso(value) : data()->geom->VIso(value));
    const FRInterval range = constantU ? data()->window.v_range() : data()->window.u_range();
    curve.low = range.low();
    curve.high = range.high();
    return IsPoint(curve) ? MOD_CURVE() : FreeCurve(curve);
  });
}

int mil_plane::operator==(const mil_plane& other) const {
  return parallel(m_normal, other.m_normal, FR_KERN_RESNOR) == 1 && other.m_point.is_on_plane(m_normal, m_point) &&
         m_point.is_on_plane(other.m_normal, other.m_point);
}

#pragma once

#include "fr/modeler.h"

// The local geometry of a face at one point. Outputs that cannot be computed keep what the
// caller prepared; a default record tells by -1 or `valid` 0 that nothing was computed.

/// Partial derivatives of a surface at one pair of parameters.
class FRSurfDerivs {
 public:
  FRSurfDerivs() = default;
  FRSurfDerivs(const FRVector& u, const FRVector& v, const FRVector& uu, const FRVector& vv, const FRVector& uv)
      : m_u(u), m_v(v), m_uu(uu), m_vv(vv), m_uv(uv) {}

  const FRVector& deriv_u() const { return m_u; }
  const FRVector& deriv_v() const { return m_v; }
  const FRVector& deriv_uu() const { return m_uu; }
  const FRVector& deriv_vv() const { return m_vv; }
  const FRVector& deriv_uv() const { return m_uv; }
  /// Along u for 0, else along v.
  const FRVector& deriv(int i) const { return i == 0 ? m_u : m_v; }

 private:
  FRVector m_u, m_v, m_uu, m_vv, m_uv;
};

/// A surface evaluated at one pair of parameters. The normal is the surface's own.
class FRSurfParam {
 public:
  FRSurfParam() = default;
  FRSurfParam(const FRParPosition& param, const FRPosition& point, const FRUnitVector& normal, int numDerivs,
              const FRSurfDerivs& derivs)
      : m_param(param), m_point(point), m_normal(normal), m_derivs(derivs), m_numDerivs(numDerivs) {}

  const FRParPosition& param() const { return m_param; }
  const FRPosition& point() const { return m_point; }
  const FRUnitVector& normal() const { return m_normal; }
  const FRSurfDerivs& derivs() const { return m_derivs; }
  /// The order up to which `derivs` is valid.
  int num_derivs() const { return m_numDerivs; }

 private:
  FRParPosition m_param;
  FRPosition m_point;
  FRUnitVector m_normal;
  FRSurfDerivs m_derivs;
  int m_numDerivs = -1;
};

class FRSurfPrinCrvts {
 public:
  FRSurfPrinCrvts() = default;
  FRSurfPrinCrvts(double crvt1, const FRUnitVector& axis1, double crvt2, const FRUnitVector& axis2)
      : m_axis1(axis1), m_crvt1(crvt1), m_axis2(axis2), m_crvt2(crvt2) {}

  const FRUnitVector& prin_axis1() const { return m_axis1; }
  double prin_crvt1() const { return m_crvt1; }
  const FRUnitVector& prin_axis2() const { return m_axis2; }
  double prin_crvt2() const { return m_crvt2; }

 private:
  FRUnitVector m_axis1;
  double m_crvt1 = -1.0;
  FRUnitVector m_axis2;
  double m_crvt2 = -1.0;
};

/// Curvatures of the two parameter lines through a point, positive where they bend towards
/// the side to which Su x Sv points.
class FRSurfParamCrvts {
 public:
  FRSurfParamCrvts() = default;
  FRSurfParamCrvts(double u, double v) : m_u(u), m_v(v) {}

  /// Of the line along which u runs.
  double u_param_crvt() const { return m_u; }
  double v_param_crvt() const { return m_v; }
  double uv_param_crvt(int i) const { return i == 0 ? m_u : m_v; }

 private:
  double m_u = -1.0;
  double m_v = -1.0;
};

/// A point of a curve.
class FRCurveParam {
 public:
  FRCurveParam() = default;
  FRCurveParam(double param, const FRPosition& point, const FRUnitVector& tangent)
      : m_param(param), m_point(point), m_tangent(tangent) {}

  double param() const { return m_param; }
  const FRPosition& point() const { return m_point; }
  const FRUnitVector& tangent() const { return m_tangent; }

 private:
  double m_param = 0.0;
  FRPosition m_point;
  FRUnitVector m_tangent;
};

/// A point of a coedge, with the surface of a face evaluated there.
class FR_API FRCoedgeParam {
 public:
  FRCoedgeParam() = default;
  FRCoedgeParam(const FRCurveParam& curve, const FRSurfParam& surface)
      : m_valid(1), m_curve(curve), m_surface(surface) {}

  int valid() const { return m_valid; }
  const FRPosition& point() const { return m_curve.point(); }
  /// Unit tangent in the coedge's direction.
  const FRUnitVector& tangent() const { return m_curve.tangent(); }
  const FRUnitVector& normal() const { return m_surface.normal(); }
  const FRSurfParam& surface() const { return m_surface; }
  double ParamU() const { return m_surface.param().u(); }
  double ParamV() const { return m_surface.param().v(); }
  FRUnitVector UDirection() const { return normalise(m_surface.derivs().deriv_u()); }
  FRUnitVector VDirection() const { return normalise(m_surface.derivs().deriv_v()); }

  /// The tangent's components along the unit u and v directions, as a unit vector.
  FRUnitVector ParametricTangent() const;
  /// The parameter direction that the coedge follows best: 1 for u, 2 for v, negative against it.
  int GetParametricUV() const;
  FRUnitVector AlongUVDeriv() const;
  FRUnitVector AcrossUVDeriv() const;

 private:
  int m_valid = 0;
  FRCurveParam m_curve;
  FRSurfParam m_surface;
};

/// How a face bends at a point of a coedge: along it and across it.
class FR_API FRCoedgeCrvt {
 public:
  FRCoedgeCrvt() = default;
  FRCoedgeCrvt(const FRPosition& point, const FRUnitVector& tangent, const FRSurfPrinCrvts& principal)
      : m_point(point), m_tangent(tangent), m_valid(1), m_principal(principal) {}

  const FRPosition& point() const { return m_point; }
  const FRUnitVector& tangent() const { return m_tangent; }
  int valid() const { return m_valid; }
  const FRUnitVector& PrincipalDirection1() const { return m_principal.prin_axis1(); }
  const FRUnitVector& PrincipalDirection2() const { return m_principal.prin_axis2(); }
  double PrincipalCurvature1() const { return m_principal.prin_crvt1(); }
  double PrincipalCurvature2() const { return m_principal.prin_crvt2(); }
  double PrincipalCurvature(int i) const { return i == 1 ? PrincipalCurvature1() : PrincipalCurvature2(); }

  /// Which principal direction runs along the coedge: 1 or 2.
  int GetPrincipal() const;
  const FRUnitVector& AlongPrincipalDirection() const;
  const FRUnitVector& AcrossPrincipalDirection() const;
  double AlongCurvature() const;
  double AcrossCurvature() const;

 private:
  FRPosition m_point;
  FRUnitVector m_tangent;
  int m_valid = 0;
  FRSurfPrinCrvts m_principal;
};

/// Evaluates surfaces and works out how they bend. Curvatures are positive where the surface
/// bends towards its normal, which is the opposite of the modeler layer's own.
class FR_API FRSurfaceUtil {
 public:
  /// Derivatives up to order `num_derivs`, which is 1 or 2.
  static void GetSurfaceParam(const MOD_SURFACE& surface, int numDerivs, const FRParPosition& uv, FRSurfParam* out);

  // These need second derivatives: without them outputs stay and values are 0.
  static void GetPrincipalCrvts(const FRSurfParam& at, FRSurfPrinCrvts* out);
  static void GetParamCrvts(const FRSurfParam& at, FRSurfParamCrvts* out);
  static double GetGaussianCrvt(const FRSurfParam& at);
  static double GetMeanCrvt(const FRSurfParam& at);
};

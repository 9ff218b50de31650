#pragma once

#include "fr/modeler.h"

// The local geometry of a face at one point. Outputs that cannot be computed keep what the
// caller prepared; a default record tells by -1 or `valid` 0 that nothing was computed.

/// Partial derivatives of a surface at one pair of parameters.
class FRSurfDerivs {
 public:
  FRSurfDerivs() = default;
  FRSurfDerivs(const FRVector& u, const FRVector& v, const FRVector& uu, const FRVector& vv, const FRVector& uv)
      : u_(u), v_(v), uu_(uu), vv_(vv), uv_(uv) {}

  const FRVector& deriv_u() const { return u_; }
  const FRVector& deriv_v() const { return v_; }
  const FRVector& deriv_uu() const { return uu_; }
  const FRVector& deriv_vv() const { return vv_; }
  const FRVector& deriv_uv() const { return uv_; }
  /// Along u for 0, else along v.
  const FRVector& deriv(int i) const { return i == 0 ? u_ : v_; }

 private:
  FRVector u_, v_, uu_, vv_, uv_;
};

/// A surface evaluated at one pair of parameters. The normal is the surface's own.
class FRSurfParam {
 public:
  FRSurfParam() = default;
  FRSurfParam(const FRParPosition& param, const FRPosition& point, const FRUnitVector& normal, int num_derivs,
              const FRSurfDerivs& derivs)
      : param_(param), point_(point), normal_(normal), derivs_(derivs), num_derivs_(num_derivs) {}

  const FRParPosition& param() const { return param_; }
  const FRPosition& point() const { return point_; }
  const FRUnitVector& normal() const { return normal_; }
  const FRSurfDerivs& derivs() const { return derivs_; }
  /// The order up to which `derivs` is valid.
  int num_derivs() const { return num_derivs_; }

 private:
  FRParPosition param_;
  FRPosition point_;
  FRUnitVector normal_;
  FRSurfDerivs derivs_;
  int num_derivs_ = -1;
};

class FRSurfPrinCrvts {
 public:
  FRSurfPrinCrvts() = default;
  FRSurfPrinCrvts(double crvt1, const FRUnitVector& axis1, double crvt2, const FRUnitVector& axis2)
      : axis1_(axis1), crvt1_(crvt1), axis2_(axis2), crvt2_(crvt2) {}

  const FRUnitVector& prin_axis1() const { return axis1_; }
  double prin_crvt1() const { return crvt1_; }
  const FRUnitVector& prin_axis2() const { return axis2_; }
  double prin_crvt2() const { return crvt2_; }

 private:
  FRUnitVector axis1_;
  double crvt1_ = -1.0;
  FRUnitVector axis2_;
  double crvt2_ = -1.0;
};

/// Curvatures of the two parameter lines through a point, positive where they bend towards
/// the side to which Su x Sv points.
class FRSurfParamCrvts {
 public:
  FRSurfParamCrvts() = default;
  FRSurfParamCrvts(double u, double v) : u_(u), v_(v) {}

  /// Of the line along which u runs.
  double u_param_crvt() const { return u_; }
  double v_param_crvt() const { return v_; }
  double uv_param_crvt(int i) const { return i == 0 ? u_ : v_; }

 private:
  double u_ = -1.0;
  double v_ = -1.0;
};

/// A point of a curve.
class FRCurveParam {
 public:
  FRCurveParam() = default;
  FRCurveParam(double param, const FRPosition& point, const FRUnitVector& tangent)
      : param_(param), point_(point), tangent_(tangent) {}

  double param() const { return param_; }
  const FRPosition& point() const { return point_; }
  const FRUnitVector& tangent() const { return tangent_; }

 private:
  double param_ = 0.0;
  FRPosition point_;
  FRUnitVector tangent_;
};

/// A point of a coedge, with the surface of a face evaluated there.
class FR_API FRCoedgeParam {
 public:
  FRCoedgeParam() = default;
  FRCoedgeParam(const FRCurveParam& curve, const FRSurfParam& surface) : valid_(1), curve_(curve), surface_(surface) {}

  int valid() const { return valid_; }
  const FRPosition& point() const { return curve_.point(); }
  /// Unit tangent in the coedge's direction.
  const FRUnitVector& tangent() const { return curve_.tangent(); }
  const FRUnitVector& normal() const { return surface_.normal(); }
  const FRSurfParam& surface() const { return surface_; }
  double ParamU() const { return surface_.param().u(); }
  double ParamV() const { return surface_.param().v(); }
  FRUnitVector UDirection() const { return normalise(surface_.derivs().deriv_u()); }
  FRUnitVector VDirection() const { return normalise(surface_.derivs().deriv_v()); }

  /// The tangent's components along the unit u and v directions, as a unit vector.
  FRUnitVector ParametricTangent() const;
  /// The parameter direction that the coedge follows best: 1 for u, 2 for v, negative against it.
  int GetParametricUV() const;
  FRUnitVector AlongUVDeriv() const;
  FRUnitVector AcrossUVDeriv() const;

 private:
  int valid_ = 0;
  FRCurveParam curve_;
  FRSurfParam surface_;
};

/// How a face bends at a point of a coedge: along it and across it.
class FR_API FRCoedgeCrvt {
 public:
  FRCoedgeCrvt() = default;
  FRCoedgeCrvt(const FRPosition& point, const FRUnitVector& tangent, const FRSurfPrinCrvts& principal)
      : point_(point), tangent_(tangent), valid_(1), principal_(principal) {}

  const FRPosition& point() const { return point_; }
  const FRUnitVector& tangent() const { return tangent_; }
  int valid() const { return valid_; }
  const FRUnitVector& PrincipalDirection1() const { return principal_.prin_axis1(); }
  const FRUnitVector& PrincipalDirection2() const { return principal_.prin_axis2(); }
  double PrincipalCurvature1() const { return principal_.prin_crvt1(); }
  double PrincipalCurvature2() const { return principal_.prin_crvt2(); }
  double PrincipalCurvature(int i) const { return i == 1 ? PrincipalCurvature1() : PrincipalCurvature2(); }

  /// Which principal direction runs along the coedge: 1 or 2.
  int GetPrincipal() const;
  const FRUnitVector& AlongPrincipalDirection() const;
  const FRUnitVector& AcrossPrincipalDirection() const;
  double AlongCurvature() const;
  double AcrossCurvature() const;

 private:
  FRPosition point_;
  FRUnitVector tangent_;
  int valid_ = 0;
  FRSurfPrinCrvts principal_;
};

/// Evaluates surfaces and works out how they bend. Curvatures are positive where the surface
/// bends towards its normal, which is the opposite of the modeler layer's own.
class FR_API FRSurfaceUtil {
 public:
  /// Derivatives up to order `num_derivs`, which is 1 or 2.
  static void GetSurfaceParam(const MOD_SURFACE& surface, int num_derivs, const FRParPosition& uv, FRSurfParam* out);

  // These need second derivatives: without them outputs stay and values are 0.
  static void GetPrincipalCrvts(const FRSurfParam& at, FRSurfPrinCrvts* out);
  static void GetParamCrvts(const FRSurfParam& at, FRSurfParamCrvts* out);
  static double GetGaussianCrvt(const FRSurfParam& at);
  static double GetMeanCrvt(const FRSurfParam& at);
};

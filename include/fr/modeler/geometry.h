#pragma once

#include "fr/modeler/handles.h"
#include "fr/values.h"

/// Kind of a surface as stored. Callers preset `none`.
enum class mil_surf_type {
  plane = 0,
  cone = 1,  // a cylinder is a cone of half-angle 0
  sphere = 2,
  torus = 3,
  general = 4,
  none = 5,
};

/// Kind of a surface after simplification. Callers preset `unknown`.
enum class MILSurfaceType {
  plane = 0,
  cone = 1,
  sphere = 2,
  torus = 3,
  general = 4,
  extrusion = 5,
  revolution = 6,
  unknown = 7,
};

enum class mil_curve_type {
  line = 0,
  circle = 1,
  ellipse = 2,
  general = 5,
  notAnalytic = 8,
};
using MILCurveType = mil_curve_type;

/// `constantU` is the curve of constant u, along which v runs.
enum class MIL_PARAM_ENUM { constantU = 0, constantV = 1 };

class MOD_BODY;

/// The unbounded carrier of a face, or a surface made for a caller. Normals are the
/// surface's own, Su x Sv; a face turns them by its sense.
class FR_API MOD_SURFACE : public FRENTITYBASE {
 public:
  FR_HANDLE_MEMBERS(MOD_SURFACE, FRSURFACE, MDLSurface, SurfaceRecord)
  MOD_ENT entity() const { return MOD_ENT(*this); }

  MOD_SURFACE copy() const;
  void delete_surf();

  mil_surf_type type() const;
  mil_surf_type GetType() const { return type(); }
  int get_plane_params(FRPosition& root, FRUnitVector& normal) const;
  int get_cyl_params(FRPosition& root, double& radius, double& halfAngle, FRUnitVector& axis) const;
  int get_sphere_params(FRPosition& centre, double& radius) const;
  int get_torus_params(FRPosition& centre, double& major, double& minor, FRUnitVector& axis) const;
  FRPosition root_point() const;

  /// The surface's whole range, always finite: one period in a closed direction, 1e5 to
  /// each side of the root in an unbounded one.
  int getUVRange(FRParBox& range) const;
  int GetUVRange(FRParBox& range) const { return getUVRange(range); }
  void SetUVRange(const FRParBox& range);

  /// Parameters of the surface point nearest to `p`, in closed directions inside the window.
  int param(const FRPosition& p, double& u, double& v) const;
  int GetParam(const FRPosition& p, double& u, double& v) const { return param(p, u, v); }
  FRPosition GetClosestPoint(const FRPosition& p) const;

  /// The vector for order j in u and i in v starts at `derivs[3 * ((nu + 1) * i + j)]`.
  int evaluate(double u, double v, int nu, int nv, FRPosition* p, double* derivs, FRUnitVector* normal) const;
  /// The same grid as vectors: index j + (nu + 1) * i.
  int Evaluate(double u, double v, int nu, int nv, FRPosition& p, FRVector* derivs) const;
  int eval_UVparam(double u, double v, FRPosition* p, FRUnitVector* normal = nullptr) const;
  int eval_UVparam_deriv(double u, double v, FRPosition* p, FRUnitVector* du, FRUnitVector* dv,
                         FRUnitVector* normal) const;
  int EvalAtUVParam(double u, double v, FRPosition& p, FRUnitVector& normal) const;
  /// Principal directions and curvatures; k > 0 where the surface bends away from its normal.
  int EvalAtUVParam(double u, double v, FRUnitVector& dir1, double& k1, FRUnitVector& dir2, double& k2,
                    FRUnitVector& normal) const;
  int eval_position(const FRPosition& p, FRUnitVector* dir1, double* k1, FRUnitVector* dir2, double* k2,
                    FRUnitVector* normal) const;
  FRUnitVector EvalNormalAtPos(const FRPosition& p) const;

  /// A new curve, owned by the caller; null on failure.
  MOD_CURVE getConstParamCurve(MIL_PARAM_ENUM kind, double value) const;
};
using MILSurface = MOD_SURFACE;

/// The same surface object, not the same shape.
FR_API bool operator==(const MOD_SURFACE& a, const MOD_SURFACE& b);
inline bool operator!=(const MOD_SURFACE& a, const MOD_SURFACE& b) {
  return !(a == b);
}

/// A curve with finite limits: the geometry of an edge, or a free curve made for a caller.
/// Closest points, intersections and the bounded test honour the limits, evaluation does not.
class FR_API MOD_CURVE : public FRENTITYBASE {
 public:
  FR_HANDLE_MEMBERS(MOD_CURVE, FRCURVE, MDLCurve, CurveRecord)
  MOD_ENT entity() const { return MOD_ENT(*this); }

  mil_curve_type type() const;
  int GetType(MILCurveType& type) const;
  /// The limits; with two positions the interval between them.
  int getInterval(FRInterval& range, const FRPosition* start = nullptr, const FRPosition* end = nullptr) const;
  int eval_position(double t, FRPosition& point, FRUnitVector* tangent = nullptr) const;
  int EvalAtParam(double t, FRPosition& point, FRUnitVector* tangent = nullptr) const {
    return eval_position(t, point, tangent);
  }
  int GetTangent(double t, FRUnitVector& tangent) const;
  /// Parameter of the nearest point on the unlimited curve.
  int GetParam(const FRPosition& p, double& t) const;
  int GetClosestPoint(const FRPosition& p, FRPosition& q) const;
  int TestPointOnCurve(const FRPosition& p, int unbounded) const;
  double length(double t0, double t1) const;
  int getLineParams(FRPosition& point, FRUnitVector& dir) const;
  int GetLineParams(FRPosition& point, FRUnitVector& dir) const { return getLineParams(point, dir); }
  int getCircleParams(FRPosition& centre, FRUnitVector& normal, double& radius) const;
  int getEllipseParams(FRPosition& centre, double& r1, FRUnitVector& axis1, double& r2, FRUnitVector& axis2) const;
  MOD_CURVE copy() const;
  int delete_curve();
  /// A wire body of one edge on a copy of the curve.
  int createWireBody(const FRInterval& range, MOD_BODY& out) const;
};
using MILCurve = MOD_CURVE;

/// Equal when the normals point the same way and each point lies in the other plane.
class FR_API mil_plane {
 public:
  mil_plane(const FRPosition& point, const FRUnitVector& normal) : m_point(point), m_normal(normal) {}
  int operator==(const mil_plane& other) const;

 private:
  FRPosition m_point;
  FRUnitVector m_normal;
};

/// Simple curves of the host's sketches.
class FR_API CSimGeomCurve {
 public:
  virtual int GetType() const = 0;  // 1 linear, 2 circular, 3 elliptical
  virtual ~CSimGeomCurve() = default;
};

class FR_API CSimGeomLinearCurve : public CSimGeomCurve {
 public:
  CSimGeomLinearCurve(const FRPosition& root, const FRUnitVector& direction, const FRPosition& start,
                      const FRPosition& end, const FRPosition& mid)
      : m_root(root), m_direction(direction), m_start(start), m_end(end), m_mid(mid) {}
  int GetType() const override { return 1; }
  void GetData(FRPosition& root, FRUnitVector& direction, FRPosition& start, FRPosition& end, FRPosition& mid) const {
    root = m_root, direction = m_direction, start = m_start, end = m_end, mid = m_mid;
  }

 private:
  FRPosition m_root;
  FRUnitVector m_direction;
  FRPosition m_start, m_end, m_mid;
};

class FR_API CSimGeomCircularCurve : public CSimGeomCurve {
 public:
  CSimGeomCircularCurve(const FRPosition& centre, const FRVector& radius, const FRUnitVector& normal,
                        const FRPosition& start, const FRPosition& end, const FRPosition& mid)
      : m_centre(centre), m_radius(radius), m_normal(normal), m_start(start), m_end(end), m_mid(mid) {}
  int GetType() const override { return 2; }
  void GetData(FRPosition& centre, FRVector& radius, FRUnitVector& normal, FRPosition& start, FRPosition& end,
               FRPosition& mid) const {
    centre = m_centre, radius = m_radius, normal = m_normal, start = m_start, end = m_end, mid = m_mid;
  }

 private:
  FRPosition m_centre;
  FRVector m_radius;
  FRUnitVector m_normal;
  FRPosition m_start, m_end, m_mid;
};

class FR_API CSimGeomEllipticalCurve : public CSimGeomCurve {
 public:
  CSimGeomEllipticalCurve(const FRPosition& centre, const FRPosition& axis1, const FRPosition& axis2,
                          const FRPosition& start, const FRPosition& end, const FRPosition& mid)
      : m_centre(centre), m_axis1(axis1), m_axis2(axis2), m_start(start), m_end(end), m_mid(mid) {}
  int GetType() const override { return 3; }
  void GetData(FRPosition& centre, FRPosition& axis1, FRPosition& axis2, FRPosition& start, FRPosition& end,
               FRPosition& mid) const {
    centre = m_centre, axis1 = m_axis1, axis2 = m_axis2, start = m_start, end = m_end, mid = m_mid;
  }

 private:
  FRPosition m_centre, m_axis1, m_axis2, m_start, m_end, m_mid;
};

/*
 * Relates points, curves and faces to the revolve axis that m_controls holds. The mixed-volume
 * tests sample surface normals to find out whether a face or a curve on it looks towards the axis
 * in one place and away from it in another. GetRevolveProfile finds the parameter line that forms
 * the outline of a revolved face in a given plane, and GetCurveInterval and Stretch work out which
 * part of that line lies between the limits.
 */
#include <cmath>

#include "fr/profiles/param_utils.h"
#include "topology/coedges.h"

FRPosition FRParamUtils::FootOnAxis(const FRPosition& point) const {
  FRUnitVector axis;
  FRPosition onAxis;
  m_controls.GetRevolveAxisInfo(axis, onAxis);
  return point.project(onAxis, axis);
}

double FRParamUtils::GetDistanceOfPointFromRevAxis(const FRPosition& point) const {
  FRUnitVector axis;
  FRPosition onAxis;
  m_controls.GetRevolveAxisInfo(axis, onAxis);
  // Without an axis there is nothing to measure from, and the distance counts as 0.
  return axis == FRNullUnitVector ? 0 : point.distance(FootOnAxis(point));
}

int FRParamUtils::CheckSplineCurveCircular(const MOD_CURVE& curve, double& radius, FRPosition& centre) const {
  constexpr int kSamples = 10;
  FRInterval range;
  FRPosition first;
  if (!curve.getInterval(range)) return 0;
  curve.eval_position(range.low(), first);
  const double distance = GetDistanceOfPointFromRevAxis(first);
  for (int i = 1; i < kSamples; ++i) {
    FRPosition point;
    // Ten samples make nine steps, so the last one falls on the end of the range.
    curve.eval_position(range.low() + i * range.length() / (kSamples - 1), point);
    // Compares just the distance from the axis, not the height along it. Radius and centre are
    // written only when all samples agree.
    if (std::abs(GetDistanceOfPointFromRevAxis(point) - distance) >= FR_RESABS) return 0;
  }
  radius = distance;
  centre = FootOnAxis(first);
  return 1;
}

int FRParamUtils::IsMixedVolTypeFace(const MOD_FACE& face) const {
  MILSurfaceType kind = MILSurfaceType::unknown;
  int simplified = 0;
  face.GetSimplifiedSurfaceType2(kind, simplified);
  // Other kinds of surface are answered with 0 without a look at their normals.
  if (kind != MILSurfaceType::torus && kind != MILSurfaceType::revolution) return 0;
  bool inwards = false, outwards = false;
  for (const MOD_COEDGE& coedge : CoedgesOf(face)) {
    const FRPosition middle = coedge.mid_pos();
    // The cosine between the normal and the direction to the axis: above zero the face looks
    // inwards, below zero outwards. It is taken at the middle of each edge, and nothing inside the
    // face is sampled.
    const double towardsAxis = face.normal(middle) % normalise(FootOnAxis(middle) - middle);
    inwards |= towardsAxis > FR_KERN_RESABS;
    outwards |= towardsAxis < -FR_KERN_RESABS;
  }
  return inwards && outwards;
}

namespace {

/// A stretch of a curve between two points, the way the surface's parameter grows. On a
/// closed curve that may lead across its start.
FRInterval Stretch(const MOD_SURFACE& surface, const MOD_CURVE& curve, const FRPosition& from, const FRPosition& to,
                   bool alongV) {
  FRInterval range;
  FRPosition low, high, middle;
  double t0 = 0, t1 = 0;
  curve.getInterval(range);
  curve.eval_position(range.low(), low);
  curve.eval_position(range.high(), high);
  curve.GetParam(from, t0);
  curve.GetParam(to, t1);
  // An open curve has one way between two points, so the parameters are used as they are.
  if (low != high) return {t0, t1};

  const auto parameter = [&](const FRPosition& point) {
    double u = 0, v = 0;
    surface.param(point, u, v);
    return alongV ? v : u;
  };
  // On a closed curve two ways join the points. The middle of the direct one shows which of them
  // follows the surface's parameter.
  curve.eval_position((t0 + t1) / 2, middle);
  const double w0 = parameter(from), w1 = parameter(to), wMiddle = parameter(middle);
  const bool descends = w0 > w1 + FR_RESABS;
  const bool isBetween = descends ? w1 - FR_RESABS <= wMiddle && wMiddle <= w0 + FR_RESABS
                                  : w0 - FR_RESABS < wMiddle && wMiddle < w1 + FR_RESABS;
  if (t0 > t1) std::swap(t0, t1);
  // If the surface and the curve share their parameter in degrees, 10 to 350 has its middle 180
  // between the ends and stays 10 to 350. From 350 to 10 descends with 180 in between, so the
  // other way is taken: 350 to 370, across the start.
  return descends == isBetween ? FRInterval(t1, t0 + range.length()) : FRInterval(t0, t1);
}

/// 1 when the surface looks at the axis, -1 away from it; 0 where it stands nearly along or
/// across, which tells nothing.
int SideAt(const MOD_FACE& face, const FRPosition& point, const FRPosition& onAxis) {
  const double cosine = face.normal(point) % normalise(onAxis - point);
  const double size = std::abs(cosine);
  if (size <= FR_KERN_RESABS || size >= 1 - FR_KERN_RESABS) return 0;
  return cosine > 0 ? 1 : -1;
}

}  // namespace

/// The two ends are compared with each other, and what lies between them with the first sample there.
int FRParamUtils::IsMixedVolTypeCurve(const MOD_CURVE& curve, const MOD_FACE& face, const FRPosition& from,
                                      const FRPosition& to, int alongV) const {
  if (curve.isNULL() || face.isNULL()) return 0;
  constexpr int kSteps = 10, kSamples = 8;
  const FRInterval stretch = Stretch(face.geometry(), curve, from, to, alongV);
  const auto sideAt = [&](int step) {
    FRPosition point;
    curve.eval_position(stretch.low() + step * stretch.length() / kSteps, point);
    return SideAt(face, point, FootOnAxis(point));
  };
  // The product is negative only for opposite sides; a 0 from SideAt on either end decides
  // nothing.
  if (sideAt(0) * sideAt(kSteps) < 0) return 1;
  const int first = sideAt(1);
  for (int i = 2; i <= kSamples; ++i)
    if (first * sideAt(i) < 0) return 1;
  return 0;
}

int FRParamUtils::GetCurveInterval(const MOD_FACE& face, const FRFaceWithLimits* info, const MOD_CURVE& curve,
                                   const FRParPosition& uv, int alongV, FRInterval& interval) const {
  if (!info) return 0;
  FREDGE edge1, edge2;
  FRPosition limit1, limit2;
  // A limit given as a point goes before one given as an edge, which is represented by its middle.
  if (!info->GetPoint1(limit1) && info->GetEdge1(edge1)) limit1 = MOD_EDGE(edge1).mid_pos();
  if (!info->GetPoint2(limit2) && info->GetEdge2(edge2)) limit2 = MOD_EDGE(edge2).mid_pos();
  const MOD_SURFACE surface = face.geometry();
  double bounds[4] = {}, u1 = 0, v1 = 0, u2 = 0, v2 = 0;
  face.GetUVBounds(bounds);
  surface.param(limit1, u1, v1);
  surface.param(limit2, u2, v2);
  double from = alongV ? v1 : u1, to = alongV ? v2 : u2;
  const double low = bounds[alongV ? 2 : 0], high = bounds[alongV ? 3 : 1];
  // Limits further apart than the face is wide are replaced by the face's own bounds: -1 and 5 on
  // a face from 0 to 1 become 0 and 1. Only the widths are compared, so 0.5 and 1.4 stay.
  if (std::abs(from - to) - FR_KERN_RESABS > std::abs(high - low)) {
    from = low;
    to = high;
  }
  const auto pointAt = [&](double along) {
    FRPosition point;
    // One parameter moves and the other keeps the value from uv, so the points lie on the
    // parameter line that the caller chose.
    alongV ? surface.eval_UVparam(uv.u(), along, &point) : surface.eval_UVparam(along, uv.v(), &point);
    return point;
  };
  interval = Stretch(surface, curve, pointAt(from), pointAt(to), alongV);
  return 1;
}

namespace {

/// One of the two families of parameter lines runs round the axis, the other one is the
/// outline.
bool RunsRoundAxis(const FRParamUtils& utils, const MOD_CURVE& line, const FRUnitVector& axis, double& radius,
                   FRPosition& centre) {
  FRUnitVector normal;
  // For a true circle the direction of its normal decides.
  if (line.getCircleParams(centre, normal, radius)) return parallel(normal, axis) != 0;
  // A straight line parallel to the axis also keeps one distance from it and would pass the
  // sampling, so lines are ruled out first.
  return line.type() != mil_curve_type::line && utils.CheckSplineCurveCircular(line, radius, centre);
}

}  // namespace

int FRParamUtils::GetRevolveProfile(const MOD_FACE& face, const FRFaceWithLimits* info, MOD_CURVE& curve,
                                    FRInterval& interval, const MOD_FACE& plane) const {
  MILSurfaceType kind = MILSurfaceType::unknown;
  int simplified = 0;
  face.GetSimplifiedSurfaceType(kind, simplified);
  if (!info || kind == MILSurfaceType::sphere) return 0;
  FRUnitVector axis;
  FRPosition onAxis, centre;
  m_controls.GetRevolveAxisInfo(axis, onAxis);

  const MOD_SURFACE surface = face.geometry();
  double u = 0, v = 0, radius = 0;
  surface.param(face.get_point_on_face(), u, v);
  // With u held constant, v varies along the line. If that line runs round the axis, the outline
  // is the one with constant v, and the other way about.
  const bool roundAtU =
      RunsRoundAxis(*this, surface.getConstParamCurve(MIL_PARAM_ENUM::constantU, u), axis, radius, centre);
  if (!roundAtU &&
      !RunsRoundAxis(*this, surface.getConstParamCurve(MIL_PARAM_ENUM::constantV, v), axis, radius, centre))
    return 0;

  const FRPosition inPlane = plane.get_point_on_face();
  // Goes from the ring's centre towards the plane's side of the axis by the radius. With the axis
  // along z, centre (0,0,5), radius 3 and a plane point (7,0,2), the target is (3,0,5).
  const FRPosition target = centre + normalise(inPlane - inPlane.project(onAxis, axis)) * radius;
  const FRPosition onFace = surface.GetClosestPoint(target);
  // The point has to lie on the plane's face, or the outline through it would belong elsewhere. Up
  // to here curve and interval are untouched.
  if (!plane.isOnFace(onFace)) return 0;
  surface.param(onFace, u, v);
  curve = roundAtU ? surface.getConstParamCurve(MIL_PARAM_ENUM::constantV, v)
                   : surface.getConstParamCurve(MIL_PARAM_ENUM::constantU, u);
  return GetCurveInterval(face, info, curve, {u, v}, !roundAtU, interval);
}

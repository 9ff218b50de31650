/*
 * Answers questions about single faces and rim edges: what kind of wall a face can be, where its
 * axis lies, which way it looks and what an edge says of an end. GetFaceHoleType classifies a face
 * and keeps the result on it; the type passed to GetFaceSurfaceParams then decides how position,
 * axis and radii are read. The sense functions measure normals against such an axis, and the edge
 * functions work from convexity and partner coedges.
 */
#include "holes/recognizer/wall_geometry.h"

#include <cmath>

namespace {

FRHoleFeatureType TypeOf(MILSurfaceType kind, bool simplified) {
  switch (kind) {
    case MILSurfaceType::cone:
      return simplified ? FRHoleFeatureType::ConeSimplified : FRHoleFeatureType::Cone;
    case MILSurfaceType::sphere:
      return simplified ? FRHoleFeatureType::SphereSimplified : FRHoleFeatureType::Sphere;
    case MILSurfaceType::torus:
      return simplified ? FRHoleFeatureType::TorusSimplified : FRHoleFeatureType::Torus;
    case MILSurfaceType::revolution:
      // A revolution is accepted only when simplified, the form in which GetFaceSurfaceParams asks
      // for its axis.
      return simplified ? FRHoleFeatureType::Revolution : FRHoleFeatureType::None;
    default:
      return FRHoleFeatureType::None;
  }
}

}  // namespace

FRHoleFeatureType GetFaceHoleType(const MOD_FACE& face) {
  if (const auto* known = static_cast<FRHoleFaceAttribute*>(QueryFRHoleAttribOnEntity(face))) return known->GetType();
  MILSurfaceType kind = MILSurfaceType::unknown;
  int simplified = 0;
  face.GetSimplifiedSurfaceType(kind, simplified);
  const FRHoleFeatureType type = TypeOf(kind, simplified == 1);
  // None is stored as well, so that such a face isn't examined again either. This function doesn't
  // renew the stored type if the surface changes later.
  AttachFRHoleFaceAttrib(face, type);
  return type;
}

bool GetFaceSurfaceParams(const MOD_FACE& face, FRHoleFeatureType type, HoleSurfaceParams& params) {
  const MOD_SURFACE surface = face.geometry();
  if (!surface.data()) return false;
  // Values of an earlier call must not linger, as the sphere cases set no axis and the revolution
  // case no radius. A face without a surface returns before this and leaves params alone.
  params = {};
  switch (type) {
    case FRHoleFeatureType::Cylinder:
    case FRHoleFeatureType::Cone:
      surface.get_cyl_params(params.position, params.radius, params.second, params.axis);
      return true;
    case FRHoleFeatureType::CylinderSimplified:
    case FRHoleFeatureType::ConeSimplified:
      face.get_analytic_cyl_params(params.position, params.radius, params.second, params.axis);
      return true;
    case FRHoleFeatureType::Torus:
      surface.get_torus_params(params.position, params.radius, params.second, params.axis);
      return true;
    case FRHoleFeatureType::TorusSimplified:
      face.get_analytic_torus_params(params.position, params.radius, params.second, params.axis);
      return true;
    case FRHoleFeatureType::Sphere:
      surface.get_sphere_params(params.position, params.radius);
      return true;
    case FRHoleFeatureType::SphereSimplified:
      face.get_analytic_sphere_params(params.position, params.radius);
      return true;
    case FRHoleFeatureType::Revolution:
      face.GetSimplifiedRevolveParams(params.axis, params.position);
      return true;
    default:
      return false;
  }
}

int GetNormalSense(const FRPosition& point, const FRUnitVector& normal, const FRPosition& onAxis,
                   const FRUnitVector& axis, double tolerance) {
  // With the axis along z, the point (3, 0, 5) has its foot at (0, 0, 5), so the way inwards is
  // (-1, 0, 0). A normal of (-1, 0, 0) then gives 1, and one of (0, 0, 1) gives 0.
  const double inwards = normal % normalise(point.project(onAxis, axis) - point);
  return inwards > tolerance ? 1 : inwards < -tolerance ? -1 : 0;
}

int GetTorusSense(const MOD_FACE& wall, const HoleTorus& torus, const FRPosition& beside,
                  const FRUnitVector& outwards) {
  // With radii 10 and 2 the candidates lie 12 and 8 from the axis. If the wall is the outer half
  // of the tube, it meets the first exactly and misses the second by about 2.83, so the outer
  // point is used. On a tie the inner one is.
  const FRPosition outer = beside + outwards * (torus.radius + torus.minorRadius);
  const FRPosition inner = beside + outwards * (torus.radius - torus.minorRadius);
  const FRPosition onOuter = wall.get_closest_point(outer), onInner = wall.get_closest_point(inner);
  const bool isOuter = onInner.distance(inner) - FR_KERN_RESABS > onOuter.distance(outer);
  const FRPosition& point = isOuter ? onOuter : onInner;
  return GetNormalSense(point, wall.normal(point), torus.onAxis, torus.axis);
}

bool IsDiameterWithinLimit(const FRHoleRecogInfo& info, double limit) {
  double diameter = 0;
  // A cone is judged by its wider end: radii 3 and 5 make 10. Revolutions and None keep 0 and so
  // pass a limit of zero or more.
  if (IsConical(info.FeatureType))
    diameter = 2 * std::max(info.RadiusAtExtent1, info.RadiusAtExtent2);
  else if (info.FeatureType != FRHoleFeatureType::Revolution && info.FeatureType != FRHoleFeatureType::None)
    diameter = 2 * info.Radius;
  return diameter <= limit + FR_KERN_RESABS;
}

HoleEdgeClass ClassOf(const MOD_COEDGE& coedge) {
  const mil_ed_convexity code = FREdgeUtil::GetMidConvexity(coedge.edge());
  // The last line takes whatever isn't convex as concave, so codes that name no clear side have to
  // be sorted out before it.
  if (code == mil_ed_convexity::smooth) return HoleEdgeClass::Convex;
  if (code == mil_ed_convexity::unknown)
    return coedge.partner().data() ? HoleEdgeClass::Unknown : HoleEdgeClass::Convex;
  return ConvexityOf(code) == FRConvexity::convex ? HoleEdgeClass::Convex : HoleEdgeClass::Concave;
}

bool IsConcaveRim(const MOD_COEDGE& coedge) {
  const mil_ed_convexity code = FREdgeUtil::GetMidConvexity(coedge.edge());
  // Unlike ClassOf this lists what it accepts, so an unknown or plainly smooth edge gives false.
  return code == mil_ed_convexity::concave || code == mil_ed_convexity::smoothConcave;
}

std::vector<MOD_COEDGE> RimOf(const FRBoundary& boundary) {
  AFRList<FRFin*> fins;
  boundary.GetFins(fins);
  // The order of the fins is kept, because the wrap angle is summed from one rim coedge to the
  // next.
  std::vector<MOD_COEDGE> rim;
  for (const FRFin* fin : fins)
    if (fin) rim.push_back(fin->GetCoedge());
  return rim;
}

BeyondRim::BeyondRim(const MOD_COEDGE& rim, FRHoleFeatureType wall) {
  // The three assignments build on each other: the flag picks the coedge, and the coedge gives the
  // face.
  skippedFillet = !IsToroidal(wall) && rim.owner_face_partner().analytic_type() == mil_surf_type::torus;
  coedge = skippedFillet ? FRCoedgeUtil::GetPartnerIgnoringFillets(rim, 1, 0) : rim.partner();
  face = coedge.owner_face();
}

namespace {

/// How steeply the coedge rises along the direction at one of its points.
double Steepness(const MOD_COEDGE& coedge, const FRPosition& at, const FRUnitVector& direction) {
  const MOD_CURVE curve = coedge.edge().geometry();
  double t = 0;
  FRPosition point;
  FRUnitVector tangent;
  curve.GetParam(at, t);
  curve.EvalAtParam(t, point, &tangent);
  // 0 means square to the direction and 1 along it. The sign is dropped, as it only tells which
  // way the curve is parametrised.
  return std::abs(tangent % direction);
}

}  // namespace

ExtremePoints GetExtremeCoedgePoints(const AFREntList<FRCOEDGE>& coedges, const FRUnitVector& direction) {
  ExtremePoints extremes;
  // Without a direction, as with the null axis of a sphere, nothing is extreme and the coedge
  // stays null, just as for an empty list.
  if (direction.len() == 0) return extremes;
  for (const FRCOEDGE& entity : coedges) {
    const MOD_COEDGE coedge(entity);
    FRPosition farthest, nearest;
    coedge.get_maxmin_points(direction, farthest, nearest);
    if (!extremes.coedge.data()) {
      extremes = {farthest, nearest, coedge};
      continue;
    }
    // This is a cosine and not a length. Along z, going from (0, 0, 5) to (3, 0, 9) gives 4 / 5 =
    // 0.8 and the new point wins; going to (4, 0, 5) gives 0, and steepness decides which coedge
    // is kept.
    const double beyond = normalise(farthest - extremes.farthest) % direction;
    if (beyond > FR_RESABS) {
      extremes.farthest = farthest;
      extremes.coedge = coedge;
    } else if (beyond > -FR_RESABS && Steepness(extremes.coedge, extremes.farthest, direction) - FR_RESNOR >
                                          Steepness(coedge, farthest, direction)) {
      extremes.coedge = coedge;
    }
    if (normalise(extremes.nearest - nearest) % direction > FR_RESABS) extremes.nearest = nearest;
  }
  return extremes;
}

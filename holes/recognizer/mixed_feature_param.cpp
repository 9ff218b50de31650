/*
 * Works out a volume type and a depth for each of the two ends of a mixed feature. The type
 * follows from the side to which the wall's normal points as seen from the axis. The depths follow
 * from the middles of the end coedges, projected onto the axis and measured against the feature's
 * extents. Results numbered 1 are taken at the second end coedge and those numbered 2 at the
 * first.
 */
#include "holes/recognizer/mixed_feature_param.h"

#include "fr/holes.h"
#include "holes/recognizer/wall_geometry.h"

// A mixed feature is a hole at one end and a boss at the other.

/// Judged at the end itself or, where the wall is level there, between the ends on whichever
/// side of the tube it runs.
FRHoleVolumeType GetMixedTypeEndVolumeType(const FRHoleFeature& feature, const MOD_COEDGE& end,
                                           const MOD_COEDGE& otherEnd) {
  const FRHoleParam& param = *feature.GetParam();
  const FRPosition onAxis = param.AxisPostion();
  const FRUnitVector axis = param.Axis();
  const MOD_FACE wall = end.owner_face();
  const FRPosition middle = end.mid_pos();
  int sense = GetNormalSense(middle, wall.normal(middle), onAxis, axis);
  if (sense == 0) {
    HoleSurfaceParams surface;
    GetFaceSurfaceParams(wall, feature.GetFeatureType(), surface);
    const FRPosition foot = middle.project(onAxis, axis);
    // With the feet of the two ends at heights 2 and 8 on the axis, the wall is judged at height
    // 5, on the side where this end lies.
    const FRPosition between = interpolate(foot, otherEnd.mid_pos().project(onAxis, axis), 0.5);
    sense = GetTorusSense(wall, {onAxis, axis, param.GetRadius(), surface.second}, between, normalise(middle - foot));
  }
  if (sense == 0) return FRHoleVolumeType::None;
  return sense > 0 ? FRHoleVolumeType::Depression : FRHoleVolumeType::Protrusion;
}

void GetMixedTypeFeatureParam(FRHoleFeature*& feature, double& depth1, double& depth2, FRHoleVolumeType& type1,
                              FRHoleVolumeType& type2) {
  if (!feature || feature->GetVolumeType() != FRHoleVolumeType::Mixed || !feature->GetParam()) return;
  // Both lists must hold a coedge before the first of each is read. On an early return the four
  // results keep what the caller put in them.
  if (feature->GetEndCoedges1().Count() == 0 || feature->GetEndCoedges2().Count() == 0) return;
  const MOD_COEDGE end1(feature->GetEndCoedges1()[0]), end2(feature->GetEndCoedges2()[0]);
  type1 = GetMixedTypeEndVolumeType(*feature, end2, end1);
  type2 = GetMixedTypeEndVolumeType(*feature, end1, end2);

  const FRHoleParam& param = *feature->GetParam();
  const FRPosition foot1 = end1.mid_pos().project(param.AxisPostion(), param.Axis());
  const FRPosition foot2 = end2.mid_pos().project(param.AxisPostion(), param.Axis());
  const FRPosition upper = param.FeatureUpperMaxExtent(), lower = param.FeatureLowerMaxExtent();
  const double whole = upper.distance(lower);
  const auto same = [](const FRPosition& a, const FRPosition& b) { return POSEQ(a, b, FR_KERN_RESABS); };
  if (same(foot2, foot1)) {
    depth1 = depth2 = param.GetDepth();
  } else if (same(foot2, lower)) {
    // Each depth is measured from the extent opposite the one that a foot sits on. With upper at
    // 10, lower at 0, the second foot at 0 and the first at 6, depth1 is 10 and depth2 is 10 - 6 =
    // 4.
    depth1 = whole;
    depth2 = upper.distance(foot1);
  } else if (same(foot1, upper)) {
    depth1 = lower.distance(foot2);
    depth2 = whole;
  } else if (same(foot2, upper)) {
    depth1 = whole;
    depth2 = lower.distance(foot1);
  } else if (same(foot1, lower)) {
    depth1 = upper.distance(foot2);
    depth2 = whole;
  } else {
    // Neither foot lies on an extent here, so each depth is measured to a different one.
    depth1 = foot2.distance(lower);
    depth2 = foot1.distance(upper);
  }
}

/*
 * Decides from the side to which the wall's normal points whether a candidate is a depression, a
 * protrusion or mixed. One point in the middle of the wall settles it unless the wall is a torus,
 * whose normal can turn over along the tube, so that it is judged at both ends and between them.
 * The surface data go into the candidate first because these judgements read them.
 */
#include "holes/recognizer/volume_type.h"

#include "holes/recognizer/wall_geometry.h"

namespace {

FRHoleVolumeType TypeOf(int normalSense) {
  if (normalSense == 0) return FRHoleVolumeType::None;
  return normalSense > 0 ? FRHoleVolumeType::Depression : FRHoleVolumeType::Protrusion;
}

/// At the middle of the wall. A sphere has no axis that its normal could miss: there it is
/// the centre that counts.
int SenseOfWall(const MOD_FACE& wall, const FRHoleRecogInfo& info) {
  double bounds[4] = {0, 0, 0, 0};
  wall.GetUVBounds(bounds);
  FRPosition point;
  FRUnitVector normal;
  wall.geometry().EvalAtUVParam((bounds[0] + bounds[1]) / 2, (bounds[2] + bounds[3]) / 2, point, normal);
  // The normal evaluated is that of the surface, which runs opposite to the normal of a reversed
  // face.
  if (!wall.sense()) normal = -normal;
  if (!IsSpherical(info.FeatureType)) return GetNormalSense(point, normal, info.AxisPosition, info.Axis);
  return normal % (info.AxisPosition - point) > 0 ? 1 : -1;
}

/// At an end the normal is that of the plane into which the torus runs smoothly, if any.
int SenseAtEnd(const MOD_COEDGE& end, const FRHoleRecogInfo& info) {
  const FRPosition middle = end.mid_pos();
  const MOD_FACE across = end.owner_face_partner();
  const bool runsIntoPlane = FREdgeUtil::IsSmooth(end.edge()) && across.is_planar();
  const FRUnitVector normal = runsIntoPlane ? across.planar_normal() : end.owner_face().normal(middle);
  return GetNormalSense(middle, normal, info.AxisPosition, info.Axis);
}

int SenseBetweenEnds(const MOD_FACE& wall, const FRPosition& end1, const FRPosition& end2,
                     const FRHoleRecogInfo& info) {
  const FRPosition middle = interpolate(info.OnAxis(end1), info.OnAxis(end2), 0.5);
  const HoleTorus torus = {info.AxisPosition, info.Axis, info.Radius, info.DraftOrMinorRadius};
  // The direction passed points from the axis out to the first end, which picks the side of the
  // tube to look at.
  return GetTorusSense(wall, torus, middle, -info.TowardsAxis(end1));
}

FRHoleVolumeType TypeOfTorus(const MOD_FACE& wall, const FRHoleRecogInfo& info) {
  if (info.EndCoedges1.Count() == 0 || info.EndCoedges2.Count() == 0) return FRHoleVolumeType::None;
  const MOD_COEDGE end1(info.EndCoedges1[0]), end2(info.EndCoedges2[0]);
  const int sense1 = SenseAtEnd(end1, info), sense2 = SenseAtEnd(end2, info);
  if (sense1 * sense2 == -1) return FRHoleVolumeType::Mixed;
  const int between = SenseBetweenEnds(wall, end1.mid_pos(), end2.mid_pos(), info);
  // A level end counts as 0 and leaves the comparison to the other one. Senses 1 and 0 with -1
  // between them give -1, so the wall is mixed; with 1 between them it is a depression.
  const bool endsDisagree = between * (sense1 + sense2) < 0;
  return endsDisagree ? FRHoleVolumeType::Mixed : TypeOf(between);
}

}  // namespace

void ComputeVolumeType(FRHoleRecogInfo& info) {
  const MOD_FACE wall(info.ShellFaces[0]);
  HoleSurfaceParams surface;
  GetFaceSurfaceParams(wall, info.FeatureType, surface);
  // A sphere keeps the axis that was taken from its surroundings when the candidate was built.
  if (!IsSpherical(info.FeatureType)) info.Axis = surface.axis;
  info.AxisPosition = surface.position;
  info.Radius = surface.radius;
  info.DraftOrMinorRadius = surface.second;
  info.VolumeType = IsToroidal(info.FeatureType) ? TypeOfTorus(wall, info) : TypeOf(SenseOfWall(wall, info));
}

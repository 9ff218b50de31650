#include "afr/results/axis_and_depth.h"
#include "fr/profiles.h"

namespace {

FRUnitVector Turned(const FRUnitVector& axis, const FRVector& wanted) {
  return wanted % axis < -FR_RESABS ? -axis : axis;
}

/// Whether every face along the border is planar and leans by one angle.
bool HasEqualPlanarWalls(const MOD_LOOP& border, const FRUnitVector& normal) {
  MOD_COEDGE coedge = border.start();
  double reference = 0.0;
  for (int i = 0; i < border.num_coedges(); ++i, coedge = coedge.next()) {
    const FRUnitVector wall = coedge.owner_face_partner().planar_normal();
    double angle = 0.0;
    if (!normal.angle(wall, angle)) return false;
    if (i == 0) reference = angle;
    if (std::abs(angle - reference) >= FR_RESABS) return false;
  }
  return border.num_coedges() > 0;
}

/// The way from the border along an edge that leaves it there; null when the edge doesn't.
FRVector LeavingEdge(const MOD_COEDGE& edge, const MOD_COEDGE& onBorder, const MOD_FACE& end) {
  if (edge.owner_face_partner() == end) return {};
  for (const FRPosition& corner : {onBorder.start_pos(), onBorder.end_pos()}) {
    if (edge.start_pos().distance(corner) < FR_RESABS) return edge.end_pos() - edge.start_pos();
    if (edge.end_pos().distance(corner) < FR_RESABS) return edge.start_pos() - edge.end_pos();
  }
  return {};
}

/// The sum of the edges that leave an end between the walls.
FRVector SumOfSideEdges(const MOD_LOOP& border, const MOD_FACE& end) {
  FRVector sum;
  MOD_COEDGE coedge = border.start();
  for (int left = border.num_coedges(); left > 0; --left, coedge = coedge.next()) {
    const MOD_COEDGE onWall = coedge.partner();
    sum += LeavingEdge(onWall.next(), onWall, end) + LeavingEdge(onWall.previous(), onWall, end);
  }
  return sum;
}

/// A pointed end is the wall itself, so that no edges leave it.
bool FindAxisOfCone(const MOD_FACE& end, FRUnitVector& axis) {
  FRPosition root;
  double radius = 0.0, angle = 0.0;
  return end.GetSimplifiedConeParams(root, radius, angle, axis) != 0;
}

FRUnitVector compute_axis_from_end_faces(const ATOMIC_FORM_FEATURE& feature, FRPosition& onAxis) {
  const MOD_FACE first = feature.fir_end_feaface()->second_face, second = feature.sec_end_feaface()->second_face;
  const MOD_FACE& end = first.isNULL() ? second : first;
  if (end.isNULL()) return {};
  const MOD_LOOP border = end.loop();
  onAxis = border.start().start_pos();
  const FRUnitVector normal = first.planar_normal(), other = second.planar_normal();
  if (feature.get_feature_sub_type() == FEA_BLIND && parallel(normal, other) == -1) return normal;
  if (parallel(normal, other) && HasEqualPlanarWalls(border, normal)) return normal;
  // The side edges run away from the end that is known.
  const FRUnitVector away = normalise(SumOfSideEdges(border, end));
  if (FRUnitVector axis; away == FRNullUnitVector && FindAxisOfCone(end, axis))
    return Turned(axis, first.isNULL() ? other : -other);
  return first.isNULL() ? away : -away;
}

}  // namespace

FRUnitVector FindFeatureAxis(const ATOMIC_FORM_FEATURE& feature, FRPosition& onAxis) {
  const FRUtilPocketFeature pocket = build_util_pocket_feature(feature);
  FRUnitVector axis;
  if (!FRPocketParameterizer().GetPocketAxis(&pocket, &axis)) return compute_axis_from_end_faces(feature, onAxis);
  if (feature.get_feature_sub_type() == FEA_THROUGH) {
    const MOD_FACE first = feature.fir_end_feaface()->second_face, second = feature.sec_end_feaface()->second_face;
    return Turned(axis, first.get_point_on_face() - second.get_point_on_face());
  }
  for (const MOD_FACE end : pocket.GetCreatedEndFaces())
    if (end.is_planar()) return Turned(axis, end.planar_normal());
  return axis;
}

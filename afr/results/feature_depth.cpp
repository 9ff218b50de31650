/*
 * Measures how deep a feature is along its axis in separate ways that a caller can try in turn: by
 * the pocket's parameters, between the middles or borders of the two ends, by the extent of the
 * solid, or from the apex of a cone. Nothing is kept between calls, and bodies made for measuring
 * are deleted again before the result goes back.
 */
#include <algorithm>
#include <cmath>

#include "afr/results/axis_and_depth.h"
#include "fr/profiles.h"
#include "topology/coedges.h"

namespace {

bool FindCentroid(const MOD_FACE& face, FRPosition& centroid) {
  if (face.isNULL()) return false;
  MOD_BODY sheet = face.make_sheet();
  const bool isFound = !sheet.isNULL() && sheet.get_mass_properties(&centroid);
  sheet.delete_body();
  return isFound;
}

/// The outer border of an end: that of its face on the solid, or else its edges to the walls.
MODENT_LIST BorderOf(const ATOMIC_FORM_FEATURE& feature, const FEA_FACE& end) {
  MODENT_LIST coedges;
  if (!end.second_face.isNULL()) {
    end.second_face.external_loop().all_coedges(coedges);
    return coedges;
  }
  // An end without a face on the solid is open there, so its outline is pieced together from the
  // edges that its face on the part shares with the simple walls.
  for (const FEA_FACE* wall = feature.created_face(); wall; wall = wall->next) {
    if (wall->type != AFR_FACE_SIMPLE) continue;
    const MOD_COEDGE common = end.face.find_common_coedge(wall->face);
    if (!common.isNULL()) coedges.push(common);
  }
  return coedges;
}

const FEA_FACE* FirstWall(const ATOMIC_FORM_FEATURE& feature) {
  if (feature.created_face()) return feature.created_face();
  const FEA_FACE* face = feature.shared_face();
  while (face && face->type != AFR_FACE_OPEN_SIDE) face = face->next;
  return face;
}

}  // namespace

bool MeasurePocketDepth(const ATOMIC_FORM_FEATURE& feature, const FRUnitVector& axis, double& depth) {
  const FRUtilPocketFeature pocket = build_util_pocket_feature(feature);
  return FRPocketParameterizer().GetPocketDepth(&pocket, axis, depth);
}

void MeasureBetweenCentroids(const ATOMIC_FORM_FEATURE& feature, const FRUnitVector& axis, double& depth) {
  FRPosition first, second;
  if (!FindCentroid(SolidFace(feature.fir_end_feaface()), first) ||
      !FindCentroid(SolidFace(feature.sec_end_feaface()), second))
    return;
  // With middles 3 apart sideways and 4 along the axis, the depth is 4; without an axis it is the
  // straight distance, 5.
  depth = axis == FRNullVector ? first.distance(second) : std::abs((first - second) % axis);
}

bool MeasureBetweenBorders(const ATOMIC_FORM_FEATURE& feature, const FRUnitVector& axis, double& depth) {
  const FEA_FACE *first = feature.fir_end_feaface(), *second = feature.sec_end_feaface();
  if (!first || !second) return false;
  const CoedgeReach a = ReachAlong(BorderOf(feature, *first), axis), b = ReachAlong(BorderOf(feature, *second), axis);
  if (a.low > a.high || b.low > b.high) return false;
  // Ends that reach from 0 to 2 and from 10 to 12 give 8 and 12, so the depth is 12, whichever end
  // comes first.
  depth = std::max(std::abs(a.high - b.low), std::abs(b.high - a.low));
  return true;
}

bool MeasureSolid(const ATOMIC_FORM_FEATURE& feature, const FRPosition& onAxis, const FRUnitVector& axis,
                  double& depth) {
  // The copy is turned until the axis lies along x, where the box gives the depth; the feature's
  // own solid stays in place.
  MOD_BODY copy = feature.get_solid().copy();
  FRTransf toOrigin, toX;
  const bool isAligned = parallel(axis, FRXAxis) != 0 || copy.alignToAxis(onAxis, axis, toOrigin, toX);
  if (isAligned) depth = copy.get_box().x_range().length();
  copy.delete_body();
  return isAligned;
}

ConeDepth MeasurePointedCone(const ATOMIC_FORM_FEATURE& feature, const FRUnitVector& axis, double& depth) {
  const FEA_FACE* wall = FirstWall(feature);
  FRPosition apex;
  MOD_LOOP first, second;
  if (!wall || !(wall->second_face.isNULL() ? wall->face : wall->second_face).IsConeAtApex(apex, first, second))
    return ConeDepth::noCone;
  if (second.isNULL() || second.at_apex()) return ConeDepth::unknown;
  FRPosition farthest, nearest;
  second.start().get_maxmin_points(axis, farthest, nearest);
  // The border may be slanted: if it lies between 3 and 5 from the apex along the axis, the depth
  // is 5.
  depth = std::max(std::abs((farthest - apex) % axis), std::abs((nearest - apex) % axis));
  return ConeDepth::measured;
}

#include "parameterisers/material.h"

#include <cmath>
#include <memory>
#include <optional>
#include <vector>

#include "foundation/entity_lists.h"
#include "fr/topology.h"

// A few looks along the axis, from points within the solid. The first face that one meets shows its inside or its
// outside. The feature's faces and their neighbours are enough for most features. Others are in their way, too, where a
// shaft goes on beyond a collar: a keyway in the collar mustn't speak for all of it.

namespace {

using Faces = AFREntList<FRFACE>;

struct Look {
  FRPosition from;
  FRUnitVector along;
};

std::vector<FRPosition> Meet(const Look& look, const MOD_FACE& face) {
  if (face.is_planar()) {
    FRPosition point;
    FRUnitVector normal;
    face.GetSimplifiedPlaneParams(point, normal);
    if (!FRIntersectLinePlane(look.from, look.along, point, normal, point)) return {};
    return {point};
  }
  constexpr double kFar = 1e5;
  MOD_CURVE line = mil_modeler->CreateLineSegment(look.from, look.from + look.along * kFar, 0);
  int count = 0;
  FRPosition* points = nullptr;
  MilIntersectors::IntersectSurfaceWithCurve(face.geometry(), line, count, points);
  const std::unique_ptr<FRPosition[]> owned(points);
  line.delete_curve();
  return {points, points + count};
}

/// Seen along the look, beside the face's box.
bool PassesBy(const Look& look, const MOD_FACE& face) {
  const FRBox box = face.get_box();
  const FRVector position = look.from - FRPosition();
  for (const FRUnitVector& axis : {FRXAxis, FRYAxis, FRZAxis}) {
    const FRVector across = look.along * axis;
    const FRInterval width = box % across;
    const double at = position % across;
    if (at < width.low() - FR_RESABS || at > width.high() + FR_RESABS) return true;
  }
  return false;
}

/// Whether the look starts in the material; nothing when it meets no face.
std::optional<bool> StartsInside(const Look& look, const Faces& faces) {
  double nearest = HUGE_VAL;
  std::optional<bool> isInside;
  for (const MOD_FACE face : faces) {
    if (PassesBy(look, face)) continue;
    for (const FRPosition& point : Meet(look, face)) {
      const double distance = (point - look.from) % look.along;
      if (distance < FR_KERN_RESABS || distance >= nearest || !face.isOnFace(point)) continue;
      nearest = distance;
      isInside = face.normal(point) % look.along > 0;
    }
  }
  return isInside;
}

/// Spread over the outline, at all heights: half way up a strip there may be a hole.
std::vector<FRPosition> PointsWithin(const TXPExtrudeFeature& feature) {
  constexpr int kPerSide = 5;
  const MOD_FACE outline = feature.BottomProfileSheet.face();
  double bounds[4] = {};
  outline.GetUVBounds(bounds);
  std::vector<FRPosition> points;
  for (int i = 0; i < kPerSide; ++i)
    for (int j = 0; j < kPerSide; ++j) {
      const double u = (i + 0.5) / kPerSide, v = (j + 0.5) / kPerSide;
      FRPosition point;
      outline.geometry().eval_UVparam(bounds[0] + u * (bounds[1] - bounds[0]), bounds[2] + v * (bounds[3] - bounds[2]),
                                      &point);
      const double height = ((i + 2 * j) % kPerSide + 0.5) / kPerSide;
      if (outline.isOnFace(point)) points.push_back(point - feature.Axis * (feature.Depth * height));
    }
  return points;
}

}  // namespace

namespace {

struct Votes {
  int inside = 0, outside = 0;
};

Votes LookAround(const std::vector<FRPosition>& points, const FRUnitVector& axis, const Faces& faces) {
  Votes votes;
  for (const FRPosition& point : points) {
    std::optional<bool> isInside = StartsInside({point, axis}, faces);
    if (!isInside) isInside = StartsInside({point, -axis}, faces);
    if (isInside) ++(*isInside ? votes.inside : votes.outside);
  }
  return votes;
}

}  // namespace

bool LiesOnItsSideOfTheSkin(const TXPExtrudeFeature& feature) {
  // Out of a window, one sees faces that are too far off to be known.
  if (feature.EndFaces.Count() == 0 && feature.ExtrudeType != TXP_BOSS) return true;
  Faces around = feature.FeatureFaces;
  FRFaceUtil::GetAdjacentFaces(feature.FeatureFaces, around);
  const std::vector<FRPosition> points = PointsWithin(feature);
  Votes votes = LookAround(points, feature.Axis, around);
  if (2 * (votes.inside + votes.outside) < static_cast<int>(points.size()))
    votes = LookAround(points, feature.Axis, FacesOf(MOD_FACE(feature.FeatureFaces[0]).body()));
  return feature.ExtrudeType == TXP_BOSS ? votes.inside >= votes.outside : votes.outside >= votes.inside;
}

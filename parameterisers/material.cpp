#include "parameterisers/material.h"

#include <cmath>
#include <memory>
#include <vector>

#include "foundation/entity_lists.h"
#include "fr/topology.h"

// A look from a point along the axis meets the inside or the outside of a face first, which tells whether the point
// lies in a body. Points all over the measured solid are asked: sides that lean too far make it many times larger than
// the feature, and its ends alone wouldn't show that.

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

bool StartsInside(const Look& look, const Faces& faces) {
  double nearest = HUGE_VAL;
  bool isInside = false;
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

/// Spread over the whole of it.
std::vector<FRPosition> PointsInBox(const FRBox& box) {
  constexpr int kPerSide = 6;
  const FRVector size = box.high() - box.low();
  const auto at = [](int i) { return (i + 0.5) / kPerSide; };
  std::vector<FRPosition> points;
  for (int i = 0; i < kPerSide; ++i)
    for (int j = 0; j < kPerSide; ++j)
      for (int k = 0; k < kPerSide; ++k)
        points.push_back(box.low() + FRVector(size.x() * at(i), size.y() * at(j), size.z() * at(k)));
  return points;
}

}  // namespace

bool LiesOnItsSideOfTheSkin(const TXPExtrudeFeature& feature) {
  const Faces own = FacesOf(feature.FeatureSolid.Get()), all = FacesOf(MOD_FACE(feature.FeatureFaces[0]).body());
  const bool isBoss = feature.ExtrudeType == TXP_BOSS;
  int right = 0, wrong = 0;
  for (const FRPosition& point : PointsInBox(feature.FeatureSolid.get_box())) {
    const Look look{point, feature.Axis};
    if (StartsInside(look, own)) ++(StartsInside(look, all) == isBoss ? right : wrong);
  }
  return wrong == 0 || wrong < right;
}

/*
 * Measures and projects boxes by their corners.
 */
#include "fr/values/box.h"

namespace {

// Bits 0, 1 and 2 of i pick the high x, y and z: 5 is high x, low y, high z.
FRPosition Corner(const FRBox& box, int i) {
  const FRPosition low = box.low(), high = box.high();
  return {i & 1 ? high.x() : low.x(), i & 2 ? high.y() : low.y(), i & 4 ? high.z() : low.z()};
}

double Along(const FRPosition& p, const FRVector& direction) {
  return (p - FRPosition()) % direction;
}

}  // namespace

FRInterval operator%(const FRBox& box, const FRVector& direction) {
  // The low end is the farthest reach the other way, negated. The direction isn't normalised, so
  // its length scales the interval.
  return {-Along(GetFarthestPointOnBoxAlongDirection(box, -direction), -direction),
          Along(GetFarthestPointOnBoxAlongDirection(box, direction), direction)};
}

FRBox GetProjectedBox(const FRBox& box, const FRPosition& onPlane, const FRVector& normal) {
  FRBox projected;
  if (box.is_empty()) return projected;
  // Which corners end up outermost depends on the normal, so all eight are projected.
  for (int i = 0; i < 8; ++i) {
    const FRPosition corner = Corner(box, i).project_on_plane(onPlane, normal);
    projected |= FRBox(corner, corner);
  }
  return projected;
}

FRPosition GetFarthestPointOnBoxAlongDirection(const FRBox& box, const FRVector& direction) {
  return Corner(box, (direction.x() > 0 ? 1 : 0) | (direction.y() > 0 ? 2 : 0) | (direction.z() > 0 ? 4 : 0));
}

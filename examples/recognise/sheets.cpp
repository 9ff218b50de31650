#include <algorithm>
#include <cmath>

#include "print.h"
#include "rooms.h"

namespace {

Faces FacesAcrossRidges(const MOD_FACE& face) {
  return FacesBeyond(EdgesOf(face), IsSharpEdge);
}

/// Told by its box: the side of a rack has thousands of neighbours, and hardly any of them lies behind a tooth.
bool MayLieBehind(const MOD_FACE& back, const FRPosition& from, const FRUnitVector& out) {
  const FRBox box = back.get_box();
  const double depth = (from - FRPosition()) % out - (box % out).low();
  return depth > 0 && (FRBox(from, from - out * depth).expand(0.05 * depth) && box);
}

/// For a shaft, in the edge of a wall: that goes on beside it. Beside a bent sheet is no more than its edge.
bool IsSaddle(const MOD_FACE& wall) {
  if (!IsTrough(wall)) return false;
  const double thickness = ThicknessBehind(wall);
  return AnyOf(OuterEdges(wall), [&](const MOD_COEDGE& rim) {
    return std::abs(rim.mid_tangent() % ConeOf(wall)->axis) > 0.99 &&
           rim.owner_face_partner().area(1e-3) > 2 * thickness * rim.edge().length();
  });
}

}  // namespace

double ThicknessBehind(const MOD_FACE& face) {
  double thickness = 0;
  const FRPosition from = face.get_point_on_face();
  const FRUnitVector out = face.normal(from);
  for (const MOD_FACE rim : FacesAcrossRidges(face)) {
    for (const MOD_COEDGE& coedge : EdgesOf(rim)) {
      const MOD_FACE back = coedge.owner_face_partner();
      const bool isAlike = back.is_planar() == face.is_planar();
      if (!isAlike || !MayLieBehind(back, from, out) || !IsSharpEdge(coedge)) continue;
      const FRVector way = back.get_closest_point(from) - from;
      const bool liesBehind = way.len() > FR_RESABS && way % out < -0.999 * way.len();
      if (liesBehind && (thickness == 0 || way.len() < thickness)) thickness = way.len();
    }
  }
  return thickness;
}

bool AreOfOneThickness(const Faces& walls) {
  double thickness = 0;
  for (const MOD_FACE wall : walls) {
    if (!wall.is_live()) continue;  // the rounds between them have been removed
    const double own = ThicknessBehind(wall);
    if (thickness == 0) thickness = own;
    if (own == 0 || std::abs(own - thickness) > 0.01 * thickness) return false;
  }
  return thickness > 0;
}

bool IsBentSheet(const Faces& faces) {
  constexpr double kThinnest = 4;  // a wall is at least so many times as wide as it is thick
  return AreOfOneThickness(faces) && NoneOf(faces, IsSaddle) && AllOf(faces, [](const MOD_FACE& wall) {
           return !wall.is_live() || wall.area(1e-3) > std::pow(kThinnest * ThicknessBehind(wall), 2);
         });
}

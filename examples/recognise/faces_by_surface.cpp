#include "faces_by_surface.h"

#include <cmath>

#include "faces.h"

namespace {

/// How far a plane, or the axis of a cone, lies from a point that is on neither of any drawing.
double PlaceOf(const MOD_FACE& face) {
  MILSurfaceType kind = MILSurfaceType::general;
  int simplified = 0;
  FRPosition point;
  FRUnitVector direction;
  double radius = 0, angle = 0;
  face.GetSimplifiedSurfParams(kind, simplified, point, direction, radius, angle);
  const FRVector from = point - FRPosition(6.1, 5.7, 5.5);
  return kind == MILSurfaceType::plane ? std::abs(from % direction) : (from * direction).len();
}

}  // namespace

FacesBySurface::FacesBySurface(const MOD_BODY& body, const Blends& known) {
  for (const MOD_FACE& face : FacesOn(body))
    if (!known.Contain(face)) m_bySurface.emplace(PlaceOf(face), face);
}

AFREntList<FRFACE> FacesBySurface::Beside(const MOD_FACE& face) const {
  const double place = PlaceOf(face);
  const auto end = m_bySurface.upper_bound(place + FR_RESABS);
  AFREntList<FRFACE> pieces;
  for (auto other = m_bySurface.lower_bound(place - FR_RESABS); other != end; ++other)
    if (other->second.geometry_is_same(face)) pieces.Append(other->second);
  return pieces;
}

AFREntList<FRFACE> FacesBySurface::On(const MOD_FACE& whole) const {
  AFREntList<FRFACE> pieces;
  for (const MOD_FACE face : Beside(whole))
    if (whole.isOnFace(face.get_point_on_face())) pieces.Append(face);
  return pieces;
}

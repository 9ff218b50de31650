#include <algorithm>
#include <cmath>

#include "cfl/recognizers/chamfer_recognizer.h"

// A lathe bevels the corners of a hexagon in one go, with a cone around its axis: each corner keeps a piece of it
// between the end and two flats. Such a piece has no springs that face each other.

namespace {

struct Cone {
  FRPosition root;
  FRUnitVector axis;
};

/// Of a cone that narrows towards the end of something, not of one sunk into it.
bool IsBulging(const MOD_FACE& face, Cone& cone) {
  double radius = 0, halfAngle = 0;
  if (!face.GetSimplifiedConeParams(cone.root, radius, halfAngle, cone.axis) || std::abs(halfAngle) < FR_RESANG)
    return false;
  const FRPosition point = face.get_point_on_face();
  const FRVector fromAxis = (point - cone.root) - cone.axis * ((point - cone.root) % cone.axis);
  return fromAxis % face.normal(point) > 0;
}

double WidthOf(const MOD_FACE& cone) {
  FRPosition low, high;
  double lowRadius = 0, highRadius = 0;
  cone.getConeParamsAxialExtents(low, high, lowRadius, highRadius);
  return std::hypot(low.distance(high), highRadius - lowRadius);
}

}  // namespace

bool CflChamferRecognizer::RecognizeTurnedBevel(const CflFace& face, const CflCoedgeList& outline) {
  Cone cone;
  if (!IsBulging(face.Get(), cone)) return false;
  CflCoedgeList ends, flats;
  for (const CflCoedge& coedge : outline) {
    const MOD_FACE support = coedge.Get().owner_face_partner();
    if (coedge.IsSmooth() && support.geometry_is_same(face.Get())) continue;
    const double angle = coedge.GetMidAngle();
    if (angle < m_controls.GetMinEdgeAngle() || angle > m_controls.GetMaxEdgeAngle() || !support.is_planar())
      return false;
    const double slope = std::abs(support.planar_normal() % cone.axis);
    if (slope > FR_RESANG && slope < 1 - FR_RESANG) return false;
    (slope > FR_RESANG ? ends : flats).push_back(coedge);
  }
  const double width = WidthOf(face.Get());
  if (ends.empty() || flats.empty() || width > std::min(m_controls.GetMaxWidth(), GetWidth(ends[0].Partner()) / 2))
    return false;
  for (const CflCoedgeList* springs : {&ends, &flats})
    for (const CflCoedge& spring : *springs) spring.SetSupportType1();
  for (const CflCoedge& spring : {LongestOf(ends), LongestOf(flats)}) spring.SetSideValue(width);
  return true;
}

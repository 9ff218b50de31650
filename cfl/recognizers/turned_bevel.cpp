#include <algorithm>
#include <cmath>

#include "cfl/recognizers/chamfer_recognizer.h"

// A turning tool bevels the corners of a nut in one go, and a countersink those of a hexagonal socket: a piece of their
// cone stays in each, between the end and the flats. Such a piece has no springs that face each other.

namespace {

double WidthOf(const MOD_FACE& cone) {
  FRPosition low, high;
  double lowRadius = 0, highRadius = 0;
  cone.getConeParamsAxialExtents(low, high, lowRadius, highRadius);
  return std::hypot(low.distance(high), highRadius - lowRadius);
}

}  // namespace

bool CflChamferRecognizer::RecognizeTurnedBevel(const CflFace& face, const CflCoedgeList& outline) {
  FRPosition root;
  FRUnitVector axis;
  double radius = 0, halfAngle = 0;
  if (!face.Get().GetSimplifiedConeParams(root, radius, halfAngle, axis) || std::abs(halfAngle) < FR_RESANG)
    return false;
  CflCoedgeList ends, flats;
  for (const CflCoedge& coedge : outline) {
    const MOD_FACE support = coedge.Get().owner_face_partner();
    if (coedge.IsSmooth() && support.geometry_is_same(face.Get())) continue;
    const double angle = coedge.GetMidAngle();
    if (angle < m_controls.GetMinEdgeAngle() || angle > m_controls.GetMaxEdgeAngle() || !support.is_planar())
      return false;
    const double slope = std::abs(support.planar_normal() % axis);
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

/// Away from its middle a flat turns more against the cone: it counts as the cylinder around the axis does.
double CflChamferRecognizer::AngleTo(const CflCoedge& spring) {
  const MOD_COEDGE coedge = spring.Get();
  const MOD_FACE support = coedge.owner_face_partner();
  FRPosition root;
  FRUnitVector axis;
  double radius = 0, halfAngle = 0;
  const bool isAlongAxis = support.is_planar() &&
                           coedge.owner_face().GetSimplifiedConeParams(root, radius, halfAngle, axis) &&
                           std::abs(support.planar_normal() % axis) < FR_RESANG;
  return isAlongAxis ? std::copysign(halfAngle, spring.GetMidAngle()) : spring.GetMidAngle();
}

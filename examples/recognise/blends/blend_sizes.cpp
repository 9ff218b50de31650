#include "blend_sizes.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>
#include <vector>

#include "../faces.h"
#include "fr/topology.h"

namespace {

/// Where the ball touches one support at a place of the spring, it touches the other at the nearest place on that side:
/// its middle lies behind both. 0 where it doesn't.
double RadiusAt(const MOD_COEDGE& spring, double fraction, const AFREntList<FRCOEDGE>& opposite) {
  constexpr double kPlay = 0.02;  // radians
  FRCoedgeParam place;
  FRCoedgeUtil::GetCoedgeParam(spring, fraction, &place);
  FRVector chord;
  FRUnitVector beyond;
  double shortest = std::numeric_limits<double>::max();
  for (const MOD_COEDGE other : opposite) {
    FRPosition nearest;
    if (!other.edge().getClosestPointOn(place.point(), nearest) || nearest.distance(place.point()) >= shortest)
      continue;
    chord = place.point() - nearest;
    shortest = chord.len();
    beyond = other.owner_face_partner().normal(nearest);
  }
  const FRVector turn = spring.owner_face_partner().normal(place.point()) - beyond;
  return (normalise(chord) * normalise(turn)).len() < kPlay ? chord.len() / turn.len() : 0;
}

void AddRadii(const AFREntList<FRCOEDGE>& side, const AFREntList<FRCOEDGE>& opposite, std::vector<double>& radii) {
  for (const MOD_COEDGE spring : side)
    for (const double fraction : {0.1, 0.3, 0.5, 0.7, 0.9}) radii.push_back(RadiusAt(spring, fraction, opposite));
}

/// Null where none is straight.
MOD_EDGE LongestStraight(const AFREntList<FRCOEDGE>& side) {
  MOD_EDGE longest;
  for (const MOD_COEDGE coedge : side)
    if (coedge.type() == mil_curve_type::line && (longest.isNULL() || coedge.edge().length() > longest.length()))
      longest = coedge.edge();
  return longest;
}

/// Between its sides where they are straight: below a lug the face reaches farther than that. 0 for others.
double WidthBetween(const AFREntList<FRCOEDGE>& side, const AFREntList<FRCOEDGE>& opposite) {
  const MOD_EDGE a = LongestStraight(side), b = LongestStraight(opposite);
  FRPosition from, to;
  FRUnitVector along, other;
  const bool areStraight = a.getAnalyticLineParams(from, along) && b.getAnalyticLineParams(to, other);
  return areStraight && parallel(along, other) ? ((to - from) * along).len() : 0;
}

/// A round support that the chamfer runs along bends this much, seen from the chamfer: it comes closer to a hollow
/// one's axis. 0 for others.
double BendAcross(const AFREntList<FRCOEDGE>& springs) {
  const MOD_COEDGE spring = springs[0];
  const std::optional<Cone> round = ConeOf(spring.owner_face_partner());
  if (!round || spring.type() != mil_curve_type::line || !AreParallel(round->axis, spring.mid_tangent())) return 0;
  return -SideOfAxis(spring.owner_face_partner()) / round->radius;
}

}  // namespace

double RadiusOfBall(const CflFeature& fillet) {
  constexpr double kSame = 0.005, kMost = 0.6;
  const CflFeatureData& place = *fillet.GetFeatureData();
  const AFREntList<FRCOEDGE>&side = place.GetSpringCoedges1(), &opposite = place.GetSpringCoedges2();
  const bool isSpline = MOD_FACE(place.GetFace()).geometry().type() == mil_surf_type::general;
  if (fillet.GetTopolType() != CflTopolType::Edge || !isSpline || side.Count() == 0 || opposite.Count() == 0) return 0;
  std::vector<double> radii;
  AddRadii(side, opposite, radii);
  AddRadii(opposite, side, radii);
  const std::size_t places = radii.size();
  radii.erase(std::remove(radii.begin(), radii.end(), 0.0), radii.end());
  if (3 * radii.size() < places) return 0;
  const auto middle = radii.begin() + radii.size() / 2;
  std::nth_element(radii.begin(), middle, radii.end());
  const double radius = *middle;
  const auto isSame = [&](double other) { return std::abs(other - radius) < kSame * radius; };
  return std::count_if(radii.begin(), radii.end(), isSame) > kMost * radii.size() ? radius : 0;
}

ChamferSize SizeOf(const CflFeature& feature) {
  const auto* chamfer = dynamic_cast<const CflEdgeChamfer*>(feature.GetGeom());
  if (!chamfer) return {};
  const CflFeatureData& place = *feature.GetFeatureData();
  const double width = WidthBetween(place.GetSpringCoedges1(), place.GetSpringCoedges2());
  return {width > 0 ? width : chamfer->GetWidth(), std::abs(chamfer->GetAngle1()), std::abs(chamfer->GetAngle2())};
}

double WidthOnSupport(const CflFeature& feature, const ChamferSize& size) {
  constexpr int kRounds = 20;  // each far closer than the last
  const CflFeatureData& place = *feature.GetFeatureData();
  const int side = feature.GetGeom()->GetAngleType() == CflAngleType::Convex ? 1 : -1;
  const double bend1 = side * BendAcross(place.GetSpringCoedges1()),
               bend2 = side * BendAcross(place.GetSpringCoedges2());
  double angle1 = size.angle1, angle2 = size.angle2, width1 = 0, width2 = 0;  // to the edge that was there
  for (int i = 0; i < kRounds; ++i) {
    const double scale = size.width / std::sin(angle1 + angle2);
    width1 = scale * std::sin(angle2), width2 = scale * std::sin(angle1);
    angle1 = size.angle1 + std::asin(std::clamp(bend1 * width1 / 2, -1.0, 1.0));
    angle2 = size.angle2 + std::asin(std::clamp(bend2 * width2 / 2, -1.0, 1.0));
  }
  return std::min(width1, width2);
}

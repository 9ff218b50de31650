#include "fillet_rules.h"

#include <algorithm>
#include <cmath>

#include "../faces.h"
#include "fr/topology.h"

namespace {

std::vector<MOD_COEDGE> SpringsOf(const CflFeature& feature) {
  std::vector<MOD_COEDGE> springs;
  for (const AFREntList<FRCOEDGE>& side :
       {feature.GetFeatureData()->GetSpringCoedges1(), feature.GetFeatureData()->GetSpringCoedges2()})
    for (const MOD_COEDGE spring : side) springs.push_back(spring);
  return springs;
}

/// From one side of a strip to the other, about the first; 0 for a face of another shape.
double TurnAcross(const MOD_COEDGE& side) {
  const MOD_COEDGE end = side.next(), opposite = end.next();
  const bool isStrip = side.owner_face().num_loops() == 1 && opposite.next().next() == side;
  if (!isStrip || side.type() != mil_curve_type::line || opposite.type() != mil_curve_type::line) return 0;
  const auto turn = [&](const FRUnitVector& from, const FRUnitVector& to) {
    return std::atan2((from * to) % side.mid_tangent(), from % to);
  };
  return turn(side.mid_norm(), end.mid_norm()) + turn(end.mid_norm(), opposite.mid_norm());
}

/// As TurnAcross.
double RadiusAcross(const MOD_COEDGE& side) {
  const double turn = std::abs(TurnAcross(side));
  return turn > 0 ? side.next().length() / turn : 0;
}

/// What goes on in the same sense beyond half a turn is the outline of something round, as in a letter. A far larger
/// round is a wall that the fillet leads to.
bool IsPieceOfRound(const CflFeature& feature) {
  constexpr double kFarLarger = 6;
  double turn = 0;
  for (const AFREntList<FRCOEDGE>& springs :
       {feature.GetFeatureData()->GetSpringCoedges1(), feature.GetFeatureData()->GetSpringCoedges2()}) {
    if (springs.Count() == 0) return false;
    const double own = TurnAcross(springs[0]);
    if (turn == 0) turn = std::abs(own);
    MOD_COEDGE side = springs[0];
    while (turn < 2 * FR_PI && FREdgeUtil::IsSmooth(side.edge())) {
      const double more = TurnAcross(side.partner());
      if (more * own <= 0 || RadiusAcross(side.partner()) > kFarLarger * RadiusAcross(springs[0])) break;
      turn += std::abs(more);
      side = side.partner().next().next();
    }
  }
  return turn > FR_PI + CflChamferControls().GetMinEdgeAngle();
}

/// Where the ball that rounds an edge runs off one side, the fillet ends in a kink.
double SharpestKink(const CflFeature& fillet) {
  double sharpest = 0;
  for (const MOD_COEDGE& spring : SpringsOf(fillet)) {
    double angle = 0;
    spring.edge_mid_convexity(&angle);
    sharpest = std::max(sharpest, std::min(angle, 2 * FR_PI - angle));
  }
  return sharpest;
}

bool EndsInKink(const CflFeature& fillet) {
  return SharpestKink(fillet) > 0.3;
}

/// A slit or a lug parts the round top of a clamp: both of its pieces lie around one axis, between the same ends.
bool IsPieceOfTop(const CflFeature& fillet) {
  const MOD_FACE face = fillet.GetFeatureData()->GetFace();
  if (SideOfAxis(face) <= 0 || !EndsInKink(fillet)) return false;
  const Faces ends = FacesBeyond(OuterEdges(face), [axis = ConeOf(face)->axis](const MOD_COEDGE& edge) {
    return LiesAcross(axis, edge.owner_face_partner());
  });
  return AnyOf(ends, [&](const MOD_FACE& end) {
    return AnyOf(OuterEdges(end), [&](const MOD_COEDGE& edge) {
      const MOD_FACE other = edge.owner_face_partner();
      return other != face && other.geometry_is_same(face);
    });
  });
}

/// A piece of a bore that others leave between them: it ends in a thin lip, and the ball touches neither side.
bool IsRestOfBore(const CflFeature& fillet) {
  constexpr double kLip = 2;  // radians
  return SharpestKink(fillet) > kLip &&
         NoneOf(SpringsOf(fillet), [](const MOD_COEDGE& spring) { return FREdgeUtil::IsSmooth(spring.edge()); });
}

/// The wide end of a bore, which leads on from it.
bool IsMouthOfBore(const CflFeature& fillet) {
  const MOD_FACE face = fillet.GetFeatureData()->GetFace();
  if (!dynamic_cast<const CflVariableEdgeFillet*>(fillet.GetGeom())) return false;
  return SideOfAxis(face) < 0 && AnyOf(OuterEdges(face), [cone = *ConeOf(face)](const MOD_COEDGE& edge) {
           const MOD_FACE bore = edge.owner_face_partner();
           return SideOfAxis(bore) < 0 && AreAroundOneAxis(cone, *ConeOf(bore));
         });
}

/// From one end to the other, as a slanted wall around the seat of a screw.
bool Flares(const CflFeature& feature) {
  constexpr double kMuchWider = 1.2;
  const auto* fillet = dynamic_cast<const CflVariableEdgeFillet*>(feature.GetGeom());
  if (!fillet || fillet->GetNumSamples() < 2) return false;
  const double *radii = fillet->GetRadiusSamples(), *last = radii + fillet->GetNumSamples() - 1;
  const auto [small, large] = std::minmax({std::abs(*radii), std::abs(*last)});
  return large > kMuchWider * small;
}

/// It goes on around a bend.
bool IsPieceOfChain(const CflFeature& fillet) {
  const std::vector<MOD_COEDGE> springs = SpringsOf(fillet), border = OuterEdges(fillet.GetFeatureData()->GetFace());
  return AnyOf(border, [&](const MOD_COEDGE& edge) {
    return FREdgeUtil::IsSmooth(edge.edge()) && std::find(springs.begin(), springs.end(), edge) == springs.end();
  });
}

/// Around nearly half a turn a thin tip is rounded. Slots and lugs have such ends too.
bool IsEndOfSlotOrLug(const CflFeature& feature) {
  constexpr double kSharpest = 2.4;  // radians
  const auto* fillet = dynamic_cast<const CflConstEdgeFillet*>(feature.GetGeom());
  return fillet && std::abs(fillet->GetAngle()) > kSharpest && !IsPieceOfChain(feature) &&
         (fillet->GetAngleType() == CflAngleType::Concave || EndsInKink(feature));
}

/// A round wall with sides that lean on a little of it.
bool IsFarLargerThanRounding(const CflFeature& feature) {
  const auto* fillet = dynamic_cast<const CflConstEdgeFillet*>(feature.GetGeom());
  if (!fillet || fillet->GetAngle() == 0) return false;
  constexpr double kFarLarger = 4;
  double longest = 0;
  for (const AFREntList<FRCOEDGE>& springs :
       {feature.GetFeatureData()->GetSpringCoedges1(), feature.GetFeatureData()->GetSpringCoedges2()}) {
    double length = 0;
    for (const MOD_COEDGE spring : springs) length += spring.length();
    longest = std::max(longest, length);
  }
  return MOD_FACE(feature.GetFeatureData()->GetFace()).area(1e-3) >
         kFarLarger * longest * std::abs(fillet->GetRadius() * fillet->GetAngle());
}

/// Where the solid hardly turns there is no edge to round. With one support only, nobody knows how far it does.
bool IsHardlyBent(const CflFeature& feature) {
  const CflFeatureData& place = *feature.GetFeatureData();
  if (place.GetSpringFaces1().Count() == 0 || place.GetSpringFaces2().Count() == 0) return false;
  const double least = CflChamferControls().GetMinEdgeAngle();
  if (const auto* fillet = dynamic_cast<const CflConstEdgeFillet*>(feature.GetGeom()))
    return std::abs(fillet->GetAngle()) < least;
  const auto* variable = dynamic_cast<const CflVariableEdgeFillet*>(feature.GetGeom());
  return variable && std::abs(variable->GetAngle()) < least;
}

}  // namespace

AFREntList<FRFACE> SupportsOf(const CflFeature& blend) {
  AFREntList<FRFACE> supports = blend.GetFeatureData()->GetSpringFaces1();
  supports.AddUniqueList(blend.GetFeatureData()->GetSpringFaces2());
  return supports;
}

bool IsFalseFillet(const CflFeature& feature) {
  if (IsHardlyBent(feature) || IsPieceOfRound(feature) || IsFarLargerThanRounding(feature)) return true;
  if (feature.GetType() != CflFeatureType::Fillet || feature.GetTopolType() != CflTopolType::Edge) return false;
  return IsEndOfSlotOrLug(feature) || IsRestOfBore(feature) || IsPieceOfTop(feature) || IsMouthOfBore(feature) ||
         (Flares(feature) && EndsInKink(feature));
}

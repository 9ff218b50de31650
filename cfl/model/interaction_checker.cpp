/*
 * Decides whether a feature's first face is disturbed by others. IsInteracting looks at the shape
 * of the face: holes, and for features other than chamfers also inward corners at the springs.
 * IsIntruding looks at the sharp edges of the face that are neither springs nor cross edges, and
 * compares the depth of the feature there with the gap to the nearest opposite coedge. Cheap tests
 * come before the costly search for that coedge.
 */
#include "cfl/model/interaction_checker.h"

#include <algorithm>
#include <cmath>

#include "cfl/cache/outer_loop_coedges.h"
#include "fr/cfl/controls.h"
#include "fr/topology.h"
#include "modeler/faces/faces_near.h"
#include "topology/coedges.h"

namespace {

// Knife and unknown edges count as convex.
bool IsConvex(mil_ed_convexity convexity) {
  return convexity == mil_ed_convexity::convex || convexity == mil_ed_convexity::smoothConvex ||
         convexity == mil_ed_convexity::knife || convexity == mil_ed_convexity::unknown;
}

/// The loop turns against the face normal from `coedge` to the next one, beyond what two
/// smoothly joined coedges may.
bool TurnsInwards(const MOD_COEDGE& coedge) {
  double ignored, end, start;
  coedge.start_end_params_pos(ignored, end);
  coedge.next().start_end_params_pos(start, ignored);
  FRPosition point;
  FRUnitVector tangent, nextTangent, normal;
  coedge.GetParamInfo2(end, point, tangent, &normal);
  coedge.next().GetParamInfo2(start, point, nextTangent);
  // The length of this cross product is the sine of the angle between the unit tangents, and its
  // sign against the normal tells the sense. Going along +x and then -y, with the normal +z, gives
  // (0, 0, -1): length 1, product -1, a turn inwards.
  const FRVector turn = tangent * nextTangent;
  return turn.len() >= CflGlobals::GetTangentTol() && turn % normal <= -FR_RESABS;
}

/// Whether the coedge's face has another edge so near, but for those next to it. It may have thousands farther
/// off, which would take long to compare.
bool HasOtherEdgeWithin(double distance, const MOD_COEDGE& coedge) {
  FRBox reach;
  coedge.edge().GetBox(reach);
  reach.expand(distance);
  const MOD_FACE own = coedge.owner_face();
  MODENT_LIST near, coedges;
  FacesNear(own.body(), reach, near);
  // The other edges of the own face are reached from the neighbours' side: their coedges there
  // have a partner on the own face.
  for (const MOD_FACE face : near)
    if (!(face == own)) face.GetAllCoedges(coedges);
  return std::any_of(coedges.begin(), coedges.end(), [&](const MOD_COEDGE& other) {
    const MOD_EDGE edge = other.edge();
    FRBox box;
    // Boxes may overlap where the edges stay apart, so true only means that the closer comparison
    // is worthwhile.
    return other.owner_face_partner() == own && !(edge == coedge.edge()) && !(edge == coedge.next().edge()) &&
           !(edge == coedge.previous().edge()) && edge.GetBox(box) && (box && reach);
  });
}

}  // namespace

int CflInteractionChecker::IsInteracting() const {
  const CflFeatureData* topology = m_feature->GetFeatureData();
  if (!topology) return 0;
  const MOD_FACE face(topology->GetFace());
  // A hole in the face settles it at once, for chamfers too.
  if (face.num_internal_loops() >= 1 && face.num_loops() >= 2) return 1;
  if (m_feature->GetType() == CflFeatureType::Chamfer) return 0;

  const auto isSpring = [&](const MOD_COEDGE& coedge) {
    return topology->GetSpringCoedges1().Contains(coedge) || topology->GetSpringCoedges2().Contains(coedge);
  };
  MODENT_LIST outline;
  CflGetOuterLoopCoedges(face, outline);
  for (const MOD_COEDGE coedge : outline) {
    const MOD_COEDGE next = coedge.next();
    if (!isSpring(coedge) && !isSpring(next)) continue;
    // A corner between two coedges that border the same face does not count.
    if (coedge.owner_face_partner() == next.owner_face_partner()) continue;
    if (TurnsInwards(coedge)) return 1;
  }
  return 0;
}

int CflInteractionChecker::IsIntruding() const {
  const CflFeatureData* topology = m_feature->GetFeatureData();
  if (!m_feature->GetGeom() || !topology) return 0;
  const CflAngleType angle = m_feature->GetGeom()->GetAngleType();
  if (angle == CflAngleType::None) return 0;

  for (const MOD_COEDGE& coedge : CoedgesOf(topology->GetFace())) {
    const bool belongsToFeature = topology->GetCrossCoedges().Contains(coedge) ||
                                  topology->GetSpringCoedges1().Contains(coedge) ||
                                  topology->GetSpringCoedges2().Contains(coedge);
    if (belongsToFeature || FREdgeUtil::IsSmooth(coedge.edge())) continue;
    // Only edges of the opposite sense go further: concave ones for a convex feature, convex ones
    // for a concave feature.
    if (IsConvex(coedge.edge_mid_convexity()) == (angle == CflAngleType::Convex)) continue;
    if (IsCoedgeIntruding(coedge)) return 1;
  }
  return 0;
}

int CflInteractionChecker::IsCoedgeIntruding(const MOD_COEDGE& coedge) const {
  const double depth = GetDepth(coedge);
  if (depth == 0.0) return 0;

  const MOD_COEDGE partner = coedge.partner();
  if (!HasOtherEdgeWithin(std::abs(depth), partner)) return 0;
  MODENT_LIST opposite;
  FRCoedgeUtil::GetOppositeFacingCoedges(partner, &opposite, 1);
  // The adjacent coedges meet this one at its ends and would come out as the nearest, at distance
  // 0.
  opposite.remove(partner.next());
  opposite.remove(partner.previous());
  if (opposite.num_ents() == 0) return 0;

  double distance = 0;
  FRPosition nearest;
  FRCoedgeUtil::GetClosestCoedgeIn3D(partner, opposite, &distance, &nearest);
  const FRUnitVector across = normalise(coedge.mid_pos() - nearest);
  // Compares the part of the depth that points across the gap with the gap itself: depth 2 and a
  // product of 0.5 give 1, which intrudes on a gap of 0.8 but not on one of 1.2. A negative radius
  // makes the depth negative, hence the absolute value.
  return std::abs(coedge.mid_norm() % across * depth) - FR_RESABS > std::abs(distance);
}

/// How far the feature reaches from its face to the sharp edge that it stands for.
double CflInteractionChecker::GetDepth(const MOD_COEDGE& coedge) const {
  if (m_feature->GetType() == CflFeatureType::Fillet) return GetFilletDepth(coedge);
  // Geometry must exist from here on; IsIntruding returns early without it.
  if (m_feature->GetGeom()->GetType() != CflGeomType::EdgeChamfer) return 0.0;
  const auto* chamfer = static_cast<const CflEdgeChamfer*>(m_feature->GetGeom());
  // Height of a triangle with the width as its base and the two angles at its ends: width 2 and 45
  // degrees on both sides give 2 / (1 + 1) = 1.
  return chamfer->GetWidth() / (1 / std::tan(chamfer->GetAngle2()) + 1 / std::tan(chamfer->GetAngle1()));
}

double CflInteractionChecker::GetFilletDepth(const MOD_COEDGE& coedge) const {
  const CflGeom* geometry = m_feature->GetGeom();
  double radius = 0, angle = 0;
  if (geometry && geometry->GetType() == CflGeomType::ConstEdgeFillet) {
    radius = static_cast<const CflConstEdgeFillet*>(geometry)->GetRadius();
    angle = static_cast<const CflConstEdgeFillet*>(geometry)->GetAngle();
  } else if (geometry && geometry->GetType() == CflGeomType::VertexFillet) {
    radius = static_cast<const CflVertexFillet*>(geometry)->GetRadius();
  }
  // Vertex fillets bring no angle, so the turn of the face normal along the coedge stands in.
  if (angle == 0.0) angle = GetCoedgeTurnAngle(coedge);
  // After half a turn the end tangents are parallel and meet in no corner, and the cosine below
  // would be near 0.
  if (std::abs(angle - FR_PI) < FR_RESABS) return 0.0;
  // Distance from the arc to the corner where its end tangents meet: radius 2 over 90 degrees
  // gives (1.414 - 1) * 2 = 0.83. Geometry of other kinds leaves the radius, and so the depth, at
  // 0.
  return (1 / std::cos(angle * 0.5) - 1) * radius;
}

double CflInteractionChecker::GetCoedgeTurnAngle(const MOD_COEDGE& coedge) const {
  double angle = 0;
  coedge.start_norm().angle(coedge.end_norm(), angle);
  return angle;
}

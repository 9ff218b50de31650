/*
 * Finds the smooth edges where a fillet leans on its supports and measures, in radians, how far it
 * turns between them. Smooth edges are first sorted into groups; the spring group is tested
 * against an angle limit and split by direction into two rows. Those rows are then searched for
 * bends that exceed the limit once the support's own curvature is added. Results travel in the
 * sorted edges and the rows, so sorting has to come first.
 */
#include <cmath>

#include "cfl/recognizers/fillet_recognizer.h"
#include "cfl/recognizers/support_angle.h"

// The springs of a fillet: two opposite rows of edges whose supports meet at no more than
// an angle limit.

double CflGetNormalAngle(const CflCoedge& a, double parameter, const CflCoedge& b) {
  FRPosition point, opposite;
  FRUnitVector tangent, normal;
  a.Get().GetParamInfo2(parameter, point, tangent, &normal);
  b.GetClosestPoint(point, opposite);
  const FRUnitVector there = b.Get().owner_face().normal(opposite);
  double angle = 0;
  normal.angle(there, angle);
  const double turn = (normal * there) % tangent;
  const bool convex = a.GetData()->GetAcrossCurvature() > 0;
  // The angle between normals can't tell a turn of 90 degrees from one of 270; the sign of the
  // turn about the tangent, set against the convexity, decides. Where the normals are parallel or
  // opposite that sign means nothing, and without the tolerance equal normals could come out as a
  // full circle.
  return std::abs(turn) > FR_KERN_RESNOR && (turn > FR_KERN_RESNOR) == convex ? 2 * FR_PI - angle : angle;
}

double CflGetFilletAngle(const CflCoedge& spring, const CflCoedgeList& otherSide) {
  const double recorded = spring.OwnerFace().GetAngle();
  // Zero means that no angle is recorded; it is also the answer when nothing lies opposite.
  if (recorded != 0.0) return recorded;
  CflCoedge opposite;
  if (!spring.FindOppositeCoedge(otherSide, opposite)) return 0.0;
  return CflGetNormalAngle(spring, spring.Get().mid_param(), opposite);
}

CflFilletRecognizer::SmoothEdges CflFilletRecognizer::SortSmoothEdges(const CflCoedgeList& coedges) const {
  SmoothEdges edges;
  edges.all = CflGetSmoothCoedges(coedges);
  for (const CflCoedge& coedge : edges.all) {
    const FilletSide side = GetFilletSide(coedge);
    if (side.face == FilletSide::Own) edges.springs.push_back(coedge);
    if (side.face == FilletSide::Partner) edges.supports.push_back(coedge);
    // Judged apart from the side, so a coedge can be a spring and a bend at once.
    if (side.bend) edges.bends.push_back(coedge);
  }
  CollectCrossCoedges(edges);
  return edges;
}

namespace {

/// The coedge opposite, beyond every smooth edge that only divides the fillet's surface: a
/// rounded end that is split in two is still one half turn.
bool FindOppositeSupport(const CflCoedge& spring, CflCoedge& opposite) {
  if (!spring.FindOppositeCoedge(spring.OwnerFace().GetOuterLoopCoedges(), opposite)) return false;
  MODENT_LIST crossed;
  crossed.add(spring.Get().owner_face());
  while (opposite.IsSmooth()) {
    const CflCoedge beyond = opposite.Partner();
    const MOD_FACE next = beyond.Get().owner_face();
    // Stopping here keeps the last opposite edge found. The list of crossed faces ends the walk
    // where the pieces close into a ring.
    if (crossed.find(next) || !next.geometry_is_same(spring.Get().owner_face())) break;
    crossed.add(next);
    CflCoedge farther;
    if (!beyond.FindOppositeCoedge(beyond.OwnerFace().GetOuterLoopCoedges(), farther)) break;
    opposite = farther;
  }
  return true;
}

bool TurnsTooFar(const CflCoedge& spring, const CflCoedge& opposite, double limit) {
  double start = 0, end = 0;
  spring.Get().start_end_params_pos(start, end);
  // Both places have to be over: with a limit of 180 degrees, 200 at the middle and 170 at the
  // start still pass.
  return CflGetNormalAngle(spring, spring.Get().mid_param(), opposite) > limit + FR_RESABS &&
         CflGetNormalAngle(spring, start, opposite) > limit + FR_RESABS;
}

/// Beside a straight spring, across a corner: the end of the fillet, not its side.
bool StandsBesideSpring(const CflCoedge& coedge, const CflCoedgeList& springs) {
  const CflCoedge previous = coedge.Previous(), next = coedge.Next();
  if (!previous.IsInList(springs) && !next.IsInList(springs)) return false;
  return !previous.IsSmooth() || !next.IsSmooth();
}

/// Bends count as springs only where a side has nothing else.
void RemoveBendCoedges(CflCoedgeList& side, const CflCoedgeList& bends) {
  if (side.size() < 2) return;
  CflCoedgeList regular;
  for (const CflCoedge& coedge : side)
    if (!coedge.IsInList(bends)) regular.push_back(coedge);
  if (!regular.empty()) side = regular;
}

}  // namespace

bool CflFilletRecognizer::SelectSpringCoedges(const SmoothEdges& edges, Springs& springs) const {
  const double limit = edges.IsIsolated() ? m_controls.GetMaxAngleIsolated() : m_controls.GetMaxAngleChain();
  CflCoedgeList selected, bent;
  for (const CflCoedge& spring : edges.springs) {
    CflCoedge opposite;
    if (!FindOppositeSupport(spring, opposite) || TurnsTooFar(spring, opposite, limit)) continue;
    (spring.IsIsoParametric() ? selected : bent).push_back(spring);
  }
  // Bent ones wait until all isoparametric springs are known. One that is taken counts as a
  // neighbour for those after it.
  for (const CflCoedge& spring : bent)
    if (!StandsBesideSpring(spring, selected)) selected.push_back(spring);
  if (selected.empty()) return false;
  CflSplitCoedgesByDirection(selected, springs.sideA, springs.sideB);
  RemoveBendCoedges(springs.sideA, edges.bends);
  RemoveBendCoedges(springs.sideB, edges.bends);
  return true;
}

/// How far a support that is curved itself moves the angle between the supports.
double CflFilletRecognizer::GetSupportAngleCorrection(const CflCoedge& coedge, double angle) const {
  const double own = std::abs(coedge.GetData()->GetAcrossCurvature());
  if (own < CflGlobals::GetZeroTol()) return 0.0;
  const double ratio = std::abs(coedge.Partner().GetData()->GetAcrossCurvature()) / own;
  // With ratio 1 and 60 degrees the cosine is 2 * 0.5 - 1 = 0, so the correction is 90 - 60 = 30.
  // At 120 degrees it would be -2, which no angle has; the fallback of 60 then brings the sum to
  // 180.
  return AngleCorrection(angle, ratio).value_or(FR_PI - angle);
}

CflCoedgeList CflFilletRecognizer::CollectOverAngleBends(const Springs& springs, const SmoothEdges& edges) const {
  CflCoedgeList over;
  if (!edges.IsIsolated() || !m_controls.GetSupportAngleCorrection()) return over;
  double angle = 0.0;
  if (!springs.sideA.empty()) {
    CflCoedge opposite;
    const CflCoedge& first = springs.sideA.front();
    // Without this check a missing angle would go into the comparison below as 0.
    if (first.OwnerFace().GetAngle() == 0.0 && !first.FindOppositeCoedge(springs.sideB, opposite)) return over;
    angle = CflGetFilletAngle(first, springs.sideB);
  }
  for (const CflCoedgeList* side : {&springs.sideA, &springs.sideB})
    for (const CflCoedge& coedge : *side)
      if (coedge.IsInList(edges.bends) &&
          GetSupportAngleCorrection(coedge, angle) + angle > m_controls.GetMaxAngleIsolated())
        over.push_back(coedge);
  return over;
}

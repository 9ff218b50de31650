/*
 * Settles the coedge types that depend on more than one fillet. ProcessCandidates first marks the
 * mitres of each face, then gathers the edge-marked coedges of the outer loops and goes through
 * them twice. The first pass follows a run of bends over neighbouring fillets; the second decides
 * singly the bends that still carry their mark. That mark is the shared state: clearing it takes a
 * bend out of the later steps, so the order of the passes matters.
 */
#include "cfl/recognizers/fillet_recognizer.h"

// What only shows when all fillets are known: mitred edges between them, and what the
// springs along bends lean on.

namespace {

/// A sharp edge between two blends that fades out at exactly one end, where the loops on
/// both sides run on into springs.
bool IsMitterCandidate(const CflCoedge& coedge) {
  if (coedge.IsMitterCoedge()) return true;
  const CflCoedge partner = coedge.Partner();
  if (partner.IsNull()) return false;
  double startAngle = 0, endAngle = 0;
  // Partners run in opposite directions, so the start of one is the end of the other and both
  // normals belong to the same point.
  coedge.Get().start_norm().angle(partner.Get().end_norm(), startAngle);
  coedge.Get().end_norm().angle(partner.Get().start_norm(), endAngle);
  const bool fadesAtStart = startAngle < CflGlobals::GetTangentTol();
  const bool fadesAtEnd = endAngle < CflGlobals::GetTangentTol();
  // Equal flags mean sharp at both ends or smooth at both, and neither will do. With a tolerance
  // of 0.01, angles of 0.002 and 0.6 fade at the start only; 0.6 and 0.7 are rejected.
  if (fadesAtStart == fadesAtEnd) return false;
  return fadesAtStart ? coedge.Previous().IsSupportType1() && partner.Next().IsSupportType1()
                      : coedge.Next().IsSupportType1() && partner.Previous().IsSupportType1();
}

void MarkMitters(const CflFace& face) {
  // Collected first and marked afterwards, so that each test sees the types as they were before
  // this face's mitres were set.
  CflCoedgeList mitters;
  for (const CflCoedge& coedge : face.GetOuterLoopCoedges())
    if (!coedge.IsSmooth() && IsMitterCandidate(coedge)) mitters.push_back(coedge);
  for (const CflCoedge& coedge : mitters) coedge.SetMitterCoedge();
}

void MarkVertexBend(const CflCoedge& bend) {
  bend.SetCoedgeType(CflCoedgeType::Support5);
  bend.SetEdgeMark(0);
  // The change reaches past the ends of this fillet: Support3 coedges of a fillet that adjoins
  // across an end become Support5 too.
  for (const CflCoedge& cross : bend.OwnerFace().GetCoedgesOfType(CflCoedgeType::Cross)) {
    const CflFace beyond = cross.Partner().OwnerFace();
    if (!beyond.IsFillet()) continue;
    for (const CflCoedge& coedge : beyond.GetCoedgesOfType(CflCoedgeType::Support3))
      coedge.SetCoedgeType(CflCoedgeType::Support5);
  }
}

/// The next coedge on the way, stepping across the end of a fillet into the one beyond.
CflCoedge StepAlongRun(const CflCoedge& coedge, int direction) {
  const CflCoedge next = coedge.Neighbour(direction);
  return next.IsCrossCoedge() ? next.Partner().Neighbour(direction) : next;
}

/// Springs of one bend on neighbouring fillets, from `bend` on.
CflCoedgeList BendRun(const CflCoedge& bend, int direction, int most) {
  CflCoedgeList run;
  CflCoedge here = bend, there = bend.Partner();
  do {
    run.push_back(here);
    here = StepAlongRun(here, direction);
    // The partner runs the other way round its loop, so it steps with 1 - direction to keep level
    // with `here`.
    there = StepAlongRun(there, 1 - direction);
  } while (here.Partner() == there && static_cast<int>(run.size()) <= most);
  return run;
}

/// The run ends between springs of opposite sides, or beside a smooth edge that is none:
/// then it is no bend against a neighbouring fillet.
bool LeansOnOneBlend(const CflCoedgeList& run, int direction) {
  const CflCoedge before = run.front().Partner().Neighbour(direction);
  const CflCoedge after = run.back().Partner().Neighbour(1 - direction);
  if (!(before.OwnerFace() == after.OwnerFace())) return true;
  if (!after.IsSupportType1() && after.IsSmooth()) return false;
  // MarkSprings gives one side of a fillet the flag 1 and the other 0, so unequal flags mean
  // springs of opposite sides.
  return !(before.IsSupportType1() && after.IsSupportType1() && before.GetEdgeFlag() != after.GetEdgeFlag());
}

void SettleBendRun(const CflCoedge& bend, int most) {
  const CflCoedge partner = bend.Partner();
  int direction;
  // A run starts only from a bend next to an end of its fillet. Any other bend returns with its
  // mark still set, to be reached by another run or left to SettleRemainingBend.
  if (bend.Previous().IsCrossCoedge() && partner.Next().IsSupportType1())
    direction = 1;
  else if (bend.Next().IsCrossCoedge() && partner.Previous().IsSupportType1())
    direction = 0;
  else
    return;

  const CflCoedge end = bend.Neighbour(1 - direction);
  if (bend.GetData()->GetAcrossCurvature() <= 0 &&
      bend.Get().owner_face().geometry_is_same(end.Get().owner_face_partner()))
    return MarkVertexBend(bend);
  const CflCoedgeList run = BendRun(bend, direction, most);
  if (!LeansOnOneBlend(run, direction)) return;
  // Clearing the mark of each member keeps ProcessCandidates from starting again in the middle of
  // a run already settled.
  for (const CflCoedge& coedge : run) {
    coedge.SetCoedgeType(CflCoedgeType::Support4);
    coedge.Partner().SetCoedgeType(CflCoedgeType::Support5);
    coedge.SetEdgeMark(0);
  }
}

}  // namespace

void CflFilletRecognizer::SettleRemainingBend(const CflCoedge& bend) const {
  const CflCoedge partner = bend.Partner();
  const CflCoedgeType own = bend.GetCoedgeType(), other = partner.GetCoedgeType();
  const bool otherIsFillet = partner.OwnerFace().IsFillet() != 0;
  const bool besideEnd = partner.Next().IsCrossCoedge() || partner.Previous().IsCrossCoedge();
  const bool settled = (besideEnd && own == CflCoedgeType::Support1 && other == CflCoedgeType::Support5) ||
                       (own == CflCoedgeType::Support3 && other == CflCoedgeType::Support5) ||
                       ((own == CflCoedgeType::Support3 || own == CflCoedgeType::Support5) &&
                        other == CflCoedgeType::None && otherIsFillet);
  // A bend that fits neither branch keeps both its type and its mark.
  if (settled) {
    bend.SetCoedgeType(CflCoedgeType::Support4);
    bend.SetEdgeMark(0);
  } else if (own == CflCoedgeType::Support5 && !otherIsFillet) {
    const double angle = bend.OwnerFace().GetAngle();
    // With an angle of 3.0, a correction of 0.2 and a limit of 3.1, the sum 3.2 gives Support3; a
    // correction of 0.05 gives 3.05 and Support1.
    const bool tooFar = GetSupportAngleCorrection(bend, angle) + angle > m_controls.GetMaxAngleIsolated();
    bend.SetCoedgeType(tooFar ? CflCoedgeType::Support3 : CflCoedgeType::Support1);
    bend.SetEdgeMark(0);
  }
}

void CflFilletRecognizer::ProcessCandidates(const CflCandidates& candidates) {
  for (const CflFace& face : candidates) MarkMitters(face);
  CflCoedgeList bends;
  for (const CflFace& face : candidates)
    for (const CflCoedge& coedge : face.GetOuterLoopCoedges())
      if (coedge.IsEdgeMarked()) bends.push_back(coedge);
  // The mark is tested again because a run begun at an earlier bend may have cleared it.
  for (const CflCoedge& bend : bends)
    if (bend.IsEdgeMarked()) SettleBendRun(bend, candidates.Count());
  for (const CflCoedge& bend : bends)
    if (bend.IsEdgeMarked()) SettleRemainingBend(bend);
}

/*
 * Compares how two faces curve at their common edge to tell which, if either, is the fillet there,
 * and finds the ends of a fillet. GetFilletSide goes by types already set on the edge and
 * otherwise asks IsCurvedAcross about both faces and weighs the signed curvatures.
 * CollectCrossCoedges needs the springs and supports filled in beforehand, as it takes its
 * reference direction from one of them and keeps both out of the ends.
 */
#include <algorithm>
#include <cmath>

#include "cfl/recognizers/fillet_recognizer.h"

// Which of two faces that meet smoothly is a fillet on the other: the one that curves more
// strongly across the edge than along it, and than its neighbour does.

namespace {

/// A blend patch with three sides, all smooth.
bool IsTriangularPatch(const CflFace& face) {
  MILSurfaceType kind = MILSurfaceType::unknown;
  int simplified = 0;
  face.Get().GetSimplifiedSurfaceType(kind, simplified);
  if (kind != MILSurfaceType::general || face.Get().num_edges() != 3) return false;
  const CflCoedgeList coedges = face.GetAllCoedges();
  return std::all_of(coedges.begin(), coedges.end(), [](const CflCoedge& coedge) { return coedge.IsSmooth() != 0; });
}

bool EndsNeighbourAlongArc(const CflCoedge& coedge) {
  if (coedge.Get().analytic_curve_type() != mil_curve_type::circle) return false;
  const CflEdgePointFrame& there = *coedge.Partner().GetData();
  const auto isAlong = [&](const FRUnitVector& direction) {
    // The absolute value makes the sense of the tangent irrelevant: a dot product of -1 counts as
    // parallel just like 1.
    return std::abs(std::abs(there.tangent % direction) - 1) < FR_RESABS;
  };
  return isAlong(there.uDirection) || isAlong(there.vDirection);
}

}  // namespace

bool CflFilletRecognizer::IsCurvedAcross(const CflCoedge& coedge, double& curvature) const {
  curvature = 0.0;
  const CflEdgePointFrame& frame = *coedge.GetData();
  const double along = frame.GetAlongCurvature(), across = frame.GetAcrossCurvature();
  const CflFace face = coedge.OwnerFace();
  if (IsTriangularPatch(face)) {
    if (EndsNeighbourAlongArc(coedge)) return false;
    curvature = across;
    return true;
  }

  const double zero = CflGlobals::GetZeroTol();
  // Values within the zero tolerance fit either sign, so 0 along and -0.2 across is no saddle,
  // while 0.5 and -0.2 is one.
  const bool saddle = !((along > -zero && across > -zero) || (along < zero && across < zero));
  if (!saddle) {
    // With a least difference of 0.01 and 0.1 along, 0.105 across fails because 0.11 is greater;
    // 0.2 across passes.
    if (std::abs(along) + m_controls.GetDiffCurvature() > std::abs(across)) return false;
    curvature = across;
    return true;
  }
  const CflFaceCurvatureInfo& info =
      face.GetCurvatureInfo(m_controls.GetFilletTol(), m_controls.GetNumCurvatureSamples());
  // On a saddle the size of the two curvatures does not decide. The face counts as curved across
  // if the edge does not follow its circular direction. The mean is stored even when the answer is
  // false, so callers must look at the result first.
  curvature = info.GetMeanCurvature(info.GetCircularDirection());
  return frame.GetIsoDirection() != info.GetCircularDirection();
}

CflFilletRecognizer::FilletSide CflFilletRecognizer::GetFilletSide(const CflCoedge& coedge) const {
  // Springs already marked decide the side, so an edge gets the same answer after one of its faces
  // has been recognised.
  if (coedge.IsSupportType1()) return {FilletSide::Own, coedge.IsEdgeMarked() != 0};
  if (coedge.IsEitherSideType1()) return {FilletSide::Partner, coedge.IsEdgeMarked() != 0};

  const CflCoedge partner = coedge.Partner();
  double own = 0, other = 0;
  const bool ownCurved = IsCurvedAcross(coedge, own) && std::abs(own) >= m_controls.GetMinCurvature();
  const bool otherCurved = IsCurvedAcross(partner, other) && std::abs(other) >= m_controls.GetMinCurvature();
  if (!ownCurved) return {otherCurved ? FilletSide::Partner : FilletSide::None, false};
  if (!otherCurved) return {FilletSide::Own, false};

  const double least = m_controls.GetDiffCurvature();
  // The signed values are compared here, so 0.5 against 0.5 gives no fillet, while 0.5 against
  // -0.5 goes on with a difference of 1.
  if (std::abs(own - other) < least) return {};
  FilletSide side;
  if (std::abs(std::abs(own) - std::abs(other)) >= least) {
    // With the relaxed flag the face that asks wins whenever the magnitudes differ enough, even if
    // it is the flatter one.
    const bool ownTighter = std::abs(own) > std::abs(other) || m_controls.GetRelaxForBendsFlag();
    side.face = ownTighter ? FilletSide::Own : FilletSide::Partner;
  }
  if ((own >= 0 && other >= 0) || (own <= 0 && other <= 0)) return side;
  const int ownIso = coedge.IsIsoParametric(), otherIso = partner.IsIsoParametric();
  // This can overrule the tighter curvature and also break a tie. For 0.5 against -0.5 no side is
  // chosen yet; if the edge is an iso line of the partner alone, the partner becomes the fillet
  // and the edge a bend.
  if (ownIso != otherIso) side.face = ownIso ? FilletSide::Own : FilletSide::Partner;
  side.bend = side.face != FilletSide::None;
  return side;
}

/// An end of the fillet runs along its arc.
bool CflFilletRecognizer::IsCrossCandidate(const CflCoedge& coedge, int springDirection) const {
  const CflEdgePointFrame& frame = *coedge.GetData();
  if (frame.GetIsoDirection() == springDirection) return false;
  if (!m_controls.GetRelaxForBendsFlag() && std::abs(frame.GetAlongCurvature()) < CflGlobals::GetZeroTol())
    return false;
  const double tolerance = CflGlobals::GetTangentTol() / 2;
  // The length of the cross product is the sine of the angle between unit vectors, so either sense
  // of the direction passes.
  const auto runsAlong = [&](const FRUnitVector& direction) { return (frame.tangent * direction).len() < tolerance; };
  return runsAlong(frame.direction1) || runsAlong(frame.direction2) || coedge.IsIsoParametric();
}

void CflFilletRecognizer::CollectCrossCoedges(SmoothEdges& edges) const {
  if (edges.springs.empty() && edges.supports.empty()) return;
  const CflCoedge& reference = edges.springs.empty() ? edges.supports.front() : edges.springs.front();
  const int direction = reference.GetData()->GetIsoDirection();
  const auto isEnd = [&](const CflCoedge& coedge) { return IsCrossCandidate(coedge, direction); };
  for (const CflCoedge& coedge : edges.all)
    if (!coedge.IsInList(edges.supports) && !coedge.IsInList(edges.springs) && isEnd(coedge))
      edges.cross.push_back(coedge);
  // Supports were kept out of `cross` above, so one that runs like an end is recorded here
  // instead; otherwise IsIsolated would overlook it.
  edges.endsBelowBlend = !edges.springs.empty() && std::any_of(edges.supports.begin(), edges.supports.end(), isEnd);
}

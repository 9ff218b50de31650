#include <algorithm>
#include <cmath>

#include "cfl/cache/tangent_continuation.h"
#include "cfl/recognizers/chamfer_recognizer.h"
#include "cfl/recognizers/support_angle.h"

// The springs of a chamfer: edges along which a narrow, flat face leans on its neighbours
// at a moderate angle, and which pair up across the face.

const CflCoedge& CflChamferRecognizer::LongestOf(const CflCoedgeList& springs) {
  return *std::max_element(springs.begin(), springs.end(), [](const CflCoedge& a, const CflCoedge& b) {
    return a.Get().length() < b.Get().length() - FR_KERN_RESABS;
  });
}

/// The width that a face test has stored, else the one measured across the face.
double CflChamferRecognizer::GetWidth(const CflCoedge& coedge) const {
  if (coedge.GetSideValue() > 0.0) return coedge.GetSideValue();
  CflCoedge farthest;
  return coedge.GetDistanceAcross(coedge.OwnerFace().GetOuterLoopCoedges(), farthest);
}

namespace {

/// Flat across the edge, by its principal curvature or by that of its parameter line.
double CurvatureAcross(const CflCoedge& coedge) {
  const CflEdgePointFrame& frame = *coedge.GetData();
  const MOD_SURFACE surface = coedge.Get().owner_face().geometry();
  FRPosition point;
  FRVector derivatives[9];
  surface.Evaluate(frame.u, frame.v, 2, 2, point, derivatives);
  const bool alongU = frame.GetIsoDirection() == 1;
  const FRVector &first = derivatives[alongU ? 3 : 1], &second = derivatives[alongU ? 6 : 2];
  const double speed = first.len();
  const double iso = speed > CflGlobals::GetZeroTol() ? (first * second).len() / (speed * speed * speed) : 0.0;
  return std::min(std::abs(frame.GetAcrossCurvature()), iso);
}

}  // namespace

bool CflChamferRecognizer::TestSupportEdge(const CflCoedge& coedge) const {
  if (coedge.Partner().IsNull()) return false;
  const double angle = std::abs(coedge.GetMidAngle());
  if (angle < m_controls.GetMinEdgeAngle() || angle > m_controls.GetMaxEdgeAngle()) return false;
  return CurvatureAcross(coedge) <= m_controls.GetMaxCurvature() &&
         GetWidth(coedge) <= m_controls.GetMaxWidth() + FR_RESABS;
}

bool CflChamferRecognizer::IsSpringCandidate(const CflCoedge& coedge) const {
  if (coedge.IsSupportType1()) return true;
  const CflCoedge partner = coedge.Partner();
  return (!partner.IsSupportType1() || partner.OwnerFace().IsChamfer() > 0) && TestSupportEdge(coedge);
}

/// For a face all of whose springs lean on one support, which must be the wider one.
bool CflChamferRecognizer::IsSpringOnOneSupport(const CflCoedge& coedge) const {
  return IsSpringCandidate(coedge) && (coedge.IsSupportType1() || GetWidth(coedge) * m_controls.GetWidthRatio() <=
                                                                      GetWidth(coedge.Partner()) + FR_RESABS);
}

/// How much a curved support turns away beneath the chamfer.
bool CflChamferRecognizer::GetSupportAngleCorrection(const CflCoedge& coedge, double angle, double width,
                                                     double& correction) const {
  correction = 0.0;
  const double turn = angle / width;
  if (turn < CflGlobals::GetZeroTol()) return true;
  const double ratio = std::abs(coedge.Partner().GetData()->GetAcrossCurvature()) / turn;
  const std::optional<double> found = AngleCorrection(angle, ratio);
  correction = found.value_or(0.0);
  return found.has_value();
}

bool CflChamferRecognizer::HasChamferAngle(const CflCoedge& a, const CflCoedge& b) const {
  double angle = std::abs(a.GetMidAngle()) + std::abs(b.GetMidAngle());
  if (m_controls.GetSupportAngleCorrection() == 1) {
    double correctionA, correctionB;
    if (!GetSupportAngleCorrection(a, angle, GetWidth(a), correctionA)) return false;
    if (!GetSupportAngleCorrection(b, angle, GetWidth(b), correctionB)) return false;
    angle -= correctionA + correctionB;
  }
  return angle <= m_controls.GetMaxAngle() && angle >= m_controls.GetMinAngle();
}

namespace {

bool HasConstantAngle(const CflCoedge& coedge) {
  const double middle = std::abs(coedge.GetMidAngle());
  return std::abs(std::abs(coedge.GetStartAngle()) - middle) < FR_RESABS &&
         std::abs(std::abs(coedge.GetEndAngle()) - middle) < FR_RESABS;
}

bool AreParallel(const CflCoedge& a, const CflCoedge& b) {
  const bool straight =
      a.Get().analytic_curve_type() == mil_curve_type::line && b.Get().analytic_curve_type() == mil_curve_type::line;
  if (!straight) return a.IsIsoParametric() && b.IsIsoParametric();
  FRPosition root;
  FRUnitVector directionA, directionB;
  a.Get().edge().getAnalyticLineParams(root, directionA);
  b.Get().edge().getAnalyticLineParams(root, directionB);
  return parallel(directionA, directionB) != 0;
}

/// As the sides of a strip do that tapers a little, or lies along a curved edge.
bool RunAlongside(const CflCoedge& a, const CflCoedge& b) {
  static const double kTaper = std::cos(0.2);  // radians
  const MOD_COEDGE &x = a.Get(), &y = b.Get();
  return x.start_dir() % y.end_dir() < -kTaper && x.mid_tangent() % y.mid_tangent() < -kTaper &&
         x.end_dir() % y.start_dir() < -kTaper;
}

bool RunOpposite(const CflCoedge& a, const CflCoedge& b) {
  return a.GetData()->GetParameterTangent() % b.GetData()->GetParameterTangent() <= -0.5;
}

}  // namespace

// The width counts against the wider of the two supports: on a thin plate with a chamfered
// hole the narrow wall between two chamfers is a support, not the chamfer.
bool CflChamferRecognizer::ArePaired(const CflCoedge& a, const CflCoedge& b) const {
  if (!HasChamferAngle(a, b)) return false;
  const double support = std::max(GetWidth(a.Partner()), GetWidth(b.Partner()));
  if (GetWidth(a) * m_controls.GetWidthRatio() > support + FR_RESABS) return false;
  return !m_controls.GetConstantAngleChamferFlag() || HasConstantAngle(a);
}

/// The spring on the other side. Where chamfers mitre, the edge between them may lie farther
/// away, but it isn't parallel, or bends the other way.
bool CflChamferRecognizer::FindOppositeSpring(const CflCoedge& spring, const CflCoedgeList& candidates,
                                              bool areParallel, CflCoedge& opposite) const {
  CflCoedgeList alike;
  for (const CflCoedge& other : candidates)
    if (RunOpposite(spring, other) && (spring.GetMidAngle() > 0) == (other.GetMidAngle() > 0) &&
        (areParallel ? AreParallel(spring, other) : RunAlongside(spring, other)))
      alike.push_back(other);
  return spring.FindOppositeCoedge(alike, opposite) != 0;
}

/// A strip wider than a face it leans on whose springs run on smoothly at all four ends is
/// a smooth part of a larger shape.
bool CflChamferRecognizer::IsPartOfLargerShape(const CflCoedge& x, const CflCoedge& y) const {
  const auto hasNeighbours = [](const CflCoedge& c) { return c.Next() != c && c.Previous() != c; };
  const auto runsOn = [](const CflCoedge& c) {
    return CflIsTangentContinuation(c.Get(), c.Get().next()) && CflIsTangentContinuation(c.Get(), c.Get().previous());
  };
  const auto isWider = [&](const CflCoedge& c) { return GetWidth(c) > GetWidth(c.Partner()) + FR_RESABS; };
  return hasNeighbours(x) && hasNeighbours(y) && (isWider(x) || isWider(y)) && runsOn(x) && runsOn(y);
}

double CflChamferRecognizer::WidestSupport(const CflCoedgeList& springs) const {
  double widest = 0;
  for (const CflCoedge& spring : springs) widest = std::max(widest, GetWidth(spring.Partner()));
  return widest;
}

/// A chamfer that is hardly longer than wide pairs up along its ends too, where it meets the
/// corners. It leans on the wider faces.
void CflChamferRecognizer::DropPairedEnds(CflCoedgeList& springs) const {
  CflCoedgeList row, opposite, ends;
  CflSplitCoedgesByDirection(springs, row, opposite);
  row.insert(row.end(), opposite.begin(), opposite.end());
  for (const CflCoedge& spring : springs)
    if (!spring.IsInList(row)) ends.push_back(spring);
  if (ends.empty()) return;
  const double ofRow = WidestSupport(row), ofEnds = WidestSupport(ends);
  if (std::abs(ofRow - ofEnds) > FR_RESABS) springs = ofRow > ofEnds ? row : ends;
}

namespace {

/// By clearly more than a right angle, as where mitred chamfers end.
bool TurnSharply(const CflCoedge& a, const CflCoedge& b) {
  return std::abs(a.GetMidAngle()) + std::abs(b.GetMidAngle()) > CflChamferControls().GetMaxAngle();
}

/// A cylinder or cone: the springs on it run around it.
bool IsTurned(const MOD_FACE& face) {
  FRPosition root;
  FRUnitVector axis;
  double radius = 0, halfAngle = 0;
  return face.GetSimplifiedConeParams(root, radius, halfAngle, axis) != 0;
}

}  // namespace

/// Springs that taper, or follow a curved edge, count only where the host allows it and none are parallel.
bool CflChamferRecognizer::PairSprings(const CflCoedgeList& candidates, Springs& springs) const {
  if (candidates.size() < 2) return false;
  if (PairSprings(candidates, true, springs)) return true;
  return !m_controls.GetParallelSpringsCheck() && !IsTurned(candidates[0].Get().owner_face()) &&
         PairSprings(candidates, false, springs);
}

/// Springs over a sharp edge count only where none face each other over a blunter one.
bool CflChamferRecognizer::PairSprings(const CflCoedgeList& candidates, bool areParallel, Springs& springs) const {
  springs = {};
  CflCoedgeList acrossSharpEdge;
  for (const CflCoedge& coedge : candidates) {
    CflCoedge opposite;
    if (!FindOppositeSpring(coedge, candidates, areParallel, opposite) || !ArePaired(coedge, opposite)) continue;
    (TurnSharply(coedge, opposite) ? acrossSharpEdge : springs.all).push_back(coedge);
  }
  if (springs.all.empty()) springs.all = acrossSharpEdge;
  DropPairedEnds(springs.all);
  CflSplitCoedgesByDirection(springs.all, springs.side1, springs.side2);
  if (springs.side1.empty() || springs.side2.empty()) return false;
  if (springs.side1.size() + springs.side2.size() < springs.all.size()) return false;
  return !IsPartOfLargerShape(springs.side1.front(), springs.side2.front());
}

/// The springs by which the support across a spring could itself be the chamfer; null if it couldn't. In a row of
/// slanted faces each one asks for all the others.
const CflChamferRecognizer::Springs* CflChamferRecognizer::RivalAcross(const CflCoedge& spring) const {
  const CflCoedge across = spring.Partner();
  const CflFace support = across.OwnerFace();
  const auto [known, isNew] = m_rivals.try_emplace(MOD_ENT(support.Get()).data());
  Springs& rival = known->second;
  if (isNew) {
    CflCoedgeList candidates;
    for (const CflCoedge& coedge : support.GetOuterLoopCoedges())
      if (TestSupportEdge(coedge)) candidates.push_back(coedge);
    if (!PairSprings(candidates, rival)) rival = {};
  }
  return across.IsInList(rival.all) ? &rival : nullptr;
}

/// Along a row of slanted faces, chamfers take turns with the walls between them. The first chamfer leans on a face
/// that can be none; the sides of an octagon have no first.
bool CflChamferRecognizer::IsBetweenChamfers(const Springs& springs) const {
  MODENT_LIST seen;
  seen.add(springs.all.front().Get().owner_face());
  CflCoedgeList row = springs.all;
  for (bool between = false; !row.empty(); between = !between) {
    CflCoedgeList onwards;
    for (const CflCoedge& spring : row) {
      const MOD_FACE support = spring.Get().owner_face_partner();
      if (seen.find(support)) continue;
      const Springs* rival = RivalAcross(spring);
      if (!rival) return between;
      seen.add(support);
      onwards.insert(onwards.end(), rival->all.begin(), rival->all.end());
    }
    row = onwards;
  }
  return true;
}

/// How much farther the solid turns beyond a far narrower chamfer that stands between the spring and its real support.
double CflChamferRecognizer::TurnBeyond(const CflCoedge& spring) const {
  constexpr double kFarNarrower = 0.5;
  if (GetWidth(spring.Partner()) > GetWidth(spring) * kFarNarrower) return 0;
  const Springs* rival = RivalAcross(spring);
  if (!rival || IsBetweenChamfers(*rival)) return 0;
  const bool isFirst = spring.Partner().IsInList(rival->side1);
  return std::abs((isFirst ? rival->side2 : rival->side1).front().GetMidAngle());
}

/// The side of a block whose edge is chamfered looks like a wider chamfer beside it. With the narrower one gone, it
/// would meet its real support at no chamfer's angle.
bool CflChamferRecognizer::IsSideBesideChamfer(const Springs& springs) const {
  double turn = 0;
  bool isBeside = false, isSteep = false;
  for (const CflCoedgeList* side : {&springs.side1, &springs.side2}) {
    const double beyond = TurnBeyond(side->front()), angle = std::abs(side->front().GetMidAngle()) + beyond;
    isBeside |= beyond > 0;
    isSteep |= beyond > 0 && angle > m_controls.GetMaxEdgeAngle();
    turn += angle;
  }
  return isSteep || (isBeside && turn > m_controls.GetMaxAngle());
}

#include "modeler/healing/edges/run_edges_on.h"

#include <algorithm>
#include <optional>

#include "modeler/geometry/geometry.h"
#include "modeler/healing/checks/trusted_removal.h"
#include "modeler/healing/edges/choices.h"
#include "modeler/healing/edges/gap_geometry.h"
#include "modeler/records/guarded.h"

// Which edges meet is decided corner by corner, and only the closed body shows whether that was right. So the most
// likely plan comes first, and when its outcome isn't to be trusted, a few others follow.

namespace {

constexpr int kMostPlans = 8;
constexpr int kMostClosings = 3;

/// The ball round their edges. A box would be larger or smaller as the part is turned.
Ball BallAround(const FaceGroup& faces) {
  std::vector<FRPosition> points;
  for (const MDLFace* face : faces)
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
      for (MDLCoEdge* coedge : Ring(loop->start))
        for (const FRPosition& point : {MOD_COEDGE(coedge).start_pos(), MOD_COEDGE(coedge).mid_pos()})
          points.push_back(point);
  FRVector sum;
  for (const FRPosition& point : points) sum += point - points.front();
  Ball ball;
  if (points.empty()) return ball;
  ball.centre = points.front() + sum / static_cast<double>(points.size());
  for (const FRPosition& point : points) ball.radius = std::max(ball.radius, point.distance(ball.centre));
  return ball;
}

constexpr double kSamePoint = 1e-4;

/// Between two corners a closed curve has two ways.
bool RunsAlike(const GapArm& arm, const GapPlan& plan) {
  if (!arm.out && (!arm.curve.data() || !Period(arm.curve.data()->geom))) return true;
  return std::any_of(plan.arms.begin(), plan.arms.end(), [&](const GapArm& other) {
    return other.out == arm.out && other.before == arm.before && other.after == arm.after && other.way == arm.way &&
           other.vanishes == arm.vanishes && other.turns == arm.turns && other.from.distance(arm.from) < kSamePoint;
  });
}

/// The same edges meet in the same corners, though these may have been found in another order.
bool AreAlike(const GapPlan& a, const GapPlan& b) {
  const auto isCornerOfB = [&](const GapPlan::Corner& corner) {
    return std::any_of(b.corners.begin(), b.corners.end(),
                       [&](const GapPlan::Corner& other) { return other.point.distance(corner.point) < kSamePoint; });
  };
  return a.corners.size() == b.corners.size() && a.closed.size() == b.closed.size() &&
         a.merged.size() == b.merged.size() && std::all_of(a.corners.begin(), a.corners.end(), isCornerOfB) &&
         std::all_of(a.arms.begin(), a.arms.end(), [&](const GapArm& arm) { return RunsAlike(arm, b); });
}

class EdgeRunner {
 public:
  EdgeRunner(const FaceGroup& gone, const std::vector<GapRing>& rings, const JudgeClosing& judge)
      : m_gone(gone),
        m_rings(rings),
        m_knots(FindGapKnots(rings)),
        m_judge(judge),
        m_geometry(gone.front()->body, BallAround(gone)) {}

  bool TieKnots() {
    return !m_knots.empty() && CloseBy([&](Choices& choices, GapPlan& plan) {
      return PlanGap(m_rings, m_knots, m_geometry, choices, plan);
    });
  }
  bool RunOn(GapFreedom freedom) {
    return CloseBy(
        [&](Choices& choices, GapPlan& plan) { return PlanGap(m_rings, m_geometry, freedom, choices, plan); });
  }

  /// Beside more than one blend this would cut off what stands at the edge of something.
  bool TurnBeyondEnds() { return m_gone.size() == 1 && m_geometry.StopsAtEnd() && RunOn(GapFreedom::turn); }

  /// The same plans once more, should the border have misled.
  bool CloseAgainstBorder() {
    if (m_tried.empty()) return false;
    const int direction = DirectionOfGap(m_gone, BorderTells::ifNearlyAllAgree);
    if (direction == DirectionOfGap(m_gone, BorderTells::always)) return false;
    m_check.emplace(m_gone, direction);
    return std::any_of(m_tried.begin(), m_tried.end(), [&](const GapPlan& plan) { return Close(plan); });
  }

 private:
  template <class Planning>
  bool CloseBy(const Planning& planning) {
    Choices choices;
    int plans = 0, closings = 0;
    do {
      GapPlan plan;
      if (!Guarded([&] { return planning(choices, plan); }) || WasTried(plan)) continue;
      if (Close(plan)) return true;
      m_tried.push_back(std::move(plan));
      if (++closings == kMostClosings) return false;
    } while (++plans < kMostPlans && choices.Next());
    return false;
  }

  bool WasTried(const GapPlan& plan) const {
    return std::any_of(m_tried.begin(), m_tried.end(), [&](const GapPlan& tried) { return AreAlike(tried, plan); });
  }

  /// What the check knows of the faces around takes longer to find out than a plan to carry out.
  bool Close(const GapPlan& plan) {
    if (!m_check) m_check.emplace(m_gone, DirectionOfGap(m_gone, BorderTells::always));
    return RemoveBy([&](FaceGroup& touched) { return CloseGap(m_gone, m_rings, plan, touched); }, *m_check, m_judge);
  }

  const FaceGroup& m_gone;
  const std::vector<GapRing>& m_rings;
  const std::vector<GapKnot> m_knots;
  const JudgeClosing& m_judge;
  GapGeometry m_geometry;
  std::optional<ClosingCheck> m_check;
  std::vector<GapPlan> m_tried;
};

}  // namespace

bool RunEdgesOn(const FaceGroup& faces, const JudgeClosing& judge) {
  std::vector<GapRing> rings;
  if (!FindGapRings(faces, FaceSet(faces.begin(), faces.end()), rings)) return false;
  EdgeRunner runner(faces, rings, judge);
  return runner.TieKnots() || runner.RunOn(GapFreedom::none) || runner.RunOn(GapFreedom::retreat) ||
         runner.TurnBeyondEnds() || runner.RunOn(GapFreedom::join) || runner.CloseAgainstBorder();
}

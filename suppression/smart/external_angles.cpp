#include "suppression/smart/external_angles.h"

#include <cmath>

#include "suppression/smart/coincidence.h"
#include "suppression/smart/face_chart.h"

namespace {

double ComputeCoedgeAngle(const MOD_COEDGE& coedge, const FaceChart& chart) {
  return chart.SignedAngle(chart.StartTangent(coedge), chart.EndTangent(coedge));
}

/// A coedge and the way in which it is travelled.
struct Way {
  MOD_COEDGE coedge;
  bool along = true;

  FRVector End(const FaceChart& chart) const { return along ? chart.EndTangent(coedge) : -chart.EndTangent(coedge); }
  FRVector Start(const FaceChart& chart) const {
    return along ? chart.StartTangent(coedge) : -chart.StartTangent(coedge);
  }
};

double ComputeAngleBetweenCoedges(const Way& from, const Way& to, const FaceChart& chart) {
  return chart.SignedAngle(from.End(chart), to.Start(chart));
}

/// The corner between two coedges that may lie apart, by way of the straight line between them.
struct Corner {
  double first = 0, second = 0;
  double Sum() const { return first + second; }
};
Corner ComputeAngleBetweenCoedges2(const Way& from, const Way& to, const FaceChart& chart) {
  const FRVector chord = chart.Chord(from.coedge.end_pos(), to.coedge.start_pos());
  if (chord.len() < FR_KERN_RESABS) return {};
  return {chart.SignedAngle(from.End(chart), chord), chart.SignedAngle(chord, to.Start(chart))};
}

/// Turns an angle the other way round when the sum it belongs to then comes nearer to what
/// is still to be turned.
void UnwrapAngle(double wanted, double sum, double& angle) {
  if (angle == 0) return;
  const double turn = angle > 0 ? -2 * FR_PI : 2 * FR_PI;
  if (std::abs(sum + turn - wanted) < std::abs(sum - wanted)) angle += turn;
}

double ComputeBoundaryAngle(const MOD_COEDGE& start, const MOD_COEDGE& end) {
  const FaceChart chart(start.owner_face());
  double total = 0;
  MOD_COEDGE coedge = start;
  do {
    const MOD_COEDGE next = coedge.next();
    total += ComputeAngleBetweenCoedges({coedge}, {next}, chart);
    if (next != end || coedge == start) total += ComputeCoedgeAngle(next, chart);
    coedge = next;
  } while (coedge != end);
  return total;
}

/// What a face still has to turn, less each turn taken. Turns beyond that, or against it,
/// add up to the misfit.
class TurningBudget {
 public:
  explicit TurningBudget(double left) : m_left(left) {}
  void Take(double angle) {
    if ((m_left > 0) != (angle > 0)) {
      m_misfit += std::abs(angle);
    } else if (std::abs(angle) > std::abs(m_left)) {
      m_misfit += std::abs(angle - m_left);
    }
    m_left -= angle;
  }
  double Left() const { return m_left; }
  double Misfit() const { return m_misfit; }

 private:
  double m_left, m_misfit = 0;
};

double MisfitOnRight(const FRLoopHoleResult& step, bool along) {
  const FRExternalFace& face = *step.startEdge->right;
  const FaceChart chart(face.face);
  const MOD_COEDGE trail = step.right.coedge;
  TurningBudget budget(face.totalAngle + (step.RunsBack() ? FR_PI : 0));
  budget.Take(ComputeCoedgeAngle(trail.next(), chart));
  budget.Take(ComputeAngleBetweenCoedges({trail, along}, {trail.next(), !step.RunsBack()}, chart));
  Corner corner = ComputeAngleBetweenCoedges2({face.start}, {trail, along}, chart);
  UnwrapAngle(budget.Left(), corner.Sum(), corner.second);
  budget.Take(corner.second);
  budget.Take(corner.first);
  return budget.Misfit();
}

double MisfitOnLeft(const FRLoopHoleResult& step, bool along) {
  const FRExternalFace& face = *step.startEdge->left;
  const FaceChart chart(face.face);
  const MOD_COEDGE trail = step.left.coedge;
  TurningBudget budget(face.totalAngle - (step.RunsBack() ? FR_PI : 0));
  budget.Take(ComputeCoedgeAngle(trail.previous(), chart));
  budget.Take(ComputeAngleBetweenCoedges({trail.previous(), !step.RunsBack()}, {trail, along}, chart));
  Corner corner = ComputeAngleBetweenCoedges2({trail, along}, {face.end}, chart);
  UnwrapAngle(budget.Left(), corner.Sum(), corner.first);
  budget.Take(corner.first);
  budget.Take(corner.second);
  return budget.Misfit();
}

double MisfitOnOpposite(const FRLoopHoleResult& step, bool rightAlong, bool leftAlong) {
  const FRExternalFace& face = *step.opposite.face;
  if (face.IsClosed()) return 0;
  const FaceChart chart(face.face);
  const Way left{step.left.coedge.partner(), leftAlong}, right{step.right.coedge.partner(), rightAlong};
  TurningBudget budget(face.totalAngle);
  budget.Take(ComputeAngleBetweenCoedges(left, right, chart));
  Corner before = ComputeAngleBetweenCoedges2({face.start}, left, chart);
  Corner after = ComputeAngleBetweenCoedges2(right, {face.end}, chart);
  UnwrapAngle(budget.Left(), before.Sum() + after.Sum(), before.second);
  budget.Take(before.second);
  budget.Take(before.first);
  UnwrapAngle(budget.Left(), after.Sum(), after.first);
  budget.Take(after.first);
  budget.Take(after.second);
  return budget.Misfit();
}

}  // namespace

void ComputeExternalAngles(FRLoopHole& hole) {
  for (const auto& face : hole.faces)
    face->totalAngle = face->IsClosed() ? 2 * FR_PI : ComputeBoundaryAngle(face->start, face->end);
}

namespace {

/// The right face of the start edge now ends at the right trail.
int EndAtRightTrail(const FRLoopHoleResult& step, const FRExternalEdge* trail) {
  FRExternalFace* const face = trail ? trail->right : nullptr;
  if (!face) return 0;
  const FaceChart chart(face->face);
  const MOD_COEDGE end = trail->coedge.partner();
  const double corner = ComputeAngleBetweenCoedges({end}, {end.next(), !step.RunsBack()}, chart);
  face->totalAngle -= corner + (step.RunsBack() ? FR_PI : 0) + ComputeCoedgeAngle(end.next(), chart);
  face->end = end;
  return 1;
}

/// The left face of the start edge now starts at the left trail.
int StartAtLeftTrail(const FRLoopHoleResult& step, const FRExternalEdge* trail) {
  FRExternalFace* const face = trail ? trail->left : nullptr;
  if (!face) return 0;
  const FaceChart chart(face->face);
  const MOD_COEDGE start = trail->coedge;
  const double corner = ComputeAngleBetweenCoedges({start.previous(), !step.RunsBack()}, {start}, chart);
  face->totalAngle -= corner - (step.RunsBack() ? FR_PI : 0) + ComputeCoedgeAngle(start.previous(), chart);
  face->start = start;
  return 1;
}

/// Divides the opposite face's angle between the parts before and after the trails.
void DivideOpposite(const FRLoopHoleResult& step, const FRExternalEdge& right, const FRExternalEdge& left) {
  FRExternalFace &before = *right.left, &after = *left.right;
  const FaceChart chart(step.opposite.face->face);
  const MOD_COEDGE leftAcross = left.coedge.partner();
  const double between = ComputeAngleBetweenCoedges({leftAcross}, {right.coedge}, chart);
  if (&before == &after) {
    before.totalAngle -= between;
    before.start = right.coedge;
    before.end = leftAcross;
    return;
  }
  const double toEnd = after.end.isNULL() ? 0 : ComputeAngleBetweenCoedges({right.coedge}, {after.end}, chart);
  double toLeft = before.start.isNULL() ? 0 : ComputeAngleBetweenCoedges({before.start}, {leftAcross}, chart);
  UnwrapAngle(before.totalAngle, toEnd + toLeft + between, toLeft);
  before.totalAngle -= toLeft + between;
  before.start = right.coedge;
  after.end = leftAcross;
  after.totalAngle = toLeft;
}

}  // namespace

int UpdateExternalAngles(const FRLoopHoleResult& step, FRLoopHole& right, FRLoopHole& left) {
  const FRExternalEdge &rightTrail = *right.edges.front(), &leftTrail = *left.edges.front();
  if (!EndAtRightTrail(step, &rightTrail) || !StartAtLeftTrail(step, &leftTrail)) return 0;
  if (rightTrail.left && leftTrail.right) DivideOpposite(step, rightTrail, leftTrail);
  return 1;
}

int UpdateExternalAnglesLoopDependent(const FRLoopHoleResult& step, FRLoopHole& joined) {
  const FRExternalEdge *const right = joined.Find(step.right.coedge), *const left = joined.Find(step.left.coedge);
  if (!EndAtRightTrail(step, right) || !StartAtLeftTrail(step, left)) return 0;
  if (!right->left || !left->right) return 0;
  DivideOpposite(step, *right, *left);
  return 1;
}

int CloseExternalAngles(FRLoopHole& hole) {
  if (hole.faces.empty()) return 1;
  FRExternalFace& last = *hole.faces.back();
  last.start = hole.faces.front()->end.partner();
  const FaceChart chart(last.face);
  if (Coincide(last.start.end_pos(), last.end.start_pos())) {
    last.totalAngle = ComputeAngleBetweenCoedges({last.start}, {last.end}, chart);
  } else {
    const Corner corner = ComputeAngleBetweenCoedges2({last.start}, {last.end}, chart);
    last.totalAngle = std::abs(corner.first) + std::abs(corner.second);
  }
  return 1;
}

namespace {

/// The senses in which a trail that leaves `point` can run along a curve.
std::vector<int> PossibleSenses(const MOD_CURVE& curve, const FRPosition& point) {
  FRInterval range;
  FRPosition start, end;
  curve.getInterval(range);
  curve.eval_position(range.start_pt(), start);
  curve.eval_position(range.end_pt(), end);
  if (!Coincide(start, end)) {
    if (Coincide(start, point)) return {1};
    if (Coincide(end, point)) return {0};
  }
  return {1, 0};
}

void Attach(const FRTrail& trail, const FREdgeCurve& geometry) {
  MilSetGeometry::SetEdgeGeometry(trail.edge, geometry.curve, geometry.sense);
}

}  // namespace

int ComputeEdgeSense(FRLoopHoleResult& step) {
  if (!step.startEdge->right || !step.startEdge->left) return 0;
  double best = 1000;
  for (const MOD_CURVE& right : step.right.curves)
    for (const MOD_CURVE& left : step.left.curves) {
      Attach(step.right, {right, 1});
      Attach(step.left, {left, 1});
      for (const int rightSense : PossibleSenses(right, step.opposite.point))
        for (const int leftSense : PossibleSenses(left, step.opposite.point)) {
          const double misfit = MisfitOnOpposite(step, rightSense, leftSense) + MisfitOnRight(step, rightSense) +
                                MisfitOnLeft(step, leftSense);
          if (misfit >= best) continue;
          best = misfit;
          step.right.chosen = {right, rightSense};
          step.left.chosen = {left, leftSense};
        }
    }
  if (best == 1000) return 0;
  Attach(step.right, step.right.chosen);
  Attach(step.left, step.left.chosen);
  return 1;
}

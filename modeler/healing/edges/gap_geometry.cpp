#include "modeler/healing/edges/gap_geometry.h"

#include <algorithm>
#include <cmath>
#include <memory>

#include "modeler/geometry/geometry.h"
#include "modeler/healing/checks/line_of_sight.h"
#include "modeler/healing/checks/walls.h"
#include "modeler/intersections/branch_through.h"
#include "modeler/records/occt_values.h"

namespace {

constexpr double kOnCurve = 2e-5;              // intersection curves of general surfaces are no better
constexpr double kBeside = FR_SPLINE_POS_TOL;  // where edges run on, and in files from the start
constexpr double kReach = 3;                   // of the gap's size: farther off nothing belongs to it
constexpr double kStraightOn = 1e-3;

bool PassesThrough(const MOD_CURVE& curve, const FRPosition& p, double tolerance = kOnCurve) {
  FRPosition foot;
  return curve.data() && curve.GetClosestPoint(p, foot) && foot.distance(p) < tolerance;
}

bool IsFreeForm(MDLFace* face) {
  return MOD_FACE(face).analytic_type() == mil_surf_type::general;
}

/// The surface's parameter line along the edge, if it runs along one.
MOD_CURVE ParameterLineAlong(const MOD_EDGE& edge, const MOD_SURFACE& surface) {
  double u = 0, v = 0;
  if (!surface.param(edge.mid_pos(), u, v)) return {};
  for (const auto& [kind, value] : {std::pair(MIL_PARAM_ENUM::constantU, u), {MIL_PARAM_ENUM::constantV, v}}) {
    const MOD_CURVE line = surface.getConstParamCurve(kind, value);
    if (PassesThrough(line, edge.start_pos()) && PassesThrough(line, edge.mid_pos()) &&
        PassesThrough(line, edge.end_pos()))
      return line;
  }
  return {};
}

std::vector<FRPosition> PointsOn(const MOD_SURFACE& surface, const MOD_CURVE& curve) {
  int count = 0;
  FRPosition* found = nullptr;
  MilIntersectors::IntersectSurfaceWithCurve(surface, curve, count, found);
  const std::unique_ptr<FRPosition[]> points(found);
  return {found, found + count};
}

/// The stretch of an open conic that lies in the ball. All leave it for good.
MOD_CURVE StretchWithin(const MOD_CURVE& curve, const Ball& ball) {
  if (curve.data()->type == mil_curve_type::general || Period(curve.data()->geom)) return curve;
  CurveState stretch = *curve.data();
  double middle = 0;
  NearestParameter(*curve.data(), ball.centre, middle);
  for (double* end : {&stretch.low, &stretch.high}) {
    double inside = middle;
    while (std::fabs(*end - inside) > 0.01 * std::fabs(inside - middle) + FR_RESABS) {
      const double t = (inside + *end) / 2;
      (ToPnt(ball.centre).Distance(stretch.geom->Value(t)) < ball.radius ? inside : *end) = t;
    }
  }
  return FreeCurve(stretch);
}

double LengthTo(const GapArm& arm, const FRPosition& p, int way) {
  const MDLCurve& curve = *arm.curve.data();
  double t;
  FRPosition foot;
  if (!NearestParameter(curve, p, t) || !arm.curve.eval_position(t, foot) || foot.distance(p) > kBeside)
    return HUGE_VAL;
  const double period = Period(curve.geom);
  const double step = period ? IntoPeriod(way * (t - arm.start), 0, period) : way * (t - arm.start);
  return step > 0 ? arm.curve.length(arm.start, arm.start + way * step) : HUGE_VAL;
}

/// The direction in which the arm passes the point.
FRUnitVector DirectionAt(const GapArm& arm, const FRPosition& p) {
  double t = arm.start;
  FRUnitVector rising;
  NearestParameter(*arm.curve.data(), p, t);
  arm.curve.GetTangent(t, rising);
  return arm.way < 0 ? -rising : rising;
}

/// Where the arms cross beside the point. What only touches a face, as an edge does beside a round, meets it less
/// exactly.
FRPosition CrossingBeside(const GapArm& a, const GapArm& b, const FRPosition& p) {
  constexpr double kTooFlat = 0.1;  // sine
  FRPosition onA, onB;
  a.curve.GetClosestPoint(p, onA);
  b.curve.GetClosestPoint(p, onB);
  const FRUnitVector along = DirectionAt(a, p), other = DirectionAt(b, p);
  const FRVector across = along * other;
  if (across.len() < kTooFlat) return p;
  const FRPosition crossing = onA + along * (((onB - onA) * other) % across / (across % across));
  return PassesThrough(a.curve, crossing) && PassesThrough(b.curve, crossing) ? crossing : p;
}

/// Along it a round leans on the face, up to the corner in which it meets the next one. It may cross the end of that
/// one before.
bool IsFootOfRound(const GapArm& arm, const MDLFace* face) {
  return arm.out && !IsSharp(arm.out) && !IsRound(face);
}

}  // namespace

GapGeometry::GapGeometry(const MDLBody* body, const Ball& gap)
    : m_body(const_cast<MDLBody*>(body)),
      m_around(gap.centre, gap.centre),
      m_reach(kReach * 2 * gap.radius),
      m_room{gap.centre, m_reach} {
  m_around.expand(3 * gap.radius);
}

const MOD_SURFACE& GapGeometry::SurfaceOf(MDLFace* face) {
  const auto [known, isNew] = m_surfaces.emplace(face, MOD_SURFACE(face->surface.get()));
  MOD_SURFACE grown;
  if (isNew && mil_modeler->CreateExtendedSurface(m_body, known->second, m_around, grown) && grown != known->second)
    m_extended.emplace(face, known->second = grown);
  return known->second;
}

// In files, pieces of one surface may lie a hair apart. Whether their edges still meet is seen later.
bool GapGeometry::AreOne(MDLFace* a, MDLFace* b) {
  if (a == b) return true;
  return (m_freedom == GapFreedom::join || !HaveCommonEdge(a, b)) && MOD_FACE(a).geometry_is_same2(MOD_FACE(b));
}

GapGeometry::Branch& GapGeometry::BranchOf(const GapArm& arm) {
  std::vector<Branch>& known = m_branches[{arm.before, arm.after}];
  const auto same = std::find_if(known.begin(), known.end(),
                                 [&](const Branch& branch) { return branch.through.distance(arm.from) < kOnCurve; });
  if (same != known.end()) return *same;
  known.push_back({arm.from, {}});
  return known.back();
}

/// A short piece of any curve passes for a line or a circle, in files too, but far from it these are somewhere else: so
/// not when the piece is tiny, and when they leave the faces over the gap.
bool GapGeometry::ShowsItsForm(const GapArm& arm) {
  constexpr double kTellingPart = 0.01;  // of the gap's size
  const MDLEdge* const edge = arm.out->edge;
  const double length = MOD_COEDGE(arm.out).length(), radius = m_reach / (2 * kReach);
  if (edge->curve->isFitted && length <= kTellingPart * 2 * radius) return false;
  if (edge->curve->type == mil_curve_type::line) return true;
  const double start = arm.out->along ? edge->t0 : edge->t1, end = arm.out->along ? edge->t1 : edge->t0;
  const double step = (start - end) / length * radius;
  return IsOnSurfaces(arm, FromOcct(edge->curve->geom->Value(start + step / 2))) &&
         IsOnSurfaces(arm, FromOcct(edge->curve->geom->Value(start + step)));
}

bool GapGeometry::IsOnSurfaces(const GapArm& arm, const FRPosition& p) {
  constexpr double kLeaves = 1e-3;  // of the gap's size
  return SurfaceOf(arm.before).GetClosestPoint(p).distance(p) < kLeaves * m_reach / kReach &&
         SurfaceOf(arm.after).GetClosestPoint(p).distance(p) < kLeaves * m_reach / kReach;
}

/// An edge's own curve goes on when it shows a simple form, but beside a free-form face it may end with the edge. So
/// there, and for all other edges, it is the one in which the surfaces meet, over the gap and along the edge.
MOD_CURVE GapGeometry::FindCurve(const GapArm& arm) {
  FRBox region = m_around, outside;
  MOD_CURVE own;
  if (arm.out) {
    const MDLCurve& curve = *arm.out->edge->curve;
    if (curve.type != mil_curve_type::general) own = FreeCurve(NaturalCurve(curve.geom));
    if (own.data() && !IsFreeForm(arm.before) && !IsFreeForm(arm.after) && ShowsItsForm(arm)) return own;
    if (MOD_EDGE(arm.out->edge).GetBox(outside)) region |= outside;
  }
  region.expand(kOnCurve);
  const MOD_CURVE branch = BranchThrough(SurfaceOf(arm.before), SurfaceOf(arm.after), arm.from, region);
  if (PassesThrough(branch, arm.from, kBeside)) return branch;
  return own.data() || !arm.out ? own : FindSmoothCurve(arm);
}

/// Faces that only touch along the edge don't cross in any curve. Blends and what they lean on touch along parameter
/// lines, and a plane has them in any direction, so it comes last.
MOD_CURVE GapGeometry::FindSmoothCurve(const GapArm& arm) {
  const MOD_EDGE edge(arm.out->edge);
  if (!TouchAt(arm.before, arm.after, edge.mid_pos())) return {};
  MDLFace* sides[] = {arm.before, arm.after};
  if (MOD_FACE(sides[0]).is_planar()) std::swap(sides[0], sides[1]);
  for (MDLFace* side : sides)
    if (const MOD_CURVE line = ParameterLineAlong(edge, SurfaceOf(side)); line.data()) return line;
  return {};
}

bool GapGeometry::Begin(GapArm& arm) {
  const MDLEdge* edge = arm.out ? arm.out->edge : nullptr;
  if (edge) {
    if (!edge->curve || !edge->start) return false;
    arm.from = (arm.out->along ? edge->start : edge->end)->point;
  }
  std::optional<MOD_CURVE>& known = BranchOf(arm).curve;
  if (!known) known = FindCurve(arm);
  arm.curve = *known;
  if (!arm.curve.data()) return !edge && TouchAt(arm.before, arm.after, arm.from);
  if (!NearestParameter(*arm.curve.data(), arm.from, arm.start)) return false;
  if (!edge) return true;
  FRUnitVector rising;
  if (!arm.curve.eval_position(arm.start, arm.from, &rising)) return false;
  arm.way = rising % MOD_COEDGE(arm.out).start_dir() < 0 ? 1 : -1;
  arm.length = MOD_COEDGE(arm.out).length();
  return true;
}

FRUnitVector GapGeometry::NormalOf(MDLFace* face, const FRPosition& p) {
  const FRUnitVector normal = SurfaceOf(face).EvalNormalAtPos(p);
  return face->along ? normal : -normal;
}

/// As a flat and the ball at the end of the fillets around it.
bool GapGeometry::TouchAt(MDLFace* a, MDLFace* b, const FRPosition& p) {
  return (NormalOf(a, p) * NormalOf(b, p)).len() < kStraightOn;
}

/// Positive when the arm has to run with its curve, negative when against it; 0 when its faces don't agree.
int GapGeometry::VoteOnWay(const GapArm& arm, const GapArm* first, const GapArm* second) {
  const FRUnitVector rising = DirectionAt(arm, arm.from);
  // A boundary turns left round its face, or goes straight on.
  const auto turnsLeft = [&](MDLFace* face, const FRUnitVector& in, const FRUnitVector& out) {
    const double turn = (NormalOf(face, arm.from) * in) % out;
    return (std::fabs(turn) > kStraightOn ? turn : in % out) > 0 ? 1 : -1;
  };
  int vote = 0;
  if (first && first->way) vote += turnsLeft(arm.before, -rising, -DirectionAt(*first, arm.from));
  if (second && second->way) vote += turnsLeft(arm.after, DirectionAt(*second, arm.from), rising);
  return vote;
}

void GapGeometry::ChooseWay(GapArm& arm, const GapArm* first, const GapArm* second) {
  if (!arm.curve.data()) return;
  int vote = VoteOnWay(arm, first, second);
  if (vote == 0 && first && second && TouchAt(arm.before, arm.after, arm.from))
    vote = TakeOtherBranch(arm, *first, *second);
  arm.way = vote > 0 ? 1 : vote < 0 ? -1 : 0;
  if (vote == 0 && Period(arm.curve.data()->geom)) FollowBorder(arm);  // both ways lead to the curve's other end
}

/// At the inner corner beside a round ear the border's sides lead apart, and don't tell. Then the nearest corner on the
/// curve is the likely one.
void GapGeometry::FollowBorder(GapArm& arm) {
  if (!arm.curve.data()) return;
  const FRUnitVector rising = DirectionAt(arm, arm.from);
  const double back = arm.arriving ? -(rising % MOD_COEDGE(arm.arriving).end_dir()) : 0;
  const double on = arm.leaving ? rising % MOD_COEDGE(arm.leaving).start_dir() : 0;
  const double along = back * on < -FR_RESNOR ? 0 : back + on;
  arm.way = along > FR_RESNOR ? 1 : along < -FR_RESNOR ? -1 : 0;
}

bool GapGeometry::FindCorner(const FaceGroup& faces, const FRPosition& near, FRPosition& corner) {
  double least = m_reach;
  for (const MOD_CURVE& branch : BranchesNear(SurfaceOf(faces[0]), SurfaceOf(faces[1]), near, m_around))
    for (const FRPosition& point : PointsOn(SurfaceOf(faces[2]), branch)) {
      if (point.distance(near) >= least) continue;
      least = point.distance(near);
      corner = point;
    }
  return least < m_reach;
}

/// Two blends that come round a corner cross in two curves where they touch. Only one of these parts them.
int GapGeometry::TakeOtherBranch(GapArm& arm, const GapArm& first, const GapArm& second) {
  GapArm other = arm;
  for (const MOD_CURVE& branch : BranchesNear(SurfaceOf(arm.before), SurfaceOf(arm.after), arm.from, m_around)) {
    other.curve = branch;
    if (!PassesThrough(branch, arm.from) || !NearestParameter(*branch.data(), arm.from, other.start)) continue;
    const int vote = VoteOnWay(other, &first, &second);
    if (vote == 0) continue;
    arm = other;
    return vote;
  }
  return 0;
}

/// How far it is along the curve, with its parameter or against it.
double GapGeometry::DistanceAlong(const GapArm& arm, const FRPosition& p, int way) const {
  if (arm.from.distance(p) < kOnCurve) return 0;
  if (!arm.curve.data()) return HUGE_VAL;
  const Stretch stretch{arm.curve.data(), arm.start, way, p.x(), p.y(), p.z()};
  const auto [known, isNew] = m_lengths.try_emplace(stretch, arm.curve, 0);
  if (isNew) known->second.second = LengthTo(arm, p, way);
  return known->second.second;
}

/// Back over the edge outside, if that may be and reaches so far.
double GapGeometry::RetreatTo(const GapArm& arm, const FRPosition& p) const {
  if (!MayRetreat() || !arm.out) return HUGE_VAL;
  const double distance = DistanceAlong(arm, p, -arm.way);
  if (distance < arm.length + kOnCurve) return distance;
  if (distance > m_reach || Period(arm.curve.data()->geom)) return HUGE_VAL;
  m_stopsAtEnd = true;
  return m_freedom == GapFreedom::turn ? distance : HUGE_VAL;
}

double GapGeometry::AdvanceTo(const GapArm& arm, const FRPosition& p) const {
  if (arm.way) return DistanceAlong(arm, p, arm.way);
  return std::min(DistanceAlong(arm, p, 1), DistanceAlong(arm, p, -1));
}

/// How far the arm goes to reach the point; never, when that is off its way.
double GapGeometry::DistanceTo(const GapArm& arm, const FRPosition& p) const {
  const double distance = std::min(AdvanceTo(arm, p), RetreatTo(arm, p));
  return distance < m_reach ? distance : HUGE_VAL;
}

/// A new edge may have been sent off the wrong way where the border bends back. The one that it joins tells.
double GapGeometry::DistanceEitherWay(GapArm arm, const FRPosition& p) const {
  const double distance = DistanceTo(arm, p);
  if (!MayRetreat() || arm.out || distance < HUGE_VAL) return distance;
  arm.way = 0;
  return DistanceTo(arm, p);
}

void GapGeometry::Settle(GapArm& arm, const FRPosition& end) const {
  if (arm.from.distance(end) < kOnCurve) return;
  if (MayRetreat() && !arm.out && DistanceTo(arm, end) == HUGE_VAL) arm.way = 0;
  if (!arm.way) arm.way = DistanceAlong(arm, end, 1) <= DistanceAlong(arm, end, -1) ? 1 : -1;
  const double retreat = RetreatTo(arm, end);
  if (retreat >= AdvanceTo(arm, end)) return;
  arm.turns = retreat > arm.length + kOnCurve;
  arm.vanishes = !arm.turns && retreat > arm.length - kOnCurve;
}

ArmMeeting GapGeometry::Meet(const GapArm& a, const GapArm& b) {
  // Both ends of one edge would meet by taking it back altogether.
  if (AreEndsOfOneEdge(a, b)) {
    GapArm first = a, second = b;
    first.out = second.out = nullptr;
    return Meet(first, second);
  }
  ArmMeeting meeting;
  if (AreOne(a.before, b.after)) {
    // Where a blend runs out its supports touch, and the edge between them ends.
    for (const GapArm* touch : {&a, &b}) {
      if (touch->curve.data()) continue;
      meeting = {DistanceTo(a, touch->from), DistanceTo(b, touch->from), touch->from, true};
      return std::max(meeting.first, meeting.second) < HUGE_VAL ? meeting : ArmMeeting();
    }
    meeting = {DistanceEitherWay(a, b.from), DistanceEitherWay(b, a.from), a.out ? b.from : a.from, true};
    const bool faceEachOther = std::fabs(meeting.first - meeting.second) <= kOnCurve + 1e-3 * meeting.first;
    return faceEachOther ? meeting : ArmMeeting();
  }
  for (const GapArm* touch : {&a, &b}) {
    if (touch->curve.data()) continue;
    meeting = {DistanceTo(a, touch->from), DistanceTo(b, touch->from), touch->from, false};
    return std::max(meeting.first, meeting.second) < HUGE_VAL ? meeting : ArmMeeting();
  }
  // Where more than three faces meet, an edge between two of them that knows no way ends where it starts.
  for (const GapArm* arm : {&a, &b})
    if (!arm->out && !arm->way) Consider(a, b, {arm->from}, meeting);
  if (!meeting.Exists()) TryMeeting(a, b, a, b.after, meeting);
  if (!meeting.Exists()) TryMeeting(a, b, b, a.before, meeting);
  if (meeting.Exists()) meeting.point = CrossingBeside(a, b, meeting.point);
  return meeting;
}

const std::vector<FRPosition>& GapGeometry::CrossingsOf(const MOD_CURVE& curve, MDLFace* face) {
  const auto [known, isNew] = m_crossings.try_emplace({face, curve.data()}, Crossings{curve, {}});
  // Beyond the gap a grown free form leads anywhere.
  if (isNew) known->second.points = PointsOn(SurfaceOf(face), IsFreeForm(face) ? StretchWithin(curve, m_room) : curve);
  return known->second.points;
}

/// The nearest point that both reach, among those where one of them passes the face.
void GapGeometry::TryMeeting(const GapArm& a, const GapArm& b, const GapArm& runner, MDLFace* face,
                             ArmMeeting& meeting) {
  Consider(a, b, CrossingsOf(runner.curve, face), meeting);
}

void GapGeometry::Consider(const GapArm& a, const GapArm& b, const std::vector<FRPosition>& points,
                           ArmMeeting& meeting) const {
  ArmMeeting atStart;  // a new edge that has somewhere to go doesn't end there
  const auto starts = [&](const GapArm& arm, const GapArm& other, const FRPosition& p) {
    return !arm.out && arm.way && arm.from.distance(p) < kOnCurve && !IsFootOfRound(other, a.after);
  };
  for (const FRPosition& point : points) {
    const double first = DistanceTo(a, point), second = DistanceTo(b, point);
    ArmMeeting& best = starts(a, b, point) || starts(b, a, point) ? atStart : meeting;
    if (first + second < best.first + best.second) best = {first, second, point, false};
  }
  if (!meeting.Exists()) meeting = atStart;
}

ArmMeeting GapGeometry::RunInto(const GapArm& arm, MDLFace* face) {
  ArmMeeting meeting;
  if (arm.curve.data()) TryMeeting(arm, arm, arm, face, meeting);
  return meeting;
}

double GapGeometry::DistanceToLid(const GapRing& hole, MDLFace* lid) {
  const LineAhead& ahead = m_ahead.try_emplace(hole.border.front(), hole.border.front()).first->second;
  double least = m_reach;
  for (const FRPosition& point : CrossingsOf(ahead.curve, lid)) {
    const double distance = (point - ahead.from) % ahead.way;
    if (distance > 0 || MayRetreat()) least = std::min(least, std::fabs(distance));
  }
  return least < m_reach ? least : HUGE_VAL;
}

bool GapGeometry::MeetAllRound(const GapRing& first, const GapRing& second, GapPlan::ClosedEdge& edge) {
  double least = m_reach;
  const auto consider = [&](const MOD_CURVE& branch) {
    if (!Period(branch.data()->geom)) return;
    double farthest = 0, along = 0;
    for (const GapRing* ring : {&first, &second})
      for (MDLCoEdge* coedge : ring->border) {
        const MOD_COEDGE side(coedge);
        FRPosition foot;
        FRUnitVector rising;
        double t = 0;
        branch.GetParam(side.mid_pos(), t);
        branch.eval_position(t, foot, &rising);
        farthest = std::max(farthest, foot.distance(side.mid_pos()));
        if (ring == &first) along += side.mid_tangent() % rising * side.length();
      }
    if (farthest >= least) return;
    least = farthest;
    edge = {first.face, second.face, branch, along > 0};
  };
  for (const GapRing* ring : {&first, &second}) {
    if (ring->border.empty()) continue;
    const FRPosition beside = MOD_COEDGE(ring->border.front()).mid_pos();
    for (const MOD_CURVE& branch : BranchesNear(SurfaceOf(first.face), SurfaceOf(second.face), beside, m_around))
      consider(branch);
    if (least < m_reach) return true;
  }
  return false;
}

#include "modeler/construction/profile.h"

#include <Geom_Line.hxx>
#include <Geom_Plane.hxx>
#include <algorithm>
#include <cmath>

#include "modeler/edits/edit.h"
#include "modeler/faces/check_face.h"
#include "modeler/geometry/geometry.h"
#include "modeler/records/occt_values.h"

namespace {

// Points on a curved side that its area and planarity are judged by.
constexpr int kSamples = 12;

template <class Visit>
void Sample(const ProfileSide& side, const Visit& visit) {
  const int steps = side.curve.type == mil_curve_type::line ? 1 : kSamples;
  for (int i = 0; i < steps; ++i) visit(side.At(side.t0 + (side.t1 - side.t0) * i / steps));
}

std::vector<FRPosition> Polygon(const ProfileLoop& loop) {
  std::vector<FRPosition> points;
  for (const ProfileSide& side : loop) Sample(side, [&](const FRPosition& p) { points.push_back(p); });
  return points;
}

bool Chains(const ProfileLoop& loop) {
  for (std::size_t i = 0; i < loop.size(); ++i)
    if (loop[i].End().distance(loop[(i + 1) % loop.size()].Start()) > kJoint) return false;
  return !loop.empty();
}

bool LiesInPlane(const ProfileLoop& loop, const FRPosition& root, const FRUnitVector& normal) {
  const std::vector<FRPosition> points = Polygon(loop);
  return std::all_of(points.begin(), points.end(),
                     [&](const FRPosition& p) { return p.is_on_plane(normal, root, FR_SPLINE_POS_TOL); });
}

void AddLoop(MDLFace* face, const ProfileLoop& sides) {
  std::vector<MDLVertex*> corners;
  for (std::size_t i = 0; i < sides.size(); ++i) {
    const FRPosition corner = sides[i].Start();
    corners.push_back(NewVertex(face->body, corner));
    corners.back()->tolerance = corner.distance(sides[(i + sides.size() - 1) % sides.size()].End());
  }
  std::vector<std::pair<MDLEdge*, bool>> ring;
  for (std::size_t i = 0; i < sides.size(); ++i)
    ring.emplace_back(AddSide(face->body, sides[i], corners[i], corners[(i + 1) % sides.size()]), true);
  AddRing(face, ring);
}

}  // namespace

FRPosition ProfileSide::At(double t) const {
  return FromOcct(curve.geom->Value(t));
}

bool ProfileSide::IsClosed() const {
  const double period = Period(curve.geom);
  return period != 0 ? std::abs(std::abs(t1 - t0) - period) < FR_RESNOR : Start() == End();
}

ProfileLoop Reversed(const ProfileLoop& loop) {
  ProfileLoop back;
  for (auto side = loop.rbegin(); side != loop.rend(); ++side) back.push_back(side->Reversed());
  return back;
}

ProfileSide SideOf(const MDLEdge* edge) {
  return {*edge->curve, edge->t0, edge->t1};
}

ProfileSide StraightSide(const FRPosition& from, const FRPosition& to) {
  const double length = from.distance(to);
  return {
      {new Geom_Line(ToPnt(from), ToDir(normalise(to - from))), 0, length, mil_curve_type::line, nullptr}, 0, length};
}

ProfileSide SideBetween(const CurveState& curve, const FRPosition& from, const FRPosition& to, MILGeomOrientation run) {
  const MOD_CURVE handle = FreeCurve(curve);
  double a = 0, b = 0;
  handle.GetParam(from, a);
  handle.GetParam(to, b);
  const double period = Period(curve.geom);
  if (period == 0) return {curve, a, b};

  const auto ahead = [&](double t, double start) {  // of start, by less than a turn; a whole one at the same point
    const double shifted = IntoPeriod(t, start, period);
    return shifted - start < FR_RESNOR ? shifted + period : shifted;
  };
  const ProfileSide along{curve, a, ahead(b, a)}, against{curve, ahead(a, b), b};
  if (run == MILGeomOrientation::along) return along;
  if (run == MILGeomOrientation::against) return against;
  const auto within = [&](const ProfileSide& side) {
    return std::abs(std::abs(side.t1 - side.t0) - (curve.high - curve.low)) < FR_RESABS &&
           side.At((side.t0 + side.t1) / 2) == side.At((curve.low + curve.high) / 2);
  };
  if (within(along)) return along;
  if (within(against)) return against;
  return along.t1 - along.t0 <= against.t0 - against.t1 ? along : against;
}

double SignedArea(const ProfileLoop& loop, const FRVector& normal) {
  const std::vector<FRPosition> points = Polygon(loop);
  return GetSignedAreaOfPolygon(static_cast<int>(points.size()), points.data(), normal);
}

MOD_BODY PlanarSheet(std::vector<ProfileLoop> loops, const FRUnitVector& normal) {
  if (normal.len() == 0 || loops.empty()) return {};
  if (!std::all_of(loops.begin(), loops.end(), Chains)) return {};
  const FRPosition root = loops.front().front().Start();
  for (const ProfileLoop& loop : loops)
    if (!LiesInPlane(loop, root, normal)) return {};

  std::vector<double> areas;
  for (const ProfileLoop& loop : loops) areas.push_back(SignedArea(loop, normal));
  const auto larger = [](double a, double b) { return std::abs(a) < std::abs(b); };
  const auto outer = std::max_element(areas.begin(), areas.end(), larger) - areas.begin();
  if (std::abs(areas[static_cast<std::size_t>(outer)]) < FR_RESABS * FR_RESABS) return {};

  for (std::size_t i = 0; i < loops.size(); ++i) {
    const bool counterClockwise = areas[i] > 0, isOuter = static_cast<std::ptrdiff_t>(i) == outer;
    if (counterClockwise != isOuter) loops[i] = Reversed(loops[i]);
  }
  MOD_BODY sheet = SheetOn(NaturalSurface(new Geom_Plane(ToPnt(root), ToDir(normal))), loops);
  if (IsSound(sheet.face().data())) return sheet;  // its outline doesn't cross itself
  sheet.delete_body();
  return {};
}

MDLFace* AddCap(MDLBody* body, const FRPosition& root, const FRUnitVector& normal) {
  MDLFace* cap = NewFace(body);
  AttachSurface(cap, NaturalSurface(new Geom_Plane(ToPnt(root), ToDir(normal))), true);
  return cap;
}

void AttachWall(MDLFace* wall, const ProfileSide& side, const SurfaceState& surface, const FRVector& ahead) {
  FRPosition point;
  FRUnitVector tangent;
  FreeCurve(side.curve).eval_position((side.t0 + side.t1) / 2, point, &tangent);
  const FRVector outwards = (side.t0 > side.t1 ? -tangent : tangent) * ahead;
  AttachSurface(wall, surface, FreeSurface(surface).EvalNormalAtPos(point) % outwards > 0);
}

MDLEdge* AddSide(MDLBody* body, const ProfileSide& side, MDLVertex* start, MDLVertex* end) {
  MDLEdge* edge = NewEdge(body);
  AttachCurve(edge, side.curve, side.t0 <= side.t1);
  SetEnds(edge, start, end);
  edge->t0 = side.t0;
  edge->t1 = side.t1;
  edge->curve->low = std::min(edge->t0, edge->t1);
  edge->curve->high = std::max(edge->t0, edge->t1);
  return edge;
}

void AddRing(MDLFace* face, const std::vector<std::pair<MDLEdge*, bool>>& edges) {
  MDLLoop* loop = NewLoop(face);
  std::vector<MDLCoEdge*> ring;
  for (const auto& [edge, along] : edges) ring.push_back(NewCoEdge(edge, loop, along));
  for (std::size_t i = 0; i < ring.size(); ++i) LinkNext(ring[i], ring[(i + 1) % ring.size()]);
}

MOD_BODY SheetOn(const SurfaceState& surface, const std::vector<ProfileLoop>& loops) {
  MDLBody* body = NewBody();
  const MOD_BODY sheet(body);
  MDLFace* face = NewFace(body);
  AttachSurface(face, surface, true);
  for (const ProfileLoop& loop : loops) AddLoop(face, loop);
  ChooseWindow(face);
  return sheet;
}

ProfileLoop LoopOf(const MDLLoop* loop) {
  ProfileLoop sides;
  for (const MDLCoEdge* coedge : Ring(loop->start)) {
    const ProfileSide side = SideOf(coedge->edge);
    sides.push_back(coedge->along ? side : side.Reversed());
  }
  return sides;
}

std::vector<ProfileLoop> LoopsOf(const MDLFace* face) {
  std::vector<ProfileLoop> loops;
  for (const MDLLoop* loop = face->loops; loop; loop = loop->next) loops.push_back(LoopOf(loop));
  return loops;
}

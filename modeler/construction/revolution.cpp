#include <Geom_Circle.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Plane.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_SurfaceOfRevolution.hxx>
#include <Geom_ToroidalSurface.hxx>
#include <Geom_TrimmedCurve.hxx>
#include <algorithm>
#include <cmath>

#include "modeler/boundary/extremes.h"
#include "modeler/construction/profile.h"
#include "modeler/edits/edit.h"
#include "modeler/geometry/geometry.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

// Solids of revolution, written directly as records like prisms: holes are measured by
// them, so their walls are the exact surfaces that recognisers know.

namespace {

/// A right-handed turn out of the profile's plane, which holds the axis.
struct Turn {
  FRPosition root;
  FRUnitVector axis, out;  // `out` points from the axis to the profile
  double angle;            // at most a whole turn

  bool IsWhole() const { return angle == 2 * FR_PI; }
  FRUnitVector Ahead() const { return normalise(axis * out); }
  double Radius(const FRPosition& p) const { return (p - root) % out; }
  double Height(const FRPosition& p) const { return (p - root) % axis; }
  bool IsOnAxis(const FRPosition& p) const { return std::abs(Radius(p)) < FR_RESABS; }
  FRPosition Foot(const FRPosition& p) const { return root + axis * Height(p); }
  gp_Ax3 FrameAt(double height) const { return {ToPnt(root + axis * height), ToDir(axis), ToDir(out)}; }
};

bool LiesOnAxis(const ProfileSide& side, const Turn& turn) {
  return turn.IsOnAxis(side.Start()) && turn.IsOnAxis(side.End()) && turn.IsOnAxis(side.At((side.t0 + side.t1) / 2));
}

/// Turns `out` to the profile's side. False when the loop crosses the axis, or touches it
/// between two corners, which would leave a solid that hangs together in a point.
bool FaceProfile(const MDLLoop* loop, Turn& turn) {
  double nearest = 0, farthest = 0;
  bool touches = false;
  for (const MDLCoEdge* coedge : Ring(loop->start)) {
    const ProfileSide side = SideOf(coedge->edge);
    const Extremes extremes = ExtremesOf(coedge->edge, turn.out);
    nearest = std::min(nearest, turn.Radius(extremes.nearest));
    farthest = std::max(farthest, turn.Radius(extremes.farthest));
    const bool staysOff = side.IsClosed() || (!turn.IsOnAxis(side.Start()) && !turn.IsOnAxis(side.End()));
    touches |= staysOff && (turn.IsOnAxis(extremes.nearest) || turn.IsOnAxis(extremes.farthest));
  }
  if (farthest < -nearest) {
    turn.out = -turn.out;
    std::swap(nearest, farthest);
  }
  return !touches && std::abs(nearest) < FR_RESABS;
}

Handle(Geom_Surface) BehindLine(const ProfileSide& side, const Turn& turn) {
  FRPosition inner = side.Start(), outer = side.End();
  if (turn.Radius(inner) > turn.Radius(outer)) std::swap(inner, outer);
  const double widening = turn.Radius(outer) - turn.Radius(inner), rise = turn.Height(outer) - turn.Height(inner);
  const gp_Ax3 frame = turn.FrameAt(turn.Height(outer));
  if (std::abs(rise) < FR_RESABS) return new Geom_Plane(frame);
  if (widening < FR_RESABS) return new Geom_CylindricalSurface(frame, turn.Radius(outer));
  return new Geom_ConicalSurface(frame, std::atan(widening / rise), turn.Radius(outer));
}

/// Null for an arc that would pass the axis if it went on: that ring crosses itself.
Handle(Geom_Surface) BehindCircle(const Geom_Circle& circle, const Turn& turn) {
  const FRPosition centre = FromOcct(circle.Location());
  const gp_Ax3 frame = turn.FrameAt(turn.Height(centre));
  if (turn.IsOnAxis(centre)) return new Geom_SphericalSurface(frame, circle.Radius());
  if (turn.Radius(centre) < circle.Radius() + FR_RESABS) return nullptr;
  return new Geom_ToroidalSurface(frame, turn.Radius(centre), circle.Radius());
}

SurfaceState SurfaceBehind(const ProfileSide& side, const Turn& turn) {
  if (side.curve.type == mil_curve_type::line) return NaturalSurface(BehindLine(side, turn));
  if (const auto circle = Handle(Geom_Circle)::DownCast(side.curve.geom)) {
    const Handle(Geom_Surface) exact = BehindCircle(*circle, turn);
    if (!exact.IsNull()) return NaturalSurface(exact);
  }
  const gp_Ax1 axis(ToPnt(turn.root), ToDir(turn.axis));
  const double low = std::min(side.t0, side.t1), high = std::max(side.t0, side.t1);
  const double bounds[] = {0, turn.angle, low, high};
  bool changed;
  return ExactSurface(new Geom_SurfaceOfRevolution(new Geom_TrimmedCurve(side.curve.geom, low, high), axis), bounds,
                      changed);
}

MDLFace* AddWall(MDLBody* body, const ProfileSide& side, const Turn& turn) {
  MDLFace* wall = NewFace(body);
  AttachWall(wall, side, SurfaceBehind(side, turn), turn.Ahead());
  return wall;
}

ProfileSide Path(const FRPosition& from, const Turn& turn) {
  const gp_Ax2 frame = turn.FrameAt(turn.Height(from)).Ax2();
  return {NaturalCurve(new Geom_Circle(frame, turn.Radius(from))), 0, turn.angle};
}

ProfileSide Turned(const ProfileSide& side, const Turn& turn) {
  ProfileSide turned = side;
  turned.curve.samples = nullptr;
  const gp_Ax1 axis(ToPnt(turn.root), ToDir(turn.axis));
  turned.curve.geom = Handle(Geom_Curve)::DownCast(side.curve.geom->Rotated(axis, turn.angle));
  return turned;
}

/// The profile runs with its area on the left, seen against the turn. Every side leaves a
/// wall between the rings that its ends run through.
void AddWholeTurn(MDLBody* body, const ProfileLoop& sides, const Turn& turn) {
  std::vector<MDLEdge*> rings;
  for (const ProfileSide& side : sides) {
    rings.push_back(nullptr);
    if (sides.size() == 1 || turn.IsOnAxis(side.Start())) continue;
    MDLVertex* corner = NewVertex(body, side.Start());
    rings.back() = AddSide(body, Path(side.Start(), turn), corner, corner);
  }
  for (std::size_t i = 0; i < sides.size(); ++i) {
    if (LiesOnAxis(sides[i], turn)) continue;
    MDLFace* wall = AddWall(body, sides[i], turn);
    if (MDLEdge* next = rings[(i + 1) % sides.size()]) AddRing(wall, {{next, true}});
    if (rings[i]) AddRing(wall, {{rings[i], false}});
    ChooseWindow(wall);
  }
}

/// Where a corner of the profile goes. On the axis it stays, without a path.
struct Corner {
  MDLVertex *start, *end;
  MDLEdge* path;
};

Corner TurnCorner(MDLBody* body, const FRPosition& point, const Turn& turn, bool leavesPath) {
  if (turn.IsOnAxis(point)) {
    MDLVertex* pivot = NewVertex(body, turn.Foot(point));
    return {pivot, pivot, nullptr};
  }
  const ProfileSide path = Path(point, turn);
  MDLVertex *start = NewVertex(body, point), *end = NewVertex(body, path.End());
  return {start, end, leavesPath ? AddSide(body, path, start, end) : nullptr};
}

/// The same for less than a turn, with a cap at each end. A side on the axis is the edge
/// between them.
void AddPartOfTurn(MDLBody* body, const ProfileLoop& sides, const Turn& turn) {
  const FRUnitVector ahead = turn.Ahead();
  MDLFace* first = AddCap(body, turn.root, -ahead);
  MDLFace* last = AddCap(body, turn.root, normalise(ahead * GetRotateTransf(turn.angle, turn.axis)));
  const bool isRing = sides.size() == 1;
  std::vector<Corner> corners;
  for (const ProfileSide& side : sides) corners.push_back(TurnCorner(body, side.Start(), turn, !isRing));

  using Rim = std::vector<std::pair<MDLEdge*, bool>>;
  Rim firstRim, lastRim;
  for (std::size_t i = 0; i < sides.size(); ++i) {
    const Corner &here = corners[i], &next = corners[(i + 1) % sides.size()];
    const bool isHinge = LiesOnAxis(sides[i], turn);
    MDLEdge* low = AddSide(body, sides[i], here.start, next.start);
    MDLEdge* high = isHinge ? low : AddSide(body, Turned(sides[i], turn), here.end, next.end);
    firstRim.insert(firstRim.begin(), {low, false});
    lastRim.emplace_back(high, true);
    if (isHinge) continue;
    MDLFace* wall = AddWall(body, sides[i], turn);
    if (isRing) {
      AddRing(wall, {{low, true}});
      AddRing(wall, {{high, false}});
    } else {
      Rim rim{{low, true}};
      if (next.path) rim.emplace_back(next.path, true);
      rim.emplace_back(high, false);
      if (here.path) rim.emplace_back(here.path, false);
      AddRing(wall, rim);
    }
    ChooseWindow(wall);
  }
  AddRing(first, firstRim);
  AddRing(last, lastRim);
}

/// The axis moved into the profile's plane, from which measured ones are slightly off.
bool FindTurn(const ProfileLoop& sides, const FRUnitVector& normal, const FRPosition& p, const FRUnitVector& axis,
              double angle, Turn& turn) {
  const FRPosition start = sides.front().Start();
  if (!p.is_on_plane(normal, start, FR_SPLINE_POS_TOL) || std::abs(axis % normal) > FR_RESANG) return false;
  turn.root = p.project_on_plane(start, normal);
  turn.axis = normalise(axis - normal * (axis % normal));
  if (angle < 0) turn.axis = -turn.axis;
  turn.out = normalise(normal * turn.axis);
  turn.angle = std::abs(angle) > 2 * FR_PI - FR_KERN_RESNOR ? 2 * FR_PI : std::abs(angle);
  return true;
}

}  // namespace

MOD_BODY MOD_LOOP::revolvePlanarLoop(const FRPosition& p, const FRUnitVector& axis, double angle) const {
  const MDLLoop* loop = Live(*this);
  if (!loop || axis.len() == 0 || !(std::abs(angle) > FR_KERN_RESNOR)) return {};
  MOD_BODY solid;
  const bool done = Guarded([&] {
    const FRUnitVector normal = face().planar_normal();
    ProfileLoop sides = LoopOf(loop);
    Turn turn;
    if (normal.len() == 0 || !FindTurn(sides, normal, p, axis, angle, turn) || !FaceProfile(loop, turn)) return false;
    const double area = SignedArea(sides, turn.Ahead());
    if (std::abs(area) < FR_RESABS * FR_RESABS) return false;
    if (area < 0) {
      std::reverse(sides.begin(), sides.end());
      for (ProfileSide& side : sides) side = side.Reversed();
    }
    MDLBody* body = NewBody();
    solid = MOD_BODY(body);
    (turn.IsWhole() ? AddWholeTurn : AddPartOfTurn)(body, sides, turn);
    for (MDLEdge* edge : InOrder(body->edges)) PairCoEdges(edge);
    return true;
  });
  if (done) return solid;
  solid.delete_body();
  return {};
}

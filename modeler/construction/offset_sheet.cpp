#include <Geom_Circle.hxx>
#include <Geom_Line.hxx>
#include <Geom_OffsetCurve.hxx>
#include <optional>

#include "modeler/construction/profile.h"
#include "modeler/geometry/geometry.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

// A planar sheet whose sides move outwards by distances of their own. Open CASCADE's
// offset knows only one distance for all.

namespace {

struct MovedSide {
  ProfileSide old;
  ProfileSide moved;  // the whole old stretch, moved; neighbours decide where it ends
  double distance;

  FRUnitVector Direction(double t) const {
    FRUnitVector tangent;
    FreeCurve(old.curve).GetTangent(t, tangent);
    return old.t0 <= old.t1 ? tangent : -tangent;
  }
};

/// The side moved to its right, which is out of the sheet, by the distance. Nothing when
/// an arc shrinks beyond its centre.
std::optional<ProfileSide> Move(const ProfileSide& side, double distance, const FRUnitVector& normal) {
  if (distance == 0) return side;
  const double right = side.t0 <= side.t1 ? distance : -distance;  // as seen along the curve
  ProfileSide moved = side;
  moved.curve.samples = nullptr;
  if (const auto line = Handle(Geom_Line)::DownCast(side.curve.geom)) {
    const gp_Vec shift = gp_Vec(line->Lin().Direction()).Crossed(gp_Vec(ToDir(normal))) * right;
    moved.curve.geom = Handle(Geom_Curve)::DownCast(line->Translated(shift));
  } else if (const auto circle = Handle(Geom_Circle)::DownCast(side.curve.geom)) {
    // Run counter-clockwise about the normal, a circle has its outside on the right.
    const bool counterClockwise = circle->Circ().Axis().Direction().Dot(ToDir(normal)) > 0;
    const double radius = circle->Radius() + (counterClockwise ? right : -right);
    if (radius < FR_KERN_RESABS) return std::nullopt;
    moved.curve.geom = new Geom_Circle(circle->Circ().Position(), radius);
  } else {
    moved.curve.geom = new Geom_OffsetCurve(side.curve.geom, right, ToDir(normal));
    moved.curve.type = mil_curve_type::general;
  }
  return moved;
}

/// Where two neighbours meet after they moved, nearest to their old corner. Nothing for
/// tangent or collinear ones.
std::optional<FRPosition> Corner(const MovedSide& before, const MovedSide& after) {
  const FRPosition old = before.old.End();
  if (before.distance == 0 && after.distance == 0) return old;
  if (parallel(before.Direction(before.old.t1), after.Direction(after.old.t0))) return std::nullopt;
  MOD_CURVE a = FreeCurve(before.moved.curve), b = FreeCurve(after.moved.curve);
  mil_modeler->SetMaxLimits(a);
  mil_modeler->SetMaxLimits(b);
  int count = 0;
  FRPosition* points = nullptr;
  MilIntersectors::IntersectCurveWithCurve(a, b, count, points);
  const std::unique_ptr<FRPosition[]> owned(points);
  std::optional<FRPosition> nearest;
  for (int i = 0; i < count; ++i)
    if (!nearest || old.distance(points[i]) < old.distance(*nearest)) nearest = points[i];
  return nearest;
}

double DistanceFor(const MOD_EDGE& side, const MODENT_LIST& edges, const double* distances) {
  int index = -1;
  if (edges.find(side, &index)) return distances[index];
  for (int i = 0; i < edges.num_ents(); ++i) {
    const MOD_EDGE edge(edges[i]);
    const bool sameEnds = (edge.start_pos() == side.start_pos() && edge.end_pos() == side.end_pos()) ||
                          (edge.start_pos() == side.end_pos() && edge.end_pos() == side.start_pos());
    if (sameEnds && edge.mid_pos() == side.mid_pos()) return distances[i];
  }
  return 0;
}

/// False when a side has been swallowed by its neighbours.
bool KeepsItsWay(const MovedSide& side, const ProfileSide& cut) {
  return side.old.curve.type != mil_curve_type::line || (cut.t1 > cut.t0) == (side.old.t1 > side.old.t0);
}

std::optional<ProfileLoop> MoveLoop(const MDLLoop* loop, const MODENT_LIST& edges, const double* distances,
                                    const FRUnitVector& normal) {
  const ProfileLoop old = LoopOf(loop);
  std::vector<MovedSide> sides;
  const MDLCoEdge* coedge = loop->start;
  for (const ProfileSide& side : old) {
    const double distance = DistanceFor(MOD_EDGE(coedge->edge), edges, distances);
    const auto moved = Move(side, distance, normal);
    if (!moved) return std::nullopt;
    sides.push_back({side, *moved, distance});
    coedge = coedge->next;
  }
  if (sides.size() == 1) return ProfileLoop{sides.front().moved};

  ProfileLoop result;
  const std::size_t n = sides.size();
  std::vector<std::optional<FRPosition>> corners;  // at the start of each side
  for (std::size_t i = 0; i < n; ++i) corners.push_back(Corner(sides[(i + n - 1) % n], sides[i]));
  for (std::size_t i = 0; i < n; ++i) {
    const MovedSide &side = sides[i], &next = sides[(i + 1) % n];
    const FRPosition from = corners[i].value_or(side.moved.Start()),
                     to = corners[(i + 1) % n].value_or(side.moved.End());
    const auto run = side.old.t0 <= side.old.t1 ? MILGeomOrientation::along : MILGeomOrientation::against;
    const ProfileSide cut = SideBetween(side.moved.curve, from, to, run);
    if (!KeepsItsWay(side, cut)) return std::nullopt;
    result.push_back(cut);
    const bool step = !corners[(i + 1) % n] && side.moved.End() != next.moved.Start();
    if (step) result.push_back(StraightSide(side.moved.End(), next.moved.Start()));
  }
  return result;
}

}  // namespace

MOD_BODY MIL_MODELER::CreateDiffExtrapolSheetBody(const MOD_BODY& sheet, const MODENT_LIST& edges, double* distances,
                                                  int) {
  const MOD_FACE face = sheet.face();
  const FRUnitVector normal = face.planar_normal();
  if (normal.len() == 0 || (edges.num_ents() > 0 && !distances)) return {};
  return Guarded([&]() -> MOD_BODY {
    std::vector<ProfileLoop> loops;
    for (const MDLLoop* loop = face.data()->loops; loop; loop = loop->next) {
      const auto moved = MoveLoop(loop, edges, distances, normal);
      if (!moved) return {};
      loops.push_back(*moved);
    }
    return PlanarSheet(loops, normal);
  });
}

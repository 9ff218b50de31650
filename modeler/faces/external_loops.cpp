#include "modeler/faces/external_loops.h"

#include <Geom_Circle.hxx>
#include <Geom_Plane.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_ToroidalSurface.hxx>
#include <gp_Circ.hxx>

#include "modeler/boundary/loop_trace.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

// Which loops bound a face from outside. On a plane that is the one round the others, but a
// closed face has no natural outline: a wall round a bore has two rims, neither of them
// inner. So every loop that goes round a closed direction is external.

namespace {

constexpr int kPieces = 8;  // of a coedge, at least
constexpr int kHalvings = 20;

/// The turn about `axis` on the way between two parameters of a coedge.
double Turn(const gp_Ax2& axis, const Geom_Curve& curve, double a, double b, int halvings) {
  const auto azimuth = [&](double t) {
    const gp_Vec out(axis.Location(), curve.Value(t));
    return std::atan2(out.Dot(gp_Vec(axis.YDirection())), out.Dot(gp_Vec(axis.XDirection())));
  };
  const double turn = std::remainder(azimuth(b) - azimuth(a), 2 * FR_PI);
  if (std::fabs(turn) < 1 || halvings == 0) return turn;
  const double middle = (a + b) / 2;
  return Turn(axis, curve, a, middle, halvings - 1) + Turn(axis, curve, middle, b, halvings - 1);
}

bool GoesRound(const MDLLoop* loop, const gp_Ax2& axis) {
  double turn = 0;
  for (const MDLCoEdge* coedge : Ring(loop->start)) {
    const MDLEdge& edge = *coedge->edge;
    const double step = (coedge->along ? 1 : -1) * (edge.t1 - edge.t0) / kPieces;
    for (int i = 0; edge.curve && i < kPieces; ++i) {
      const double from = (coedge->along ? edge.t0 : edge.t1) + i * step;
      turn += Turn(axis, *edge.curve->geom, from, from + step, kHalvings);
    }
  }
  return std::fabs(turn) > FR_PI;
}

/// A sphere's own axis is an accident of the file: what counts is that of its largest circle.
bool AxisOfSphere(const std::vector<MDLLoop*>& loops, const gp_Pnt& centre, gp_Ax2& axis) {
  double largest = 0;
  for (const MDLLoop* loop : loops)
    for (const MDLCoEdge* coedge : Ring(loop->start)) {
      if (!coedge->edge->curve) continue;
      const auto circle = Handle(Geom_Circle)::DownCast(coedge->edge->curve->geom);
      if (!circle || circle->Radius() <= largest + FR_RESABS) continue;
      largest = circle->Radius();
      axis = gp_Ax2(centre, circle->Axis().Direction());
    }
  return largest > 0;
}

double BoxDiagonal(const MDLFace* face, const LoopTrace& trace) {
  FRBox box;
  for (const LoopTrace::Point& p : trace.points) {
    const FRPosition point = FromOcct(face->surface->geom->Value(p.at[0], p.at[1]));
    box |= FRBox(point, point);
  }
  return box.low().distance(box.high());
}

/// A whole circle goes round a cylinder or cone, and lies flat on a plane: as common as it is
/// quick to tell.
std::optional<LoopFacts::Way> WayOfCircle(const MDLLoop* loop) {
  const MDLCoEdge* coedge = loop->start;
  const Ref<MDLCurve>& curve = coedge->edge->curve;
  if (coedge->next != coedge || !curve || curve->type != mil_curve_type::circle) return {};
  const MILSurfaceType kind = FormOf(loop->face).kind;
  if (kind == MILSurfaceType::cone) return LoopFacts::Way{true, 0};
  if (kind != MILSurfaceType::plane) return {};
  const gp_Circ circle = Handle(Geom_Circle)::DownCast(curve->geom)->Circ();
  const gp_Ax3& frame = Handle(Geom_Plane)::DownCast(loop->face->surface->geom)->Position();
  const double up = circle.Axis().Direction().XYZ().Dot(frame.XDirection().XYZ().Crossed(frame.YDirection().XYZ()));
  const bool rises = (coedge->edge->t1 > coedge->edge->t0) == coedge->along;
  return LoopFacts::Way{false, (rises ? up : -up) * circle.Area()};
}

const LoopFacts::Way& WayOf(const MDLLoop* loop) {
  std::optional<LoopFacts::Way>& way = loop->facts.way;
  if (!way) way = WayOfCircle(loop);
  if (!way) {
    const LoopTrace trace = Trace(loop);
    way = {trace.turns[0] || trace.turns[1], trace.area};
  }
  return *way;
}

/// Spheres and tori have no natural outline.
bool HasOutline(const MDLFace* face) {
  const Handle(Geom_Surface)& surface = face->surface->geom;
  return !surface->IsKind(STANDARD_TYPE(Geom_SphericalSurface)) &&
         !surface->IsKind(STANDARD_TYPE(Geom_ToroidalSurface));
}

/// Positive for an outline, negative for a hole.
double SizeOf(const MDLLoop* loop) {
  return loop->face->along ? WayOf(loop).area : -WayOf(loop).area;
}

/// For each loop whether it is external.
std::vector<bool> ExternalOnes(const MDLFace* face, const std::vector<MDLLoop*>& loops) {
  std::vector<bool> external(loops.size());
  const auto sphere = Handle(Geom_SphericalSurface)::DownCast(face->surface->geom);
  gp_Ax2 axis;
  const bool hasAxis = sphere && AxisOfSphere(loops, sphere->Location(), axis);

  for (std::size_t i = 0; i < loops.size(); ++i)
    external[i] = hasAxis ? GoesRound(loops[i], axis) : WayOf(loops[i]).goesRound;
  if (std::find(external.begin(), external.end(), true) != external.end()) return external;

  const bool hasOutline = HasOutline(face);
  std::size_t outer = 0;
  double greatest = -HUGE_VAL;
  for (std::size_t i = 0; i < loops.size(); ++i) {
    const double size = hasOutline ? SizeOf(loops[i]) : BoxDiagonal(face, Trace(loops[i]));
    if (size > greatest) greatest = size, outer = i;
  }
  external[outer] = true;
  return external;
}

/// Without a surface to tell, the first loop is the outline.
std::vector<MDLLoop*> FindExternal(const MDLFace* face) {
  std::vector<MDLLoop*> loops, found;
  for (MDLLoop* loop = face->loops; loop; loop = loop->next) loops.push_back(loop);
  std::vector<bool> external;
  if (loops.size() > 1 && face->surface) external = Guarded([&] { return ExternalOnes(face, loops); });
  external.resize(loops.size());
  for (std::size_t i = 0; i < loops.size(); ++i)
    if (external[i]) found.push_back(loops[i]);
  if (found.empty() && !loops.empty()) found.push_back(loops.front());
  return found;
}

/// Whether a loop that came or changed leaves the known outline what it is.
bool LiesInside(const MDLLoop* loop, const std::vector<MDLLoop*>& external) {
  if (!loop->face->surface || !HasOutline(loop->face)) return false;
  return Guarded(
      [&] { return !WayOf(loop).goesRound && (WayOf(external[0]).goesRound || SizeOf(loop) < SizeOf(external[0])); });
}

}  // namespace

const std::vector<MDLLoop*>& ExternalLoops(const MDLFace* face) {
  OutlineFacts& known = OutlineOf(face);
  const auto isInner = [&](const MDLLoop* loop) { return LiesInside(loop, known.external); };
  if (!known.external.empty() && std::all_of(known.unplaced.begin(), known.unplaced.end(), isInner)) {
    for (const MDLLoop* loop : known.unplaced) {
      loop->side = MDLLoop::Side::inner;
      if (known.box) *known.box |= BoxOfEdges(loop);  // while edits are under way it may stick out
    }
  } else {
    if (!known.unplaced.empty()) known.box.reset();
    known.external = FindExternal(face);
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next) loop->side = MDLLoop::Side::inner;
    for (const MDLLoop* loop : known.external) loop->side = MDLLoop::Side::external;
  }
  known.unplaced.clear();
  return known.external;
}

// Clockwise as its face sees it. A ball closes over any loop, whatever side is larger.
bool IsHole(const MDLLoop* loop) {
  const MDLFace* face = loop->face;
  if (!face->surface) return false;
  if (face->surface->geom->IsKind(STANDARD_TYPE(Geom_SphericalSurface))) return true;
  const LoopFacts::Way& way = WayOf(loop);
  return !way.goesRound && (way.area < 0) == face->along;
}

#include <Geom_Circle.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_ToroidalSurface.hxx>

#include "modeler/facts.h"
#include "modeler/guarded.h"
#include "modeler/loop_trace.h"
#include "modeler/occt_values.h"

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

const LoopFacts::Way& WayOf(const MDLLoop* loop) {
  if (!loop->facts.way) {
    const LoopTrace trace = Trace(loop);
    loop->facts.way = {trace.turns[0] || trace.turns[1], trace.area};
  }
  return *loop->facts.way;
}

/// For each loop whether it is external.
std::vector<bool> ExternalOnes(const MDLFace* face, const std::vector<MDLLoop*>& loops) {
  std::vector<bool> external(loops.size());
  const Handle(Geom_Surface)& surface = face->surface->geom;
  const auto sphere = Handle(Geom_SphericalSurface)::DownCast(surface);
  gp_Ax2 axis;
  const bool hasAxis = sphere && AxisOfSphere(loops, sphere->Location(), axis);

  for (std::size_t i = 0; i < loops.size(); ++i)
    external[i] = hasAxis ? GoesRound(loops[i], axis) : WayOf(loops[i]).goesRound;
  if (std::find(external.begin(), external.end(), true) != external.end()) return external;

  const bool hasOutline = !sphere && !surface->IsKind(STANDARD_TYPE(Geom_ToroidalSurface));
  std::size_t outer = 0;
  double greatest = -HUGE_VAL;
  for (std::size_t i = 0; i < loops.size(); ++i) {
    const double area = hasOutline ? WayOf(loops[i]).area : 0;
    const double size = hasOutline ? (face->along ? area : -area) : BoxDiagonal(face, Trace(loops[i]));
    if (size > greatest) greatest = size, outer = i;
  }
  external[outer] = true;
  return external;
}

/// The stored order, external ones first. Without a surface to tell, the first loop is the outline.
void OrderLoops(const MDLFace* face, FaceFacts& facts) {
  for (MDLLoop* loop = face->loops; loop; loop = loop->next) {
    facts.loops.push_back(loop);
    for (const MDLCoEdge* coedge : Ring(loop->start)) facts.coedges += coedge != nullptr;
  }
  facts.externalLoops = facts.loops.empty() ? 0 : 1;
  if (facts.loops.size() < 2 || !face->surface) return;
  const std::vector<bool> external = Guarded([&] { return ExternalOnes(face, facts.loops); });
  if (external.empty()) return;

  std::vector<MDLLoop*> inner;
  facts.externalLoops = 0;
  for (std::size_t i = 0; i < external.size(); ++i) {
    if (external[i])
      facts.loops[facts.externalLoops++] = facts.loops[i];
    else
      inner.push_back(facts.loops[i]);
  }
  std::copy(inner.begin(), inner.end(), facts.loops.begin() + facts.externalLoops);
}

}  // namespace

FaceFacts& FactsOf(const MDLFace* face) {
  if (!face->facts) face->facts = std::make_unique<FaceFacts>();
  return *face->facts;
}

const FaceFacts& OrderedLoops(const MDLFace* face) {
  FaceFacts& facts = FactsOf(face);
  if (facts.loopsKnown) return facts;
  OrderLoops(face, facts);
  for (std::size_t i = 0; i < facts.loops.size(); ++i) facts.loops[i]->place = i;
  facts.loopsKnown = true;
  return facts;
}

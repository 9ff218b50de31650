#include "modeler/boundary/flat_face.h"

#include <Geom2dAdaptor_Curve.hxx>
#include <Geom2d_BSplineCurve.hxx>
#include <Geom2d_Line.hxx>
#include <Geom2d_TrimmedCurve.hxx>
#include <Geom_Plane.hxx>
#include <Geom_SphericalSurface.hxx>
#include <algorithm>
#include <cmath>

#include "modeler/boundary/parameter_curve.h"
#include "modeler/geometry/geometry.h"
#include "modeler/records/facts.h"
#include "modeler/records/occt_values.h"

namespace {

constexpr double kClear = 0.1;  // radians that a sphere's poles keep from the boundary

std::vector<double> Stops(const Handle(Geom2d_Curve) & curve, double low, double high) {
  if (const auto trimmed = Handle(Geom2d_TrimmedCurve)::DownCast(curve)) return Stops(trimmed->BasisCurve(), low, high);
  if (curve->IsKind(STANDARD_TYPE(Geom2d_Line))) return {low, high};
  std::vector<double> spans{low};
  if (const auto spline = Handle(Geom2d_BSplineCurve)::DownCast(curve)) {
    for (int i = 1; i <= spline->NbKnots(); ++i)
      if (spline->Knot(i) > low && spline->Knot(i) < high) spans.push_back(spline->Knot(i));
  }
  spans.push_back(high);
  const int parts = spans.size() > 6 ? 4 : 16;
  std::vector<double> stops;
  for (std::size_t i = 1; i < spans.size(); ++i)
    for (int k = 0; k < parts; ++k) stops.push_back(spans[i - 1] + (spans[i] - spans[i - 1]) * k / parts);
  stops.push_back(high);
  return stops;
}

using Sides = std::vector<const MDLCoEdge*>;

Sides AllSides(const MDLLoop* loop) {
  Sides sides;
  for (const MDLCoEdge* coedge : Ring(loop->start)) sides.push_back(coedge);
  return sides;
}

/// A loop that touches itself in a vertex makes several rings, as Open CASCADE wants each
/// to pass a vertex once. One that goes along an edge and back stays whole.
std::vector<Sides> SimpleRings(const MDLLoop* loop) {
  const auto end = [](const MDLCoEdge* c) { return c->along ? c->edge->end : c->edge->start; };
  const auto start = [](const MDLCoEdge* c) { return c->along ? c->edge->start : c->edge->end; };
  const Sides all = AllSides(loop);
  const auto turnsBack = [&](const MDLCoEdge* coedge) {
    const std::vector<MDLCoEdge*>& sides = coedge->edge->coedges;
    return std::any_of(sides.begin(), sides.end(), [&](auto* side) { return side != coedge && side->loop == loop; });
  };
  if (std::any_of(all.begin(), all.end(), turnsBack)) return {all};
  std::vector<Sides> rings;
  Sides open;
  for (const MDLCoEdge* coedge : all) {
    open.push_back(coedge);
    const auto closes = [&](const MDLCoEdge* other) { return end(coedge) && start(other) == end(coedge); };
    const auto first = std::find_if(open.rbegin(), open.rend(), closes);
    if (first == open.rend()) continue;
    rings.emplace_back(std::prev(first.base()), open.end());
    open.erase(std::prev(first.base()), open.end());
  }
  if (!open.empty()) rings.push_back(open);
  return rings;
}

/// Directions from the middle of a sphere to places on the border of a face.
std::vector<gp_Vec> DirectionsToBorder(const MDLFace* face, const Geom_SphericalSurface& sphere) {
  constexpr int kPlaces = 48;  // on each edge, closer together than kClear
  std::vector<gp_Vec> directions;
  for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
    for (const MDLCoEdge* coedge : Ring(loop->start))
      for (int i = 0; i < kPlaces; ++i) {
        const MDLEdge* edge = coedge->edge;
        const gp_Pnt p = edge->curve->geom->Value(edge->t0 + (edge->t1 - edge->t0) * i / kPlaces);
        directions.push_back(gp_Vec(sphere.Location(), p) / sphere.Radius());
      }
  return directions;
}

/// The angle between an axis, either way, and the nearest direction.
double Clearance(const gp_Dir& axis, const std::vector<gp_Vec>& directions) {
  double least = FR_PI_by_2;
  for (const gp_Vec& p : directions) least = std::min(least, std::asin(std::min(p.Crossed(axis).Magnitude(), 1.0)));
  return least;
}

/// A sphere may have its poles anywhere. Where the boundary comes near them, parameter
/// curves get steep or break, so the sphere is turned.
Handle(Geom_Surface) TurnedClear(const MDLFace* face) {
  const auto sphere = Handle(Geom_SphericalSurface)::DownCast(face->surface->geom);
  if (sphere.IsNull()) return face->surface->geom;
  const std::vector<gp_Vec> border = DirectionsToBorder(face, *sphere);
  gp_Ax3 frame = sphere->Position();
  double best = Clearance(frame.Direction(), border);
  if (best > kClear) return face->surface->geom;
  for (int x = -1; x <= 1; ++x)
    for (int y = -1; y <= 1; ++y)
      for (int z = 0; z <= 1; ++z) {
        if (x == 0 && y == 0 && z == 0) continue;
        const gp_Dir axis(x + 0.1, y + 0.2, z + 0.3);  // off the axes of the part
        const double clearance = Clearance(axis, border);
        if (clearance <= best) continue;
        best = clearance;
        frame = gp_Ax3(sphere->Location(), axis);
      }
  if (!sphere->Position().Direct()) frame.YReverse();
  return new Geom_SphericalSurface(frame, sphere->Radius());
}

void Measure(const FlatFace& face, FlatLoop& loop) {
  std::vector<gp_XY> way{gp_XY()};  // relative to its start
  const auto go = [&](const gp_XY& step) { way.push_back(way.back() + step); };
  for (std::size_t i = 0; i < loop.sides.size(); ++i) {
    const FlatSide& side = loop.sides[i];
    const Geom2dAdaptor_Curve curve(side.curve);  // evaluates splines faster than the curve itself
    gp_Pnt2d at = curve.Value(side.stops.front());
    for (std::size_t k = 1; k < side.stops.size(); ++k) {
      const gp_Pnt2d next = curve.Value(side.stops[k]);
      go(next.XY() - at.XY());
      at = next;
    }
    go(StepBetween(face, side, loop.sides[(i + 1) % loop.sides.size()]));
  }
  for (int d : {0, 1})
    if (face.period[d]) loop.turns[d] = static_cast<int>(std::lround(way.back().Coord(d + 1) / face.period[d]));
  for (std::size_t i = 1; i < way.size(); ++i) loop.area += way[i - 1].Crossed(way[i]) / 2;
}

/// Two rims of a closed face touch: it is open there, and needs no seam elsewhere.
bool OpenEachOther(const std::vector<FlatLoop>& rings) {
  for (int d : {0, 1}) {
    int turns = 0;
    bool winds = false;
    for (const FlatLoop& ring : rings) turns += ring.turns[d], winds |= ring.turns[d] != 0;
    if (winds && turns == 0) return true;
  }
  return false;
}

}  // namespace

std::optional<double> FlatSide::SlitAlong(int direction) const {
  if (!IsStraight() || std::fabs((End() - Start()).Coord(direction + 1)) > FR_RESANG) return {};
  for (const MDLCoEdge* other : coedge->edge->coedges)
    if (other != coedge && other->loop->face == coedge->loop->face) return Start().Coord(direction + 1);
  return {};
}

bool HasCurves(const MDLLoop* loop) {
  if (loop->facts.flat) return true;  // it was measured along them
  for (const MDLCoEdge* coedge : Ring(loop->start))
    if (!coedge->edge->curve) return false;
  return true;
}

bool HasGeometry(const MDLFace* face) {
  if (!face->surface) return false;
  if (face->facts && face->facts->moments) return true;
  for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
    if (!HasCurves(loop)) return false;
  return true;
}

bool IsComplete(const MDLBody* body) {
  for (const MDLFace* face : InOrder(body->faces))
    if (!HasGeometry(face)) return false;
  return true;
}

bool FlatFace::IsPlane() const {
  return surface->IsKind(STANDARD_TYPE(Geom_Plane));
}

bool FlatFace::IsClosed(int direction) const {
  if (!period[direction]) return false;
  const auto winds = [](int d) { return [d](const FlatLoop& loop) { return loop.turns[d] != 0; }; };
  for (int d : {0, 1})
    if (std::any_of(loops.begin(), loops.end(), winds(d)))
      return std::any_of(loops.begin(), loops.end(), winds(direction));
  return std::none_of(loops.begin(), loops.end(), [](const FlatLoop& loop) { return loop.area > 0; });
}

gp_XY StepBetween(const FlatFace& face, const FlatSide& side, const FlatSide& next) {
  const gp_XY end = side.End(), before = side.At(side.stops[side.stops.size() - 2]);
  gp_XY step = next.Start() - end;
  for (int d : {0, 1}) {
    double& way = step.ChangeCoord(d + 1);
    if (!face.period[d]) continue;
    way = std::remainder(way, face.period[d]);
    if (std::fabs(way) < FR_RESANG * face.period[d]) continue;
    gp_Pnt point;
    gp_Vec along[2];
    face.surface->D1(end.X(), end.Y(), point, along[0], along[1]);
    const bool isPole = along[d].Magnitude() * face.period[d] < 10 * FR_KERN_RESABS;
    if (!isPole) continue;
    // A ring that touches its axis goes on beyond its pole.
    const FRParBox whole = NaturalSurface(face.surface).window;
    const double middle = (d == 0 ? whole.v_range() : whole.u_range()).mid_pt();
    const bool upper = end.Coord(2 - d) > (face.period[1 - d] ? before.Coord(2 - d) : middle);
    const bool increases = upper == (d == 1);
    if (increases != (way > 0)) way += increases ? face.period[d] : -face.period[d];
  }
  return step;
}

namespace {

FlatFace Flatten(const MDLFace* face, const std::vector<const MDLLoop*>& loops) {
  FlatFace flat;
  flat.face = face;
  flat.surface = TurnedClear(face);
  flat.period[0] = PeriodU(flat.surface);
  flat.period[1] = PeriodV(flat.surface);
  const bool isOwn = flat.surface == face->surface->geom;
  const MOD_SURFACE surface = isOwn ? MOD_SURFACE(face->surface.get()) : FreeSurface(NaturalSurface(flat.surface));

  const auto flatten = [&](const MDLCoEdge* coedge) {
    const MDLEdge* edge = coedge->edge;
    FlatSide side{coedge, (coedge->along == edge->along) == face->along, nullptr, {}};
    if (flat.IsPlane()) return side;
    side.curve = isOwn ? ParameterCurveOf(coedge) : ParameterCurve(edge, *surface.data());
    if (side.curve.IsNull()) throw Standard_Failure("an edge leaves its face");
    side.stops = Stops(side.curve, std::min(edge->t0, edge->t1), std::max(edge->t0, edge->t1));
    if (!side.rising) std::reverse(side.stops.begin(), side.stops.end());
    return side;
  };
  const auto flattenRing = [&](Sides ring) {
    // The surface sees a face that runs against it from the other side.
    if (!face->along) std::reverse(ring.begin(), ring.end());
    FlatLoop flatLoop;
    std::transform(ring.begin(), ring.end(), std::back_inserter(flatLoop.sides), flatten);
    if (!flat.IsPlane()) Measure(flat, flatLoop);
    return flatLoop;
  };
  for (const MDLLoop* loop : loops) {
    std::vector<FlatLoop> rings;
    for (const Sides& ring : SimpleRings(loop)) rings.push_back(flattenRing(ring));
    if (OpenEachOther(rings)) rings = {flattenRing(AllSides(loop))};
    std::move(rings.begin(), rings.end(), std::back_inserter(flat.loops));
  }
  return flat;
}

}  // namespace

FlatFace Flatten(const MDLFace* face, const std::unordered_set<const MDLLoop*>& without) {
  if (!HasGeometry(face)) throw Standard_Failure("a face without geometry");
  std::vector<const MDLLoop*> loops;
  for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
    if (!without.count(loop)) loops.push_back(loop);
  return Flatten(face, loops);
}

FlatFace Flatten(const MDLLoop* loop) {
  return Flatten(loop->face, std::vector<const MDLLoop*>{loop});
}

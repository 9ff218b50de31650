#include <algorithm>

#include "modeler/boundary/face_region.h"
#include "modeler/faces/external_loops.h"
#include "modeler/faces/faces_near.h"
#include "modeler/geometry/geometry.h"
#include "modeler/geometry/nearest_parameters.h"
#include "modeler/records/facts.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

// Points of a trimmed face: the normal at one, one inside, the nearest one, and whether a
// given point is one.

namespace {

constexpr FRPosition kNowhere(1e100, 1e100, 1e100);  // so far that nothing touches it

/// A live face with a surface, else null.
const MDLFace* Surfaced(const MOD_FACE& handle) {
  const MDLFace* face = Live(handle);
  return face && face->surface ? face : nullptr;
}

double Distance(const FRBox& box, const FRPosition& p) {
  const auto outside = [](const FRInterval& range, double x) {
    return std::max({range.low() - x, x - range.high(), 0.});
  };
  return FRVector(outside(box.x_range(), p.x()), outside(box.y_range(), p.y()), outside(box.z_range(), p.z())).len();
}

/// The nearest point of the edges around the face. Their boxes spare most of the searches.
FRPosition NearestOnBoundary(const MDLFace* face, const FRPosition& p) {
  FRPosition nearest = kNowhere;
  double least = HUGE_VAL;
  for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
    for (const MDLCoEdge* coedge : Ring(loop->start)) {
      const MOD_EDGE edge(coedge->edge);
      FRBox box;
      FRPosition foot;
      if (!edge.GetBox(box) || Distance(box, p) >= least || !edge.getClosestPointOn(p, foot)) continue;
      if (foot.distance(p) < least) least = foot.distance(p), nearest = foot;
    }
  return nearest;
}

/// A wavy surface comes near the point in several places, of which the nearest may be
/// trimmed away and the next one lie inside the face.
FRPosition NearestOnWaves(const MDLFace* face, const FRPosition& p, FRPosition nearest) {
  const FaceRegion& region = RegionOf(face);
  for (const gp_XY& uv : ParametersNearer(*face->surface, p, p.distance(nearest))) {
    const FRPosition foot = FromOcct(face->surface->geom->Value(uv.X(), uv.Y()));
    if (foot.distance(p) < p.distance(nearest) && region.Contains(uv.X(), uv.Y())) nearest = foot;
  }
  return nearest;
}

/// A plate or a tube may have thousands of holes, and a new region with each that goes.
bool HasManyHoles(const MDLFace* face) {
  const MILSurfaceType kind = FormOf(face).kind;
  return HasManyLoops(face) && (kind == MILSurfaceType::plane || kind == MILSurfaceType::cone);
}

/// What matters of the region in a place: without the holes elsewhere.
FaceRegion RegionIn(const MDLFace* face, const FRBox& place) {
  std::vector<const MDLLoop*> near;
  for (const MDLLoop* loop : Loops(face, Loops::external)) near.push_back(loop);
  for (const MDLLoop* loop : LoopsNear(face, place))
    if (loop->side != MDLLoop::Side::external) near.push_back(loop);
  return {near, *face->surface, face->along};
}

/// Answers from the face's region, as far as that matters at the point. Only many questions are worth a whole one.
template <class Answer>
int AskRegionAt(const MDLFace* face, const FRPosition& p, const Answer& answer) {
  constexpr int kFewQuestions = 8;
  constexpr double kNear = 0.1;  // more than edges are off
  FaceFacts& facts = FactsOf(face);
  if (!HasManyHoles(face) || facts.region || ++facts.pointsAsked > kFewQuestions) return answer(RegionOf(face));
  return answer(RegionIn(face, FRBox(p, p).expand(kNear)));
}

}  // namespace

FRUnitVector MOD_FACE::normal(const FRPosition& p) const {
  if (is_planar()) return planar_normal();
  const FRUnitVector own = geometry().EvalNormalAtPos(p);
  return sense() ? own : -own;
}

namespace {

FRPosition FindInnerPoint(const MDLFace* face) {
  double uv[2];
  if (RegionOf(face).InnerPoint(uv)) return FromOcct(face->surface->geom->Value(uv[0], uv[1]));
  return MOD_LOOP(face->loops).start().mid_pos();  // a face without area has nothing but its border
}

/// Clear of all edges.
bool IsWellInside(const MDLFace* face, const FRPosition& p) {
  constexpr double kClear = 100 * FR_KERN_RESABS;
  double u, v;
  if (!NearestParameters(*face->surface, p, u, v)) return false;
  const FaceRegion region = RegionIn(face, FRBox(p, p).expand(kClear));
  return !region.EdgeThrough(p, u, v, kClear) && region.Contains(u, v);
}

}  // namespace

// Of a plate that loses one hole after the other, the same point will do.
FRPosition MOD_FACE::get_point_on_face() const {
  const MDLFace* face = Surfaced(*this);
  if (!face) return {};
  std::optional<FRPosition>& point = FactsOf(face).innerPoint;
  if (point) return *point;
  point = Guarded([&] {
    const std::optional<FRPosition> former = OutlineOf(face).innerPoint;
    return former && HasManyHoles(face) && IsWellInside(face, *former) ? *former : FindInnerPoint(face);
  });
  OutlineOf(face).innerPoint = point;
  return *point;
}

int MOD_FACE::isOnFace(const FRPosition& p, int mode) const {
  const MDLFace* face = Surfaced(*this);
  if (!face) return 0;
  return Guarded([&] {
    double u, v;
    if (!NearestParameters(*face->surface, p, u, v)) return 0;
    const FRPosition foot = FromOcct(face->surface->geom->Value(u, v));
    return AskRegionAt(face, foot, [&](const FaceRegion& region) {
      if (region.EdgeThrough(p, u, v, FR_KERN_RESABS)) return int(mode == 0);
      return int(foot.distance(p) <= FR_KERN_RESABS && region.Contains(u, v));
    });
  });
}

int MOD_FACE::GetClosestPointOn(const FRPosition& p, FRPosition& closest) const {
  const MDLFace* face = Surfaced(*this);
  if (!face) return 0;
  return Guarded([&] {
    double u, v;
    if (!NearestParameters(*face->surface, p, u, v)) return 0;
    const FRPosition foot = FromOcct(face->surface->geom->Value(u, v));
    if (AskRegionAt(face, foot, [&](const FaceRegion& region) { return int(region.Contains(u, v)); })) {
      closest = foot;
      return 1;
    }
    const FRPosition onEdge = NearestOnBoundary(face, p);
    const bool mayWave = FormOf(face).kind >= MILSurfaceType::general;
    closest = mayWave && p.distance(foot) < p.distance(onEdge) - FR_RESABS ? NearestOnWaves(face, p, onEdge) : onEdge;
    return 1;
  });
}

FRPosition MOD_FACE::get_closest_point(const FRPosition& p) const {
  FRPosition closest = kNowhere;
  GetClosestPointOn(p, closest);
  return closest;
}

double MOD_FACE::get_shortest_distance(const FRPosition& p) const {
  return p.distance(get_closest_point(p));
}

int MOD_FACE::GetUVBounds(double bounds[4]) const {
  const MDLFace* face = Surfaced(*this);
  if (!face || !bounds) return 0;
  return Guarded([&] {
    const FaceRegion& region = RegionOf(face);
    const FRInterval window[] = {face->surface->window.u_range(), face->surface->window.v_range()};
    const double periods[] = {PeriodU(face->surface->geom), PeriodV(face->surface->geom)};
    for (int d : {0, 1}) {
      const FRInterval extent = region.IsWhole(d) ? window[d] : region.Extent(d);
      bounds[2 * d] = IntoPeriod(extent.low(), window[d].low(), periods[d]);
      bounds[2 * d + 1] = bounds[2 * d] + extent.length();
    }
    return 1;
  });
}

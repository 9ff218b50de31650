#include "fr/topology/curve_util.h"

#include <memory>

#include "fr/topology/coedge_util.h"

namespace {

/// A curve from one parameter to another.
struct Stretch {
  MOD_CURVE curve;
  double from = 0.0, to = 0.0;

  FRPosition At(double part) const {
    FRPosition point;
    curve.eval_position(from + part * (to - from), point);
    return point;
  }
  double Length() const { return curve.length(from, to); }
};

Stretch WholeOf(const MOD_CURVE& curve) {
  FRInterval range;
  curve.getInterval(range);
  return {curve, range.low(), range.high()};
}

Stretch WholeOf(const MOD_EDGE& edge) {
  Stretch stretch{mil_modeler->GetTrimmedCurve(edge)};
  edge.GetStartEndParamsPos(stretch.from, stretch.to);
  return stretch;
}

/// Between two points; all the way round when they coincide on a closed curve.
Stretch Between(const MOD_CURVE& curve, const FRPosition& start, const FRPosition& end) {
  FRInterval range;
  curve.getInterval(range, &start, &end);
  FRPosition low;
  curve.eval_position(range.low(), low);
  if (low.distance(start) <= low.distance(end)) return {curve, range.low(), range.high()};
  return {curve, range.high(), range.low()};
}

/// What distances are measured to: an arc stands for its full circle, so that arcs of different
/// extent compare.
MOD_CURVE CarrierOf(const MOD_CURVE& curve) {
  if (curve.type() != mil_curve_type::circle) return curve;
  const MOD_CURVE circle = curve.copy();
  mil_modeler->SetMaxLimits(circle);
  return circle;
}

constexpr double kSamples[] = {0.25, 0.5, 0.75, 1.0};  // after the start

double DistanceTo(const MOD_CURVE& curve, const FRPosition& point) {
  FRPosition nearest;
  curve.GetClosestPoint(point, nearest);
  return point.distance(nearest);
}

int KeepsDistance(const Stretch& stretch, const MOD_CURVE& other, double& distance, double tolerance) {
  distance = DistanceTo(other, stretch.At(0));
  for (const double part : kSamples) {
    if (!(std::fabs(DistanceTo(other, stretch.At(part)) - distance) < distance * tolerance)) return 0;
  }
  return 1;
}

int IsShifted(const Stretch& stretch, const Stretch& other, const MOD_CURVE& carrier, double tolerance) {
  const FRVector shift = other.At(0) - stretch.At(0);
  for (const double part : kSamples) {
    if (!(DistanceTo(carrier, stretch.At(part) + shift) < shift.len() * tolerance)) return 0;
  }
  return 1;
}

/// Samples the shorter of the two.
int AreOffset(Stretch a, Stretch b, double& distance, double tolerance) {
  if (a.Length() - FR_RESABS > b.Length()) std::swap(a, b);
  const MOD_CURVE carrier = CarrierOf(b.curve);
  return KeepsDistance(a, carrier, distance, tolerance) || IsShifted(a, b, carrier, tolerance);
}

int ShareAnEnd(const Stretch& a, const Stretch& b) {
  return a.At(0) == b.At(0) || a.At(0) == b.At(1) || a.At(1) == b.At(0) || a.At(1) == b.At(1);
}

int AreLinesAtAnAngle(const MOD_CURVE& a, const MOD_CURVE& b) {
  FRPosition point;
  FRUnitVector directionA, directionB;
  return a.getLineParams(point, directionA) && b.getLineParams(point, directionB) && !parallel(directionA, directionB);
}

/// The first common point, in the direction of `a`, and the number of them.
int Meet(const MOD_CURVE& a, const MOD_CURVE& b, FRPosition& first) {
  int count = 0;
  FRPosition* found = nullptr;
  const int met = MilIntersectors::IntersectCurveWithCurve(a, b, count, found);
  const std::unique_ptr<FRPosition[]> points(found);
  if (!met) return 0;
  first = points[0];
  return count;
}

MOD_COEDGE CoedgeThrough(const FRBoundary& boundary, const FRPosition& point) {
  AFREntList<FRCOEDGE> coedges;
  boundary.GetBoundaryCoedges(coedges);
  for (const MOD_COEDGE c : coedges) {
    FRPosition nearest;
    if (c.edge().getClosestPointOn(point, nearest) && nearest == point) return c;
  }
  return {};
}

}  // namespace

int FRCurveUtil::AreCurvesOffset(const MOD_EDGE& e1, const MOD_EDGE& e2, double& distance, double tolerance) {
  const Stretch a = WholeOf(e1), b = WholeOf(e2);
  if (a.curve.isNULL() || b.curve.isNULL()) return 0;
  distance = 0.0;
  if (ShareAnEnd(a, b) || AreLinesAtAnAngle(a.curve, b.curve)) return 0;
  return AreOffset(a, b, distance, tolerance);
}

int FRCurveUtil::AreCurvesOffset(const MOD_CURVE& c1, const MOD_CURVE& c2, double& distance, double tolerance) {
  if (c1.isNULL() || c2.isNULL()) return 0;
  return AreOffset(WholeOf(c1), WholeOf(c2), distance, tolerance);
}

int FRCurveUtil::AreCurvesOffset(const MOD_CURVE& c1, const MOD_CURVE& c2, double& distance, const FRPosition& start1,
                                 const FRPosition& end1, const FRPosition& start2, const FRPosition& end2,
                                 double tolerance) {
  if (c1.isNULL() || c2.isNULL()) return 0;
  if (start1.distance(end1) - FR_RESABS > start2.distance(end2)) {
    return KeepsDistance(Between(c2, start2, end2), CarrierOf(c1), distance, tolerance);
  }
  return KeepsDistance(Between(c1, start1, end1), CarrierOf(c2), distance, tolerance);
}

int FRCurveUtil::AreCurvesOffset(const MOD_CURVE& c1, const MOD_CURVE& c2, double& distance,
                                 const MODENT_LIST& sections, double tolerance) {
  if (c1.isNULL() || c2.isNULL()) return 0;
  distance = 0.0;
  const MOD_CURVE a = CarrierOf(c1), b = CarrierOf(c2);
  for (int i = 0; i < sections.num_ents(); ++i) {
    FRPosition onA, onB;
    if (!Meet(a, sections[i], onA) || !Meet(b, sections[i], onB)) return 0;
    const double own = onA.distance(onB);
    if (i == 0) distance = own;
    if (i > 0 && !(std::fabs(own - distance) < distance * tolerance)) return 0;
  }
  return 1;
}

void FRCurveUtil::DeleteCurves(MODENT_LIST& curves) {
  for (MOD_CURVE curve : curves) curve.delete_curve();
  curves.clear();
}

int FRCurveUtil::TransformCurve(const MOD_CURVE& curve, const FRTransf& transform, MOD_CURVE& result) {
  FRInterval range;
  MOD_BODY wire;
  curve.getInterval(range);
  if (!curve.createWireBody(range, wire)) return 0;
  MODENT_LIST edges;
  const int moved = wire.transform(transform) && wire.all_edges(edges) == 1;
  if (moved) result = MOD_EDGE(edges[0]).geometry().copy();
  wire.delete_body();
  return moved;
}

int FRCurveUtil::GetStartAndEndOfCurve(const MOD_CURVE& section, const FRPosition& point, const FRRegion* region,
                                       FRPosition& start, FRPosition& end) {
  if (!region) return 0;
  for (const FRBoundary* boundary : region->GetOuterLoops()) {
    MODENT_LIST across;
    FRCoedgeUtil::GetOppositeFacingCoedges(CoedgeThrough(*boundary, point), &across, 1);
    for (const MOD_COEDGE coedge : across) {
      FRPosition meeting;
      const int count = Meet(coedge.edge().geometry(), section, meeting);
      if (!count) continue;
      start = point;
      if (count == 1) end = meeting;
      return count == 1;
    }
  }
  return 0;
}

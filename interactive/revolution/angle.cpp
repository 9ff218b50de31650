#include "interactive/revolution/angle.h"

#include <algorithm>

#include "fr/topology.h"

namespace {

constexpr double kFullTurn = 2 * FR_PI;

/// Close together, as a single edge may bound a face and turn back anywhere on its way.
std::vector<FRPosition> SamplesOf(const AFREntList<FRCOEDGE>& coedges) {
  constexpr int kSteps = 64;
  std::vector<FRPosition> samples;
  for (const MOD_COEDGE coedge : coedges) {
    double from = 0, to = 0;
    coedge.GetStartEndParamsPos(from, to);
    for (int i = 0; i <= kSteps; ++i) samples.push_back(coedge.param_pos(from + i * (to - from) / kSteps));
  }
  return samples;
}

/// Follows a loop and notes how far it turns to either side of its first point. A loop that doesn't
/// enclose the axis comes back.
RevolveTurn TurnAlong(const AFREntList<FRCOEDGE>& loop, const RevolveAxis& axis) {
  std::vector<FRPosition> samples;
  std::vector<bool> followsAxis;  // a loop has no direction where it passes through the axis
  bool wasOnAxis = false;
  for (const FRPosition& p : SamplesOf(loop)) {
    const bool isOnAxis = axis.Holds(p);
    if (!isOnAxis) {
      samples.push_back(p);
      followsAxis.push_back(wasOnAxis);
    }
    wasOnAxis = isOnAxis;
  }
  if (samples.empty()) return {};
  if (wasOnAxis) followsAxis.front() = true;
  RevolveTurn turn{0, samples.front(), samples.front()};
  double at = 0, lowest = 0, highest = 0;
  for (std::size_t i = 0; i < samples.size(); ++i) {
    const FRPosition& next = samples[(i + 1) % samples.size()];
    const double step = axis.Turn(samples[i], next);
    if (!followsAxis[(i + 1) % samples.size()] && std::abs(step) < FR_PI - FR_RESABS) at += step;
    if (at > highest) highest = at, turn.end = next;
    if (at < lowest) lowest = at, turn.start = next;
  }
  turn.angle = highest - lowest;
  return turn;
}

/// Each surface by itself, whole, since its pieces may share the turn.
RevolveTurn TurnOfSurfaces(const AFREntList<FRFACE>& faces, const RevolveAxis& axis) {
  RevolveTurn turn;
  AFREntList<FRFACE> rest = faces;
  while (rest.Count() > 0) {
    const AFREntList<FRFACE> surface = PiecesOf(rest[0]);
    rest.Remove(rest[0]);
    rest.RemoveList(surface);
    const FRRegion region(surface);
    for (const FRBoundary* loop : region.GetOuterLoops()) {
      AFREntList<FRCOEDGE> coedges;
      loop->GetBoundaryCoedges(coedges);
      const RevolveTurn own = TurnAlong(coedges, axis);
      if (own.angle > turn.angle + FR_RESABS) turn = own;
    }
  }
  turn.angle = std::min(turn.angle, kFullTurn);
  return turn;
}

struct RadialExtremes {
  FRPosition farthest, nearest;
};
RadialExtremes GetRadialExtremesOfCoedges(const AFREntList<FRCOEDGE>& coedges, const RevolveAxis& axis) {
  const std::vector<FRPosition> samples = SamplesOf(coedges);
  const auto [nearest, farthest] =
      std::minmax_element(samples.begin(), samples.end(),
                          [&](const FRPosition& a, const FRPosition& b) { return axis.Radius(a) < axis.Radius(b); });
  return {*farthest, *nearest};
}

/// Edges on circles about the axis, in connected chains.
std::vector<std::vector<MOD_EDGE>> CoaxialArcs(const AFREntList<FRFACE>& faces, const RevolveAxis& axis) {
  AFREntList<FREDGE> arcs;
  for (const MOD_FACE face : faces) {
    MODENT_LIST edges;
    face.all_edges(edges);
    for (const MOD_EDGE edge : edges) {
      FRPosition centre;
      FRUnitVector normal;
      double radius = 0;
      if (edge.getAnalyticCircleParams(centre, normal, radius) &&
          IdenticalAxis(centre, normal, axis.point, axis.direction, FR_RESABS))
        arcs.AddUnique(edge);
    }
  }
  AFRList<FREdgeRegion*> regions;
  FREdgeUtil::CreateEdgeRegions(arcs, regions);
  std::vector<std::vector<MOD_EDGE>> chains;
  for (const FREdgeRegion* region : regions) chains.emplace_back(region->begin(), region->end());
  FREdgeUtil::DeleteEdgeRegions(regions);
  return chains;
}

/// The pair of points that lies so far apart.
void FindEnds(const std::vector<FRPosition>& points, const RevolveAxis& axis, RevolveTurn& turn) {
  for (const FRPosition& from : points) {
    for (const FRPosition& to : points) {
      const double step = axis.Turn(from, to), positive = step < 0 ? step + kFullTurn : step;
      if (std::abs(positive - turn.angle) > FR_RESABS) continue;
      turn.start = from;
      turn.end = to;
      return;
    }
  }
}

/// A ring that is open somewhere: its arcs tell the turn, or its two boundaries.
RevolveTurn TurnOfRing(const AFREntList<FRFACE>& faces, const RevolveAxis& axis) {
  RevolveTurn turn;
  std::vector<FRPosition> ends;
  for (const std::vector<MOD_EDGE>& chain : CoaxialArcs(faces, axis)) {
    double angle = 0;
    for (const MOD_EDGE& arc : chain) {
      angle += GetArcAngleAboutAxis(arc.start_pos(), arc.end_pos(), arc.mid_pos(), axis);
      ends.push_back(arc.start_pos());
      ends.push_back(arc.end_pos());
    }
    turn.angle = std::max(turn.angle, angle);
  }
  const FRRegion region(faces);
  if (region.GetOuterLoops().Count() == 2) {
    std::vector<FRPosition> extremes;
    for (const FRBoundary* loop : region.GetOuterLoops()) {
      AFREntList<FRCOEDGE> coedges;
      loop->GetBoundaryCoedges(coedges);
      const RadialExtremes own = GetRadialExtremesOfCoedges(coedges, axis);
      extremes.push_back(own.nearest);
      extremes.push_back(own.farthest);
    }
    double span = 0;
    if (GetAngularSpanAboutAxis(extremes, axis, span)) turn.angle = std::max(turn.angle, span);
    ends.insert(ends.end(), extremes.begin(), extremes.end());
  }
  FindEnds(ends, axis, turn);
  return turn;
}

int Answer(const RevolveTurn& turn, const RevolveAxis& axis, double& angle, FRPosition& start, FRPosition& end,
           FRPosition& middle) {
  angle = turn.angle;
  start = turn.start;
  end = turn.end;
  middle = turn.Middle(axis);
  return 1;
}

}  // namespace

double GetArcAngleAboutAxis(const FRPosition& start, const FRPosition& end, const FRPosition& middle,
                            const RevolveAxis& axis) {
  if (axis.Holds(start) || axis.Holds(end)) return 0;
  const double shorter = std::abs(axis.Turn(start, end));
  return axis.Radial(middle) % axis.Radial(start) > FR_RESABS ? shorter : kFullTurn - shorter;
}

/// What the widest gap between neighbours leaves.
bool GetAngularSpanAboutAxis(const std::vector<FRPosition>& points, const RevolveAxis& axis, double& angle) {
  if (points.size() < 2) return false;
  std::vector<double> turns;
  for (const FRPosition& point : points) {
    if (axis.Holds(point)) return false;
    turns.push_back(axis.Turn(points.front(), point));
  }
  std::sort(turns.begin(), turns.end());
  double gap = turns.front() + kFullTurn - turns.back();
  for (std::size_t i = 1; i < turns.size(); ++i) gap = std::max(gap, turns[i] - turns[i - 1]);
  angle = kFullTurn - gap;
  return true;
}

int InterAFRUtils::CalculateRevolveAngle(const AFREntList<FRFACE>& faces, double& angle, const FRPosition& onAxis,
                                         const FRUnitVector& axis, FRPosition& start, FRPosition& end,
                                         FRPosition& middle) {
  angle = 0;
  if (faces.Count() == 0 || axis == FRNullUnitVector) return 0;
  const RevolveAxis line{onAxis, axis};
  const RevolveTurn turn = TurnOfSurfaces(faces, line);
  return turn.angle > 0 && Answer(turn, line, angle, start, end, middle);
}

int InterAFRUtils::IsLoopPiercingAxis(const AFREntList<FRFACE>& faces, const FRPosition& onAxis,
                                      const FRUnitVector& axis, double& angle) {
  FRPosition start, end, middle;
  if (!CalculateRevolveAngle(faces, angle, onAxis, axis, start, end, middle)) return 0;
  return FRRegion(faces).GetOuterLoops().Count() != 2 || angle > kFullTurn - FR_RESABS;
}

int InterAFRUtils::ComputeRevolveAngleForNonLoopPiercingCase(const AFREntList<FRFACE>& faces, const FRPosition& onAxis,
                                                             const FRUnitVector& axis, double& angle, FRPosition& start,
                                                             FRPosition& end, FRPosition& middle) {
  angle = 0;
  if (faces.Count() == 0) return 0;
  const RevolveAxis line{onAxis, axis};
  const RevolveTurn turn = TurnOfRing(faces, line);
  if (turn.angle < FR_RESABS) return 1;  // nothing starts anywhere
  Answer(turn, line, angle, start, end, middle);
  middle = line.Flat(middle);
  return 1;
}

RevolveTurn MeasureTurn(const AFREntList<FRFACE>& faces, const RevolveAxis& axis) {
  RevolveTurn turn;
  FRPosition middle;
  if (!InterAFRUtils::IsLoopPiercingAxis(faces, axis.point, axis.direction, turn.angle)) {
    const RevolveTurn ring = TurnOfRing(faces, axis);
    if (ring.angle > FR_RESABS) return ring;
  }
  InterAFRUtils::CalculateRevolveAngle(faces, turn.angle, axis.point, axis.direction, turn.start, turn.end, middle);
  return turn;
}

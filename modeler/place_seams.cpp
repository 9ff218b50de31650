#include <algorithm>
#include <cmath>

#include "modeler/face_shape.h"

// A seam may lie anywhere along a closed direction. The best place is one where the edges
// that it meets have vertices already, so that they stay in one piece.

namespace {

constexpr int kTries = 12;          // evenly spaced places, beside those of vertices
constexpr int kVertices = 32;       // of which no more are tried
constexpr double kSmallest = 1e-7;  // of a period: shorter runs don't cross a seam
constexpr int kPiece = 1, kSliver = 100;

/// Visits the parameters at which the side passes `place` or a whole period from it.
template <class Visit>
void VisitCrossings(const FlatSide& side, int d, double place, double period, const Visit& visit) {
  const auto at = [&](double t) { return side.At(t).Coord(d + 1); };
  double a = side.stops.front(), fa = at(a);
  for (std::size_t i = 1; i < side.stops.size(); ++i) {
    const double b = side.stops[i], fb = at(b);
    const double low = std::min(fa, fb), high = std::max(fa, fb);
    for (double x = place + period * std::ceil((low - place) / period); x <= high; x += period) {
      if (high - low < kSmallest * period) break;
      double from = a, to = b, t = a + (x - fa) / (fb - fa) * (b - a);
      for (int step = 0; step < 60 && !side.IsStraight() && std::fabs(to - from) > 1e-14 * std::fabs(b - a); ++step) {
        t = (from + to) / 2;
        ((at(t) < x) == (fa < fb) ? from : to) = t;
      }
      visit(t);
    }
    a = b, fa = fb;
  }
}

bool Holds(double place, double from, double way, double period) {
  const double low = std::min(from, from + way) - kSmallest * period;
  const double offset = place - low - period * std::floor((place - low) / period);
  return offset <= std::fabs(way) + 2 * kSmallest * period;
}

int CostOf(const FlatFace& face, const EdgeShapes& edges, int d, double place) {
  const double period = face.period[d];
  int cost = 0;
  for (const FlatLoop& loop : face.loops)
    for (std::size_t i = 0; i < loop.sides.size(); ++i) {
      const FlatSide& side = loop.sides[i];
      const gp_XY start = side.Start(), end = side.End();
      const double way = end.Coord(d + 1) - start.Coord(d + 1);
      const bool runsAlong = side.IsStraight() && std::fabs(way) < kSmallest * period;
      if (runsAlong && Holds(place, start.Coord(d + 1), way, period)) cost += kSliver;
      const gp_XY step = StepBetween(face, end, loop.sides[(i + 1) % loop.sides.size()].Start());
      const double round = step.Coord(d + 1);
      if (std::fabs(round) > FR_RESANG * period && Holds(place, end.Coord(d + 1), round, period)) cost += kSliver;
      VisitCrossings(side, d, place, period, [&](double t) {
        const auto needed = edges.CostAt(side.coedge->edge, t);
        cost += needed == EdgeShapes::Cost::none ? 0 : needed == EdgeShapes::Cost::piece ? kPiece : kSliver;
      });
    }
  return cost;
}

std::vector<double> Places(const FlatFace& face, const EdgeShapes& edges, int d) {
  std::vector<double> places;
  for (const FlatLoop& loop : face.loops) {
    if (loop.turns[d] == 0) continue;
    for (const FlatSide& side : loop.sides)
      for (const double t : edges.StopsOf(side.coedge->edge))
        if (places.size() < kVertices) places.push_back(side.At(t).Coord(d + 1));
  }
  for (int i = 0; i < kTries; ++i) places.push_back(face.period[d] * (i + 0.37) / kTries);
  return places;
}

void PlaceSeam(FlatFace& face, EdgeShapes& edges, int d) {
  double best = 0;
  int least = std::numeric_limits<int>::max();
  for (const double place : Places(face, edges, d)) {
    const int cost = CostOf(face, edges, d, place);
    if (cost < least) least = cost, best = place;
    if (cost == 0) break;
  }
  face.seam[d] = best;
  for (const FlatLoop& loop : face.loops)
    for (const FlatSide& side : loop.sides)
      VisitCrossings(side, d, best, face.period[d], [&](double t) { edges.SplitAt(side.coedge->edge, t); });
}

}  // namespace

void PlaceSeams(FlatFace& face, EdgeShapes& edges) {
  for (int d : {0, 1})
    if (face.IsClosed(d)) PlaceSeam(face, edges, d);
}

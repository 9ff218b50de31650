#include <Standard_Failure.hxx>
#include <algorithm>
#include <cmath>

#include "modeler/geometry/geometry.h"
#include "modeler/transfer/face_shape.h"

// A seam may lie anywhere along a closed direction. The best place is one where the edges
// that it meets have vertices already, so that they stay in one piece.

namespace {

constexpr int kTries = 12;           // evenly spaced places, beside those of vertices
constexpr int kVertices = 32;        // of which no more are tried
constexpr double kSmallest = 1e-7;   // of a period: shorter runs don't cross a seam
constexpr double kRounding = 1e-13;  // of a period: otherwise a circle might neither start nor end at a seam there
constexpr int kBad = 1000;
constexpr double kFarthest = 1e6;  // periods: only the curves of a damaged file get there

/// Visits the parameters at which the side passes `place` or a whole period from it. One
/// that starts there counts, one that ends there doesn't, so that a vertex counts once.
template <class Visit>
void VisitCrossings(const FlatSide& side, int d, double place, double period, const Visit& visit) {
  const auto at = [&](double t) { return side.At(t).Coord(d + 1); };
  const double play = kRounding * period;
  double a = side.stops.front(), fa = at(a);
  for (std::size_t i = 1; i < side.stops.size(); ++i) {
    const double b = side.stops[i], fb = at(b);
    const double low = std::min(fa, fb), high = std::max(fa, fb);
    if (!(std::max(-low, high) < kFarthest * period)) throw Standard_Failure("an edge leaves its face");
    for (double x = place + period * std::ceil((low - play - place) / period); x <= high + play; x += period) {
      if (std::fabs(x - fb) <= play || high - low < kSmallest * period) continue;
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

/// Which way the side sets out or arrives: up, down or along the seam.
int Trend(const FlatSide& side, int d, bool atStart, double period) {
  const std::size_t last = side.stops.size() - 1;
  const double way =
      side.At(side.stops[atStart ? 1 : last]).Coord(d + 1) - side.At(side.stops[atStart ? 0 : last - 1]).Coord(d + 1);
  return std::fabs(way) < kSmallest * period ? 0 : way > 0 ? 1 : -1;
}

/// The side runs nearly along the seam where it ends or starts, so that the two would touch.
bool RunsAlongSeam(const FlatFace& face, const FlatSide& side, double t, int d) {
  constexpr double kSteep = 0.2;  // of the way along the seam
  gp_Pnt2d uv;
  gp_Vec2d pace;
  side.curve->D1(t, uv, pace);
  gp_Pnt point;
  gp_Vec along[2];
  face.surface->D1(uv.X(), uv.Y(), point, along[0], along[1]);
  const double across = std::fabs(pace.XY().Coord(d + 1)) * along[d].Magnitude();
  return across < kSteep * std::fabs(pace.XY().Coord(2 - d)) * along[1 - d].Magnitude();
}

/// A loop beside the seam comes so close that the two can't be told apart everywhere.
bool ComesClose(const FlatLoop& loop, int d, double place, double period) {
  constexpr double kClose = 1e-3;  // of a period
  for (const FlatSide& side : loop.sides)
    for (const double t : side.stops)
      if (std::fabs(std::remainder(side.At(t).Coord(d + 1) - place, period)) < kClose * period) return true;
  return false;
}

/// Two loops pass the seam in one point, so that it would have no length there.
bool Coincide(std::vector<double>& heights, double period) {
  std::sort(heights.begin(), heights.end());
  for (std::size_t i = 1; i < heights.size(); ++i)
    if (heights[i] - heights[i - 1] < FR_RESANG) return true;
  return period && heights.size() > 1 && heights.front() + period - heights.back() < FR_RESANG;
}

/// The seam must not touch a corner, run along one of its sides or meet a pole there.
int CostAtCorner(const FlatFace& face, const FlatSide& side, const FlatSide& next, int d, double place) {
  const double period = face.period[d], end = side.End().Coord(d + 1);
  const double round = StepBetween(face, side, next).Coord(d + 1);
  const int arrives = Trend(side, d, false, period), leaves = Trend(next, d, true, period);
  const bool isTouched = Holds(place, end, 0, period) &&
                         (arrives != leaves || arrives == 0 || RunsAlongSeam(face, side, side.stops.back(), d) ||
                          RunsAlongSeam(face, next, next.stops.front(), d));
  const bool isPole = std::fabs(round) > FR_RESANG * period && Holds(place, end, round, period);
  return kBad * (isTouched + isPole);
}

/// What it takes to have the seam here: crossings beyond those that a closed face needs,
/// and new vertices.
int CostOf(const FlatFace& face, const EdgeShapes& edges, int d, double place) {
  const double period = face.period[d];
  int cost = 0;
  std::vector<double> heights;
  for (const FlatLoop& loop : face.loops) {
    cost -= std::abs(loop.turns[d]);
    const std::size_t before = heights.size();
    for (std::size_t i = 0; i < loop.sides.size(); ++i) {
      const FlatSide& side = loop.sides[i];
      cost += CostAtCorner(face, side, loop.sides[(i + 1) % loop.sides.size()], d, place);
      VisitCrossings(side, d, place, period, [&](double t) {
        const auto needed = edges.CostAt(side.coedge->edge, t);
        cost += needed == EdgeShapes::Cost::none ? 1 : needed == EdgeShapes::Cost::piece ? 2 : kBad;
        heights.push_back(IntoPeriod(side.At(t).Coord(2 - d), 0, face.period[1 - d]));
      });
    }
    if (heights.size() == before && ComesClose(loop, d, place, period)) cost += kBad;
  }
  return Coincide(heights, face.period[1 - d]) ? cost + kBad : cost;
}

/// Where the face touches others along a line, both its sides there are banks of the seam.
std::vector<double> Places(const FlatFace& face, const EdgeShapes& edges, int d, Seams seams) {
  std::vector<double> places;
  for (const FlatLoop& loop : face.loops)
    for (const FlatSide& side : loop.sides)
      if (const auto slit = side.SlitAlong(d)) places.push_back(*slit);
  if (!places.empty()) return places;
  for (const FlatLoop& loop : face.loops) {
    if (loop.turns[d] == 0 || seams == Seams::elsewhere) continue;
    for (const FlatSide& side : loop.sides)
      for (const double t : edges.StopsOf(side.coedge->edge))
        if (places.size() < kVertices) places.push_back(side.At(t).Coord(d + 1));
  }
  for (int i = 0; i < kTries; ++i) places.push_back(face.period[d] * (i + 0.37) / kTries);
  return places;
}

/// Midway from each vertex around to the next. A thread winds about its cylinder nearly twice or more: only a seam
/// between its ends crosses it once, and each further crossing may cut the face in two.
std::vector<double> PlacesBetweenVertices(const FlatFace& face, int d) {
  const double period = face.period[d];
  std::vector<double> vertices, places;
  for (const FlatLoop& loop : face.loops)
    for (const FlatSide& side : loop.sides) vertices.push_back(IntoPeriod(side.End().Coord(d + 1), 0, period));
  if (vertices.empty() || vertices.size() > kVertices) return {};
  std::sort(vertices.begin(), vertices.end());
  vertices.push_back(vertices.front() + period);
  for (std::size_t i = 1; i < vertices.size(); ++i)
    if (vertices[i] - vertices[i - 1] > kSmallest * period) places.push_back((vertices[i - 1] + vertices[i]) / 2);
  return places;
}

/// Volumes of shapes lose digits as parameters move away from where they start.
double NearStart(const FlatFace& face, int d, double place) {
  const FRParBox whole = NaturalSurface(face.surface).window;
  const double start = (d == 0 ? whole.u_range() : whole.v_range()).low();
  return IntoPeriod(place, start - face.period[d] / 2, face.period[d]);
}

void PlaceSeam(FlatFace& face, EdgeShapes& edges, int d, Seams seams) {
  constexpr int kMany = 4;
  double best = 0;
  int least = std::numeric_limits<int>::max();
  const auto tryAll = [&](const std::vector<double>& places) {
    for (const double place : places) {
      const int cost = CostOf(face, edges, d, place);
      if (cost < least) least = cost, best = place;
      if (cost <= 0) break;
    }
  };
  tryAll(Places(face, edges, d, seams));
  if (least > kMany) tryAll(PlacesBetweenVertices(face, d));
  best = NearStart(face, d, best);
  face.seam[d] = best;
  for (const FlatLoop& loop : face.loops)
    for (const FlatSide& side : loop.sides)
      VisitCrossings(side, d, best, face.period[d], [&](double t) { edges.SplitAt(side.coedge->edge, t); });
}

}  // namespace

void PlaceSeams(FlatFace& face, EdgeShapes& edges, Seams seams) {
  for (int d : {0, 1})
    if (face.IsClosed(d)) PlaceSeam(face, edges, d, seams);
}

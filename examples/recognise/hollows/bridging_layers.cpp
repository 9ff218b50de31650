#include <algorithm>

#include "../print.h"

// A printer can't begin a ring in the air. Where a bore comes out in the ceiling of a nut's seat, the first layers
// bridge this across, each one narrower and the other way round, until the ring has something to rest on. They go with
// the seat, but nobody counts them among its faces.

namespace {

/// Where the bore was: nothing lies below.
MOD_FACE BottomOf(const Faces& seat) {
  for (const MOD_FACE face : seat) {
    const std::vector<MOD_COEDGE> border = OuterEdges(face);
    if (face.is_planar() && AllOf(border, IsHollowCorner)) return face;
  }
  return {};
}

struct Span {
  double low, high;
};

Span SpanOf(const MOD_FACE& face, const FRUnitVector& way) {
  Span span{1e100, -1e100};
  for (const FRPosition& point : PointsAround(face)) {
    const double height = (point - FRPosition()) % way;
    span = {std::min(span.low, height), std::max(span.high, height)};
  }
  return span;
}

/// The highest first.
std::vector<double> FloorsOf(const Faces& seat, const FRUnitVector& up) {
  std::vector<double> floors;
  for (const MOD_FACE face : seat)
    if (LooksTo(up, face)) floors.push_back(SpanOf(face, up).high);
  std::sort(floors.rbegin(), floors.rend());
  const auto same = [](double a, double b) { return a - b < FR_RESABS; };
  floors.erase(std::unique(floors.begin(), floors.end(), same), floors.end());
  return floors;
}

}  // namespace

Faces BridgingLayersIn(const Faces& seat) {
  constexpr double kThick = 0.5;  // of the seat's own depth
  const MOD_FACE bottom = BottomOf(seat);
  if (bottom.isNULL()) return {};
  const FRUnitVector up = bottom.planar_normal();
  const std::vector<double> floors = FloorsOf(seat, up);
  double mouth = floors[0];
  for (const FRFACE& face : seat) mouth = std::max(mouth, SpanOf(face, up).high);
  if (floors.size() != 3 || floors[0] - floors[2] > kThick * (mouth - floors[0])) return {};
  Faces layers;
  for (const FRFACE& face : seat) {
    const Span span = SpanOf(face, up);
    if (span.high < floors[0] + FR_RESABS && span.low < floors[0] - FR_RESABS) layers.Append(face);
  }
  return layers;
}

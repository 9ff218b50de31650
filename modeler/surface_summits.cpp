#include "modeler/surface_summits.h"

#include <Geom_BSplineSurface.hxx>

#include "modeler/occt_values.h"

namespace {

constexpr int kMostLines = 60;
constexpr int kSteps = 50;
constexpr double kCell = 0.1;      // of the extent: how far a step without Newton goes at most
constexpr double kHigher = 1e-10;  // less is rounding

/// Between two knots a polynomial bends at most as often as its degree says.
std::vector<double> GridLines(const TColStd_Array1OfReal* knots, int degree, const FRInterval& range) {
  std::vector<double> stops{range.low()};
  if (knots)
    for (double knot : *knots)
      if (knot > stops.back() && knot < range.high()) stops.push_back(knot);
  const int spans = static_cast<int>(stops.size());
  const int parts = std::max({1, std::min(2 * degree, kMostLines / spans), 8 / spans});
  stops.push_back(range.high());
  std::vector<double> lines;
  for (int span = 0; span < spans; ++span)
    for (int i = 0; i < parts; ++i) lines.push_back(stops[span] + (stops[span + 1] - stops[span]) * i / parts);
  lines.push_back(range.high());
  return lines;
}

/// Newton's way uphill; where the surface bends the wrong way for it, along the slope.
class Climb {
 public:
  Climb(const Geom_Surface& geom, const gp_Vec& direction, const FaceRegion& region)
      : geom_(geom), direction_(direction), region_(region) {}

  /// False when the way leads out of the range.
  bool From(double uv[2]) const {
    for (int i = 0; i < kSteps; ++i) {
      gp_Pnt point;
      gp_Vec du, dv, duu, dvv, duv;
      geom_.D2(uv[0], uv[1], point, du, dv, duu, dvv, duv);
      const double slope[] = {du.Dot(direction_), dv.Dot(direction_)};
      const double a = duu.Dot(direction_), b = duv.Dot(direction_), c = dvv.Dot(direction_);
      const double determinant = a * c - b * b;
      double step[2];
      if (a < 0 && determinant > 0) {
        step[0] = (b * slope[1] - c * slope[0]) / determinant;
        step[1] = (b * slope[0] - a * slope[1]) / determinant;
      } else {
        const double cell[] = {region_.Extent(0).length() * kCell, region_.Extent(1).length() * kCell};
        const double steepest = std::max({std::fabs(slope[0]) * cell[0], std::fabs(slope[1]) * cell[1], 1e-30});
        for (int d : {0, 1}) step[d] = slope[d] * cell[d] * cell[d] / steepest;
      }
      if (std::fabs(slope[0] * step[0]) + std::fabs(slope[1] * step[1]) < 1e-14) return true;
      if (!Go(uv, step)) return false;
    }
    return true;
  }

 private:
  double Height(double u, double v) const { return gp_Vec(geom_.Value(u, v).XYZ()).Dot(direction_); }

  /// As far along the step as it goes up.
  bool Go(double uv[2], const double step[2]) const {
    const double height = Height(uv[0], uv[1]);
    for (double part = 1; part > 1e-6; part /= 2) {
      const double next[] = {uv[0] + part * step[0], uv[1] + part * step[1]};
      if (!Holds(next)) continue;
      if (Height(next[0], next[1]) < height) continue;
      uv[0] = next[0], uv[1] = next[1];
      return true;
    }
    return false;
  }
  bool Holds(const double uv[2]) const {
    for (int d : {0, 1}) {
      const FRInterval& extent = region_.Extent(d);
      if (!region_.IsWhole(d) && (uv[d] < extent.low() || uv[d] > extent.high())) return false;
    }
    return true;
  }

  const Geom_Surface& geom_;
  const gp_Vec direction_;
  const FaceRegion& region_;
};

}  // namespace

std::vector<FRParPosition> Summits(const MDLSurface& surface, const FaceRegion& region, const FRUnitVector& direction) {
  const auto spline = Handle(Geom_BSplineSurface)::DownCast(surface.geom);
  const std::vector<double> us =
      GridLines(spline ? &spline->UKnots() : nullptr, spline ? spline->UDegree() : 8, region.Extent(0));
  const std::vector<double> vs =
      GridLines(spline ? &spline->VKnots() : nullptr, spline ? spline->VDegree() : 8, region.Extent(1));
  const gp_Vec along = ToVec(direction);
  const int nu = static_cast<int>(us.size()), nv = static_cast<int>(vs.size());
  std::vector<double> height;
  for (double u : us)
    for (double v : vs) height.push_back(gp_Vec(surface.geom->Value(u, v).XYZ()).Dot(along));

  // Of a level stretch the first point counts.
  const auto isHighest = [&](int i, int j) {
    const int self = i * nv + j;
    for (int k = std::max(i - 1, 0); k <= std::min(i + 1, nu - 1); ++k)
      for (int l = std::max(j - 1, 0); l <= std::min(j + 1, nv - 1); ++l) {
        const int other = k * nv + l;
        if (height[other] > height[self] + (other < self ? -kHigher : kHigher) && other != self) return false;
      }
    return true;
  };
  const Climb climb(*surface.geom, along, region);
  std::vector<FRParPosition> summits;
  for (int i = 0; i < nu; ++i)
    for (int j = 0; j < nv; ++j) {
      double uv[] = {us[i], vs[j]};
      if (isHighest(i, j) && climb.From(uv)) summits.emplace_back(uv[0], uv[1]);
    }
  return summits;
}

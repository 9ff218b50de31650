#include "modeler/boundary/surface_summits.h"

#include <Geom_BSplineCurve.hxx>
#include <Geom_BSplineSurface.hxx>
#include <Geom_SweptSurface.hxx>

#include "modeler/geometry/geometry.h"
#include "modeler/records/occt_values.h"

namespace {

constexpr int kFewLines = 16, kMostLines = 60;
constexpr int kSteps = 50;
constexpr double kCell = 0.1;      // of the extent: how far a step without Newton goes at most
constexpr double kHigher = 1e-10;  // less is rounding

std::vector<double> Knots(const Handle(Geom_Surface) & geom, int direction) {
  if (const auto spline = Handle(Geom_BSplineSurface)::DownCast(geom)) {
    const TColStd_Array1OfReal& knots = direction == 0 ? spline->UKnots() : spline->VKnots();
    return {knots.begin(), knots.end()};
  }
  const auto swept = Handle(Geom_SweptSurface)::DownCast(geom);
  const auto moved = swept ? Handle(Geom_BSplineCurve)::DownCast(swept->BasisCurve()) : nullptr;
  if (!moved) return {};
  return {moved->Knots().begin(), moved->Knots().end()};
}

/// Values between `low` and `high` where a surface's pieces meet, ends included.
std::vector<double> PiecesOf(const Handle(Geom_Surface) & geom, int direction, double low, double high) {
  constexpr int kLeast = 4;  // so that one piece bends little
  const double period = direction == 0 ? PeriodU(geom) : PeriodV(geom);
  std::vector<double> stops{low, high};
  for (int i = 1; i < kLeast; ++i) stops.push_back(low + (high - low) * i / kLeast);
  for (const double knot : Knots(geom, direction)) {
    double at = period ? IntoPeriod(knot, low, period) : knot;
    do {
      if (at > low && at < high) stops.push_back(at);
      at += period;
    } while (period && at < high);
  }
  std::sort(stops.begin(), stops.end());
  return stops;
}

/// Each piece of a spline may bulge by itself.
std::vector<double> GridLines(const MDLSurface& surface, int direction, const FRInterval& range) {
  const std::vector<double> stops = PiecesOf(surface.geom, direction, range.low(), range.high());
  const int pieces = static_cast<int>(stops.size()) - 1;
  const int parts = std::max(1, std::min(std::max(2, kFewLines / pieces), kMostLines / pieces));
  std::vector<double> lines;
  for (int i = 0; i < pieces; ++i)
    for (int j = 0; j < parts; ++j) lines.push_back(stops[i] + (stops[i + 1] - stops[i]) * j / parts);
  lines.push_back(range.high());
  return lines;
}

/// Newton's way uphill; where the surface bends the wrong way for it, along the slope.
class Climb {
 public:
  Climb(const Geom_Surface& geom, const gp_Vec& direction, const FaceRegion& region)
      : m_geom(geom), m_direction(direction), m_region(region) {}

  /// False when the way leads out of the range.
  bool From(double uv[2]) const {
    for (int i = 0; i < kSteps; ++i) {
      gp_Pnt point;
      gp_Vec du, dv, duu, dvv, duv;
      m_geom.D2(uv[0], uv[1], point, du, dv, duu, dvv, duv);
      const double slope[] = {du.Dot(m_direction), dv.Dot(m_direction)};
      const double a = duu.Dot(m_direction), b = duv.Dot(m_direction), c = dvv.Dot(m_direction);
      const double determinant = a * c - b * b;
      double step[2];
      if (a < 0 && determinant > 0) {
        step[0] = (b * slope[1] - c * slope[0]) / determinant;
        step[1] = (b * slope[0] - a * slope[1]) / determinant;
      } else {
        const double cell[] = {m_region.Extent(0).length() * kCell, m_region.Extent(1).length() * kCell};
        const double steepest = std::max({std::fabs(slope[0]) * cell[0], std::fabs(slope[1]) * cell[1], 1e-30});
        for (int d : {0, 1}) step[d] = slope[d] * cell[d] * cell[d] / steepest;
      }
      if (std::fabs(slope[0] * step[0]) + std::fabs(slope[1] * step[1]) < 1e-14) return true;
      if (!Go(uv, step)) return false;
    }
    return true;
  }

 private:
  double Height(double u, double v) const { return gp_Vec(m_geom.Value(u, v).XYZ()).Dot(m_direction); }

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
      const FRInterval& extent = m_region.Extent(d);
      if (!m_region.IsWhole(d) && (uv[d] < extent.low() || uv[d] > extent.high())) return false;
    }
    return true;
  }

  const Geom_Surface& m_geom;
  const gp_Vec m_direction;
  const FaceRegion& m_region;
};

}  // namespace

SummitSearch::SummitSearch(const MDLSurface& surface, const FaceRegion& region)
    : m_surface(surface),
      m_region(region),
      m_u(GridLines(surface, 0, region.Extent(0))),
      m_v(GridLines(surface, 1, region.Extent(1))) {
  for (const double u : m_u)
    for (const double v : m_v) m_grid.push_back(FromOcct(surface.geom->Value(u, v)));
}

std::vector<FRParPosition> SummitSearch::Along(const FRUnitVector& direction) const {
  const int nu = static_cast<int>(m_u.size()), nv = static_cast<int>(m_v.size());
  std::vector<double> height;
  for (const FRPosition& p : m_grid) height.push_back((p - FRPosition()) % direction);

  // Every point of a level stretch counts: along a straight edge a bulge may start anywhere.
  const auto isHighest = [&](int i, int j) {
    for (int k = std::max(i - 1, 0); k <= std::min(i + 1, nu - 1); ++k)
      for (int l = std::max(j - 1, 0); l <= std::min(j + 1, nv - 1); ++l)
        if (height[k * nv + l] > height[i * nv + j] + kHigher) return false;
    return true;
  };
  const Climb climb(*m_surface.geom, ToVec(direction), m_region);
  std::vector<FRParPosition> summits;
  for (int i = 0; i < nu; ++i)
    for (int j = 0; j < nv; ++j) {
      double uv[] = {m_u[i], m_v[j]};
      if (isHighest(i, j) && climb.From(uv)) summits.emplace_back(uv[0], uv[1]);
    }
  return summits;
}

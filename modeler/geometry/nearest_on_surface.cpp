#include <ElSLib.hxx>
#include <GeomAPI_ProjectPointOnSurf.hxx>
#include <Geom_BSplineSurface.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Plane.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_SurfaceOfLinearExtrusion.hxx>
#include <Geom_SurfaceOfRevolution.hxx>
#include <Geom_SweptSurface.hxx>
#include <Geom_ToroidalSurface.hxx>
#include <Geom_TrimmedCurve.hxx>
#include <Precision.hxx>
#include <algorithm>
#include <memory>
#include <utility>

#include "modeler/geometry/geometry.h"
#include "modeler/geometry/nearest_on_curve.h"
#include "modeler/geometry/nearest_parameters.h"
#include "modeler/geometry/quick_surface.h"
#include "modeler/records/occt_values.h"

// The surface point nearest to a given one: closed forms for elementary surfaces, a search
// along the moved curve for swept and revolved ones, a search on a grid for the others.

namespace {

using Geometry = Handle(Geom_Surface);

/// One direction of a surface's parameters: closed ones run on, others stop.
struct Run {
  double low, high;
  bool closed;

  double Clamp(double t) const { return closed ? t : std::clamp(t, low, high); }
  bool StopsAt(double t, double slope) const { return !closed && (slope > 0 ? t <= low : t >= high); }
};

struct GridPoint {
  gp_Pnt point;
  double reach;  // to the farthest of its neighbours
  bool isPole;   // lies on one of them: from there no way leads round the pole
};

/// The grid points of one u. The box round them tells when none needs to be looked at.
struct GridRow {
  GridRow(const GridPoint* points, int count) : low(points->point.XYZ()), high(low) {
    for (const GridPoint* at = points; at != points + count; ++at) {
      reach = std::max(reach, at->reach);
      for (int d = 1; d <= 3; ++d) {
        low.SetCoord(d, std::min(low.Coord(d), at->point.Coord(d)));
        high.SetCoord(d, std::max(high.Coord(d), at->point.Coord(d)));
      }
    }
  }

  /// Squared. No point of the row is nearer, not even by rounding.
  double LeastDistance(const gp_Pnt& p) const {
    constexpr double kRounding = 1 - 1e-12;
    double sum = 0;
    for (int d = 1; d <= 3; ++d) {
      const double off = std::max({low.Coord(d) - p.Coord(d), p.Coord(d) - high.Coord(d), 0.});
      sum += off * off;
    }
    return kRounding * sum;
  }

  gp_XYZ low, high;
  double reach = 0;  // the farthest of its points'
};

}  // namespace

/// What the search on a surface without a closed form knows beforehand.
struct SurfaceSamples {
  explicit SurfaceSamples(const Geometry& geom) : surface(Quick(geom)) {
    const FRParBox whole = NaturalSurface(geom).window;
    runU = {whole.u_range().low(), whole.u_range().high(), PeriodU(geom) > 0};
    runV = {whole.v_range().low(), whole.v_range().high(), PeriodV(geom) > 0};
  }

  Geometry surface;
  Run runU, runV;
  CurveState moved;               // of a swept or revolved surface
  std::vector<double> u, v;       // the grid of others
  std::vector<GridPoint> points;  // v runs fastest
  std::vector<GridRow> rows;
};

namespace {

/// On the half of the cone that counts: a point behind the apex is nearest to the apex.
void OnCone(const gp_Cone& cone, const gp_Pnt& p, double& u, double& v) {
  const gp_Ax3& frame = cone.Position();
  const gp_Vec out(frame.Location(), p);
  const double x = out.Dot(gp_Vec(frame.XDirection())), y = out.Dot(gp_Vec(frame.YDirection()));
  const double height = out.Dot(gp_Vec(frame.Direction()));
  const double sine = std::sin(cone.SemiAngle()), apex = -cone.RefRadius() / sine;
  u = std::atan2(y, x);
  v = (std::hypot(x, y) - cone.RefRadius()) * sine + height * std::cos(cone.SemiAngle());
  v = sine > 0 ? std::max(v, apex) : std::min(v, apex);
}

bool OnElementary(const Geometry& geom, const gp_Pnt& p, double& u, double& v) {
  const Handle(Standard_Type)& type = geom->DynamicType();
  if (type == STANDARD_TYPE(Geom_Plane)) {
    ElSLib::Parameters(static_cast<const Geom_Plane&>(*geom).Pln(), p, u, v);
  } else if (type == STANDARD_TYPE(Geom_CylindricalSurface)) {
    ElSLib::Parameters(static_cast<const Geom_CylindricalSurface&>(*geom).Cylinder(), p, u, v);
  } else if (type == STANDARD_TYPE(Geom_ConicalSurface)) {
    OnCone(static_cast<const Geom_ConicalSurface&>(*geom).Cone(), p, u, v);
  } else if (type == STANDARD_TYPE(Geom_SphericalSurface)) {
    ElSLib::Parameters(static_cast<const Geom_SphericalSurface&>(*geom).Sphere(), p, u, v);
  } else if (type == STANDARD_TYPE(Geom_ToroidalSurface)) {
    ElSLib::Parameters(static_cast<const Geom_ToroidalSurface&>(*geom).Torus(), p, u, v);
  } else {
    return false;
  }
  return true;
}

const CurveState& MovedCurve(const SurfaceState& surface, const Handle(Geom_Curve) & curve) {
  if (!surface.samples) {
    auto made = std::make_shared<SurfaceSamples>(surface.geom);
    made->moved = NaturalCurve(curve);
    if (curve->IsKind(STANDARD_TYPE(Geom_TrimmedCurve)))  // beyond its ends is another surface
      made->moved.low = curve->FirstParameter(), made->moved.high = curve->LastParameter();
    surface.samples = made;
  }
  return surface.samples->moved;
}

/// Seen along the sweep the surface is its curve.
void OnExtrusion(const SurfaceState& surface, const Geom_SurfaceOfLinearExtrusion& sweep, const gp_Pnt& p, double& u,
                 double& v) {
  const CurveState& curve = MovedCurve(surface, sweep.BasisCurve());
  const gp_XYZ along = sweep.Direction().XYZ();
  const auto flat = [&](const gp_XYZ& a) { return a - along * a.Dot(along); };
  u = NearestOn(curve.geom, SamplesOf(curve), curve.low, curve.high, flat(p.XYZ()),
                [&](const gp_Pnt& point, const gp_Vec& tangent) {
                  return CurvePoint{flat(point.XYZ()), flat(tangent.XYZ())};
                });
  v = gp_Vec(curve.geom->Value(u), p).Dot(gp_Vec(sweep.Direction()));
}

/// Turned about the axis into one half-plane the surface is its meridian.
void OnRevolution(const SurfaceState& surface, const Geom_SurfaceOfRevolution& turned, const gp_Pnt& p, double& u,
                  double& v) {
  const CurveState& curve = MovedCurve(surface, turned.BasisCurve());
  const gp_Ax1 axis = turned.Axis();
  const gp_XYZ along = axis.Direction().XYZ();
  const auto outwards = [&](const gp_Pnt& point) {
    const gp_XYZ out = point.XYZ() - axis.Location().XYZ();
    return out - along * out.Dot(along);
  };
  const auto folded = [&](const gp_Pnt& point) {
    return gp_XYZ(outwards(point).Modulus(), (point.XYZ() - axis.Location().XYZ()).Dot(along), 0);
  };
  v = NearestOn(curve.geom, SamplesOf(curve), curve.low, curve.high, folded(p),
                [&](const gp_Pnt& point, const gp_Vec& tangent) {
                  const gp_XYZ out = outwards(point);
                  const double radius = out.Modulus();
                  const double widening = radius > 0 ? out.Dot(tangent.XYZ()) / radius : 0;
                  return CurvePoint{folded(point), gp_XYZ(widening, along.Dot(tangent.XYZ()), 0)};
                });
  const gp_XYZ from = outwards(curve.geom->Value(v)), to = outwards(p);
  u = std::atan2(along.Dot(from.Crossed(to)), from.Dot(to));
}

/// Between two knots a polynomial bends at most as often as its degree says.
std::vector<double> GridLines(const TColStd_Array1OfReal* knots, int degree, const FRInterval& range) {
  constexpr int kMost = 60;
  std::vector<double> lines;
  const int spans = knots ? knots->Length() - 1 : 1;
  const int parts = std::max(std::min(2 * degree, kMost / spans), spans < 4 ? 4 : 1);
  for (int span = 0; span < spans; ++span) {
    const double low = knots ? knots->Value(knots->Lower() + span) : range.low();
    const double high = knots ? knots->Value(knots->Lower() + span + 1) : range.high();
    for (int i = 0; i < parts; ++i) lines.push_back(low + (high - low) * i / parts);
  }
  lines.push_back(range.high());
  return lines;
}

/// Compares a point of the grid with its neighbours, over one step each way.
void Survey(std::vector<GridPoint>& points, int nu, int nv, int i, int j) {
  GridPoint& own = points[i * nv + j];
  for (int k = std::max(i - 1, 0); k <= std::min(i + 1, nu - 1); ++k)
    for (int l = std::max(j - 1, 0); l <= std::min(j + 1, nv - 1); ++l) {
      const double step = points[k * nv + l].point.Distance(own.point);
      own.reach = std::max(own.reach, step);
      own.isPole |= (k != i || l != j) && step < FR_RESABS;
    }
}

const SurfaceSamples& GridOf(const SurfaceState& surface) {
  if (surface.samples) return *surface.samples;
  auto grid = std::make_shared<SurfaceSamples>(surface.geom);
  const FRInterval rangeU(grid->runU.low, grid->runU.high), rangeV(grid->runV.low, grid->runV.high);
  const auto spline = Handle(Geom_BSplineSurface)::DownCast(surface.geom);
  grid->u = spline ? GridLines(&spline->UKnots(), spline->UDegree(), rangeU) : GridLines(nullptr, 8, rangeU);
  grid->v = spline ? GridLines(&spline->VKnots(), spline->VDegree(), rangeV) : GridLines(nullptr, 8, rangeV);
  for (double u : grid->u)
    for (double v : grid->v) grid->points.push_back({grid->surface->Value(u, v), 0, false});
  const int nu = static_cast<int>(grid->u.size()), nv = static_cast<int>(grid->v.size());
  for (int i = 0; i < nu; ++i)
    for (int j = 0; j < nv; ++j) Survey(grid->points, nu, nv, i, j);
  for (int i = 0; i < nu; ++i) grid->rows.emplace_back(&grid->points[i * nv], nv);
  surface.samples = grid;
  return *grid;
}

struct Foot {
  double u, v, distance;
};

/// Newton's way downhill from a grid point. Where the surface bends too much for it, the
/// second derivatives are left out; at a border only the way along it counts.
Foot Descend(const SurfaceSamples& known, const gp_Pnt& p, double u, double v) {
  const Geom_Surface& geom = *known.surface;
  const Run &runU = known.runU, &runV = known.runV;
  Foot at{u, v, p.Distance(geom.Value(u, v))};
  for (int i = 0; i < 50; ++i) {
    gp_Pnt point;
    gp_Vec du, dv, duu, dvv, duv;
    geom.D2(at.u, at.v, point, du, dv, duu, dvv, duv);
    const gp_Vec gap(p, point);
    double slopeU = gap.Dot(du), slopeV = gap.Dot(dv);
    double a = du.Dot(du) + gap.Dot(duu), b = du.Dot(dv) + gap.Dot(duv), c = dv.Dot(dv) + gap.Dot(dvv);
    if (a <= 0 || c <= 0 || b * b >= 0.99 * a * c) a = du.Dot(du), b = du.Dot(dv), c = dv.Dot(dv);
    if (runU.StopsAt(at.u, slopeU)) slopeU = b = 0;
    if (runV.StopsAt(at.v, slopeV)) slopeV = b = 0;
    const double determinant = std::max(a * c - b * b, std::numeric_limits<double>::min());

    Foot next;
    for (double part = 1; part > 1e-4; part /= 2) {
      next.u = runU.Clamp(at.u + part * (b * slopeV - c * slopeU) / determinant);
      next.v = runV.Clamp(at.v + part * (b * slopeU - a * slopeV) / determinant);
      next.distance = p.Distance(geom.Value(next.u, next.v));
      if (next.distance <= at.distance) break;
    }
    if (!(next.distance <= at.distance)) break;
    const double moved = ((next.u - at.u) * du + (next.v - at.v) * dv).Magnitude();
    at = next;
    if (moved < 1e-11) break;
  }
  return at;
}

/// The grid points from which ways lead down to all places where the surface is as near as `limit`: none of their
/// neighbours undercuts them, and the farthest of these is a step towards such a place.
class Valleys {
 public:
  Valleys(const SurfaceSamples& grid, const gp_Pnt& p)
      : m_grid(grid),
        m_point(p),
        m_width(static_cast<int>(grid.v.size())),
        m_distances(new double[grid.points.size()]),
        m_isKnown(grid.rows.size()) {
    for (const GridRow& row : grid.rows) m_least.push_back(row.LeastDistance(p));
  }

  int Nearest() const {
    const auto first = std::min_element(m_least.begin(), m_least.end()) - m_least.begin();
    const double* const near = RowAt(static_cast<int>(first));
    double least = *std::min_element(near, near + m_width);
    int nearest = -1;
    for (int i = 0; i < Height(); ++i) {
      if (m_least[i] > least) continue;
      const double *const row = RowAt(i), *const best = std::min_element(row, row + m_width);
      if (*best < least || (*best == least && nearest < 0)) least = *best, nearest = PlaceOf(i, best - row);
    }
    return nearest;
  }
  Foot DescendFrom(int at) const { return Descend(m_grid, m_point, m_grid.u[at / m_width], m_grid.v[at % m_width]); }
  template <class Visit>
  void VisitWithin(double limit, const Visit& visit) const {
    const auto isWithin = [limit](double distance, double reach) {
      return distance <= (limit + reach) * (limit + reach);
    };
    for (int i = 0; i < Height(); ++i) {
      if (!isWithin(m_least[i], m_grid.rows[i].reach)) continue;
      const double* const row = RowAt(i);
      for (int j = 0; j < m_width; ++j)
        if (const int at = PlaceOf(i, j); isWithin(row[j], m_grid.points[at].reach) && !IsUndercut(i, j)) visit(at);
    }
  }

 private:
  int Height() const { return static_cast<int>(m_least.size()); }
  int PlaceOf(int i, std::ptrdiff_t j) const { return i * m_width + static_cast<int>(j); }

  /// The squared distances of the points in it.
  const double* RowAt(int i) const {
    double* const row = &m_distances[i * m_width];
    if (m_isKnown[i]) return row;
    m_isKnown[i] = true;
    const GridPoint* const points = &m_grid.points[i * m_width];
    std::transform(points, points + m_width, row,
                   [&](const GridPoint& at) { return at.isPole ? HUGE_VAL : m_point.SquareDistance(at.point); });
    return row;
  }

  bool IsUndercut(int i, int j) const {
    constexpr double kRounding = 1e-14;  // of equals, as at a pole, the first one counts
    const double own = RowAt(i)[j];
    for (int k = std::max(i - 1, 0); k <= std::min(i + 1, Height() - 1); ++k)
      for (int l = std::max(j - 1, 0); l <= std::min(j + 1, m_width - 1); ++l) {
        const int before = PlaceOf(k, l) - PlaceOf(i, j);
        const double play = (before < 0 ? kRounding : -kRounding) * (1 + own);
        if (before != 0 && RowAt(k)[l] < own + play) return true;
      }
    return false;
  }

  const SurfaceSamples& m_grid;
  const gp_Pnt m_point;
  const int m_width;
  std::vector<double> m_least;  // squared, of each row
  const std::unique_ptr<double[]> m_distances;
  mutable std::vector<char> m_isKnown;  // which rows of these
};

Foot OnGrid(const SurfaceState& surface, const gp_Pnt& p) {
  const Valleys valleys(GridOf(surface), p);
  const int nearest = valleys.Nearest();
  const Foot first = valleys.DescendFrom(nearest);
  Foot best{0, 0, Precision::Infinite()};
  valleys.VisitWithin(first.distance, [&](int at) {
    const Foot foot = at == nearest ? first : valleys.DescendFrom(at);
    if (foot.distance < best.distance - 1e-10) best = foot;
  });
  return best.distance < Precision::Infinite() ? best : first;
}

/// Mean distance of a row's neighbours.
template <class PointAt>
double MeanStep(std::size_t count, const PointAt& pointAt) {
  double length = 0;
  for (std::size_t i = 1; i < count; ++i) length += pointAt(i).Distance(pointAt(i - 1));
  return length / std::max<std::size_t>(count - 1, 1);
}

double StepOf(const CurveState& moved) {
  const auto& samples = SamplesOf(moved).samples;
  return MeanStep(samples.size(), [&](std::size_t i) { return samples[i].point; });
}

double StepOf(const SurfaceSamples& grid) {
  const std::size_t nu = grid.u.size(), nv = grid.v.size();
  return std::max(MeanStep(nu, [&](std::size_t i) { return grid.points[i * nv + nv / 2].point; }),
                  MeanStep(nv, [&](std::size_t i) { return grid.points[nu / 2 * nv + i].point; }));
}

}  // namespace

double SpacingOf(const MDLSurface& surface) {
  if (const auto sweep = Handle(Geom_SweptSurface)::DownCast(surface.geom))
    return StepOf(MovedCurve(surface, sweep->BasisCurve()));
  return StepOf(GridOf(surface));
}

bool IsFarther(const MDLSurface& surface, const FRPosition& p, double distance) {
  if (surface.geom->IsKind(STANDARD_TYPE(Geom_SweptSurface)) ||
      surface.geom->IsKind(STANDARD_TYPE(Geom_ElementarySurface))) {
    double u, v;
    return NearestParameters(surface, p, u, v) && ToPnt(p).Distance(surface.geom->Value(u, v)) > distance;
  }
  const gp_Pnt point = ToPnt(p);
  const SurfaceSamples& grid = GridOf(surface);
  const auto isFarther = [distance](double from, double reach) {
    return from > (distance + reach) * (distance + reach);
  };
  const auto width = static_cast<std::ptrdiff_t>(grid.v.size());
  const GridPoint* points = grid.points.data();
  return std::all_of(grid.rows.begin(), grid.rows.end(), [&](const GridRow& row) {
    const GridPoint* const first = std::exchange(points, points + width);
    return isFarther(row.LeastDistance(point), row.reach) ||
           std::all_of(first, first + width,
                       [&](const GridPoint& at) { return isFarther(point.SquareDistance(at.point), at.reach); });
  });
}

bool NearestParametersFrom(const MDLSurface& surface, const FRPosition& p, double& u, double& v) {
  if (surface.geom->IsKind(STANDARD_TYPE(Geom_ElementarySurface))) return NearestParameters(surface, p, u, v);
  const auto sweep = Handle(Geom_SweptSurface)::DownCast(surface.geom);
  if (sweep) MovedCurve(surface, sweep->BasisCurve());
  const Foot foot = Descend(sweep ? *surface.samples : GridOf(surface), ToPnt(p), u, v);
  u = IntoPeriod(foot.u, surface.window.u_range().low(), PeriodU(surface.geom));
  v = IntoPeriod(foot.v, surface.window.v_range().low(), PeriodV(surface.geom));
  return true;
}

std::vector<gp_XY> ParametersNearer(const MDLSurface& surface, const FRPosition& p, double distance) {
  std::vector<gp_XY> found;
  if (surface.geom->IsKind(STANDARD_TYPE(Geom_SweptSurface)) ||
      surface.geom->IsKind(STANDARD_TYPE(Geom_ElementarySurface))) {
    const GeomAPI_ProjectPointOnSurf feet(ToPnt(p), surface.geom);
    for (int i = 1; i <= feet.NbPoints(); ++i) {
      double u, v;
      feet.Parameters(i, u, v);
      if (feet.Distance(i) < distance) found.emplace_back(u, v);
    }
    return found;
  }
  const Valleys valleys(GridOf(surface), ToPnt(p));
  valleys.VisitWithin(distance, [&](int at) {
    const Foot foot = valleys.DescendFrom(at);
    if (foot.distance < distance) found.emplace_back(foot.u, foot.v);
  });
  return found;
}

bool NearestParameters(const MDLSurface& surface, const FRPosition& p, double& u, double& v) {
  const gp_Pnt point = ToPnt(p);
  double s, t;
  if (!OnElementary(surface.geom, point, s, t)) {
    if (const auto sweep = Handle(Geom_SurfaceOfLinearExtrusion)::DownCast(surface.geom)) {
      OnExtrusion(surface, *sweep, point, s, t);
    } else if (const auto turned = Handle(Geom_SurfaceOfRevolution)::DownCast(surface.geom)) {
      OnRevolution(surface, *turned, point, s, t);
    } else {
      const Foot foot = OnGrid(surface, point);
      s = foot.u, t = foot.v;
    }
  }
  u = IntoPeriod(s, surface.window.u_range().low(), PeriodU(surface.geom));
  v = IntoPeriod(t, surface.window.v_range().low(), PeriodV(surface.geom));
  return true;
}

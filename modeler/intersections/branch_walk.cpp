#include "modeler/intersections/branch_walk.h"

#include <Geom_BSplineCurve.hxx>
#include <TColStd_Array1OfInteger.hxx>
#include <TColStd_Array1OfReal.hxx>
#include <TColgp_Array1OfPnt.hxx>
#include <cmath>

#include "modeler/geometry/geometry.h"
#include "modeler/geometry/zero_between.h"
#include "modeler/intersections/clearance.h"
#include "modeler/records/occt_values.h"

// From a point of the branch one goes ahead along its tangent and from there back onto both surfaces. A step counts
// when the polynomial between both points, which will be a piece of the curve, follows the branch. So steps are as long
// as the branch is smooth, and the curve needs no fitting.

namespace {

constexpr double kOnBoth = 1e-9;    // a point that lies on both surfaces
constexpr double kFit = 1e-8;       // between the branch and the curve
constexpr double kTouching = 1e-3;  // sine of the angle below which surfaces touch rather than cross
constexpr double kSlack = 1e-7;     // part of a parameter's range: edges often run along a spline's border
constexpr double kSameEnd = 1e-5;   // points where surfaces touch are found no better
constexpr int kMostSteps = 600;
/// Part of the region's size. A free form bends otherwise where it was extended, and only a short step passes that.
constexpr double kShortestStep = 1e-8;

struct Stop {
  gp_Pnt point;
  gp_Vec tangent;           // unit
  gp_Vec bend;              // towards the centre of curvature, one over its radius long
  int way = 1;              // -1 against the product of the surfaces' normals, which turns round where they touch
  double uv[2][2] = {{0}};  // on those surfaces that need them
};

struct TangentPlane {
  gp_Pnt foot;
  gp_Vec normal;  // unit
};

/// A surface as seen from a point that moves close to it.
class Wall {
 public:
  explicit Wall(const MDLSurface& surface) : m_surface(surface), m_clearance(ElementaryClearance(surface.geom)) {
    if (m_clearance) return;
    const FRParBox whole = NaturalSurface(surface.geom).window;
    const FRInterval ranges[] = {whole.u_range(), whole.v_range()};
    const double periods[] = {PeriodU(surface.geom), PeriodV(surface.geom)};
    for (int d : {0, 1}) {
      if (periods[d]) continue;
      m_low[d] = ranges[d].low();
      m_length[d] = ranges[d].length();
    }
  }

  bool Find(const FRPosition& p, double (&uv)[2]) const {
    return m_clearance || NearestParameters(m_surface, p, uv[0], uv[1]);
  }

  /// The tangent plane next to the point. On a general surface `uv` go a step of Newton's towards it.
  TangentPlane Near(const gp_Pnt& p, double (&uv)[2]) const {
    if (m_clearance) {
      const Clearance at = m_clearance(p);
      return {p.Translated(at.away * -at.distance), at.away};
    }
    gp_Pnt foot;
    gp_Vec u, v;
    m_surface.geom->D1(uv[0], uv[1], foot, u, v);
    const gp_Vec way(foot, p);
    const double a = u.Dot(u), b = u.Dot(v), c = v.Dot(v), determinant = a * c - b * b;
    if (determinant > 1e-12 * a * c) {
      uv[0] += (c * way.Dot(u) - b * way.Dot(v)) / determinant;
      uv[1] += (a * way.Dot(v) - b * way.Dot(u)) / determinant;
      m_surface.geom->D1(uv[0], uv[1], foot, u, v);
    }
    const gp_Vec normal = u.Crossed(v);
    return {foot, normal / std::max(normal.Magnitude(), gp::Resolution())};
  }

  /// How far the parameters are beyond a border, as part of the range. Negative within.
  double Excess(const double (&uv)[2]) const {
    double excess = -HUGE_VAL;
    for (int d : {0, 1})
      if (m_length[d] > 0) excess = std::max(excess, std::fabs((uv[d] - m_low[d]) / m_length[d] - 0.5) - 0.5);
    return excess;
  }

 private:
  const MDLSurface& m_surface;
  const ClearanceOf m_clearance;
  double m_low[2], m_length[2] = {0, 0};  // of directions that have borders
};

/// The curve between two stops, with the branch's tangents and curvatures at both.
class Piece {
 public:
  Piece(const Stop& a, const Stop& b)
      : length(ArcBetween(a, b)),
        poles{a.point,
              a.point.Translated(a.tangent * (length / 5)),
              a.point.Translated(a.tangent * (length * 2 / 5) + a.bend * (length * length / 20)),
              b.point.Translated(b.tangent * (-length * 2 / 5) + b.bend * (length * length / 20)),
              b.point.Translated(b.tangent * (-length / 5)),
              b.point} {}
  gp_Pnt Middle() const {
    return (poles[0].XYZ() + poles[5].XYZ() + (poles[1].XYZ() + poles[4].XYZ()) * 5 +
            (poles[2].XYZ() + poles[3].XYZ()) * 10) /
           32;
  }

  const double length;
  const gp_Pnt poles[6];

 private:
  static double ArcBetween(const Stop& a, const Stop& b) {
    const double half = a.tangent.Angle(b.tangent) / 2;
    return a.point.Distance(b.point) * (half > 1e-6 ? half / std::sin(half) : 1);
  }
};

class Walk {
 public:
  Walk(const MDLSurface& a, const MDLSurface& b, const FRBox& region)
      : m_walls{Wall(a), Wall(b)}, m_region(region), m_size((region.high() - region.low()).len()) {}

  bool Start(const FRPosition& p, Stop& start) const {
    start.point = ToPnt(p);
    for (int i : {0, 1})
      if (!m_walls[i].Find(p, start.uv[i])) return false;
    const gp_Vec along =
        m_walls[0].Near(start.point, start.uv[0]).normal.Crossed(m_walls[1].Near(start.point, start.uv[1]).normal);
    if (along.Magnitude() < kTouching || !Meet(start.point, along.Normalized(), start)) return false;
    start.bend = BendAt(start);
    return true;
  }

  /// Appends the stops ahead of `from`. True when they come back to it.
  bool Go(const Stop& from, std::vector<Stop>& stops) const {
    Stop last = from, next;
    double length = m_size / 20;
    for (int left = kMostSteps; left > 0 && length > kShortestStep * m_size; --left) {
      next = last;
      const double error = Step(last, length, next);
      if (error > kFit) {
        length /= 2;
        continue;
      }
      if (Excess(next) > kSlack) {
        if (StepToBorder(last, length, next)) stops.push_back(next);
        return false;
      }
      if (!stops.empty() && Passes(last, next, from)) {
        stops.push_back(from);
        return true;
      }
      stops.push_back(next);
      if (!(m_region >> FromOcct(next.point))) return false;
      last = next;
      length *= std::clamp(0.8 * std::pow(kFit / std::max(error, 1e-12), 1 / 6.), 0.5, 2.5);
    }
    if (StepToTouching(last, next)) stops.push_back(next);
    return false;
  }

 private:
  /// From the stop's point onto both surfaces, within the plane through the target across a direction.
  bool Meet(const gp_Pnt& target, const gp_Vec& along, Stop& at) const {
    at.point = target;
    for (int i = 0; i < 12; ++i) {
      const TangentPlane a = m_walls[0].Near(at.point, at.uv[0]), b = m_walls[1].Near(at.point, at.uv[1]);
      const gp_Vec ridge = a.normal.Crossed(b.normal);
      const double rise = ridge.Dot(along);
      if (rise * at.way < kTouching) return false;
      if (std::max(at.point.Distance(a.foot), at.point.Distance(b.foot)) < kOnBoth) {
        at.tangent = ridge.Normalized() * at.way;
        return true;
      }
      // Where the three planes meet, from the target.
      const gp_Vec step = (b.normal.Crossed(along) * gp_Vec(target, a.foot).Dot(a.normal) +
                           along.Crossed(a.normal) * gp_Vec(target, b.foot).Dot(b.normal)) /
                          rise;
      if (step.Magnitude() > m_size) return false;
      at.point = target.Translated(step);
    }
    return false;
  }

  /// Along each surface's normal the branch bends as the surface does, which is how fast that normal turns.
  gp_Vec BendAt(const Stop& at) const {
    const gp_Vec step = at.tangent * (m_size * 1e-5);
    gp_Vec normals[2];
    double bends[2];
    for (int i : {0, 1}) {
      Stop before = at, after = at;
      const gp_Vec first = m_walls[i].Near(at.point.Translated(-step), before.uv[i]).normal;
      const gp_Vec second = m_walls[i].Near(at.point.Translated(step), after.uv[i]).normal;
      normals[i] = (first + second) / 2;
      bends[i] = (first - second).Dot(step) / (2 * step.SquareMagnitude());
    }
    return (normals[1].Crossed(at.tangent) * bends[0] + at.tangent.Crossed(normals[0]) * bends[1]) /
           normals[0].Crossed(normals[1]).Dot(at.tangent);
  }

  /// The stop so far ahead, and how far the branch is from the piece up to there.
  double Step(const Stop& last, double length, Stop& next) const {
    if (!Meet(last.point.Translated(last.tangent * length), last.tangent, next)) return HUGE_VAL;
    if (next.tangent.Dot(last.tangent) < 0.9) return HUGE_VAL;
    next.bend = BendAt(next);
    const gp_Pnt middle = Piece(last, next).Middle();
    Stop between = last;
    for (int i : {0, 1})
      for (int d : {0, 1}) between.uv[i][d] = (last.uv[i][d] + next.uv[i][d]) / 2;
    if (!Meet(middle, (last.tangent + next.tangent).Normalized(), between)) return HUGE_VAL;
    return between.point.Distance(middle);
  }

  double Excess(const Stop& at) const { return std::max(m_walls[0].Excess(at.uv[0]), m_walls[1].Excess(at.uv[1])); }

  bool StepToBorder(const Stop& last, double length, Stop& next) const {
    const auto excessAt = [&](double way) {
      next = last;
      if (!Meet(last.point.Translated(last.tangent * way), last.tangent, next)) return HUGE_VAL;
      const double excess = Excess(next);
      return std::fabs(excess) < 1e-12 ? 0 : excess;
    };
    const double inside = Excess(last);
    if (inside >= 0) return false;
    const double way = ZeroBetween(0., inside, length, Excess(next), excessAt);
    if (excessAt(way) == HUGE_VAL || way < FR_KERN_RESABS) return false;
    next.bend = BendAt(next);
    return true;
  }

  /// Surfaces that come to touch do so just ahead, where the angle between them, which falls evenly, is nothing.
  bool StepToTouching(const Stop& last, Stop& next) const {
    const auto sineAt = [&](double way) {
      Stop at = last;
      const gp_Pnt point = last.point.Translated(last.tangent * way + last.bend * (way * way / 2));
      return m_walls[0].Near(point, at.uv[0]).normal.Crossed(m_walls[1].Near(point, at.uv[1]).normal).Magnitude();
    };
    const double back = m_size * 1e-4, sine = sineAt(0), way = back * sine / (sineAt(-back) - sine);
    if (sine > 2 * kTouching || way < FR_KERN_RESABS || way > m_size / 100) return false;
    next = last;
    next.point = last.point.Translated(last.tangent * way + last.bend * (way * way / 2));
    next.tangent = (last.tangent + last.bend * way).Normalized();
    return true;
  }

  /// The branch passes the point of `at` between two stops.
  static bool Passes(const Stop& last, const Stop& next, const Stop& at) {
    const gp_Vec way(last.point, next.point), to(last.point, at.point);
    const double part = to.Dot(way) / way.SquareMagnitude();
    return part > 0 && part <= 1 && (to - way * part).Magnitude() < way.Magnitude() / 8 &&
           last.tangent.Dot(at.tangent) > 0.8;
  }

  const Wall m_walls[2];
  const FRBox m_region;
  const double m_size;
};

/// The pieces between the stops as one curve, whose parameter is its length.
CurveState CurveAlong(const std::vector<Stop>& stops) {
  const int count = static_cast<int>(stops.size());
  TColgp_Array1OfPnt poles(1, 4 * count - 2);
  TColStd_Array1OfReal knots(1, count);
  TColStd_Array1OfInteger multiplicities(1, count);
  multiplicities.Init(4);
  multiplicities(1) = multiplicities(count) = 6;
  knots(1) = 0;
  poles(1) = stops.front().point;
  poles(4 * count - 2) = stops.back().point;
  for (int i = 1; i < count; ++i) {
    const Piece piece(stops[i - 1], stops[i]);
    knots(i + 1) = knots(i) + piece.length;
    for (int k = 1; k <= 4; ++k) poles(4 * i - 3 + k) = piece.poles[k];
  }
  const Handle(Geom_BSplineCurve) spline = new Geom_BSplineCurve(poles, knots, multiplicities, 5);
  double t0 = spline->FirstParameter(), t1 = spline->LastParameter();
  bool changed;
  return ExactCurve(spline, t0, t1, changed);
}

Stop Reversed(Stop stop) {
  stop.tangent.Reverse();
  stop.way = -stop.way;
  return stop;
}

}  // namespace

std::vector<CurveState> WalkedBranch(const MDLSurface& a, const MDLSurface& b, const FRPosition& p,
                                     const FRBox& region) {
  const Walk walk(a, b, region);
  Stop start;
  if (!walk.Start(p, start)) return {};
  std::vector<Stop> ahead, back;
  if (!walk.Go(start, ahead)) walk.Go(Reversed(start), back);
  std::vector<Stop> stops;
  std::transform(back.rbegin(), back.rend(), std::back_inserter(stops), Reversed);
  stops.push_back(start);
  stops.insert(stops.end(), ahead.begin(), ahead.end());
  if (stops.size() < 2) return {};
  // A loop may leave a point where the surfaces touch and come back to it.
  if (stops.front().point.Distance(stops.back().point) < kSameEnd) stops.back().point = stops.front().point;
  return {CurveAlong(stops)};
}

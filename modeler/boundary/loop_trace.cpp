#include "modeler/boundary/loop_trace.h"

#include <Geom_CylindricalSurface.hxx>
#include <Geom_ElementarySurface.hxx>
#include <Geom_Plane.hxx>
#include <cmath>
#include <utility>

#include "modeler/geometry/geometry.h"
#include "modeler/geometry/nearest_on_curve.h"
#include "modeler/records/occt_values.h"

namespace {

constexpr double kStep = 0.2;  // of a period between two points: more could go either way round
constexpr int kHalvings = 30;

struct Point : LoopTrace::Point {
  bool pole[2] = {false, false};  // this parameter runs round a point
};

/// Parameters between which a curve turns by no more than a quarter.
std::vector<double> Stops(const MDLCurve& curve, double from, double to) {
  std::vector<double> stops{from};
  if (curve.type == mil_curve_type::circle) {
    const int parts = static_cast<int>(std::ceil(std::fabs(to - from) / FR_PI_by_2));
    for (int i = 1; i < parts; ++i) stops.push_back(from + (to - from) * i / parts);
  } else if (curve.type != mil_curve_type::line) {
    SamplesOf(curve).Between(std::min(from, to), std::max(from, to),
                             [&](double t, const CurveSamples::Sample&) { stops.push_back(t); });
    if (from > to) std::reverse(stops.begin() + 1, stops.end());
  }
  stops.push_back(to);
  return stops;
}

class Tracer {
 public:
  Tracer(const MDLSurface& surface, bool along) : m_surface(surface), m_along(along) {
    const FRInterval ranges[] = {m_surface.window.u_range(), m_surface.window.v_range()};
    const double periods[] = {PeriodU(m_surface.geom), PeriodV(m_surface.geom)};
    for (int d : {0, 1}) {
      m_period[d] = periods[d], m_middle[d] = ranges[d].mid_pt();
      m_length[d] = periods[d] ? periods[d] : ranges[d].length();
    }
  }

  void Follow(const MDLCoEdge* coedge) {
    const MDLEdge* edge = coedge->edge;
    if (!edge->curve) return;
    const double from = coedge->along ? edge->t0 : edge->t1, to = coedge->along ? edge->t1 : edge->t0;
    const std::vector<double> stops = Stops(*edge->curve, from, to);

    Point last = End(coedge, from, stops[1]);
    last.coedge = nullptr;
    Append(last);
    for (size_t i = 1; i < stops.size(); ++i) {
      const bool isEnd = i + 1 == stops.size();
      const Point next = isEnd ? End(coedge, to, stops[i - 1]) : Near(last, coedge, stops[i]);
      Subdivide(coedge, stops[i - 1], last, stops[i], next, kHalvings);
      last = next;
    }
  }

  LoopTrace Finish() {
    LoopTrace trace;
    if (m_points.empty()) return trace;
    Append(Point(m_points.front()));
    for (int d : {0, 1}) {
      const double way = m_points.back().at[d] - m_points.front().at[d];
      trace.turns[d] = m_period[d] ? static_cast<int>(std::lround(way / m_period[d])) : 0;
    }
    const Point& first = m_points.front();
    for (size_t i = 1; i < m_points.size(); ++i) {
      const Point &a = m_points[i - 1], &b = m_points[i];
      trace.area +=
          ((a.at[0] - first.at[0]) * (b.at[1] - first.at[1]) - (b.at[0] - first.at[0]) * (a.at[1] - first.at[1])) / 2;
    }
    trace.points.assign(m_points.begin(), m_points.end());
    return trace;
  }

 private:
  Point At(const MDLCoEdge* coedge, double t) const {
    Point p;
    p.t = t;
    p.coedge = coedge;
    ParametersAt(coedge, m_surface, t, p.at);
    return p;
  }

  Point Near(const Point& known, const MDLCoEdge* coedge, double t) const {
    Point p;
    std::copy(known.at, known.at + 2, p.at);
    p.t = t;
    p.coedge = coedge;
    ParametersFrom(coedge, m_surface, t, p.at);
    FindPoles(p);
    for (int d : {0, 1})
      if (std::exchange(p.pole[d], false)) p.at[d] = known.at[d];  // it passes over, and turns beyond
    return p;
  }

  void FindPoles(Point& p) const {
    if (!m_mayHavePole) return;
    gp_Pnt point;
    gp_Vec du, dv;
    m_surface.geom->D1(p.at[0], p.at[1], point, du, dv);
    const double speed[] = {du.Magnitude(), dv.Magnitude()};
    for (int d : {0, 1}) p.pole[d] = speed[d] * m_length[d] < 10 * FR_KERN_RESABS;
  }

  /// At a pole the parameter that runs round it is the limit along the coedge.
  Point End(const MDLCoEdge* coedge, double t, double inner) const {
    Point end = At(coedge, t);
    FindPoles(end);
    for (int d : {0, 1})
      if (end.pole[d]) end.at[d] = At(coedge, t + 1e-3 * (inner - t)).at[d];
    return end;
  }

  void Subdivide(const MDLCoEdge* coedge, double a, const Point& from, double b, const Point& to, int halvings) {
    if (halvings > 0 && (IsFar(from, to, 0) || IsFar(from, to, 1))) {
      const double t = (a + b) / 2;
      const Point middle = Near(from, coedge, t);
      Subdivide(coedge, a, from, t, middle, halvings - 1);
      Subdivide(coedge, t, middle, b, to, halvings - 1);
      return;
    }
    Append(to);
  }

  bool IsFar(const Point& a, const Point& b, int d) const {
    return m_period[d] && std::fabs(std::remainder(b.at[d] - a.at[d], m_period[d])) > kStep * m_period[d];
  }

  /// Appends the point in the period in which the way goes on.
  void Append(Point p) {
    if (m_points.empty()) return m_points.push_back(p);
    const Point& last = m_points.back();
    for (int d : {0, 1}) {
      if (!m_period[d]) continue;
      double way = std::remainder(p.at[d] - last.at[d], m_period[d]);
      const bool roundPole = (last.pole[d] && p.pole[d]) || std::fabs(way) > kStep * m_period[d];
      if (roundPole && std::fabs(way) > FR_RESANG * m_period[d]) {
        const bool high = last.at[1 - d] > BelowPole(1 - d);
        const bool up = (high == m_along) == (d == 1);  // the face lies on the left
        if (up != (way > 0)) way += up ? m_period[d] : -m_period[d];
        p.coedge = nullptr;
      }
      p.at[d] = last.at[d] + way;
    }
    m_points.push_back(p);
  }

  /// A value on the lower side of a pole that the way has come to. A ring that touches its axis goes on
  /// beyond its pole, other surfaces end there.
  double BelowPole(int d) const {
    return m_period[d] && m_points.size() > 1 ? m_points[m_points.size() - 2].at[d] : m_middle[d];
  }

  const MDLSurface& m_surface;
  const bool m_along;
  const bool m_mayHavePole = !m_surface.geom->IsKind(STANDARD_TYPE(Geom_Plane)) &&
                             !m_surface.geom->IsKind(STANDARD_TYPE(Geom_CylindricalSurface));
  double m_period[2], m_middle[2], m_length[2];
  std::vector<Point> m_points;
};

}  // namespace

bool FollowsParameterCurve(const MDLCoEdge* coedge, const MDLSurface& surface) {
  return !coedge->pcurve.IsNull() && &surface == coedge->loop->face->surface.get() &&
         !surface.geom->IsKind(STANDARD_TYPE(Geom_ElementarySurface));
}

bool ParametersAt(const MDLCoEdge* coedge, double t, double uv[2]) {
  return ParametersAt(coedge, *coedge->loop->face->surface, t, uv);
}

bool ParametersAt(const MDLCoEdge* coedge, const MDLSurface& surface, double t, double uv[2]) {
  if (FollowsParameterCurve(coedge, surface)) {
    const gp_Pnt2d p = coedge->pcurve->Value(t);
    uv[0] = p.X(), uv[1] = p.Y();
    return true;
  }
  return NearestParameters(surface, FromOcct(coedge->edge->curve->geom->Value(t)), uv[0], uv[1]);
}

bool ParametersFrom(const MDLCoEdge* coedge, const MDLSurface& surface, double t, double uv[2]) {
  if (FollowsParameterCurve(coedge, surface)) return ParametersAt(coedge, surface, t, uv);
  const gp_Pnt point = coedge->edge->curve->geom->Value(t);
  return (NearestParametersFrom(surface, FromOcct(point), uv[0], uv[1]) &&
          surface.geom->Value(uv[0], uv[1]).Distance(point) <= std::max(coedge->edge->tolerance, FR_KERN_RESABS)) ||
         NearestParameters(surface, FromOcct(point), uv[0], uv[1]);
}

LoopTrace Trace(const MDLLoop* loop) {
  return Trace(loop, *loop->face->surface, loop->face->along);
}

LoopTrace Trace(const MDLLoop* loop, const MDLSurface& surface, bool along) {
  Tracer tracer(surface, along);
  for (const MDLCoEdge* coedge : Ring(loop->start)) tracer.Follow(coedge);
  return tracer.Finish();
}

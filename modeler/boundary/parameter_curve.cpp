#include "modeler/boundary/parameter_curve.h"

#include <Geom2d_BSplineCurve.hxx>
#include <Geom2d_Line.hxx>
#include <GeomAdaptor_Curve.hxx>
#include <Geom_Plane.hxx>
#include <cmath>
#include <vector>

#include "modeler/boundary/coedge_samples.h"
#include "modeler/geometry/geometry.h"
#include "modeler/records/occt_values.h"

namespace {

/// Rulings, parallels and meridians run along one parameter at the pace of the curve's
/// own. Poles are no obstacle, as the ends are left out.
Handle(Geom2d_Curve) StraightOn(const MDLEdge* edge, const MDLSurface& surface) {
  const double periods[] = {PeriodU(surface.geom), PeriodV(surface.geom)};
  const double a = edge->t0 + 0.4 * (edge->t1 - edge->t0), b = edge->t0 + 0.45 * (edge->t1 - edge->t0);
  double from[2], to[2], pace[2];
  if (!NearestParameters(surface, FromOcct(edge->curve->geom->Value(a)), from[0], from[1]) ||
      !NearestParameters(surface, FromOcct(edge->curve->geom->Value(b)), to[0], to[1]))
    return nullptr;
  for (int d : {0, 1}) {
    const double way = to[d] - from[d];
    pace[d] = (periods[d] ? std::remainder(way, periods[d]) : way) / (b - a);
    if (std::fabs(pace[d] - std::round(pace[d])) > FR_RESANG) return nullptr;
    pace[d] = std::round(pace[d]);
  }
  if (std::fabs(pace[0]) + std::fabs(pace[1]) != 1) return nullptr;
  return new Geom2d_Line({from[0] - a * pace[0], from[1] - a * pace[1]}, {pace[0], pace[1]});
}

/// Follows the edge in steps, each a polynomial that leaves and arrives with the true
/// first and second derivatives, so that few steps reach a tenth of the model's resolution.
/// Where the curve itself bends abruptly, one step ends and another starts.
class Follower {
 public:
  Follower(const MDLEdge* edge, const MDLSurface& surface) : m_curve(edge->curve->geom), m_surface(surface) {}

  Handle(Geom2d_Curve) Follow(double low, double high) {
    m_end = high;
    m_length = high - low;
    const Node first = NodeAt(low + (high - low) / (2 * kSteps), nullptr);  // clear of poles
    const std::vector<double> stops = SmoothStretches(low, high);
    for (std::size_t i = 1; i < stops.size(); ++i) {
      const double from = stops[i - 1], way = stops[i] - from;
      m_curve.Load(m_curve.Curve(), from, stops[i]);  // its derivatives at the ends are those inside
      m_nodes.push_back(i == 1 ? EndAt(low, high - low, &first) : NodeAt(from, &m_nodes.back()));
      const int steps = static_cast<int>(std::ceil(kSteps * way / (high - low) - FR_RESNOR));
      for (int k = 1; k < steps; ++k) GoOnTo(from + way * k / steps, kHalvings);
      GoOnTo(stops[i], kHalvings);
    }
    return Spline();
  }

 private:
  static constexpr int kSteps = 8, kHalvings = 8;

  struct Node {
    double t;
    gp_XY uv, pace, turn;  // with first and second derivative
  };

  std::vector<double> SmoothStretches(double low, double high) {
    m_curve.Load(m_curve.Curve(), low, high);
    TColStd_Array1OfReal stops(1, m_curve.NbIntervals(GeomAbs_C2) + 1);
    m_curve.Intervals(stops, GeomAbs_C2);
    return {stops.begin(), stops.end()};
  }

  void GoOnTo(double t, int halvings) {
    const Node from = m_nodes.back();
    const Node to = t == m_end ? EndAt(t, from.t - t, &from) : NodeAt(t, &from);
    const double step = t - from.t, middle = from.t + step / 2;
    const gp_XY uv =
        (from.uv + to.uv) / 2 + (from.pace - to.pace) * (5 * step / 32) + (from.turn + to.turn) * (step * step / 64);
    // A curve that bends abruptly at its end makes a step swing out on both sides of the middle.
    const double swing = std::max(from.turn.Modulus(), to.turn.Modulus()) * step * step / 2;
    const bool fits = swing <= (to.uv - from.uv).Modulus() &&
                      m_surface.geom->Value(uv.X(), uv.Y()).Distance(m_curve.Value(middle)) < OffSurface(middle, uv);
    if (fits || halvings == 0) return m_nodes.push_back(to);
    GoOnTo(middle, halvings - 1);
    GoOnTo(t, halvings - 1);
  }

  /// On a pole the parameter that runs round it means nothing, and beside it next to nothing; it is what the curve
  /// brings along from a little way `inwards`.
  Node EndAt(double t, double inwards, const Node* before) const {
    constexpr double kLittle = 1e-3;
    Node end = NodeAt(t, before);
    const FRInterval ranges[] = {m_surface.window.u_range(), m_surface.window.v_range()};
    const double periods[] = {PeriodU(m_surface.geom), PeriodV(m_surface.geom)};
    gp_XY inWindow = end.uv;
    for (int d : {0, 1})
      if (!periods[d]) inWindow.SetCoord(d + 1, std::clamp(end.uv.Coord(d + 1), ranges[d].low(), ranges[d].high()));
    gp_Pnt point;
    gp_Vec along[2];
    m_surface.geom->D1(inWindow.X(), inWindow.Y(), point, along[0], along[1]);
    for (int d : {0, 1}) {
      const bool isPole = along[d].Magnitude() * ranges[d].length() < 10 * FR_KERN_RESABS;
      if (!isPole) continue;
      const double step = std::copysign(kLittle * m_length, inwards);
      const Node inside = NodeAt(t + step, before);
      end = {t, inWindow, inside.pace, {0, 0}};
      end.uv.SetCoord(d + 1, inside.uv.Coord(d + 1) - inside.pace.Coord(d + 1) * step);
    }
    return end;
  }

  /// What the curve itself keeps from the surface, and a little.
  double OffSurface(double t, const gp_XY& near) const {
    gp_XY uv = near;
    return Descend(m_curve.Value(t), uv) + FR_KERN_RESABS / 10;
  }

  /// Continuous with the node before: in closed directions the way runs on over the seam.
  Node NodeAt(double t, const Node* before) const {
    gp_Pnt point;
    gp_Vec tangent, bend;
    m_curve.D2(t, point, tangent, bend);
    gp_XY uv;
    if (before) {
      const double step = t - before->t;
      uv = before->uv + before->pace * step + before->turn * (step * step / 2);
    }
    if (!before || Descend(point, uv) > kLost || IsBeyondFold(uv)) {
      double u, v;
      NearestParameters(m_surface, FromOcct(point), u, v);
      if (before) u = Near(u, uv.X(), PeriodU(m_surface.geom)), v = Near(v, uv.Y(), PeriodV(m_surface.geom));
      uv = {u, v};
    }
    gp_Pnt foot;
    gp_Vec du, dv, duu, dvv, duv;
    m_surface.geom->D2(uv.X(), uv.Y(), foot, du, dv, duu, dvv, duv);
    const gp_XY pace = Solve(du, dv, tangent);
    bend -= duu * (pace.X() * pace.X()) + duv * (2 * pace.X() * pace.Y()) + dvv * (pace.Y() * pace.Y());
    return {t, uv, pace, Solve(du, dv, bend)};
  }

  static constexpr double kLost = 1e-3;  // farther off than this the search went astray

  /// A search that jumps over a pole finds the same points, in parameters that don't count; so it does over a border
  /// of a spline where the surface stands still and turns back.
  bool IsBeyondFold(const gp_XY& uv) const {
    const FRInterval ranges[] = {m_surface.window.u_range(), m_surface.window.v_range()};
    const double periods[] = {PeriodU(m_surface.geom), PeriodV(m_surface.geom)};
    for (int d : {0, 1}) {
      const double play = FR_RESANG * ranges[d].length(), value = uv.Coord(d + 1);
      if (periods[d] || (value > ranges[d].low() - play && value < ranges[d].high() + play)) continue;
      if (periods[1 - d] || TurnsBackAt(d, value < ranges[d].low() ? ranges[d].low() : ranges[d].high(), uv))
        return true;
    }
    return false;
  }

  bool TurnsBackAt(int d, double border, gp_XY uv) const {
    const FRInterval range = d == 0 ? m_surface.window.u_range() : m_surface.window.v_range();
    const auto paceAt = [&](double value) {
      uv.SetCoord(d + 1, value);
      gp_Pnt point;
      gp_Vec along[2];
      m_surface.geom->D1(uv.X(), uv.Y(), point, along[0], along[1]);
      return along[d].Magnitude();
    };
    return paceAt(border) < 1e-3 * paceAt(range.low() + range.length() / 2);
  }

  static double Near(double x, double to, double period) { return period ? to + std::remainder(x - to, period) : x; }

  /// The step in the plane that comes nearest to a vector in space.
  static gp_XY Solve(const gp_Vec& du, const gp_Vec& dv, const gp_Vec& way) {
    const double a = du.Dot(du), b = du.Dot(dv), c = dv.Dot(dv), determinant = a * c - b * b;
    if (determinant < 1e-12 * a * c || determinant == 0) return {0, 0};  // on a pole
    return gp_XY(c * du.Dot(way) - b * dv.Dot(way), a * dv.Dot(way) - b * du.Dot(way)) / determinant;
  }

  double Descend(const gp_Pnt& p, gp_XY& uv) const {
    gp_Pnt foot;
    gp_Vec du, dv;
    for (int i = 0; i < 12; ++i) {
      m_surface.geom->D1(uv.X(), uv.Y(), foot, du, dv);
      const gp_XY step = Solve(du, dv, gp_Vec(foot, p));
      uv += step;
      if ((du * step.X() + dv * step.Y()).Magnitude() < 1e-11) break;
    }
    return m_surface.geom->Value(uv.X(), uv.Y()).Distance(p);
  }

  /// The steps as one spline of degree 5 with continuous curvature. The poles beside a
  /// node are those of the steps before and after it; the one between them follows from
  /// the ratio of their lengths. Where the curve bends abruptly there are two nodes, which
  /// have one pole in common.
  Handle(Geom2d_Curve) Spline() const {
    std::vector<gp_Pnt2d> poles;
    std::vector<double> knots;
    std::vector<int> multiplicities;
    for (std::size_t i = 0; i < m_nodes.size(); ++i) {
      const Node& node = m_nodes[i];
      const double before = i > 0 ? node.t - m_nodes[i - 1].t : 0;
      const double after = i + 1 < m_nodes.size() ? m_nodes[i + 1].t - node.t : 0;
      if (i > 0 && before == 0) {
        poles.pop_back();
        multiplicities.back() = 5;
      } else {
        knots.push_back(node.t);
        multiplicities.push_back(3);
      }
      poles.push_back(node.uv - node.pace * (2 * before / 5) + node.turn * (before * before / 20));
      poles.push_back(node.uv + node.pace * ((after - before) / 5) - node.turn * (before * after / 20));
      poles.push_back(node.uv + node.pace * (2 * after / 5) + node.turn * (after * after / 20));
    }
    multiplicities.front() = multiplicities.back() = 6;
    const int count = static_cast<int>(knots.size());
    return new Geom2d_BSplineCurve(TColgp_Array1OfPnt2d(poles[0], 1, static_cast<int>(poles.size())),
                                   TColStd_Array1OfReal(knots[0], 1, count),
                                   TColStd_Array1OfInteger(multiplicities[0], 1, count), 5);
  }

  GeomAdaptor_Curve m_curve;  // evaluates splines faster than the curve itself
  const MDLSurface& m_surface;
  double m_end = 0, m_length = 0;
  std::vector<Node> m_nodes;
};

}  // namespace

double Deviation(const Geom_Curve& curve, const Geom2d_Curve& flat, const Geom_Surface& surface, double low,
                 double high) {
  constexpr int kSteps = 22;  // where Open CASCADE looks as well
  double largest = 0;
  for (int i = 0; i <= kSteps; ++i) {
    const double t = low + (high - low) * i / kSteps;
    const gp_Pnt2d uv = flat.Value(t);
    largest = std::max(largest, surface.Value(uv.X(), uv.Y()).Distance(curve.Value(t)));
  }
  return largest;
}

Handle(Geom2d_Curve) ParameterCurve(const MDLEdge* edge, const MDLSurface& surface) {
  if (surface.geom->IsKind(STANDARD_TYPE(Geom_Plane))) return nullptr;
  const double low = std::min(edge->t0, edge->t1), high = std::max(edge->t0, edge->t1);
  const Handle(Geom2d_Curve) straight = StraightOn(edge, surface);
  const double gap = edge->tolerance + FR_KERN_RESABS;
  if (!straight.IsNull() && Deviation(*edge->curve->geom, *straight, *surface.geom, low, high) < gap) return straight;
  return Follower(edge, surface).Follow(low, high);
}

Handle(Geom2d_Curve) ParameterCurveOf(const MDLCoEdge* coedge) {
  if (!coedge->pcurve.IsNull()) return coedge->pcurve;
  Handle(Geom2d_Curve)& curve = FactsOf(coedge).curve;
  if (curve.IsNull()) curve = ParameterCurve(coedge->edge, *coedge->loop->face->surface);
  return curve;
}

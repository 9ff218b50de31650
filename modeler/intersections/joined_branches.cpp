#include "modeler/intersections/joined_branches.h"

#include <GeomConvert.hxx>
#include <GeomConvert_CompCurveToBSplineCurve.hxx>
#include <Geom_BSplineCurve.hxx>
#include <Geom_Circle.hxx>
#include <Precision.hxx>
#include <gp_Circ.hxx>
#include <optional>

#include "modeler/geometry/geometry.h"
#include "modeler/geometry/zero_between.h"
#include "modeler/records/occt_values.h"

namespace {

constexpr double kGap = 1e-5;        // between pieces cut at one seam
constexpr double kContinues = -0.9;  // cosine between the ways out of both ends

using Spline = Handle(Geom_BSplineCurve);

/// One end of a piece: 2 * piece, + 1 for the far one.
struct End {
  FRPosition point;
  FRUnitVector out;
};

std::vector<End> EndsOf(const std::vector<Spline>& pieces) {
  std::vector<End> ends;
  for (const Spline& piece : pieces) {
    const MOD_CURVE curve = FreeCurve(NaturalCurve(piece));
    FRPosition point;
    FRUnitVector tangent;
    curve.eval_position(piece->FirstParameter(), point, &tangent);
    ends.push_back({point, -tangent});
    curve.eval_position(piece->LastParameter(), point, &tangent);
    ends.push_back({point, tangent});
  }
  return ends;
}

/// For each end the one that continues it best, -1 for none. Where branches cross, four
/// ends meet and pair straight on.
std::vector<int> Partners(const std::vector<End>& ends) {
  struct Joint {
    double turn;
    int a, b;
  };
  std::vector<Joint> joints;
  for (int a = 0; a < int(ends.size()); ++a)
    for (int b = a + 1; b < int(ends.size()); ++b) {
      const double turn = ends[a].out % ends[b].out;
      if (ends[a].point.distance(ends[b].point) < kGap && turn < kContinues) joints.push_back({turn, a, b});
    }
  std::stable_sort(joints.begin(), joints.end(), [](const Joint& x, const Joint& y) { return x.turn < y.turn; });
  std::vector<int> partner(ends.size(), -1);
  for (const Joint& joint : joints) {
    if (partner[joint.a] < 0 && partner[joint.b] < 0) partner[joint.a] = joint.b, partner[joint.b] = joint.a;
  }
  return partner;
}

/// The same stretch found twice.
bool IsRepeated(const std::vector<Spline>& pieces, const Spline& piece) {
  const auto middle = [](const Spline& s) { return s->Value((s->FirstParameter() + s->LastParameter()) / 2); };
  return std::any_of(pieces.begin(), pieces.end(), [&](const Spline& other) {
    const bool same = other->StartPoint().Distance(piece->StartPoint()) < kGap &&
                      other->EndPoint().Distance(piece->EndPoint()) < kGap;
    const bool turned = other->StartPoint().Distance(piece->EndPoint()) < kGap &&
                        other->EndPoint().Distance(piece->StartPoint()) < kGap;
    return (same || turned) && middle(other).Distance(middle(piece)) < kGap;
  });
}

Spline Joined(const std::vector<Spline>& pieces, const std::vector<int>& chain) {
  if (chain.size() == 1) return pieces[chain.front()];
  GeomConvert_CompCurveToBSplineCurve whole(pieces[chain.front()]);
  for (size_t i = 1; i < chain.size(); ++i) whole.Add(pieces[chain[i]], 2 * kGap, true);
  return whole.BSplineCurve();
}

/// The pieces of each branch in order, starting at a loose end where there is one.
std::vector<std::vector<int>> Chains(const std::vector<int>& partner) {
  std::vector<std::vector<int>> chains;
  std::vector<bool> used(partner.size() / 2, false);
  const auto follow = [&](int entry) {
    std::vector<int> chain;
    for (int end = entry; end >= 0 && !used[end / 2]; end = partner[end ^ 1]) {
      used[end / 2] = true;
      chain.push_back(end / 2);
    }
    if (!chain.empty()) chains.push_back(chain);
  };
  for (int end = 0; end < int(partner.size()); ++end)
    if (partner[end] < 0) follow(end);
  for (int end = 0; end < int(partner.size()); end += 2) follow(end);
  return chains;
}

/// How far the curve at `t` lies behind the window border of a closed direction, in periods
/// from -1/2 to 1/2.
class Border {
 public:
  Border(const CurveState& curve, const MDLSurface& surface, int direction)
      : m_curve(curve), m_surface(surface), m_direction(direction) {
    m_period = direction ? PeriodV(surface.geom) : PeriodU(surface.geom);
    m_start = direction ? surface.window.v_range().low() : surface.window.u_range().low();
  }
  bool Exists() const { return m_period > 0; }
  double operator()(double t) const {
    double uv[2] = {0, 0};
    NearestParameters(m_surface, FromOcct(m_curve.geom->Value(t)), uv[0], uv[1]);
    return std::remainder(uv[m_direction] - m_start, m_period) / m_period;
  }

 private:
  const CurveState& m_curve;
  const MDLSurface& m_surface;
  int m_direction;
  double m_period, m_start;
};

/// Where the closed curve crosses the border; with `winding` only if it goes round.
std::optional<double> Crossing(const CurveState& curve, const Border& border, bool winding) {
  constexpr int kSteps = 64;
  const double step = (curve.high - curve.low) / kSteps;
  std::optional<double> crossing;
  double turns = 0, last = border(curve.low);
  if (last == 0) crossing = curve.low;
  for (int i = 1; i <= kSteps; ++i) {
    const double t = curve.low + i * step, next = border(t), way = next - last;
    const bool jumps = std::fabs(way) > 0.5;  // opposite to the border, not at it
    turns += jumps ? way - std::copysign(1, way) : way;
    if (!crossing && !jumps && (last < 0) != (next < 0)) crossing = ZeroBetween(t - step, last, t, next, border);
    last = next;
  }
  return winding && std::fabs(turns) < 0.5 ? std::nullopt : crossing;
}

void StartAt(CurveState& curve, double t) {
  const double period = Period(curve.geom);
  if (const auto circle = Handle(Geom_Circle)::DownCast(curve.geom)) {
    gp_Circ turned = circle->Circ();
    turned.Rotate(turned.Axis(), t);
    curve = NaturalCurve(new Geom_Circle(turned));
  } else if (curve.type == mil_curve_type::general) {
    const Spline spline = Spline::DownCast(curve.geom->Copy());
    spline->SetOrigin(IntoPeriod(t, spline->FirstParameter(), period), 1e-9 * period);
    curve = NaturalCurve(spline);
  } else {
    curve.low = t;
    curve.high = t + period;
  }
}

}  // namespace

std::vector<CurveState> JoinedBranches(const std::vector<Handle(Geom_Curve)>& pieces) {
  std::vector<CurveState> branches;
  std::vector<Spline> bounded;
  for (const Handle(Geom_Curve) & piece : pieces) {
    if (Precision::IsInfinite(piece->FirstParameter()) || Precision::IsInfinite(piece->LastParameter())) {
      branches.push_back(NaturalCurve(piece));
      continue;
    }
    const Spline spline = GeomConvert::CurveToBSplineCurve(piece);
    if (!IsRepeated(bounded, spline)) bounded.push_back(spline);
  }
  for (const std::vector<int>& chain : Chains(Partners(EndsOf(bounded)))) {
    const Spline whole = Joined(bounded, chain);
    if (whole->StartPoint().Distance(whole->EndPoint()) < kGap) whole->SetPole(whole->NbPoles(), whole->StartPoint());
    double t0 = whole->FirstParameter(), t1 = whole->LastParameter();
    bool changed;
    branches.push_back(ExactCurve(whole, t0, t1, changed));
  }
  return branches;
}

void StartAtBorder(CurveState& curve, const MDLSurface& a, const MDLSurface& b) {
  if (Period(curve.geom) == 0) return;
  for (bool winding : {true, false})
    for (const MDLSurface* surface : {&a, &b})
      for (int direction : {0, 1}) {
        const Border border(curve, *surface, direction);
        if (!border.Exists()) continue;
        if (const std::optional<double> t = Crossing(curve, border, winding)) return StartAt(curve, *t);
      }
}

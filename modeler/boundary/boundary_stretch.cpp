#include "modeler/boundary/boundary_stretch.h"

#include <Geom_Circle.hxx>
#include <Geom_ElementarySurface.hxx>
#include <Geom_Plane.hxx>

#include "modeler/boundary/loop_trace.h"
#include "modeler/geometry/geometry.h"
#include "modeler/geometry/zero_between.h"

namespace {

constexpr double kStraight = 1e-10;  // deviation that still counts as straight
constexpr double kGap = 1e-4;        // between edges that should meet: closed, or lines slip through
constexpr double kStill = 1e-9;      // length by which a parameter only seems to change

void Rates(const Stretch& stretch, const MDLSurface& surface, double t, double rates[2]) {
  double uv[2];
  ParametersOn(stretch, surface, t, uv);
  RatesOn(stretch, surface, t, uv, rates);
}

/// Where u or v turns back between the ends. A trace goes in steps short enough for one
/// turning point each.
std::vector<double> TurningPoints(const Stretch& stretch, const MDLSurface& surface) {
  double rates[2][2];
  for (int end : {0, 1}) RatesOn(stretch, surface, stretch.t[end], stretch.at[end], rates[end]);
  gp_Pnt point;
  gp_Vec along[2];
  surface.geom->D1(stretch.at[0][0], stretch.at[0][1], point, along[0], along[1]);

  std::vector<double> turns;
  for (int d : {0, 1}) {
    const double first = rates[0][d], last = rates[1][d];
    const double least = kStill / std::max(along[d].Magnitude() * std::fabs(stretch.t[1] - stretch.t[0]), kStill);
    if (first * last >= 0 || std::min(std::fabs(first), std::fabs(last)) < least) continue;
    turns.push_back(ZeroBetween(stretch.t[0], first, stretch.t[1], last, [&](double t) {
      double now[2];
      Rates(stretch, surface, t, now);
      return now[d];
    }));
  }
  if (turns.size() == 2 && (turns[0] > turns[1]) != (stretch.t[0] > stretch.t[1])) std::swap(turns[0], turns[1]);
  return turns;
}

bool IsStraight(const Stretch& stretch, const MDLSurface& surface) {
  const bool isLine = stretch.coedge->edge->curve->type == mil_curve_type::line;
  if (isLine && surface.geom->IsKind(STANDARD_TYPE(Geom_Plane))) return true;
  constexpr double kPart = 0.3;  // off the middle, where an S meets its chord
  double uv[2];
  ParametersOn(stretch, surface, stretch.t[0] + kPart * (stretch.t[1] - stretch.t[0]), uv);
  for (int d : {0, 1}) {
    const double chord = stretch.at[0][d] + kPart * (stretch.at[1][d] - stretch.at[0][d]);
    if (std::fabs(uv[d] - chord) > kStraight) return false;
  }
  return true;
}

void Cut(Stretch rest, const MDLSurface& surface, std::vector<Stretch>& out) {
  rest.straight = IsStraight(rest, surface);
  const std::vector<double> turns = rest.straight ? std::vector<double>() : TurningPoints(rest, surface);
  for (const double turn : turns) {
    Stretch piece = rest;
    piece.t[1] = rest.t[0] = turn;
    ParametersOn(piece, surface, turn, piece.at[1]);
    std::copy(piece.at[1], piece.at[1] + 2, rest.at[0]);
    out.push_back(piece);
  }
  out.push_back(rest);
}

/// A round hole in a flat face, of which one may have thousands: its turning points lie a
/// quarter apart. False for any other loop.
bool CutRoundHole(const MDLLoop* loop, const MDLSurface& surface, std::vector<Stretch>& out) {
  const MDLCoEdge* coedge = loop->start;
  const auto plane = Handle(Geom_Plane)::DownCast(surface.geom);
  if (plane.IsNull() || !coedge || coedge->next != coedge || !coedge->edge->curve) return false;
  const auto circle = Handle(Geom_Circle)::DownCast(coedge->edge->curve->geom);
  if (circle.IsNull()) return false;

  const auto inPlane = [&](const gp_XYZ& way) {
    return gp_XY(way.Dot(plane->Position().XDirection().XYZ()), way.Dot(plane->Position().YDirection().XYZ()));
  };
  const gp_XY centre = inPlane(circle->Location().XYZ() - plane->Location().XYZ());
  const gp_XY x = inPlane(circle->XAxis().Direction().XYZ()) * circle->Radius();
  const gp_XY y = inPlane(circle->YAxis().Direction().XYZ()) * circle->Radius();
  const double flatness = std::fabs(x.Crossed(y)) / std::pow(circle->Radius(), 2);
  if (flatness < 1 - FR_RESNOR) return false;  // it still has to be moved into the plane

  const auto at = [&](double t) { return centre + x * std::cos(t) + y * std::sin(t); };
  const MDLEdge& edge = *coedge->edge;
  const double from = coedge->along ? edge.t0 : edge.t1, to = coedge->along ? edge.t1 : edge.t0;
  const double quarter = to > from ? FR_PI_by_2 : -FR_PI_by_2;
  const double firstTurn = from + std::remainder(std::atan2(y.X(), x.X()) - from, quarter);

  double last = from;
  gp_XY start = at(from);
  const auto goOnTo = [&](double t) {
    const gp_XY end = at(t);
    out.push_back({coedge, {last, t}, {{start.X(), start.Y()}, {end.X(), end.Y()}}, false});
    last = t, start = end;
  };
  for (double t = firstTurn; (to - t) / quarter > FR_RESNOR; t += quarter)
    if ((t - from) / quarter > FR_RESNOR) goOnTo(t);
  goOnTo(to);
  return true;
}

}  // namespace

std::vector<Stretch> CutBoundary(const std::vector<const MDLLoop*>& loops, const MDLSurface& surface, bool along) {
  std::vector<Stretch> stretches;
  for (const MDLLoop* loop : loops) {
    if (CutRoundHole(loop, surface, stretches)) continue;
    const LoopTrace trace = Trace(loop, surface, along);
    for (std::size_t i = 1; i < trace.points.size(); ++i) {
      const LoopTrace::Point &a = trace.points[i - 1], &b = trace.points[i];
      const Stretch stretch{b.coedge, {a.t, b.t}, {{a.at[0], a.at[1]}, {b.at[0], b.at[1]}}, !b.coedge};
      if (b.coedge) {
        Cut(stretch, surface, stretches);
      } else if (i > 1 && std::hypot(b.at[0] - a.at[0], b.at[1] - a.at[1]) < kGap) {
        std::copy(b.at, b.at + 2, stretches.back().at[1]);
      } else {
        stretches.push_back(stretch);
      }
    }
  }
  return stretches;
}

void ParametersOn(const Stretch& stretch, const MDLSurface& surface, double t, double uv[2]) {
  const double length = stretch.t[1] - stretch.t[0], part = length != 0 ? (t - stretch.t[0]) / length : 0;
  for (int d : {0, 1}) uv[d] = stretch.at[0][d] + part * (stretch.at[1][d] - stretch.at[0][d]);
  ParametersFrom(stretch.coedge, surface, t, uv);
  const double periods[] = {PeriodU(surface.geom), PeriodV(surface.geom)};
  for (int d : {0, 1}) {
    if (periods[d]) uv[d] = stretch.at[0][d] + std::remainder(uv[d] - stretch.at[0][d], periods[d]);
  }
}

/// The tangent of the edge in the frame of the surface's two, which need not be square.
void RatesOn(const Stretch& stretch, const MDLSurface& surface, double t, const double uv[2], double rates[2]) {
  if (FollowsParameterCurve(stretch.coedge, surface)) {
    gp_Pnt2d point;
    gp_Vec2d tangent;
    stretch.coedge->pcurve->D1(t, point, tangent);
    rates[0] = tangent.X(), rates[1] = tangent.Y();
    return;
  }
  gp_Pnt point;
  gp_Vec tangent, du, dv;
  stretch.coedge->edge->curve->geom->D1(t, point, tangent);
  surface.geom->D1(uv[0], uv[1], point, du, dv);
  const double uu = du.Dot(du), uv2 = du.Dot(dv), vv = dv.Dot(dv), determinant = uu * vv - uv2 * uv2;
  const bool regular = determinant > FR_RESNOR * FR_RESNOR * uu * vv && determinant > 0;
  rates[0] = regular ? (tangent.Dot(du) * vv - tangent.Dot(dv) * uv2) / determinant : 0;
  rates[1] = regular ? (tangent.Dot(dv) * uu - tangent.Dot(du) * uv2) / determinant : 0;
}

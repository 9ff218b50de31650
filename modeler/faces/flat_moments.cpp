#include "modeler/faces/flat_moments.h"

#include <Geom_BSplineCurve.hxx>
#include <Geom_Circle.hxx>
#include <Geom_Plane.hxx>
#include <algorithm>
#include <cmath>

#include "modeler/geometry/gauss.h"
#include "modeler/geometry/geometry.h"
#include "modeler/records/facts.h"
#include "modeler/records/occt_values.h"

namespace {

/// Appends the end of a stretch, and before it as many halves as it takes for the curve to
/// bend and change its pace no more than the nodes can follow.
void AppendStretch(const Geom_Curve& curve, double from, double to, int halvings, std::vector<double>& stops) {
  gp_Pnt point;
  gp_Vec first, last;
  curve.D1(from, point, first);
  curve.D1(to, point, last);
  const double a = first.Magnitude(), b = last.Magnitude();
  const bool isSimple = first.Dot(last) > -FR_RESANG * a * b && std::max(a, b) < 2 * std::min(a, b);
  if (!isSimple && halvings > 0) {
    AppendStretch(curve, from, (from + to) / 2, halvings - 1, stops);
    AppendStretch(curve, (from + to) / 2, to, halvings - 1, stops);
    return;
  }
  stops.push_back(to);
}

std::vector<double> StretchesOf(const MDLEdge* edge) {
  if (edge->curve->type == mil_curve_type::line) return {edge->t0, edge->t1};
  constexpr int kHalvings = 10;
  const double low = std::min(edge->t0, edge->t1), high = std::max(edge->t0, edge->t1);
  std::vector<double> smooth{low};
  if (const auto spline = Handle(Geom_BSplineCurve)::DownCast(edge->curve->geom)) {
    const double period = Period(edge->curve->geom);
    for (double turn = 0; turn <= period; turn += std::max(period, 1.0))
      for (int i = 1; i <= spline->NbKnots(); ++i)
        if (spline->Knot(i) + turn > smooth.back() && spline->Knot(i) + turn < high)
          smooth.push_back(spline->Knot(i) + turn);
  } else {
    smooth.push_back((low + high) / 2);  // a closed curve ends as it starts
  }
  smooth.push_back(high);
  std::vector<double> stops{low};
  for (std::size_t i = 1; i < smooth.size(); ++i)
    AppendStretch(*edge->curve->geom, smooth[i - 1], smooth[i], kHalvings, stops);
  if (edge->t0 > edge->t1) std::reverse(stops.begin(), stops.end());
  return stops;
}

/// Directions in a face's plane. The face looks along their product.
struct FlatFrame {
  explicit FlatFrame(const MDLFace* face) {
    const gp_Ax3& plane = Handle(Geom_Plane)::DownCast(face->surface->geom)->Position();
    across = gp_Vec(plane.XDirection());
    up = gp_Vec(plane.YDirection()) * (face->along ? 1 : -1);
  }
  gp_Vec across, up;
};

gp_Pnt EndOn(const MDLCoEdge* coedge, bool atEnd) {
  const MDLEdge* edge = coedge->edge;
  return edge->curve->geom->Value(atEnd == coedge->along ? edge->t1 : edge->t0);
}

/// What a loop encloses in the plane: the edges tell that without parameters. They meet no better than the file's
/// tolerance: without the gaps between them the result would depend on where one looks from.
LoopFacts::Flat Enclosed(const MDLLoop* loop, const FlatFrame& frame) {
  const gp_Pnt origin = EndOn(loop->start, false);
  double area = 0;
  gp_XYZ first(0, 0, 0);
  const auto add = [&](const gp_Pnt& point, const gp_Vec& way) {
    const gp_Vec q(origin, point);
    const double x = q.Dot(frame.across), y = q.Dot(frame.up), dx = way.Dot(frame.across), dy = way.Dot(frame.up);
    area += (x * dy - y * dx) / 2;
    first += (frame.across.XYZ() * (x * x * dy) - frame.up.XYZ() * (y * y * dx)) / 2;
  };
  const auto addEdge = [&](const MDLCoEdge* coedge) {
    const MDLEdge* edge = coedge->edge;
    const auto addAt = [&](double t, double weight) {
      gp_Pnt point;
      gp_Vec tangent;
      edge->curve->geom->D1(t, point, tangent);
      add(point, tangent * (coedge->along ? weight : -weight));
    };
    const std::vector<double> stops = StretchesOf(edge);
    for (std::size_t i = 1; i < stops.size(); ++i)
      edge->curve->type == mil_curve_type::line ? VisitNodes<2>(stops[i - 1], stops[i], addAt)
                                                : VisitNodes<8>(stops[i - 1], stops[i], addAt);
  };
  const auto addGap = [&](const gp_Pnt& from, const gp_Pnt& to) {
    const gp_Vec way(from, to);
    VisitNodes<2>(0, 1, [&](double part, double weight) { add(from.Translated(way * part), way * weight); });
  };
  for (const MDLCoEdge* coedge : Ring(loop->start)) {
    addEdge(coedge);
    addGap(EndOn(coedge, true), EndOn(coedge->next, false));
  }
  const MDLFace* face = loop->face;
  return {face->surface->geom.get(), face->along, FromOcct(origin), area, FromOcct(gp_Vec(first))};
}

/// A round hole, of which a plate may have thousands, is measured without a walk. Nothing for any other loop.
std::optional<LoopFacts::Flat> EnclosedByCircle(const MDLLoop* loop, const FlatFrame& frame) {
  constexpr double kTurn = 2 * FR_PI - FR_RESNOR;
  const MDLCoEdge* const side = loop->start;
  const MDLEdge* const edge = side->edge;
  const auto round = Handle(Geom_Circle)::DownCast(edge->curve->geom);
  if (side->next != side || round.IsNull() || std::fabs(edge->t1 - edge->t0) < kTurn) return {};
  const gp_Vec out = frame.across.Crossed(frame.up), axis = round->Axis().Direction();
  if (out.Crossed(axis).Magnitude() > FR_RESNOR) return {};
  const bool isPositive = (out.Dot(axis) > 0) == ((edge->t1 > edge->t0) == side->along);
  const double area = FR_PI * round->Radius() * round->Radius();
  const MDLFace* face = loop->face;
  return LoopFacts::Flat{face->surface->geom.get(), face->along, FromOcct(round->Location()), isPositive ? area : -area,
                         FRVector()};
}

const LoopFacts::Flat& EnclosedBy(const MDLLoop* loop, const FlatFrame& frame) {
  std::optional<LoopFacts::Flat>& flat = loop->facts.flat;
  const MDLFace* face = loop->face;
  if (!flat || flat->plane != face->surface->geom.get() || flat->along != face->along)
    flat = EnclosedByCircle(loop, frame);
  if (!flat) flat = Enclosed(loop, frame);
  return *flat;
}

}  // namespace

FaceMoments MomentsOnPlane(const MDLLoop* loop, const FRPosition& origin) {
  const FlatFrame frame(loop->face);
  const LoopFacts::Flat& flat = EnclosedBy(loop, frame);
  const FRVector normal = FromOcct(frame.across.Crossed(frame.up));
  FaceMoments moments;
  moments.origin = origin;
  moments.area = flat.area;
  moments.first = flat.first + (flat.origin - origin) * flat.area;
  moments.normal = normal * flat.area;
  moments.product[0] = normal * moments.first.x();
  moments.product[1] = normal * moments.first.y();
  moments.product[2] = normal * moments.first.z();
  return moments;
}

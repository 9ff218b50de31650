#include <Geom_Line.hxx>
#include <Geom_ToroidalSurface.hxx>
#include <gp_Lin.hxx>

#include "modeler/geometry/geometry.h"
#include "modeler/geometry/nearest_on_curve.h"
#include "modeler/intersections/clearance.h"
#include "modeler/intersections/contacts.h"
#include "modeler/intersections/meet_general.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

// Where a curve meets a surface or another curve, within its limits.

namespace {

std::vector<double> Divided(double low, double high, int parts) {
  std::vector<double> stops;
  for (int i = 0; i <= parts; ++i) stops.push_back(low + (high - low) * i / parts);
  return stops;
}

/// Stops between which a curve bends little. A line needs none: its distance from a convex
/// body falls and then grows.
std::vector<double> StopsAlong(const CurveState& curve) {
  if (curve.type == mil_curve_type::line) return {curve.low, curve.high};
  if (curve.type != mil_curve_type::general) {
    constexpr double kStep = FR_PI / 12;
    return Divided(curve.low, curve.high, std::max(4, static_cast<int>((curve.high - curve.low) / kStep)));
  }
  // Its samples lie as close as its knots, which may be closer by far than it bends.
  constexpr double kTurn = 0.15;
  const double step = (curve.high - curve.low) / 24;
  std::vector<double> stops{curve.low};
  gp_Vec last = curve.geom->DN(curve.low, 1);
  const auto reach = [&](double t, const gp_Vec& tangent) {
    const double from = stops.back(), turn = std::atan2(last.Crossed(tangent).Magnitude(), last.Dot(tangent));
    const int parts = static_cast<int>(std::ceil(std::max(turn / kTurn, (t - from) / step)));
    if (parts <= 1 && t < curve.high) return;
    for (int i = 1; i <= std::max(parts, 1); ++i) stops.push_back(from + (t - from) * i / std::max(parts, 1));
    last = tangent;
  };
  SamplesOf(curve).Between(curve.low, curve.high,
                           [&](double t, const CurveSamples::Sample& sample) { reach(t, sample.tangent); });
  reach(curve.high, curve.geom->DN(curve.high, 1));
  return stops;
}

/// A line meets a torus up to four times, all within the ball around it.
std::vector<double> StopsNearTorus(const CurveState& curve, const Geom_ToroidalSurface& torus) {
  const gp_Lin line = Handle(Geom_Line)::DownCast(curve.geom)->Lin();
  const double middle = gp_Vec(line.Location(), torus.Location()).Dot(gp_Vec(line.Direction()));
  const double reach = (torus.MajorRadius() + torus.MinorRadius()) * 1.01;
  const double low = std::clamp(middle - reach, curve.low, curve.high);
  const double high = std::clamp(middle + reach, curve.low, curve.high);
  return low < high ? Divided(low, high, 32) : std::vector<double>{curve.low, curve.high};
}

std::vector<double> MeetElementary(const CurveState& curve, const Handle(Geom_Surface) & surface,
                                   const ClearanceOf& clearance) {
  const auto torus = Handle(Geom_ToroidalSurface)::DownCast(surface);
  const bool lineOnTorus = curve.type == mil_curve_type::line && !torus.IsNull();
  return Contacts(lineOnTorus ? StopsNearTorus(curve, *torus) : StopsAlong(curve), [&](double t) {
    gp_Pnt point;
    gp_Vec tangent;
    curve.geom->D1(t, point, tangent);
    const Clearance at = clearance(point);
    return Approach{at.distance, at.away.Dot(tangent), tangent.Magnitude()};
  });
}

/// The nearest point of `other` is followed while `curve` runs by.
std::vector<double> MeetCurve(const CurveState& curve, const CurveState& other) {
  return Contacts(StopsAlong(curve), [&](double t) {
    gp_Pnt point;
    gp_Vec tangent;
    curve.geom->D1(t, point, tangent);
    const gp_Pnt foot = other.geom->Value(NearestBetween(other, other.low, other.high, FromOcct(point)));
    return Approach{foot.Distance(point), gp_Vec(foot, point).Dot(tangent), tangent.Magnitude()};
  });
}

/// Hands the points over as the caller frees them, none twice.
int Deliver(const CurveState& curve, const std::vector<double>& parameters, int& count, FRPosition*& points) {
  std::vector<FRPosition> found;
  for (double t : parameters) {
    const FRPosition p = FromOcct(curve.geom->Value(t));
    if (std::find(found.begin(), found.end(), p) == found.end()) found.push_back(p);
  }
  count = static_cast<int>(found.size());
  points = found.empty() ? nullptr : new FRPosition[found.size()];
  std::copy(found.begin(), found.end(), points);
  return count > 0;
}

}  // namespace

int MilIntersectors::IntersectSurfaceWithCurve(const MOD_SURFACE& s, const MOD_CURVE& c, int& count,
                                               FRPosition*& points) {
  count = 0;
  points = nullptr;
  const MDLSurface* surface = s.data();
  const MDLCurve* curve = c.data();
  if (!surface || surface->geom.IsNull() || !IsDefined(curve)) return 0;
  return Guarded([&] {
    const ClearanceOf clearance = ElementaryClearance(surface->geom);
    const std::vector<double> meetings = clearance ? MeetElementary(*curve, surface->geom, clearance)
                                                   : MeetGeneral(*curve, *surface, StopsAlong(*curve));
    return Deliver(*curve, meetings, count, points);
  });
}

int MilIntersectors::IntersectCurveWithCurve(const MOD_CURVE& c1, const MOD_CURVE& c2, int& count,
                                             FRPosition*& points) {
  count = 0;
  points = nullptr;
  if (!IsDefined(c1.data()) || !IsDefined(c2.data())) return 0;
  return Guarded([&] {
    const CurveState &first = *c1.data(), &second = *c2.data();
    // The one that bends is followed: a long line would pass it twice between two stops.
    if (first.type != mil_curve_type::line || second.type == mil_curve_type::line) {
      return Deliver(first, MeetCurve(first, second), count, points);
    }
    std::vector<double> meetings;
    for (double t : MeetCurve(second, first)) {
      meetings.push_back(NearestBetween(first, first.low, first.high, FromOcct(second.geom->Value(t))));
    }
    std::sort(meetings.begin(), meetings.end());
    return Deliver(first, meetings, count, points);
  });
}

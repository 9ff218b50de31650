#include "modeler/intersections/meet_general.h"

#include <Geom_SurfaceOfLinearExtrusion.hxx>
#include <algorithm>
#include <cmath>

#include "modeler/geometry/geometry.h"
#include "modeler/geometry/surface_evaluation.h"
#include "modeler/intersections/contacts.h"
#include "modeler/records/occt_values.h"

// Most of the curve is farther from the surface than it is long and is passed over in large pieces. What comes close is
// cut into small ones along which the surface bends no more than once.

namespace {

struct Stop {
  double t;
  gp_Pnt point;
};

/// A point of the curve and the nearest one on the surface.
struct Foot {
  double t, u, v;
  gp_Pnt point, on;
  double Distance() const { return point.Distance(on); }
};
using Stretch = std::vector<Foot>;

constexpr double kLeastSpacing = 1e-3;  // of surfaces that have shrunk to a point

class Search {
 public:
  Search(const CurveState& curve, const MDLSurface& surface)
      : m_curve(curve), m_surface(surface), m_spacing(std::max(SpacingOf(surface), kLeastSpacing)) {
    const auto extrusion = Handle(Geom_SurfaceOfLinearExtrusion)::DownCast(surface.geom);
    if (!extrusion.IsNull()) m_sweep = gp_Vec(extrusion->Direction());
  }

  std::vector<Stretch> StretchesNear(const std::vector<double>& stops) const {
    std::vector<Stretch> near;
    for (std::size_t i = 1; i < stops.size(); ++i) AddNear(At(stops[i - 1]), At(stops[i]), near);
    return near;
  }

  std::vector<double> MeetingsAlong(const Stretch& stretch) const {
    std::vector<double> stops;
    for (const Foot& foot : stretch) stops.push_back(foot.t);
    return Contacts(stops, [&](double t) { return ApproachAt(t, stretch); });
  }

 private:
  Stop At(double t) const { return {t, m_curve.geom->Value(t)}; }

  /// What lies between two points for the surface: nothing changes along the way on which it is extruded, and a line
  /// may run that way for ever.
  double Apart(const Stop& a, const Stop& b) const {
    const gp_Vec way(a.point, b.point);
    return (way - m_sweep * way.Dot(m_sweep)).Magnitude();
  }

  Foot FootAt(const Stop& stop) const {
    Foot foot{stop.t, 0, 0, stop.point, {}};
    NearestParameters(m_surface, FromOcct(foot.point), foot.u, foot.v);
    foot.on = m_surface.geom->Value(foot.u, foot.v);
    return foot;
  }

  void AddNear(const Stop& low, const Stop& high, std::vector<Stretch>& near) const {
    const Stop middle = At((low.t + high.t) / 2);
    const double reach = 1.1 * std::max(Apart(low, middle), Apart(middle, high));
    if (IsFarther(m_surface, FromOcct(middle.point), reach + FR_KERN_RESABS)) return;
    if (reach > m_spacing) {
      AddNear(low, middle, near);
      AddNear(middle, high, near);
      return;
    }
    if (near.empty() || near.back().back().t != low.t) near.push_back({FootAt(low)});
    near.back().push_back(FootAt(high));
  }

  /// Between two stops the foot is not far from theirs.
  Foot FootBetween(double t, const Stretch& stretch) const {
    const auto next = std::lower_bound(stretch.begin() + 1, stretch.end() - 1, t,
                                       [](const Foot& foot, double s) { return foot.t < s; });
    for (const Foot& known : {*(next - 1), *next})
      if (known.t == t) return known;
    Foot nearest{t, 0, 0, m_curve.geom->Value(t), gp_Pnt(HUGE_VAL, 0, 0)};
    for (const Foot& start : {*(next - 1), *next}) {
      Foot foot{t, start.u, start.v, nearest.point, {}};
      NearestParametersFrom(m_surface, FromOcct(foot.point), foot.u, foot.v);
      foot.on = m_surface.geom->Value(foot.u, foot.v);
      if (foot.Distance() < nearest.Distance()) nearest = foot;
    }
    return nearest;
  }

  /// The surface has two sides, except from beyond its border.
  Approach ApproachAt(double t, const Stretch& stretch) const {
    const Foot foot = FootBetween(t, stretch);
    gp_Pnt point;
    gp_Vec along;
    m_curve.geom->D1(t, point, along);
    const gp_Vec away(foot.on, foot.point), normal = FirstOrder(m_surface, foot.u, foot.v).normal;
    const double distance = away.Magnitude(), height = away.Dot(normal);
    const bool isBeyond = distance > FR_KERN_RESABS && std::fabs(height) < 0.999 * distance;
    if (isBeyond) return {distance, away.Dot(along), along.Magnitude()};
    return {std::copysign(distance, height), normal.Dot(along), along.Magnitude()};
  }

  const CurveState& m_curve;
  const MDLSurface& m_surface;
  const double m_spacing;
  gp_Vec m_sweep;  // of an extrusion
};

}  // namespace

std::vector<double> MeetGeneral(const CurveState& curve, const MDLSurface& surface, const std::vector<double>& stops) {
  const Search search(curve, surface);
  std::vector<double> meetings;
  for (const Stretch& stretch : search.StretchesNear(stops))
    for (const double t : search.MeetingsAlong(stretch)) meetings.push_back(t);
  return meetings;
}

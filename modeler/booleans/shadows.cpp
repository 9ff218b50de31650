#include "modeler/booleans/shadows.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRepBuilderAPI_MakeEdge.hxx>
#include <GeomProjLib.hxx>
#include <Geom_Circle.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Ellipse.hxx>
#include <algorithm>
#include <cmath>
#include <gp_Circ.hxx>
#include <gp_Elips.hxx>
#include <gp_Lin.hxx>
#include <gp_Pln.hxx>
#include <vector>

#include "modeler/records/occt_values.h"

namespace {

constexpr int kSteps = 64;                // along a curve
constexpr double kSame = 50 * FR_RESABS;  // what drawings of parts leave between lines that were meant to be one

/// The range of an edge in steps.
struct Steps {
  double low, high;

  double operator[](int i) const { return low + (high - low) * i / kSteps; }

  /// Where around a step a value is greatest that has one peak there.
  template <class Value>
  double PeakAround(int step, const Value& value) const {
    constexpr int kThirds = 40;
    double from = (*this)[std::max(step - 1, 0)], to = (*this)[std::min(step + 1, kSteps)];
    for (int i = 0; i < kThirds; ++i) {
      const double third = (to - from) / 3;
      if (value(from + third) < value(to - third))
        from += third;
      else
        to -= third;
    }
    return (from + to) / 2;
  }
};

bool AreClose(const gp_Pnt& a, const gp_Pnt& b) {
  return a.Distance(b) < kSame;
}

}  // namespace

Shadows::Shadows(const FRPosition& root, const FRUnitVector& normal, const FRVector& along)
    : m_plane(new Geom_Plane(ToPnt(root), ToDir(normal))), m_along(ToDir(normalise(along))) {}

void Shadows::Add(const MDLEdge* edge) {
  if (!edge || !edge->curve) return;
  const Handle(Geom_Curve) curve = edge->curve->geom;
  const double low = std::min(edge->t0, edge->t1), high = std::max(edge->t0, edge->t1);
  gp_Pnt ends[2];
  if (IsStraight(curve, low, high, ends)) {
    if (ends[0].Distance(ends[1]) > FR_RESABS) Keep(BRepBuilderAPI_MakeEdge(ends[0], ends[1]));
    return;
  }
  if (curve->IsKind(STANDARD_TYPE(Geom_Circle)) || curve->IsKind(STANDARD_TYPE(Geom_Ellipse))) {
    Keep(EllipseOnPlane(curve, low, high));
    return;
  }
  const TopoDS_Edge arc = ArcOfRoundWall(edge, low, high);
  if (!arc.IsNull()) return Keep(arc);
  const Handle(Geom_Curve) shadow = OnPlane(curve);
  const std::vector<double> turns = TurnsOf(curve, low, high);
  for (std::size_t i = 1; i < turns.size(); ++i) Keep(BRepBuilderAPI_MakeEdge(shadow, turns[i - 1], turns[i]));
}

/// Where a curve runs along the rays its shadow turns back, and may cover itself from there on, which a tool can't.
/// These places, between the ends.
std::vector<double> Shadows::TurnsOf(const Handle(Geom_Curve) & curve, double low, double high) const {
  constexpr double kUpright = 0.01;  // radians off the rays
  const Steps steps{low, high};
  const auto upright = [&](double at) {
    gp_Pnt point;
    gp_Vec tangent;
    curve->D1(at, point, tangent);
    return -tangent.Crossed(m_along).Magnitude() / std::max(tangent.Magnitude(), gp::Resolution());
  };
  std::vector<double> turns{low};
  for (int i = 1; i < kSteps; ++i) {
    if (upright(steps[i]) < upright(steps[i - 1]) || upright(steps[i]) <= upright(steps[i + 1])) continue;
    const double peak = steps.PeakAround(i, upright);
    if (upright(peak) > -kUpright) turns.push_back(peak);
  }
  turns.push_back(high);
  return turns;
}

void Shadows::Keep(const TopoDS_Edge& shadow) {
  const BRepAdaptor_Curve curve(shadow);
  const double low = curve.FirstParameter(), high = curve.LastParameter();
  Course course;
  for (std::size_t i = 0; i < course.size(); ++i) course[i] = curve.Value(low + (high - low) * i / (course.size() - 1));
  const double place = course[course.size() / 2].XYZ().Dot(gp_XYZ(0.48, 0.6, 0.64));
  const auto isSame = [&](const auto& known) {
    const Course& other = known.second;
    return std::equal(other.begin(), other.end(), course.begin(), AreClose) ||
           std::equal(other.begin(), other.end(), course.rbegin(), AreClose);
  };
  const auto end = m_courses.upper_bound(place + kSame);
  if (std::find_if(m_courses.lower_bound(place - kSame), end, isSame) != end) return;
  m_courses.emplace(place, course);
  m_edges.Append(shadow);
}

gp_Pnt Shadows::OnPlane(const gp_Pnt& p) const {
  const gp_Pln plane = m_plane->Pln();
  const gp_Dir normal = plane.Axis().Direction();
  const double steps = gp_Vec(p, plane.Location()).Dot(normal) / m_along.Dot(normal);
  return p.Translated(gp_Vec(m_along) * steps);
}

Handle(Geom_Curve) Shadows::OnPlane(const Handle(Geom_Curve) & curve) const {
  return GeomProjLib::ProjectOnPlane(curve, m_plane, m_along, Standard_True);
}

/// An ellipse falls as another one, whose axes are found from the shadows of the former ones.
TopoDS_Edge Shadows::EllipseOnPlane(const Handle(Geom_Curve) & curve, double low, double high) const {
  const gp_Pnt centre = OnPlane(Handle(Geom_Conic)::DownCast(curve)->Location());
  const gp_Vec a(centre, OnPlane(curve->Value(0))), b(centre, OnPlane(curve->Value(M_PI / 2)));
  const double turn = std::atan2(2 * a.Dot(b), a.SquareMagnitude() - b.SquareMagnitude()) / 2;
  const gp_Vec major = a * std::cos(turn) + b * std::sin(turn), minor = b * std::cos(turn) - a * std::sin(turn);
  const gp_Ax2 axes(centre, gp_Dir(a.Crossed(b)), gp_Dir(major));
  if (major.Magnitude() - minor.Magnitude() < FR_KERN_RESABS)
    return BRepBuilderAPI_MakeEdge(gp_Circ(axes, major.Magnitude()), low - turn, high - turn).Edge();
  return BRepBuilderAPI_MakeEdge(gp_Elips(axes, major.Magnitude(), minor.Magnitude()), low - turn, high - turn).Edge();
}

/// Where a bore ends on a slope, files hold a spline that swings about the bore's outline, and its shadow cuts that of
/// the other end in dozens of places. The outline itself lies under both, as far as the edge runs around it, be it
/// there and back. Null for an edge on no upright round wall.
TopoDS_Edge Shadows::ArcOfRoundWall(const MDLEdge* edge, double low, double high) const {
  if (!m_plane->Pln().Axis().Direction().IsParallel(m_along, FR_RESNOR)) return {};
  for (const MDLCoEdge* coedge : edge->coedges) {
    const auto wall = Handle(Geom_CylindricalSurface)::DownCast(coedge->loop->face->surface->geom);
    if (wall.IsNull() || !wall->Axis().Direction().IsParallel(m_along, FR_KERN_RESNOR)) continue;
    const gp_Pnt centre = OnPlane(wall->Location());
    const Steps steps{low, high};
    const auto spoke = [&](double at) { return gp_Vec(centre, OnPlane(edge->curve->geom->Value(at))); };
    const auto turn = [&](double from, double to) { return spoke(from).AngleWithRef(spoke(to), m_along); };
    std::vector<double> angles{0};
    for (int i = 0; i < kSteps; ++i) angles.push_back(angles.back() + turn(steps[i], steps[i + 1]));
    const auto reach = [&](int step, int sense) {
      const double peak = steps.PeakAround(step, [&](double at) { return sense * turn(steps[step], at); });
      return angles[step] + turn(steps[step], peak);
    };
    const auto [least, most] = std::minmax_element(angles.begin(), angles.end());
    const double from = reach(least - angles.begin(), -1), to = reach(most - angles.begin(), 1);
    const gp_Circ outline(gp_Ax2(centre, m_along, spoke(low)), wall->Radius());
    return BRepBuilderAPI_MakeEdge(outline, from, std::min(to, from + 2 * M_PI)).Edge();
  }
  return {};
}

/// A straight shadow, as of an arc seen edge-on, from one end to the other.
bool Shadows::IsStraight(const Handle(Geom_Curve) & curve, double low, double high, gp_Pnt ends[2]) const {
  const Steps steps{low, high};
  const auto at = [&](double place) { return OnPlane(curve->Value(place)); };
  std::vector<gp_Pnt> points;
  for (int i = 0; i <= kSteps; ++i) points.push_back(at(steps[i]));
  const auto farFrom = [&](const gp_Pnt& p) {
    const auto isNearer = [&](const gp_Pnt& a, const gp_Pnt& b) { return p.SquareDistance(a) < p.SquareDistance(b); };
    return std::max_element(points.begin(), points.end(), isNearer) - points.begin();
  };
  const int first = farFrom(points.front()), last = farFrom(points[first]);
  ends[0] = points[first];
  ends[1] = points[last];
  if (ends[0].Distance(ends[1]) <= FR_RESABS) return true;
  const gp_Lin line(ends[0], gp_Dir(gp_Vec(ends[0], ends[1])));
  const auto isOnLine = [&](const gp_Pnt& p) { return line.Distance(p) < kSame; };
  if (!std::all_of(points.begin(), points.end(), isOnLine)) return false;
  ends[0] = at(steps.PeakAround(first, [&](double place) { return points[last].Distance(at(place)); }));
  ends[1] = at(steps.PeakAround(last, [&](double place) { return points[first].Distance(at(place)); }));
  return true;
}

#include "modeler/booleans/shadows.h"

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

constexpr int kSteps = 64;  // along a curve

}  // namespace

Shadows::Shadows(const FRPosition& root, const FRUnitVector& normal, const FRVector& along)
    : m_plane(new Geom_Plane(ToPnt(root), ToDir(normal))), m_along(ToDir(normalise(along))) {}

void Shadows::Add(const MDLEdge* edge) {
  if (!edge || !edge->curve) return;
  const Handle(Geom_Curve) curve = edge->curve->geom;
  const double low = std::min(edge->t0, edge->t1), high = std::max(edge->t0, edge->t1);
  gp_Pnt ends[2];
  if (IsStraight(curve, low, high, ends)) {
    if (ends[0].Distance(ends[1]) > FR_RESABS) m_edges.Append(BRepBuilderAPI_MakeEdge(ends[0], ends[1]).Edge());
    return;
  }
  if (curve->IsKind(STANDARD_TYPE(Geom_Circle)) || curve->IsKind(STANDARD_TYPE(Geom_Ellipse))) {
    m_edges.Append(EllipseOnPlane(curve, low, high));
    return;
  }
  const TopoDS_Edge arc = ArcOfRoundWall(edge, low, high);
  m_edges.Append(arc.IsNull() ? BRepBuilderAPI_MakeEdge(OnPlane(curve), low, high).Edge() : arc);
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
/// the other end in dozens of places. The outline itself lies under both. Null for an edge on no upright round wall, or
/// one that turns back on it.
TopoDS_Edge Shadows::ArcOfRoundWall(const MDLEdge* edge, double low, double high) const {
  if (!m_plane->Pln().Axis().Direction().IsParallel(m_along, FR_RESNOR)) return {};
  for (const MDLCoEdge* coedge : edge->coedges) {
    const auto wall = Handle(Geom_CylindricalSurface)::DownCast(coedge->loop->face->surface->geom);
    if (wall.IsNull() || !wall->Axis().Direction().IsParallel(m_along, FR_RESNOR)) continue;
    const gp_Pnt centre = OnPlane(wall->Location());
    const auto spoke = [&](int i) {
      return gp_Vec(centre, OnPlane(edge->curve->geom->Value(low + (high - low) * i / kSteps)));
    };
    double there = 0, back = 0;
    for (int i = 0; i < kSteps; ++i) {
      const double angle = spoke(i).AngleWithRef(spoke(i + 1), m_along);
      (angle > 0 ? there : back) += std::fabs(angle);
    }
    if (std::min(there, back) > 0) return {};
    const gp_Circ outline(gp_Ax2(centre, there > 0 ? m_along : m_along.Reversed(), spoke(0)), wall->Radius());
    return BRepBuilderAPI_MakeEdge(outline, 0, std::min(there + back, 2 * M_PI)).Edge();
  }
  return {};
}

/// A straight shadow, as of an arc seen edge-on, from one end to the other.
bool Shadows::IsStraight(const Handle(Geom_Curve) & curve, double low, double high, gp_Pnt ends[2]) const {
  std::vector<gp_Pnt> points;
  for (int i = 0; i <= kSteps; ++i) points.push_back(OnPlane(curve->Value(low + (high - low) * i / kSteps)));
  const auto farFrom = [&](const gp_Pnt& p) {
    return *std::max_element(points.begin(), points.end(), [&](const gp_Pnt& a, const gp_Pnt& b) {
      return p.SquareDistance(a) < p.SquareDistance(b);
    });
  };
  ends[0] = farFrom(points.front());
  ends[1] = farFrom(ends[0]);
  if (ends[0].Distance(ends[1]) <= FR_RESABS) return true;
  const gp_Lin line(ends[0], gp_Dir(gp_Vec(ends[0], ends[1])));
  return std::all_of(points.begin(), points.end(), [&](const gp_Pnt& p) { return line.Distance(p) <= FR_RESABS; });
}

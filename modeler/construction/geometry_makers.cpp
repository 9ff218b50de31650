#include <Geom_Circle.hxx>
#include <Geom_ElementarySurface.hxx>
#include <Geom_Line.hxx>
#include <Geom_OffsetSurface.hxx>
#include <Geom_Plane.hxx>
#include <Geom_SurfaceOfLinearExtrusion.hxx>

#include "modeler/edits/edit.h"
#include "modeler/geometry/geometry.h"
#include "modeler/geometry/surface_evaluation.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

// The factory's curves and surfaces.

MOD_CURVE MIL_MODELER::CreateLineSegment(const FRPosition& from, const FRPosition& to, int) {
  const FRUnitVector direction = normalise(to - from);
  if (direction.len() == 0) return {};
  return FreeCurve({new Geom_Line(ToPnt(from), ToDir(direction)), 0, from.distance(to), mil_curve_type::line, nullptr});
}

/// Right-handed about `axis`, with parameter 0 at the foot of `start`.
MOD_CURVE MIL_MODELER::CreateCircle(const FRPosition& centre, const FRUnitVector& axis, double radius,
                                    const FRPosition& start) {
  if (axis.len() == 0 || !(radius >= FR_KERN_RESABS)) return {};
  const FRUnitVector out = normalise(start.project_on_plane(centre, axis) - centre);
  const gp_Ax2 frame =
      out.len() == 0 ? gp_Ax2(ToPnt(centre), ToDir(axis)) : gp_Ax2(ToPnt(centre), ToDir(axis), ToDir(out));
  return FreeCurve(NaturalCurve(new Geom_Circle(frame, radius)));
}

MOD_CURVE MIL_MODELER::GetTrimmedCurve(const MOD_EDGE& edge) {
  const MDLEdge* record = Live(edge);
  if (!record || !record->curve) return {};
  CurveState curve = *record->curve;
  curve.low = std::min(record->t0, record->t1);
  curve.high = std::max(record->t0, record->t1);
  return FreeCurve(curve);
}

int MIL_MODELER::SetMaxLimits(MOD_CURVE curve) {
  MDLCurve* record = curve.data();
  if (!record || record->geom.IsNull()) return 0;
  const CurveState whole = NaturalCurve(record->geom);
  Touch(record);
  // A closed curve keeps its start, so that an edge's range stays inside.
  const double period = Period(record->geom);
  record->low = period ? record->low : std::min(record->low, whole.low);
  record->high = period ? record->low + period : std::max(record->high, whole.high);
  return 1;
}

int MIL_MODELER::CreatePlaneSurface(const FRPosition& p, const FRUnitVector& n, MOD_SURFACE& out) {
  out = MOD_SURFACE();
  if (n.len() == 0) return 0;
  out = FreeSurface(NaturalSurface(new Geom_Plane(ToPnt(p), ToDir(n))));
  return 1;
}

int MIL_MODELER::CreateSweepSurface(const MOD_CURVE& c, const FRUnitVector& d, MOD_SURFACE& out) {
  out = MOD_SURFACE();
  const MDLCurve* curve = c.data();
  if (!curve || curve->geom.IsNull() || d.len() == 0) return 0;
  FRPosition root;
  FRUnitVector along;
  if (c.getLineParams(root, along) && parallel(along, d)) return 0;
  return Guarded([&] {
    const Handle(Geom_Surface) swept = new Geom_SurfaceOfLinearExtrusion(curve->geom, ToDir(d));
    const double reach = curve->high - curve->low, bounds[] = {curve->low, curve->high, -reach, reach};
    bool changed;
    out = FreeSurface(ExactSurface(swept, bounds, changed));
    return 1;
  });
}

namespace {

/// As a cylinder that was moved beyond its axis: it gets a mirrored frame, or one goes round it the other way.
bool IsTurnedInsideOut(const MDLSurface& surface, const Handle(Geom_Surface) & moved) {
  const auto plain = Handle(Geom_ElementarySurface)::DownCast(surface.geom),
             now = Handle(Geom_ElementarySurface)::DownCast(moved);
  if (plain.IsNull()) return false;
  if (!now.IsNull() && plain->Position().Direct() != now->Position().Direct()) return true;
  const double u = surface.window.u_range().mid_pt(), v = surface.window.v_range().mid_pt();
  gp_Pnt point;
  gp_Vec way[2][2];
  plain->D1(u, v, point, way[0][0], way[0][1]);
  moved->D1(u, v, point, way[1][0], way[1][1]);
  return way[0][0].Dot(way[1][0]) <= 0 || way[0][1].Dot(way[1][1]) <= 0;
}

}  // namespace

int MIL_MODELER::CreateOffsetSurface(const MOD_BODY&, const MOD_SURFACE& s, double distance, MOD_SURFACE& out) {
  out = MOD_SURFACE();
  const MDLSurface* surface = s.data();
  constexpr double kFar = 1e5;  // the model ends there
  if (!surface || surface->geom.IsNull() || !(std::fabs(distance) < kFar)) return 0;
  return Guarded([&] {
    const Handle(Geom_OffsetSurface) offset = new Geom_OffsetSurface(surface->geom, distance);
    if (LacksNormals(offset)) return 0;
    const Handle(Geom_Surface) plain = offset->Surface();  // null when it isn't of a simple kind
    const Handle(Geom_Surface) moved = plain.IsNull() ? Handle(Geom_Surface)(offset) : plain;
    if (IsTurnedInsideOut(*surface, moved)) return 0;
    SurfaceState state = NaturalSurface(moved);
    state.window = surface->window;
    state.fit = surface->fit;
    out = FreeSurface(state);
    return 1;
  });
}

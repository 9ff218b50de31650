#include <BRepOffset.hxx>
#include <Geom_Circle.hxx>
#include <Geom_Line.hxx>
#include <Geom_Plane.hxx>
#include <Geom_SurfaceOfLinearExtrusion.hxx>

#include "modeler/edits/edit.h"
#include "modeler/geometry/geometry.h"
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

int MIL_MODELER::CreateOffsetSurface(const MOD_BODY&, const MOD_SURFACE& s, double distance, MOD_SURFACE& out) {
  out = MOD_SURFACE();
  const MDLSurface* surface = s.data();
  if (!surface || surface->geom.IsNull()) return 0;
  return Guarded([&] {
    BRepOffset_Status status = BRepOffset_Good;
    const Handle(Geom_Surface) moved = BRepOffset::Surface(surface->geom, distance, status);
    if (moved.IsNull() || status != BRepOffset_Good) return 0;  // turned inside out beyond its centre
    SurfaceState state = NaturalSurface(moved);
    state.window = surface->window;
    state.fitted = surface->fitted;
    out = FreeSurface(state);
    return 1;
  });
}

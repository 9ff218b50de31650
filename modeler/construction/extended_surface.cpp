#include <GeomLib.hxx>
#include <Geom_BoundedCurve.hxx>
#include <Geom_BoundedSurface.hxx>
#include <Geom_ElementarySurface.hxx>
#include <Geom_SurfaceOfLinearExtrusion.hxx>
#include <Geom_SurfaceOfRevolution.hxx>
#include <functional>
#include <limits>

#include "modeler/geometry/geometry.h"
#include "modeler/geometry/quick_surface.h"
#include "modeler/geometry/surface_evaluation.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

// A surface that goes on over a box. Only free forms end somewhere; they run on along their
// tangents, which soon leaves the shape that was meant: so never farther than the box asks.

namespace {

constexpr double kMargin = 1.1;  // the length asked for is that of a chord

/// One coordinate of a ray and the box's extent in it.
struct Slab {
  double start, speed;
  FRInterval extent;
};

/// Where a ray leaves a box; 0 when it misses it or has no direction, as at a side that ends in a point.
double Exit(const std::vector<Slab>& slabs) {
  double enter = 0, exit = std::numeric_limits<double>::infinity();
  for (const Slab& slab : slabs) {
    const double low = slab.extent.low() - slab.start, high = slab.extent.high() - slab.start;
    if (std::fabs(slab.speed) < FR_RESNOR) {
      if (low > FR_RESABS || high < -FR_RESABS) return 0;
      continue;
    }
    enter = std::max(enter, std::min(low / slab.speed, high / slab.speed));
    exit = std::min(exit, std::max(low / slab.speed, high / slab.speed));
  }
  return exit > enter && std::isfinite(exit) ? exit : 0;
}

FRInterval Around(const FRBox& box, const FRPosition& root, const FRVector& direction) {
  const FRInterval extent = box % direction;
  const double start = (root - FRPosition()) % direction;
  return {extent.low() - start, extent.high() - start};
}

// ---- swept and revolved surfaces: their curve runs on

/// How far the curve has to run on from `p` along `tangent`.
using Need = std::function<double(const FRPosition& p, const FRUnitVector& tangent)>;

/// The box seen along the sweep.
Need NeedOfSweep(const FRBox& box, const FRUnitVector& sweep) {
  return [=](const FRPosition& p, const FRUnitVector& tangent) {
    const FRUnitVector ahead = normalise(tangent - sweep * (tangent % sweep));
    return Exit({{0, ahead % tangent, Around(box, p, ahead)}, {0, 0, Around(box, p, sweep * ahead)}});
  };
}

/// The box turned about the axis: a rectangle in the half-plane of the meridian, which
/// must not cross the axis.
Need NeedOfRevolution(const FRBox& box, const FRPosition& root, const FRUnitVector& axis) {
  return [=](const FRPosition& p, const FRUnitVector& tangent) {
    double reach = 0;
    for (int i = 0; i < 8; ++i) {
      const FRPosition low = box.low(), high = box.high();
      const FRPosition corner(i & 1 ? low.x() : high.x(), i & 2 ? low.y() : high.y(), i & 4 ? low.z() : high.z());
      reach = std::max(reach, corner.distance(corner.project(root, axis)));
    }
    const FRVector out = p - p.project(root, axis);
    return Exit({{out.len(), tangent % normalise(out), {0, reach}}, {0, tangent % axis, Around(box, p, axis)}});
  };
}

/// The same curve when nothing is missing.
Handle(Geom_Curve) ExtendedCurve(const Handle(Geom_Curve) & curve, const Need& need) {
  Handle(Geom_BoundedCurve) longer = Handle(Geom_BoundedCurve)::DownCast(curve);
  if (longer.IsNull() || curve->IsPeriodic()) return curve;
  longer = Handle(Geom_BoundedCurve)::DownCast(curve->Copy());
  bool grown = false;
  for (bool after : {false, true}) {
    gp_Pnt end;
    gp_Vec tangent;
    longer->D1(after ? longer->LastParameter() : longer->FirstParameter(), end, tangent);
    const FRUnitVector out = normalise(FromOcct(after ? tangent : -tangent));
    const double length = out.len() == 0 ? 0 : need(FromOcct(end), out);
    if (length < FR_KERN_RESABS) continue;
    GeomLib::ExtendCurveToPoint(longer, end.Translated(ToVec(out) * (kMargin * length)), 1, after);
    grown = true;
  }
  return grown ? Handle(Geom_Curve)(longer) : curve;
}

// ---- splines: their borders run on

double NeedAtBorder(const SurfaceState& surface, const FRBox& box, bool inU, bool after) {
  constexpr int kProbes = 12;
  const FRInterval across = inU ? surface.window.u_range() : surface.window.v_range();
  const FRInterval along = inU ? surface.window.v_range() : surface.window.u_range();
  const double border = after ? across.high() : across.low();
  double need = 0;
  FRPosition last;
  double length = 0;
  for (int i = 0; i <= kProbes; ++i) {
    const double t = along.low() + along.length() * i / kProbes;
    const SurfaceJet jet = inU ? FirstOrder(surface, border, t) : FirstOrder(surface, t, border);
    const FRPosition p = FromOcct(jet.point);
    const FRVector inwards = normalise(FromOcct(inU ? jet.u : jet.v)), out = after ? inwards : -inwards;
    need = std::max(
        need,
        Exit({{p.x(), out.x(), box.x_range()}, {p.y(), out.y(), box.y_range()}, {p.z(), out.z(), box.z_range()}}));
    if (i > 0) length += p.distance(last);
    last = p;
  }
  return length < FR_KERN_RESABS ? 0 : need;  // a side shrunk to a point has no way on
}

Handle(Geom_Surface) ExtendedSpline(const Handle(Geom_BoundedSurface) & spline, const FRBox& box) {
  Handle(Geom_BoundedSurface) larger = Handle(Geom_BoundedSurface)::DownCast(spline->Copy());
  bool grown = false;
  for (bool inU : {true, false}) {
    if (inU ? spline->IsUPeriodic() : spline->IsVPeriodic()) continue;
    for (bool after : {false, true}) {
      const double need = NeedAtBorder(NaturalSurface(larger), box, inU, after);
      if (need < FR_KERN_RESABS) continue;
      GeomLib::ExtendSurfByLength(larger, kMargin * need, 1, inU, after);
      grown = true;
    }
  }
  return Handle(Geom_Surface)(grown ? larger : spline);
}

Handle(Geom_Surface) Extended(const Handle(Geom_Surface) & geom, const FRBox& box) {
  if (const auto sweep = Handle(Geom_SurfaceOfLinearExtrusion)::DownCast(geom)) {
    const Handle(Geom_Curve) curve = sweep->BasisCurve();
    const Handle(Geom_Curve) longer = ExtendedCurve(curve, NeedOfSweep(box, FromOcct(sweep->Direction())));
    return longer == curve ? geom : new Geom_SurfaceOfLinearExtrusion(longer, sweep->Direction());
  }
  if (const auto turned = Handle(Geom_SurfaceOfRevolution)::DownCast(geom)) {
    const Handle(Geom_Curve) curve = turned->BasisCurve();
    const Need need = NeedOfRevolution(box, FromOcct(turned->Location()), FromOcct(turned->Direction()));
    const Handle(Geom_Curve) longer = ExtendedCurve(curve, need);
    return longer == curve ? geom : new Geom_SurfaceOfRevolution(longer, turned->Axis());
  }
  const auto spline = Handle(Geom_BoundedSurface)::DownCast(geom);
  return spline ? ExtendedSpline(spline, box) : geom;
}

}  // namespace

int MIL_MODELER::CreateExtendedSurface(const MOD_BODY& body, const MOD_SURFACE& s, const FRBox& box, MOD_SURFACE& out) {
  out = s;
  const MDLSurface* surface = s.data();
  if (!surface || surface->geom.IsNull()) return 0;
  if (surface->geom->IsKind(STANDARD_TYPE(Geom_ElementarySurface))) return 1;
  const FRBox region = box.is_empty() ? body.get_box() : box;
  if (region.is_empty()) return 1;
  const Handle(Geom_Surface) larger = Guarded([&] { return Extended(surface->geom, region); }, surface->geom);
  if (larger == surface->geom) return 1;
  SurfaceState state = NaturalSurface(Quick(larger));
  // Closed directions keep their window, as their parameters stay.
  const FRInterval u = PeriodU(larger) ? surface->window.u_range() : state.window.u_range();
  const FRInterval v = PeriodV(larger) ? surface->window.v_range() : state.window.v_range();
  state.window = {u, v};
  state.fit = surface->fit;
  out = FreeSurface(state);
  return 1;
}

#include <GeomConvert.hxx>
#include <Geom_BSplineSurface.hxx>
#include <Geom_BezierSurface.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_SurfaceOfLinearExtrusion.hxx>
#include <Geom_SurfaceOfRevolution.hxx>
#include <Geom_TrimmedCurve.hxx>

#include "modeler/geometry/geometry.h"
#include "modeler/geometry/quick_surface.h"
#include "modeler/geometry/slivers.h"
#include "modeler/geometry/surface_evaluation.h"
#include "modeler/geometry/surface_fit.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

namespace {

bool IsSpline(const Handle(Geom_Surface) & geom) {
  return geom->IsKind(STANDARD_TYPE(Geom_BoundedSurface));
}

/// The part of a direction that has to fit, finite also for an unbounded sweep.
FRInterval Part(double low, double high, const FRInterval& whole, double period) {
  constexpr double kFar = 1e5, kSomeWay = 100;
  if (low < -kFar || high > kFar) return {-kSomeWay, kSomeWay};
  return period ? FRInterval(low, high) : FRInterval(std::max(low, whole.low()), std::min(high, whole.high()));
}

bool IsBeyondApex(const SurfaceState& cone, const FRInterval& v) {
  const FRInterval half = cone.window.v_range();
  return v.mid_pt() < half.low() || v.mid_pt() > half.high();
}

/// The same cone from the other side of its apex.
Handle(Geom_Surface) OtherHalf(const Geom_ConicalSurface& cone) {
  const gp_Vec toApex(cone.Location(), cone.Apex());
  gp_Ax3 frame = cone.Position();
  frame.Translate(2 * toApex);
  frame.ZReverse();
  frame.YReverse();  // keeps the normals
  return new Geom_ConicalSurface(frame, cone.SemiAngle(), cone.RefRadius());
}

/// Points of the part, `parts` steps each way.
template <class Visit>
void Visit2d(const FRInterval& u, const FRInterval& v, int parts, const Visit& visit) {
  for (int i = 0; i <= parts; ++i)
    for (int j = 0; j <= parts; ++j) visit(u.low() + u.length() * i / parts, v.low() + v.length() * j / parts);
}

constexpr double kTranslated = 1e-4;  // millimetres or so by which translators miss what they write as splines

/// Far enough that it can't be a small or nearly flat piece, which passes for anything, nor a fillet between a flat and
/// a curved face, which is nearly a cylinder too.
bool GoesRound(const gp_Ax1& axis, const std::vector<SurfaceSample>& samples) {
  constexpr double kTellingTurn = 2;
  const gp_Vec along(axis.Direction()), first = samples.front().normal.Crossed(along);
  return std::any_of(samples.begin(), samples.end(), [&](const SurfaceSample& sample) {
    return sample.normal.Crossed(along).Angle(first) > kTellingTurn;
  });
}

/// A bevel around a curved mouth is nearly a cone, but doesn't come to its point.
bool IsDrillPoint(const Geom_ConicalSurface& cone, const std::vector<SurfaceSample>& samples) {
  return std::any_of(samples.begin(), samples.end(),
                     [&](const SurfaceSample& sample) { return sample.point.Distance(cone.Apex()) < 2 * kTranslated; });
}

/// How far off a spline may be that a translator wrote for a bore.
double PlayOf(const std::vector<SurfaceSample>& samples) {
  double size = 0;
  for (const SurfaceSample& sample : samples) size = std::max(size, sample.point.Distance(samples.front().point));
  return std::max(FR_KERN_RESABS, kTranslated * std::min(size, 1.));
}

bool IsBore(const Handle(Geom_ElementarySurface) & surface, const std::vector<SurfaceSample>& samples) {
  const auto cone = Handle(Geom_ConicalSurface)::DownCast(surface);
  const bool isKind =
      cone.IsNull() ? surface->IsKind(STANDARD_TYPE(Geom_CylindricalSurface)) : IsDrillPoint(*cone, samples);
  return isKind && GoesRound(surface->Axis(), samples);
}

/// A few samples find the elementary surface, many points confirm it. `worst`: how far off they are.
Handle(Geom_Surface) Elementary(const SurfaceState& surface, const FRInterval& u, const FRInterval& v, double& worst) {
  std::vector<SurfaceSample> samples;
  Visit2d(u, v, 5, [&](double s, double t) {
    const SurfaceJet jet = FirstOrder(surface, s, t);
    samples.push_back({jet.point, jet.normal});
  });
  const double play = PlayOf(samples);
  const Handle(Geom_ElementarySurface) exact = FitElementarySurface(samples, play);
  if (exact.IsNull()) return nullptr;

  const MOD_SURFACE found = FreeSurface(NaturalSurface(exact));
  Visit2d(u, v, 11, [&](double s, double t) {
    const FRPosition p = FromOcct(surface.geom->Value(s, t));
    worst = std::max(worst, found.GetClosestPoint(p).distance(p));
  });
  const bool fits = worst < FR_KERN_RESABS || (worst < play && IsBore(exact, samples));
  return fits ? Handle(Geom_Surface)(exact) : nullptr;
}

/// Both borders of a direction are one curve, up to the tolerance of a seam.
bool BordersMeet(const Geom_BSplineSurface& spline, bool inU, double seam) {
  double u0, u1, v0, v1;
  spline.Bounds(u0, u1, v0, v1);
  for (int i = 0; i <= 8; ++i) {
    const double u = u0 + (u1 - u0) * i / 8, v = v0 + (v1 - v0) * i / 8;
    const double gap = inU ? spline.Value(u0, v).Distance(spline.Value(u1, v))  //
                           : spline.Value(u, v0).Distance(spline.Value(u, v1));
    if (gap >= seam) return false;
  }
  return true;
}

Handle(Geom_Curve) Untrimmed(const Handle(Geom_Curve) & curve) {
  const auto trimmed = Handle(Geom_TrimmedCurve)::DownCast(curve);
  return PeriodicIfClosed(trimmed ? trimmed->BasisCurve() : curve);
}

/// A whole curve that runs on across the axis of a turn would sweep each point beyond it twice.
bool StaysOnOneSide(const Geom_Curve& curve, const gp_Ax1& axis, const gp_Pnt& of) {
  constexpr int kSteps = 32;
  const gp_Vec along(axis.Direction()), way(axis.Location(), of), side = way - along * way.Dot(along);
  const double start = curve.FirstParameter(), length = curve.LastParameter() - start;
  for (int i = 0; i < kSteps; ++i) {
    const gp_Vec there(axis.Location(), curve.Value(start + length * i / kSteps));
    if (there.Dot(side) < -FR_KERN_RESABS * side.Magnitude()) return false;
  }
  return true;
}

/// Closed directions made periodic, so that they take any parameter. The borders are
/// compared, since the flag of a closed spline is often not set.
Handle(Geom_Surface) Periodic(const Handle(Geom_Surface) & geom, double seam) {
  if (const auto sweep = Handle(Geom_SurfaceOfLinearExtrusion)::DownCast(geom)) {
    return new Geom_SurfaceOfLinearExtrusion(Untrimmed(sweep->BasisCurve()), sweep->Direction());
  }
  if (const auto turned = Handle(Geom_SurfaceOfRevolution)::DownCast(geom)) {
    if (HasPole(geom, 0, false) || HasPole(geom, 0, true)) return geom;  // an arc that would run on across the axis
    const Handle(Geom_Curve) part = turned->BasisCurve(), whole = Untrimmed(part);
    const gp_Pnt middle = part->Value((part->FirstParameter() + part->LastParameter()) / 2);
    if (whole->IsPeriodic() && !StaysOnOneSide(*whole, turned->Axis(), middle)) return geom;
    return new Geom_SurfaceOfRevolution(whole, turned->Axis());
  }
  if (!IsSpline(geom)) return geom;
  const Handle(Geom_BSplineSurface) spline = geom->IsKind(STANDARD_TYPE(Geom_BezierSurface))
                                                 ? GeomConvert::SurfaceToBSplineSurface(geom)
                                                 : Handle(Geom_BSplineSurface)::DownCast(geom->Copy());
  const bool closedU = !spline->IsUPeriodic() && BordersMeet(*spline, true, seam);
  const bool closedV = !spline->IsVPeriodic() && BordersMeet(*spline, false, seam);
  if (!closedU && !closedV) return geom;
  if (closedU) spline->SetUPeriodic();
  if (closedV) spline->SetVPeriodic();
  return Handle(Geom_Surface)(spline);
}

}  // namespace

SurfaceState ExactSurface(const Handle(Geom_Surface) & geom, const double bounds[4], bool& changed, double seam) {
  changed = false;
  const SurfaceState surface = NaturalSurface(geom);
  const auto cone = Handle(Geom_ConicalSurface)::DownCast(surface.geom);
  if (!cone.IsNull() && IsBeyondApex(surface, {bounds[2], bounds[3]})) {
    changed = true;
    return NaturalSurface(OtherHalf(*cone));
  }
  if (surface.geom->IsKind(STANDARD_TYPE(Geom_ElementarySurface))) return surface;

  const FRInterval v = Part(bounds[2], bounds[3], surface.window.v_range(), PeriodV(surface.geom));
  const FRInterval u = Part(bounds[0], bounds[1], surface.window.u_range(), PeriodU(surface.geom));
  double worst = 0;
  const Handle(Geom_Surface) exact = Guarded([&] { return Elementary(surface, u, v, worst); });
  if (exact.IsNull())
    return NaturalSurface(Guarded([&] { return Quick(Periodic(WithoutSlivers(surface.geom), seam)); }, surface.geom));
  changed = true;
  SurfaceState state = NaturalSurface(exact);
  if (IsSpline(surface.geom)) state.fit = worst < kExactFit ? SplineFit::exact : SplineFit::loose;
  return state;
}

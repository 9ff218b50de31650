#include "modeler/intersections/surface_reach.h"

#include <BndLib_Add3dCurve.hxx>
#include <BndLib_AddSurface.hxx>
#include <Bnd_Box.hxx>
#include <GeomAdaptor_Curve.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_Plane.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_SurfaceOfLinearExtrusion.hxx>
#include <Geom_ToroidalSurface.hxx>
#include <cmath>
#include <optional>

#include "modeler/geometry/geometry.h"
#include "modeler/intersections/clearance.h"

namespace {

struct Ball {
  gp_Pnt centre;
  double radius;
};

std::optional<Ball> BallAround(const Bnd_Box& box) {
  if (box.IsVoid() || box.IsOpen()) return {};
  const gp_Pnt low = box.CornerMin(), high = box.CornerMax();
  return Ball{gp_Pnt((low.XYZ() + high.XYZ()) / 2), low.Distance(high) / 2};
}

/// None for an unbounded surface.
std::optional<Ball> BallAround(const Handle(Geom_Surface) & geom) {
  if (const auto sphere = Handle(Geom_SphericalSurface)::DownCast(geom)) {
    return Ball{sphere->Location(), sphere->Radius()};
  }
  if (const auto torus = Handle(Geom_ToroidalSurface)::DownCast(geom)) {
    return Ball{torus->Location(), torus->MajorRadius() + torus->MinorRadius()};
  }
  if (geom->IsKind(STANDARD_TYPE(Geom_ElementarySurface))) return {};
  if (geom->IsKind(STANDARD_TYPE(Geom_SurfaceOfLinearExtrusion))) return {};
  Bnd_Box box;
  BndLib_AddSurface::Add(GeomAdaptor_Surface(geom), 0, box);
  return BallAround(box);
}

/// The tube in which an extrusion runs.
struct Tube {
  Ball profile;
  gp_Vec along;
  gp_Pnt At(double v) const { return profile.centre.Translated(along * v); }
};

std::optional<Tube> TubeAround(const Handle(Geom_Surface) & geom) {
  const auto sweep = Handle(Geom_SurfaceOfLinearExtrusion)::DownCast(geom);
  if (sweep.IsNull()) return {};
  Bnd_Box box;
  BndLib_Add3dCurve::Add(GeomAdaptor_Curve(sweep->BasisCurve()), 0, box);
  const std::optional<Ball> profile = BallAround(box);
  return profile ? std::optional(Tube{*profile, gp_Vec(sweep->Direction())}) : std::nullopt;
}

/// A lower bound for the distance of a point from the surface.
std::function<double(const gp_Pnt&)> LeastDistance(const Handle(Geom_Surface) & geom) {
  if (const ClearanceOf clearance = ElementaryClearance(geom)) {
    return [=](const gp_Pnt& p) { return std::fabs(clearance(p).distance); };
  }
  if (const std::optional<Ball> ball = BallAround(geom)) {
    return [=](const gp_Pnt& p) { return p.Distance(ball->centre) - ball->radius; };
  }
  if (const std::optional<Tube> tube = TubeAround(geom)) {
    return [=](const gp_Pnt& p) {
      return gp_Vec(tube->profile.centre, p).Crossed(tube->along).Magnitude() - tube->profile.radius;
    };
  }
  return nullptr;
}

/// Two cones may meet in branches that never end, and a spline that long is no good anywhere.
Handle(Geom_Surface) UsefulPart(const Handle(Geom_ConicalSurface) & cone, const Handle(Geom_Surface) & other) {
  constexpr double kManyTimes = 50;
  double size = cone->RefRadius();
  if (const auto elementary = Handle(Geom_ElementarySurface)::DownCast(other)) {
    size += cone->Apex().Distance(elementary->Location());
  }
  const double apex = -cone->RefRadius() / std::sin(cone->SemiAngle());
  const double far = apex + std::copysign(kManyTimes * std::max(size, 1.), cone->SemiAngle());
  return new Geom_RectangularTrimmedSurface(cone, std::min(apex, far), std::max(apex, far), false);
}

}  // namespace

bool AreApart(const Handle(Geom_Surface) & a, const Handle(Geom_Surface) & b) {
  const auto misses = [](const Handle(Geom_Surface) & bounded, const Handle(Geom_Surface) & other) {
    const std::optional<Ball> ball = BallAround(bounded);
    const auto distance = ball ? LeastDistance(other) : nullptr;
    return distance && distance(ball->centre) > ball->radius + FR_KERN_RESABS;
  };
  return misses(a, b) || misses(b, a);
}

/// Steps along the tube grow with the way gone; a step whose start is farther from the other
/// surface than the tube is wide and the step is long holds no common point.
Handle(Geom_Surface) WithinReach(const Handle(Geom_Surface) & geom, const Handle(Geom_Surface) & other) {
  constexpr double kGrowth = 0.01, kFar = 1e5;
  if (const auto cone = Handle(Geom_ConicalSurface)::DownCast(geom)) return UsefulPart(cone, other);
  const std::optional<Tube> tube = TubeAround(geom);
  const auto distance = tube ? LeastDistance(other) : nullptr;
  if (!distance || other->IsKind(STANDARD_TYPE(Geom_Plane))) return geom;
  const double width = tube->profile.radius;
  double low = 0, high = 0;
  for (int side : {-1, 1})
    for (double way = 0, step = width * 0.1; way < kFar; way += step, step = std::max(step, way * kGrowth)) {
      if (distance(tube->At(side * way)) > width + step) continue;
      low = std::min(low, side * (way + step));
      high = std::max(high, side * (way + step));
    }
  const bool endless = high - low >= kFar;  // they run side by side
  return endless ? geom : new Geom_RectangularTrimmedSurface(geom, low - width, high + width, false);
}

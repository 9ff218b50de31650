#include <Geom_SphericalSurface.hxx>
#include <Geom_SurfaceOfRevolution.hxx>

#include "modeler/boundary/face_region.h"
#include "modeler/faces/near_torus.h"
#include "modeler/geometry/geometry.h"
#include "modeler/geometry/nearest_on_curve.h"
#include "modeler/geometry/zero_between.h"
#include "modeler/records/facts.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

// How far a turned face reaches along its axis and away from it. Height and radius depend
// on v alone, and a face takes every v between its least and its greatest.

namespace {

constexpr double kFarther = 1e-10;  // less is rounding: the first stays

/// A face on a surface turned about an axis, with v running along the meridian.
struct TurnedFace {
  MOD_SURFACE surface;
  FRPosition root;
  FRUnitVector axis;
  std::shared_ptr<const FaceRegion> region;

  FRPosition PointAt(double u, double v) const { return FromOcct(surface.data()->geom->Value(u, v)); }
  double Height(double v) const { return (PointAt(0, v) - root) % axis; }
  double Radius(double v) const { return PointAt(0, v).distance(PointAt(0, v).project(root, axis)); }
};

std::optional<TurnedFace> TurnedOf(const MOD_FACE& handle, MILSurfaceType kind) {
  const MDLFace* face = Live(handle);
  if (!face || !face->surface) return {};
  const TorusNearFace* const torus = kind == MILSurfaceType::torus ? NearTorusOf(face) : nullptr;
  if (torus)
    return TurnedFace{torus->surface, torus->form.point, torus->form.dir,
                      std::make_shared<FaceRegion>(face, *torus->surface.data(), face->along)};
  if (FormOf(face).kind != kind) return {};
  RegionOf(face);
  return TurnedFace{handle.geometry(), FormOf(face).point, FormOf(face).dir, face->facts->region};
}

/// A ball is turned about any axis: its region is found anew on a surface with this one.
std::optional<TurnedFace> TurnedOf(const MOD_FACE& handle, const FRUnitVector& axis) {
  const MDLFace* face = Live(handle);
  if (axis % axis == 0 || !face || !face->surface || FormOf(face).kind != MILSurfaceType::sphere) return {};
  const FaceForm& form = FormOf(face);
  const auto own = Handle(Geom_SphericalSurface)::DownCast(face->surface->geom);
  const gp_Ax3 frame(ToPnt(form.point), ToDir(axis));
  const MOD_SURFACE turned = FreeSurface(NaturalSurface(new Geom_SphericalSurface(frame, form.a)));
  const bool along = face->along == own->Position().Direct();
  return TurnedFace{turned, form.point, axis, std::make_shared<FaceRegion>(face, *turned.data(), along)};
}

/// Values of v between which height and radius turn back once at most.
std::vector<double> Stops(const TurnedFace& face) {
  constexpr int kParts = 16;
  const FRInterval& range = face.region->Extent(1);
  std::vector<double> stops{range.low()};
  if (const auto turned = Handle(Geom_SurfaceOfRevolution)::DownCast(face.surface.data()->geom)) {
    SamplesOf(NaturalCurve(turned->BasisCurve()))
        .Between(range.low(), range.high(), [&](double v, const CurveSamples::Sample&) { stops.push_back(v); });
  } else {
    for (int i = 1; i < kParts; ++i) stops.push_back(range.low() + range.length() * i / kParts);
  }
  stops.push_back(range.high());
  return stops;
}

/// How fast a meridian rises along the axis, or widens away from it.
double Rate(const TurnedFace& face, bool radial, double v) {
  gp_Pnt point;
  gp_Vec du, dv;
  face.surface.data()->geom->D1(0, v, point, du, dv);
  if (!radial) return FromOcct(dv) % face.axis;
  const FRPosition p = FromOcct(point);
  return FromOcct(dv) % normalise(p - p.project(face.root, face.axis));
}

/// The values of v at which the face reaches least and farthest.
struct Reach {
  double least, farthest;
};
Reach ReachOf(const TurnedFace& face, bool radial) {
  const auto size = [&](double v) { return radial ? face.Radius(v) : face.Height(v); };
  const std::vector<double> stops = Stops(face);
  Reach reach{stops.front(), stops.front()};
  const auto consider = [&](double v) {
    if (size(v) < size(reach.least) - kFarther) reach.least = v;
    if (size(v) > size(reach.farthest) + kFarther) reach.farthest = v;
  };
  for (std::size_t i = 1; i < stops.size(); ++i) {
    const double a = stops[i - 1], b = stops[i], first = Rate(face, radial, a), last = Rate(face, radial, b);
    if (first * last < 0) consider(ZeroBetween(a, first, b, last, [&](double v) { return Rate(face, radial, v); }));
    consider(b);
  }
  return reach;
}

int AxialExtents(const std::optional<TurnedFace>& face, FRPosition& p1, FRPosition& p2, double& r1, double& r2) {
  if (!face) return 0;
  const Reach reach = ReachOf(*face, false);
  p1 = face->root + face->Height(reach.least) * face->axis;
  p2 = face->root + face->Height(reach.farthest) * face->axis;
  r1 = face->Radius(reach.least);
  r2 = face->Radius(reach.farthest);
  return 1;
}

int RadialExtents(const std::optional<TurnedFace>& face, FRPosition& inner, double& innerRadius, FRPosition& outer,
                  double& outerRadius) {
  if (!face) return 0;
  const Reach reach = ReachOf(*face, true);
  const auto pointAt = [&](double v) {
    double uv[2] = {0, 0};
    face->region->PointAt(1, v, uv);
    return face->PointAt(uv[0], uv[1]);
  };
  inner = pointAt(reach.least);
  outer = pointAt(reach.farthest);
  innerRadius = face->Radius(reach.least);
  outerRadius = face->Radius(reach.farthest);
  return 1;
}

}  // namespace

int MOD_FACE::getConeParamsAxialExtents(FRPosition& p1, FRPosition& p2, double& r1, double& r2) const {
  return Guarded([&] { return AxialExtents(TurnedOf(*this, MILSurfaceType::cone), p1, p2, r1, r2); });
}
int MOD_FACE::getTorusParamsAxialExtents(FRPosition& p1, FRPosition& p2, double& r1, double& r2) const {
  return Guarded([&] { return AxialExtents(TurnedOf(*this, MILSurfaceType::torus), p1, p2, r1, r2); });
}
int MOD_FACE::getSphereParamsAxialExtents(const FRUnitVector& axis, FRPosition& p1, FRPosition& p2, double& r1,
                                          double& r2) const {
  return Guarded([&] { return AxialExtents(TurnedOf(*this, axis), p1, p2, r1, r2); });
}
int MOD_FACE::GetRevolveParamsAxialExtents(FRPosition& p1, FRPosition& p2, double& r1, double& r2) const {
  return Guarded([&] { return AxialExtents(TurnedOf(*this, MILSurfaceType::revolution), p1, p2, r1, r2); });
}

int MOD_FACE::GetRadialExtentsOfConicalFace(FRPosition& inner, double& innerRadius, FRPosition& outer,
                                            double& outerRadius) const {
  return Guarded(
      [&] { return RadialExtents(TurnedOf(*this, MILSurfaceType::cone), inner, innerRadius, outer, outerRadius); });
}
int MOD_FACE::GetRadialExtentsOfSphericalFace(const FRUnitVector& axis, FRPosition& inner, double& innerRadius,
                                              FRPosition& outer, double& outerRadius) const {
  return Guarded([&] { return RadialExtents(TurnedOf(*this, axis), inner, innerRadius, outer, outerRadius); });
}
int MOD_FACE::GetRadialExtentsOfToroidalFace(FRPosition& inner, double& innerRadius, FRPosition& outer,
                                             double& outerRadius, int, int) const {
  return Guarded(
      [&] { return RadialExtents(TurnedOf(*this, MILSurfaceType::torus), inner, innerRadius, outer, outerRadius); });
}
int MOD_FACE::GetRadialExtentsOfRevolveFace(FRPosition& inner, double& innerRadius, FRPosition& outer,
                                            double& outerRadius, int, int) const {
  return Guarded([&] {
    return RadialExtents(TurnedOf(*this, MILSurfaceType::revolution), inner, innerRadius, outer, outerRadius);
  });
}

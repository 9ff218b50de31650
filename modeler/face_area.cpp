#include <BRepGProp.hxx>
#include <GProp_GProps.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Plane.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_ToroidalSurface.hxx>
#include <math.hxx>
#include <math_Vector.hxx>

#include "modeler/face_region.h"
#include "modeler/facts.h"
#include "modeler/guarded.h"
#include "modeler/transfer.h"

// The area of a face on an elementary surface is an integral along its edges: the size of
// an area element depends on v alone, so its integral over v is known.

namespace {

constexpr int kGaussPoints = 10;     // for a quarter turn at most
constexpr double kRounding = 1e-11;  // of a whole closed surface

/// The size of an area element: flat + linear * v + wave * cos(v).
struct AreaElement {
  double flat = 0, linear = 0, wave = 0;
  double start = 0;  // what makes the integral vanish at a pole or apex
  double whole = 0;  // area of a closed surface

  double At(double v) const { return flat + linear * v + wave * std::cos(v); }
  double UpTo(double v) const { return start + flat * v + linear * v * v / 2 + wave * std::sin(v); }
};

std::optional<AreaElement> ElementOf(const Handle(Geom_Surface) & geom) {
  if (geom->IsKind(STANDARD_TYPE(Geom_Plane))) return AreaElement{1, 0, 0, 0, 0};
  if (const auto cylinder = Handle(Geom_CylindricalSurface)::DownCast(geom)) {
    return AreaElement{cylinder->Radius(), 0, 0, 0, 0};
  }
  if (const auto cone = Handle(Geom_ConicalSurface)::DownCast(geom)) {
    const double r = cone->RefRadius(), sine = std::sin(cone->SemiAngle());
    return AreaElement{r, sine, 0, r * r / (2 * sine), 0};
  }
  if (const auto sphere = Handle(Geom_SphericalSurface)::DownCast(geom)) {
    const double square = sphere->Radius() * sphere->Radius();
    return AreaElement{0, 0, square, square, 4 * FR_PI * square};
  }
  if (const auto torus = Handle(Geom_ToroidalSurface)::DownCast(geom)) {
    const double major = torus->MajorRadius(), minor = torus->MinorRadius();
    return AreaElement{major * minor, 0, minor * minor, 0, 4 * FR_PI * FR_PI * major * minor};
  }
  return {};
}

/// Calls `visit(uv, way)` for the points of a Gauss sum along the stretch, `way` being what
/// u and v do there.
template <class Visit>
void Along(const Stretch& stretch, const MDLSurface& surface, const Visit& visit) {
  static const auto gauss = [] {
    math_Vector points(1, kGaussPoints), weights(1, kGaussPoints);
    math::GaussPoints(kGaussPoints, points);
    math::GaussWeights(kGaussPoints, weights);
    return std::make_pair(points, weights);
  }();
  for (int i = 1; i <= kGaussPoints; ++i) {
    const double part = (1 + gauss.first(i)) / 2, weight = gauss.second(i) / 2;
    double uv[2], way[2];
    if (stretch.straight) {
      for (int d : {0, 1}) {
        way[d] = stretch.at[1][d] - stretch.at[0][d];
        uv[d] = stretch.at[0][d] + part * way[d];
      }
    } else {
      const double range = stretch.t[1] - stretch.t[0], t = stretch.t[0] + part * range;
      ParametersOn(stretch, surface, t, uv);
      RatesOn(stretch, surface, t, uv, way);
      for (int d : {0, 1}) way[d] *= range;
    }
    for (int d : {0, 1}) way[d] *= weight;
    visit(uv, way);
  }
}

/// The stretch's share in the area. What its start contributes is exact and taken out of
/// the sum, since far from the parameters' origin its rounding would outweigh the rest.
double Share(const Stretch& stretch, const MDLSurface& surface, const AreaElement& element, bool overU) {
  const double u = stretch.at[0][0], v = stretch.at[0][1];
  const double start =
      overU ? u * (element.UpTo(stretch.at[1][1]) - element.UpTo(v)) : -element.UpTo(v) * (stretch.at[1][0] - u);
  double rest = 0;
  Along(stretch, surface, [&](const double uv[2], const double way[2]) {
    rest += overU ? (uv[0] - u) * element.At(uv[1]) * way[1] : (element.UpTo(v) - element.UpTo(uv[1])) * way[0];
  });
  return start + rest;
}

/// Green's theorem, over v where the face goes all the way round in u and over u where it
/// may go round in v. On a closed surface whole turns of a loop leave out the whole area.
double AreaInside(const FaceRegion& region, const MDLSurface& surface, const AreaElement& element, bool along) {
  if (region.Boundary().empty()) return element.whole;
  const bool overU = element.whole > 0 && !region.IsWhole(0);
  double area = 0;
  for (const Stretch& stretch : region.Boundary()) area += Share(stretch, surface, element, overU);
  if (!along) area = -area;
  if (element.whole == 0) return std::fabs(area);
  area = std::fmod(area, element.whole);
  return area < -kRounding * element.whole ? area + element.whole : std::fabs(area);
}

double AreaOfShape(const MDLFace* face) {
  GProp_GProps properties;
  BRepGProp::SurfaceProperties(ShapeOf({const_cast<MDLFace*>(face)}).shape, properties);
  return std::fabs(properties.Mass());
}

double AreaOf(const MDLFace* face) {
  const std::optional<AreaElement> element = ElementOf(face->surface->geom);
  return element ? AreaInside(RegionOf(face), *face->surface, *element, face->along) : AreaOfShape(face);
}

}  // namespace

double MOD_FACE::area(double) const {
  const MDLFace* face = Live(*this);
  if (!face || !face->surface) return 0;
  if (!FactsOf(face).area) {
    const double found = Guarded([&] { return AreaOf(face); });
    FactsOf(face).area = found;
  }
  return *FactsOf(face).area;
}

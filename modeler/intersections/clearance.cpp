#include "modeler/intersections/clearance.h"

#include <Geom_ConicalSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Plane.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_ToroidalSurface.hxx>
#include <cmath>

namespace {

ClearanceOf FromAxis(const gp_Ax3& frame, const std::function<Clearance(double radius, double height)>& inSection) {
  const gp_Pnt root = frame.Location();
  const gp_Vec axis(frame.Direction());
  return [=](const gp_Pnt& p) {
    const gp_Vec out(root, p);
    const double height = out.Dot(axis);
    const gp_Vec radial = out - axis * height;
    const double radius = radial.Magnitude();
    const Clearance section = inSection(radius, height);
    gp_Vec away = axis * section.away.Y();
    if (radius > gp::Resolution()) away += radial * (section.away.X() / radius);
    return Clearance{section.distance, away};
  };
}

}  // namespace

ClearanceOf ElementaryClearance(const Handle(Geom_Surface) & geom) {
  if (const auto plane = Handle(Geom_Plane)::DownCast(geom)) {
    const gp_Pnt root = plane->Location();
    const gp_Vec up(plane->Axis().Direction());
    return [=](const gp_Pnt& p) { return Clearance{gp_Vec(root, p).Dot(up), up}; };
  }
  if (const auto sphere = Handle(Geom_SphericalSurface)::DownCast(geom)) {
    const gp_Pnt centre = sphere->Location();
    const double radius = sphere->Radius();
    return [=](const gp_Pnt& p) {
      const gp_Vec out(centre, p);
      const double distance = out.Magnitude();
      return Clearance{distance - radius, distance > gp::Resolution() ? out / distance : gp_Vec()};
    };
  }
  if (const auto cylinder = Handle(Geom_CylindricalSurface)::DownCast(geom)) {
    const double wall = cylinder->Radius();
    return FromAxis(cylinder->Position(), [=](double radius, double) {
      return Clearance{radius - wall, gp_Vec(1, 0, 0)};
    });
  }
  if (const auto cone = Handle(Geom_ConicalSurface)::DownCast(geom)) {
    const double wall = cone->RefRadius(), sine = std::sin(cone->SemiAngle()), cosine = std::cos(cone->SemiAngle());
    return FromAxis(cone->Position(), [=](double radius, double height) {
      return Clearance{(radius - wall) * cosine - height * sine, gp_Vec(cosine, -sine, 0)};
    });
  }
  if (const auto torus = Handle(Geom_ToroidalSurface)::DownCast(geom)) {
    const double major = torus->MajorRadius(), minor = torus->MinorRadius();
    return FromAxis(torus->Position(), [=](double radius, double height) {
      const double reach = std::hypot(radius - major, height);
      return Clearance{reach - minor, reach > 0 ? gp_Vec((radius - major) / reach, height / reach, 0) : gp_Vec()};
    });
  }
  return nullptr;
}

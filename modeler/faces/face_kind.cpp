#include <Geom_BSplineSurface.hxx>
#include <Geom_SurfaceOfLinearExtrusion.hxx>
#include <Geom_SurfaceOfRevolution.hxx>
#include <optional>

#include "modeler/faces/near_torus.h"
#include "modeler/records/controls.h"
#include "modeler/records/facts.h"
#include "modeler/records/occt_values.h"

// What kind of surface a face lies on, and its parameters. Surfaces are in their exact form
// since they entered the model, so the kind is that of the stored one.

namespace {

/// The first or second pole of a row that has two.
gp_Pnt PoleAt(const Geom_BSplineSurface& spline, bool inU, int row, int end) {
  return inU ? spline.Pole(end, row) : spline.Pole(row, end);
}

/// Letters and other outlines often come as splines with two rows of poles, one a copy of the other.
std::optional<gp_Dir> SweepOfSpline(const Handle(Geom_Surface) & geom) {
  const auto spline = Handle(Geom_BSplineSurface)::DownCast(geom);
  if (spline.IsNull() || spline->IsURational() || spline->IsVRational()) return {};
  for (const bool inU : {false, true}) {
    if ((inU ? spline->NbUPoles() : spline->NbVPoles()) != 2) continue;
    const gp_Vec sweep(PoleAt(*spline, inU, 1, 1), PoleAt(*spline, inU, 1, 2));
    bool isCopy = sweep.Magnitude() > FR_KERN_RESABS;
    for (int row = 2; row <= (inU ? spline->NbVPoles() : spline->NbUPoles()); ++row) {
      const gp_Vec own(PoleAt(*spline, inU, row, 1), PoleAt(*spline, inU, row, 2));
      isCopy = isCopy && (own - sweep).Magnitude() < FR_KERN_RESABS;
    }
    if (isCopy) return gp_Dir(sweep);
  }
  return {};
}

/// The normal side follows the face, every other axis is the surface's.
FaceForm ReadForm(const MDLFace* face) {
  FaceForm form;
  const MOD_SURFACE surface(face->surface.get());
  switch (surface.type()) {
    case mil_surf_type::plane:
      form.kind = MILSurfaceType::plane;
      surface.get_plane_params(form.point, form.dir);
      if (!face->along) form.dir = -form.dir;
      return form;
    case mil_surf_type::cone:
      form.kind = MILSurfaceType::cone;
      surface.get_cyl_params(form.point, form.a, form.b, form.dir);
      return form;
    case mil_surf_type::sphere:
      form.kind = MILSurfaceType::sphere;
      surface.get_sphere_params(form.point, form.a);
      return form;
    case mil_surf_type::torus:
      form.kind = MILSurfaceType::torus;
      surface.get_torus_params(form.point, form.a, form.b, form.dir);
      return form;
    case mil_surf_type::none:
      return form;
    case mil_surf_type::general:
      break;
  }
  form.kind = MILSurfaceType::general;
  const Handle(Geom_Surface)& geom = face->surface->geom;
  if (const auto sweep = Handle(Geom_SurfaceOfLinearExtrusion)::DownCast(geom)) {
    form.kind = MILSurfaceType::extrusion;
    form.point = surface.root_point();
    form.dir = FromOcct(sweep->Direction());
  } else if (const auto turned = Handle(Geom_SurfaceOfRevolution)::DownCast(geom)) {
    form.kind = MILSurfaceType::revolution;
    form.point = FromOcct(turned->Location());
    form.dir = FromOcct(turned->Direction());
  } else if (const std::optional<gp_Dir> along = SweepOfSpline(geom)) {
    form.kind = MILSurfaceType::extrusion;
    form.point = surface.root_point();
    form.dir = FromOcct(*along);
  }
  return form;
}

/// The form of a live face that has a surface, else null.
const FaceForm* Form(const MOD_FACE& handle) {
  const MDLFace* face = Live(handle);
  return face && face->surface ? &FormOf(face) : nullptr;
}

/// The same, but a free-form face that comes near a torus counts as one.
const FaceForm* SimplifiedForm(const MOD_FACE& handle) {
  const FaceForm* const form = Form(handle);
  const TorusNearFace* const torus = form ? NearTorusOf(Live(handle)) : nullptr;
  return torus ? &torus->form : form;
}

const FaceForm* FormOfKind(const MOD_FACE& handle, MILSurfaceType kind) {
  const FaceForm* form = kind == MILSurfaceType::torus ? SimplifiedForm(handle) : Form(handle);
  return form && form->kind == kind ? form : nullptr;
}

FRUnitVector ShownNormal(const FaceForm& plane) {
  return controls.bodySense ? plane.dir : -plane.dir;
}

mil_surf_type StoredType(MILSurfaceType kind) {
  if (kind == MILSurfaceType::unknown) return mil_surf_type::none;
  return kind <= MILSurfaceType::general ? static_cast<mil_surf_type>(kind) : mil_surf_type::general;
}

}  // namespace

const FaceForm& FormOf(const MDLFace* face) {
  std::optional<FaceForm>& form = OutlineOf(face).form;
  if (!form) form = ReadForm(face);
  return *form;
}

MOD_SURFACE MOD_FACE::geometry() const {
  const MDLFace* face = Live(*this);
  return MOD_SURFACE(face ? face->surface.get() : nullptr);
}

int MOD_FACE::sense() const {
  const MDLFace* face = Live(*this);
  return face && face->along == (controls.bodySense != 0);
}

int MOD_FACE::surf_type(mil_surf_type& type, int& curved) const {
  const FaceForm* form = Form(*this);
  if (!form) return 0;
  type = StoredType(form->kind);
  curved = type != mil_surf_type::plane;
  return 1;
}

mil_surf_type MOD_FACE::analytic_type() const {
  const FaceForm* form = Form(*this);
  return form ? StoredType(form->kind) : mil_surf_type::none;
}

int MOD_FACE::surf_params(mil_surf_type& type, int& fitted, FRPosition& point, FRUnitVector& dir, double& a,
                          double& b) const {
  MILSurfaceType kind;
  int simplified;
  if (!GetSimplifiedSurfParams(kind, simplified, point, dir, a, b)) return 0;
  type = StoredType(kind);
  fitted = Live(*this)->surface->fit != SplineFit::none;
  return 1;
}

int MOD_FACE::GetSimplifiedSurfaceType(MILSurfaceType& kind, int& simplified, MOD_SURFACE* surface) const {
  const FaceForm* form = SimplifiedForm(*this);
  if (!form) return 0;
  const MOD_SURFACE own = geometry();
  kind = form->kind;
  simplified = own.data()->fit != SplineFit::none || form != Form(*this) || kind == MILSurfaceType::extrusion ||
               kind == MILSurfaceType::revolution;
  if (surface) *surface = own;
  return 1;
}

int MOD_FACE::GetSimplifiedSurfParams(MILSurfaceType& kind, int& simplified, FRPosition& point, FRUnitVector& dir,
                                      double& a, double& b) const {
  if (!GetSimplifiedSurfaceType(kind, simplified)) return 0;
  if (kind == MILSurfaceType::general) return 1;
  const FaceForm& form = *SimplifiedForm(*this);
  point = form.point;
  dir = kind == MILSurfaceType::plane ? ShownNormal(form) : form.dir;
  a = form.a;
  b = form.b;
  return 1;
}

int MOD_FACE::GetSimplifiedPlaneParams(FRPosition& root, FRUnitVector& normal) const {
  const FaceForm* plane = FormOfKind(*this, MILSurfaceType::plane);
  if (!plane) return 0;
  root = plane->point;
  normal = ShownNormal(*plane);
  return 1;
}

int MOD_FACE::GetSimplifiedConeParams(FRPosition& root, double& radius, double& halfAngle, FRUnitVector& axis) const {
  const FaceForm* cone = FormOfKind(*this, MILSurfaceType::cone);
  if (!cone) return 0;
  root = cone->point;
  radius = cone->a;
  halfAngle = cone->b;
  axis = cone->dir;
  return 1;
}

int MOD_FACE::GetSimplifiedSphereParams(FRPosition& centre, double& radius) const {
  const FaceForm* sphere = FormOfKind(*this, MILSurfaceType::sphere);
  if (!sphere) return 0;
  centre = sphere->point;
  radius = sphere->a;
  return 1;
}

int MOD_FACE::GetSimplifiedTorusParams(FRPosition& centre, double& major, double& minor, FRUnitVector& axis) const {
  const FaceForm* torus = FormOfKind(*this, MILSurfaceType::torus);
  if (!torus) return 0;
  centre = torus->point;
  major = torus->a;
  minor = torus->b;
  axis = torus->dir;
  return 1;
}

int MOD_FACE::GetSimplifiedExtrudeParams(FRUnitVector& dir, double& taper) const {
  const FaceForm* sweep = FormOfKind(*this, MILSurfaceType::extrusion);
  if (!sweep) return 0;
  dir = sweep->dir;
  taper = sweep->a;
  return 1;
}

int MOD_FACE::GetSimplifiedRevolveParams(FRUnitVector& axis, FRPosition& point) const {
  const FaceForm* turned = FormOfKind(*this, MILSurfaceType::revolution);
  if (!turned) return 0;
  axis = turned->dir;
  point = turned->point;
  return 1;
}

int MOD_FACE::get_analytic_plane_params(FRPosition& root, FRUnitVector& normal) const {
  return GetSimplifiedPlaneParams(root, normal);
}

int MOD_FACE::get_analytic_cyl_params(FRPosition& root, double& radius, double& halfAngle, FRUnitVector& axis) const {
  return GetSimplifiedConeParams(root, radius, halfAngle, axis);
}

int MOD_FACE::get_analytic_sphere_params(FRPosition& centre, double& radius) const {
  return GetSimplifiedSphereParams(centre, radius);
}

int MOD_FACE::get_analytic_torus_params(FRPosition& centre, double& major, double& minor, FRUnitVector& axis) const {
  return GetSimplifiedTorusParams(centre, major, minor, axis);
}

int MOD_FACE::is_planar() const {
  return FormOfKind(*this, MILSurfaceType::plane) != nullptr;
}

FRUnitVector MOD_FACE::planar_normal() const {
  const FaceForm* plane = FormOfKind(*this, MILSurfaceType::plane);
  return plane ? ShownNormal(*plane) : FRNullUnitVector;
}

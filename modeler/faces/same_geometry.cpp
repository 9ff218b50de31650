#include <Geom_BSplineSurface.hxx>

#include "modeler/boundary/face_region.h"
#include "modeler/geometry/geometry.h"
#include "modeler/records/controls.h"
#include "modeler/records/facts.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

// Whether two faces lie on one surface, whatever way each of them describes it. Callers ask
// one face against all others of a body, so most pairs are told apart by a look at their kinds.

namespace {

struct Tolerance {
  double length, direction;
};
constexpr Tolerance kStrict{FR_KERN_RESABS, FR_KERN_RESNOR};
constexpr Tolerance kLoose{FR_SPLINE_POS_TOL, FR_RESANG};  // for what was fitted to splines

/// A point of the face. Axes and planes are compared here: far away, where their roots may
/// lie, the least turn is a large gap.
FRPosition Foothold(const MDLFace* face) {
  for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
    if (loop->start) return MOD_EDGE(loop->start->edge).start_pos();
  return FormOf(face).point;
}

bool SamePlane(const FaceForm& a, const FRPosition& onA, const FaceForm& b, const FRPosition& onB, double tolerance) {
  return onB.is_on_plane(a.dir, a.point, tolerance) && onA.is_on_plane(b.dir, b.point, tolerance);
}

bool SameAxis(const FaceForm& a, const FRPosition& onA, const FaceForm& b, const FRPosition& onB, double tolerance) {
  return onB.project(b.point, b.dir).is_on_line(a.dir, a.point, tolerance) &&
         onA.project(a.point, a.dir).is_on_line(b.dir, b.point, tolerance);
}

/// The radius of a cone at the height of a point.
double RadiusAt(const FaceForm& cone, const FRPosition& p) {
  return cone.a + (p - cone.point) % cone.dir * std::tan(cone.b);
}

/// For faces of one kind, from plane to torus.
bool SameElementary(const MDLFace* a, const MDLFace* b, Tolerance tolerance) {
  const FaceForm &first = FormOf(a), &second = FormOf(b);
  const auto equal = [&](double x, double y) { return std::fabs(x - y) < tolerance.length; };
  if (first.kind == MILSurfaceType::sphere) {
    return equal(first.a, second.a) && POSEQ(first.point, second.point, tolerance.length);
  }
  const int turned = parallel(first.dir, second.dir, tolerance.direction);
  if (!turned) return false;
  if (first.kind == MILSurfaceType::torus) {
    return equal(first.a, second.a) && equal(first.b, second.b) && POSEQ(first.point, second.point, tolerance.length);
  }
  const FRPosition onA = Foothold(a), onB = Foothold(b);
  if (first.kind == MILSurfaceType::plane) return SamePlane(first, onA, second, onB, tolerance.length);

  const bool isCylinder = first.b == 0 && second.b == 0;  // only those have no wider end
  // A bore and its countersink share a rim, where the radii agree.
  return (turned == 1 || isCylinder) && std::fabs(first.b - second.b) < tolerance.direction &&
         equal(RadiusAt(first, onA), RadiusAt(second, onA)) && equal(RadiusAt(first, onB), RadiusAt(second, onB)) &&
         SameAxis(first, onA, second, onB, tolerance.length);
}

bool SameSpline(const Handle(Geom_Surface) & a, const Handle(Geom_Surface) & b) {
  const auto first = Handle(Geom_BSplineSurface)::DownCast(a), second = Handle(Geom_BSplineSurface)::DownCast(b);
  if (!first || !second) return false;
  if (first->UDegree() != second->UDegree() || first->VDegree() != second->VDegree()) return false;
  if (first->NbUPoles() != second->NbUPoles() || first->NbVPoles() != second->NbVPoles()) return false;
  for (int i = 1; i <= first->NbUPoles(); ++i)
    for (int j = 1; j <= first->NbVPoles(); ++j) {
      if (first->Pole(i, j).Distance(second->Pole(i, j)) > FR_KERN_RESABS) return false;
      if (std::fabs(first->Weight(i, j) - second->Weight(i, j)) > FR_KERN_RESNOR) return false;
    }
  const auto sameKnots = [](const TColStd_Array1OfReal& x, const TColStd_Array1OfReal& y) {
    const double scale = x.Last() - x.First();
    return x.Length() == y.Length() && std::equal(x.begin(), x.end(), y.begin(), [&](double s, double t) {
             return std::fabs(s - t) < FR_KERN_RESNOR * scale;
           });
  };
  return sameKnots(first->UKnotSequence(), second->UKnotSequence()) &&
         sameKnots(first->VKnotSequence(), second->VKnotSequence());
}

/// Whether points all over the face lie on the surface of the other.
bool LiesOn(const MDLFace* face, const MDLFace* other, double tolerance) {
  constexpr int kLines = 5;
  const auto isOn = [&](const FRPosition& p) {
    double u, v;
    return NearestParameters(*other->surface, p, u, v) &&
           POSEQ(FromOcct(other->surface->geom->Value(u, v)), p, tolerance);
  };
  if (!isOn(MOD_FACE(const_cast<MDLFace*>(face)).get_point_on_face())) return false;
  const FaceRegion& region = RegionOf(face);
  const FRInterval &us = region.Extent(0), &vs = region.Extent(1);
  for (int i = 0; i < kLines; ++i)
    for (int j = 0; j < kLines; ++j) {
      const double u = us.low() + us.length() * (i + 0.5) / kLines, v = vs.low() + vs.length() * (j + 0.5) / kLines;
      if (region.Contains(u, v) && !isOn(FromOcct(face->surface->geom->Value(u, v)))) return false;
    }
  return true;
}

bool IsSame(const MOD_FACE& a, const MOD_FACE& b, Tolerance tolerance) {
  const MDLFace *first = Live(a), *second = Live(b);
  if (!first || !second || !first->surface || !second->surface) return false;
  if (first->surface->geom == second->surface->geom) return true;
  const MILSurfaceType kind = FormOf(first).kind, other = FormOf(second).kind;
  if (kind < MILSurfaceType::general || other < MILSurfaceType::general) {
    const bool isLoose = first->surface->fit == SplineFit::loose || second->surface->fit == SplineFit::loose;
    return kind == other && SameElementary(first, second, isLoose ? kLoose : tolerance);
  }
  return Guarded([&] {
    return SameSpline(first->surface->geom, second->surface->geom) || LiesOn(first, second, tolerance.length) ||
           LiesOn(second, first, tolerance.length);
  });
}

}  // namespace

int MOD_FACE::geometry_is_same(const MOD_FACE& other) const {
  return IsSame(*this, other, controls.looseSameness ? kLoose : kStrict);
}

int MOD_FACE::geometry_is_same2(const MOD_FACE& other) const {
  return IsSame(*this, other, kLoose);
}

int spline_faces_are_same(const MOD_FACE& a, const MOD_FACE& b) {
  return a.geometry_is_same(b);
}

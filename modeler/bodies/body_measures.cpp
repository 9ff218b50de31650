#include <BRepGProp.hxx>
#include <GProp_GProps.hxx>
#include <cmath>

#include "fr/modeler/body.h"
#include "modeler/faces/face_moments.h"
#include "modeler/records/guarded.h"
#include "modeler/transfer/transfer.h"

namespace {

/// Volumes are summed from here: near the body, where nothing is lost to rounding.
FRPosition ApexOf(const MDLBody* body) {
  return body->faces.first ? MomentsOf(body->faces.first).origin : FRPosition();
}

/// A body whose every edge has faces on both sides. Others have no volume.
bool IsSolid(const MDLBody* body) {
  if (!body->faces.first) return false;
  for (const MDLEdge* edge : InOrder(body->edges)) {
    if (edge->coedges.empty()) return false;
    for (const MDLCoEdge* coedge : edge->coedges)
      if (!coedge->partner[0]) return false;
  }
  return true;
}

/// About the centre. Nothing in the library asks for it, so Open CASCADE may take its time.
gp_Mat InertiaOf(const MDLBody* body, bool solid) {
  GProp_GProps properties;
  const TopoDS_Shape shape = ShapeOf(body).shape;
  if (shape.IsNull()) throw Standard_Failure("no shape to measure");
  solid ? BRepGProp::VolumeProperties(shape, properties) : BRepGProp::SurfaceProperties(shape, properties);
  return properties.MatrixOfInertia();
}

template <class T>
void Put(T* out, const T& value) {
  if (out) *out = value;
}

}  // namespace

FRBox MOD_BODY::get_box() const {
  FRBox box;
  const MDLBody* body = Live(*this);
  if (!body) return box;
  for (MDLFace* face : InOrder(body->faces)) box |= MOD_FACE(face).get_box();
  if (body->faces.first) return box;
  for (MDLEdge* edge : InOrder(body->edges)) {
    FRBox part;
    if (MOD_EDGE(edge).GetBox(part)) box |= part;
  }
  return box;
}

int MOD_BODY::volume(double& v) const {
  const MDLBody* body = Live(*this);
  if (!body) return 0;
  double sum = 0;
  if (IsSolid(body)) {
    const FRPosition apex = ApexOf(body);
    for (const MDLFace* face : InOrder(body->faces)) sum += MomentsOf(face).Volume(apex);
  }
  if (!std::isfinite(sum)) return 0;
  v = sum;
  return 1;
}

int MOD_BODY::get_mass_properties(FRPosition* centre, double* volume, double* area, double* mass, double* ixx,
                                  double* iyy, double* izz, double* ixy, double* iyz, double* izx) const {
  const MDLBody* body = Live(*this);
  if (!body || !body->faces.first) return 0;
  const FRPosition apex = ApexOf(body);
  const bool solid = IsSolid(body);
  double wholeVolume = 0, wholeArea = 0;
  FRVector volumeMoment, areaMoment;
  for (const MDLFace* face : InOrder(body->faces)) {
    const FaceMoments& moments = MomentsOf(face);
    wholeArea += moments.area;
    areaMoment += moments.first + (moments.origin - apex) * moments.area;
    if (!solid) continue;
    wholeVolume += moments.Volume(apex);
    volumeMoment += moments.VolumeMoment(apex);
  }
  const double amount = solid ? wholeVolume : wholeArea;
  if (!std::isfinite(amount)) return 0;
  if (amount != 0) Put(centre, apex + (solid ? volumeMoment : areaMoment) / amount);
  Put(volume, wholeVolume);
  Put(area, wholeArea);
  Put(mass, amount);
  if (!ixx && !iyy && !izz && !ixy && !iyz && !izx) return 1;
  return Guarded([&] {
    const gp_Mat inertia = InertiaOf(body, solid);
    Put(ixx, inertia(1, 1)), Put(iyy, inertia(2, 2)), Put(izz, inertia(3, 3));
    Put(ixy, inertia(1, 2)), Put(iyz, inertia(2, 3)), Put(izx, inertia(3, 1));
    return 1;
  });
}

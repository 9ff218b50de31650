#include "modeler/booleans/hollow_out.h"

#include <Geom_Line.hxx>
#include <cmath>
#include <memory>

#include "modeler/edits/copy_contents.h"
#include "modeler/edits/edit.h"
#include "modeler/faces/faces_near.h"
#include "modeler/geometry/geometry.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

namespace {

/// 1 when who goes this way from the point leaves the material first, -1 when he comes into some, 0 when he meets
/// nothing.
int LeavesMaterial(const MOD_BODY& body, const FRPosition& from, const FRUnitVector& way) {
  const FRBox extent = body.get_box();
  MODENT_LIST ahead;
  FacesNear(body, FRBox(from, from + (extent.high() - extent.low()).len() * way), ahead);
  const MOD_CURVE line = FreeCurve(NaturalCurve(new Geom_Line(ToPnt(from), ToDir(way))));
  double nearest = HUGE_VAL;
  int leaves = 0;
  for (const MOD_FACE face : ahead) {
    int count = 0;
    FRPosition* found = nullptr;
    MilIntersectors::IntersectSurfaceWithCurve(face.geometry(), line, count, found);
    const std::unique_ptr<FRPosition[]> points(found);
    for (int i = 0; i < count; ++i) {
      const double distance = (points[i] - from) % way;
      if (distance <= 0 || distance >= nearest || !face.isOnFace(points[i])) continue;
      nearest = distance;
      leaves = face.normal(points[i]) % way > 0 ? 1 : -1;
    }
  }
  return leaves;
}

/// Each way may end at an edge, where two faces tell different things.
bool LiesInMaterial(const MOD_BODY& body, const FRPosition& point) {
  int leaves = 0;
  for (const FRVector& way : {FRVector(1, 0, 0), FRVector(0, 1, 0), FRVector(0, 0, 1)})
    leaves += LeavesMaterial(body, point, normalise(way)) + LeavesMaterial(body, point, normalise(-way));
  return leaves > 0;
}

}  // namespace

int HollowOut(const MOD_BODY& body, const MOD_BODY& solid) {
  if (!LiesInMaterial(body, solid.face().get_point_on_face())) return 0;
  return Guarded([&] {
    EditScope scope(body.data());
    MOD_BODY hollow = solid.copy();
    hollow.reverse();
    CopyShape(hollow.data(), body.data());
    hollow.delete_body();
    KillBody(solid.data());
    return scope.Keep();
  });
}

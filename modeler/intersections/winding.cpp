#include "modeler/intersections/winding.h"

#include <Geom_Line.hxx>
#include <algorithm>
#include <memory>

#include "modeler/faces/faces_near.h"
#include "modeler/geometry/geometry.h"
#include "modeler/records/occt_values.h"

namespace {

// Three, as one may leave through an edge.
const FRVector kRays[] = {{0.31, 0.52, 0.79}, {-0.67, 0.29, 0.71}, {0.43, -0.83, 0.37}};

}  // namespace

int WindingAt(const MOD_BODY& solid, const FRPosition& p, const FRUnitVector& ray) {
  const MOD_CURVE line = FreeCurve(NaturalCurve(new Geom_Line(ToPnt(p), ToDir(ray))));
  int winding = 0;
  for (MDLFace* record : FacesAlong(solid, p, ray)) {
    const MOD_FACE face(record);
    int count = 0;
    FRPosition* points = nullptr;
    MilIntersectors::IntersectSurfaceWithCurve(face.geometry(), line, count, points);
    const std::unique_ptr<FRPosition[]> owner(points);
    for (int i = 0; i < count; ++i)
      if ((points[i] - p) % ray > 10 * FR_KERN_RESABS && face.isOnFace(points[i]))
        winding += face.normal(points[i]) % ray > 0 ? 1 : -1;
  }
  return winding;
}

std::optional<bool> IsInside(const MOD_BODY& solid, const FRPosition& p) {
  MODENT_LIST near;
  FacesNear(solid, FRBox(p, p), near);
  if (std::any_of(near.begin(), near.end(), [&](const MOD_FACE& face) { return face.isOnFace(p); })) return {};
  const auto count = std::count_if(std::begin(kRays), std::end(kRays),
                                   [&](const FRVector& ray) { return WindingAt(solid, p, normalise(ray)) > 0; });
  return count > 1;
}

bool IsBehind(const MOD_BODY& solid, const MOD_FACE& face) {
  const FRPosition p = face.get_point_on_face();
  const FRUnitVector out = face.normal(p);
  return std::count_if(std::begin(kRays), std::end(kRays), [&](const FRVector& ray) {
           return WindingAt(solid, p, normalise(ray % out < 0 ? ray : -ray)) == 1;
         }) > 1;
}

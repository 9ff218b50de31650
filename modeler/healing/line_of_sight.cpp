#include "modeler/healing/line_of_sight.h"

#include <Geom_Line.hxx>
#include <algorithm>
#include <memory>

#include "modeler/geometry/geometry.h"
#include "modeler/records/occt_values.h"

bool SeesOneOf(const FaceGroup& faces, MDLCoEdge* edge) {
  const MOD_COEDGE side(edge);
  const FRPosition from = side.mid_pos();
  const FRUnitVector ahead(side.mid_tangent() * MOD_FACE(edge->loop->face).normal(from));
  const MOD_CURVE line = FreeCurve(NaturalCurve(new Geom_Line(ToPnt(from), ToDir(ahead))));
  return std::any_of(faces.begin(), faces.end(), [&](MDLFace* face) {
    int count = 0;
    FRPosition* found = nullptr;
    MilIntersectors::IntersectSurfaceWithCurve(MOD_FACE(face).geometry(), line, count, found);
    const std::unique_ptr<FRPosition[]> points(found);
    return std::any_of(found, found + count, [&](const FRPosition& point) {
      return (point - from) % ahead > FR_SPLINE_POS_TOL && MOD_FACE(face).isOnFace(point);
    });
  });
}

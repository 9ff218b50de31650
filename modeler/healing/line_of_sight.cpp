#include "modeler/healing/line_of_sight.h"

#include <Geom_Line.hxx>
#include <algorithm>
#include <memory>

#include "modeler/geometry/geometry.h"
#include "modeler/records/occt_values.h"

LineAhead::LineAhead(MDLCoEdge* edge)
    : from(MOD_COEDGE(edge).mid_pos()),
      way(MOD_COEDGE(edge).mid_tangent() * MOD_FACE(edge->loop->face).normal(from)),
      curve(FreeCurve(NaturalCurve(new Geom_Line(ToPnt(from), ToDir(way))))) {}

bool SeesOneOf(const FaceGroup& faces, MDLCoEdge* edge) {
  const LineAhead ahead(edge);
  return std::any_of(faces.begin(), faces.end(), [&](MDLFace* face) {
    int count = 0;
    FRPosition* found = nullptr;
    MilIntersectors::IntersectSurfaceWithCurve(MOD_FACE(face).geometry(), ahead.curve, count, found);
    const std::unique_ptr<FRPosition[]> points(found);
    return std::any_of(found, found + count, [&](const FRPosition& point) {
      return (point - ahead.from) % ahead.way > FR_SPLINE_POS_TOL && MOD_FACE(face).isOnFace(point);
    });
  });
}

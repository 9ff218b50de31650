/*
 * Shoots a straight line from a face or across an edge and finds which faces of a group it hits.
 * Both queries measure each face by DistanceTo, where HUGE_VAL means a miss; one keeps the nearest
 * face, the other stops at the first hit.
 */
#include "modeler/healing/line_of_sight.h"

#include <Geom_Line.hxx>
#include <algorithm>
#include <memory>

#include "modeler/geometry/geometry.h"
#include "modeler/records/occt_values.h"

namespace {

MOD_CURVE LineThrough(const FRPosition& p, const FRUnitVector& way) {
  return FreeCurve(NaturalCurve(new Geom_Line(ToPnt(p), ToDir(way))));
}

/// Never when it isn't seen.
double DistanceTo(MDLFace* face, const MOD_CURVE& line, const FRPosition& from, const FRUnitVector& way) {
  int count = 0;
  FRPosition* found = nullptr;
  MilIntersectors::IntersectSurfaceWithCurve(MOD_FACE(face).geometry(), line, count, found);
  // The intersector leaves the array to its caller, so it is owned from here on.
  const std::unique_ptr<FRPosition[]> points(found);
  // Hits behind the start or within tolerance of it don't count: of distances -2, 0 and 5, only 5
  // does.
  double nearest = HUGE_VAL;
  for (int i = 0; i < count; ++i)
    if (const double distance = (points[i] - from) % way;
        distance > FR_SPLINE_POS_TOL && distance < nearest && MOD_FACE(face).isOnFace(points[i]))
      nearest = distance;
  return nearest;
}

}  // namespace

// Each member is built from those declared before it, so their order in the struct matters.
LineAhead::LineAhead(MDLCoEdge* edge)
    : from(MOD_COEDGE(edge).mid_pos()),
      way(MOD_COEDGE(edge).mid_tangent() * MOD_FACE(edge->loop->face).normal(from)),
      curve(LineThrough(from, way)) {}

bool SeesOneOf(const FaceGroup& faces, MDLCoEdge* edge) {
  const LineAhead ahead(edge);
  return std::any_of(faces.begin(), faces.end(),
                     [&](MDLFace* face) { return DistanceTo(face, ahead.curve, ahead.from, ahead.way) < HUGE_VAL; });
}

MDLFace* FirstSeen(const FaceGroup& faces, MDLFace* from) {
  const FRPosition middle = MOD_FACE(from).get_point_on_face();
  const FRUnitVector way = MOD_FACE(from).normal(middle);
  const MOD_CURVE line = LineThrough(middle, way);
  MDLFace* first = nullptr;
  // A miss is never less than this, so `first` stays null without hits; on a tie the earlier face
  // wins.
  double least = HUGE_VAL;
  for (MDLFace* face : faces)
    if (const double distance = DistanceTo(face, line, middle, way); distance < least) least = distance, first = face;
  return first;
}

#include "modeler/healing/checks/line_of_sight.h"

#include <Geom_Line.hxx>
#include <algorithm>
#include <memory>

#include "modeler/geometry/geometry.h"
#include "modeler/healing/checks/walls.h"
#include "modeler/records/occt_values.h"

namespace {

MOD_CURVE LineThrough(const FRPosition& p, const FRUnitVector& way) {
  return FreeCurve(NaturalCurve(new Geom_Line(ToPnt(p), ToDir(way))));
}

/// The nearest of the surface's points on the line that fits; never when there is none.
template <class Condition>
double DistanceTo(MDLFace* face, const MOD_CURVE& line, const FRPosition& from, const FRUnitVector& way,
                  const Condition& fits) {
  int count = 0;
  FRPosition* found = nullptr;
  MilIntersectors::IntersectSurfaceWithCurve(MOD_FACE(face).geometry(), line, count, found);
  const std::unique_ptr<FRPosition[]> points(found);
  double nearest = HUGE_VAL;
  for (int i = 0; i < count; ++i)
    if (const double distance = (points[i] - from) % way;
        distance > FR_SPLINE_POS_TOL && distance < nearest && fits(points[i]))
      nearest = distance;
  return nearest;
}

double DistanceTo(MDLFace* face, const MOD_CURVE& line, const FRPosition& from, const FRUnitVector& way) {
  return DistanceTo(face, line, from, way, [face](const FRPosition& p) { return MOD_FACE(face).isOnFace(p) != 0; });
}

}  // namespace

LineAhead::LineAhead(MDLCoEdge* edge)
    : from(MOD_COEDGE(edge).mid_pos()),
      way(MOD_COEDGE(edge).mid_tangent() * MOD_FACE(edge->loop->face).normal(from)),
      curve(LineThrough(from, way)) {}

bool SeesOneOf(const FaceGroup& faces, MDLCoEdge* edge) {
  const LineAhead ahead(edge);
  return std::any_of(faces.begin(), faces.end(),
                     [&](MDLFace* face) { return DistanceTo(face, ahead.curve, ahead.from, ahead.way) < HUGE_VAL; });
}

Sight FirstSeen(const FRPosition& from, const FRUnitVector& way, const FaceGroup& faces) {
  Sight sight;
  sight.from = from;
  sight.way = way;
  sight.line = LineThrough(sight.from, sight.way);
  sight.distance = HUGE_VAL;
  for (MDLFace* face : faces)
    if (const double distance = DistanceTo(face, sight.line, sight.from, sight.way); distance < sight.distance)
      sight.distance = distance, sight.face = face;
  return sight;
}

Sight StraightAhead(MDLFace* own, const FRPosition& from, const FaceGroup& faces) {
  return FirstSeen(from, MOD_FACE(own).normal(from), faces);
}

bool PassesBefore(const Sight& sight, MDLFace* face) {
  const auto isAnywhere = [](const FRPosition&) { return true; };
  return DistanceTo(face, sight.line, sight.from, sight.way, isAnywhere) < sight.distance - FR_SPLINE_POS_TOL;
}

bool EndsBefore(const Sight& sight, MDLFace* face) {
  const auto endsMaterial = [&](const FRPosition& p) { return MOD_FACE(face).normal(p) % sight.way > 0; };
  return DistanceTo(face, sight.line, sight.from, sight.way, endsMaterial) < sight.distance - FR_SPLINE_POS_TOL;
}

std::vector<FRPosition> SpotsOn(MDLFace* face) {
  constexpr double kInside = 0.05;  // of the edge's length
  std::vector<FRPosition> spots{MOD_FACE(face).get_point_on_face()};
  ForEachSide(face, [&](MDLCoEdge* side) {
    const LineAhead out(side);
    const FRPosition near = out.from - kInside * MOD_COEDGE(side).length() * out.way;
    const FRPosition spot = MOD_FACE(face).geometry().GetClosestPoint(near);
    if (MOD_FACE(face).isOnFace(spot)) spots.push_back(spot);
  });
  return spots;
}

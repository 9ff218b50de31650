#include <optional>

#include "interactive/meeting_edges.h"
#include "interactive/revolution/angle.h"

namespace {

/// The middle of the shortest arc at the ends of the faces: a piece of a split face surely lies there.
FRPosition PointOffAxis(const AFREntList<FRFACE>& faces, const RevolveAxis& axis) {
  std::optional<double> shortest;
  FRPosition point = MOD_FACE(faces[0]).get_point_on_face();
  for (const MOD_FACE face : faces) {
    MODENT_LIST ends;
    GetEndCoedgesOfFace(face, ends, axis.point, axis.direction);
    for (const MOD_COEDGE end : ends) {
      if (axis.Holds(end.mid_pos()) || (face.is_planar() && end.curve_type() != mil_curve_type::circle)) continue;
      const double angle = GetArcAngleAboutAxis(end.start_pos(), end.end_pos(), end.mid_pos(), axis);
      if (angle < FR_RESABS || (shortest && angle >= *shortest)) continue;
      shortest = angle;
      point = end.mid_pos();
    }
  }
  return point;
}

}  // namespace

unsigned char InterAFRUtils::GetCuttingPlaneSheet(const AFREntList<FRFACE>& faces, const FRUnitVector& direction,
                                                  const FRPosition& onAxis, MOD_BODY& plane, MOD_BODY& faceSheet) {
  if (faces.Count() == 0) return 0;
  faceSheet = MOD_BODY();
  const RevolveAxis axis{onAxis, direction};
  FRPosition through = PointOffAxis(faces, axis);
  double angle = 0;
  FRPosition start, end, middle;
  if (!IsLoopPiercingAxis(faces, onAxis, direction, angle) &&
      ComputeRevolveAngleForNonLoopPiercingCase(faces, onAxis, direction, angle, start, end, middle) &&
      angle > FR_RESABS && angle < 2 * FR_PI - FR_RESABS)
    through = middle;

  const FRBox box = FRFaceUtil::GetUnionBox(faces);
  const FRVector out = axis.Radial(through) * (2 * box.low().distance(box.high()));
  const FRVector along = direction * out.len();
  const FRPosition foot = axis.Foot(through);
  FRPosition corners[] = {foot + along, foot - along, foot - along + out, foot + along + out, foot + along};
  mil_curve_type lines[4] = {};
  double radii[4] = {};
  FRPosition centres[4];
  plane = mil_modeler->CreateSheetBody(4, corners, normalise(direction * out), lines, radii, centres);
  return !plane.isNULL();
}

/// The edges come from different bodies: only their ends tell which of them meet.
int InterAFRUtils::OrderProfileEdgeList(const MODENT_LIST& edges, MODENT_LIST& ordered) {
  const auto meet = [](const MOD_EDGE& a, const MOD_EDGE& b) {
    return a.start_pos() == b.start_pos() || a.start_pos() == b.end_pos() || a.end_pos() == b.start_pos() ||
           a.end_pos() == b.end_pos();
  };
  return PutInMeetingOrder({edges.begin(), edges.end()}, meet, ordered);
}

int InterAFRUtils::OrderChainedFacesFromProfileEdges(const AFREntList<FRFACE>& faces, const MODENT_LIST& edges,
                                                     const MODENT_LIST& orderedEdges, AFREntList<FRFACE>& ordered) {
  if (edges.num_ents() != orderedEdges.num_ents() || edges.num_ents() != faces.Count()) return 0;
  for (const MOD_ENT& edge : orderedEdges) {
    int index = 0;
    if (!edges.find(edge, &index)) return 0;
    ordered.AddUnique(faces[index]);
  }
  return ordered.Count() == faces.Count();
}

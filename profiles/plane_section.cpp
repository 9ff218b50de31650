/*
 * Cuts faces with the plane of a sheet body and collects the resulting curve pieces as segments of
 * a profile. For each face info the two limits are first turned into points; the section curve
 * that runs through both then becomes the segment. One face without a segment makes the whole
 * sketch fail. A successful sketch records the face behind each segment and, if the controls ask
 * for it, builds a sheet body. The revolve profile takes a separate path and needs the axis set in
 * the controls beforehand.
 */
#include "profiles/plane_section.h"

#include <memory>
#include <vector>

#include "fr/profiles/param_utils.h"
#include "values/entries.h"

namespace {

struct CuttingPlane {
  explicit CuttingPlane(const MOD_BODY& sheet) : face(sheet.face()), surface(face.geometry()) {
    surface.get_plane_params(root, normal);
  }
  // `face` has to stay declared before `surface`: members are initialised in this order, and the
  // surface is read from the face.
  MOD_FACE face;
  MOD_SURFACE surface;
  FRPosition root;
  FRUnitVector normal;
};

std::vector<FRPosition> TakePoints(int count, FRPosition* points) {
  // Takes over the array made by the intersection, so it is freed even if filling the vector
  // throws.
  const std::unique_ptr<FRPosition[]> owned(points);
  return std::vector<FRPosition>(points, points + count);
}

std::vector<FRPosition> Intersect(const FRParamUtils& utils, const MOD_EDGE& edge, const MOD_CURVE& curve,
                                  const CuttingPlane& plane) {
  FRPosition* points = nullptr;
  int count = 0;
  // The cut of a whole line or circle comes first; the general intersector steps in when that
  // yields no point. Points may therefore lie beyond the limit or the sheet, and PiercingPoint has
  // to sort them out.
  if (!utils.IntersectCurvePlane(edge, curve, plane.root, plane.normal, count, points))
    MilIntersectors::IntersectSurfaceWithCurve(plane.surface, curve, count, points);
  return TakePoints(count, points);
}

/// Where a limit pierces the cutting sheet. Of two points the one within the limit's own
/// stretch counts, the later one first.
bool PiercingPoint(const FRParamUtils& utils, const MOD_EDGE& edge, const MOD_CURVE& curve, const CuttingPlane& plane,
                   FRPosition& point) {
  std::vector<FRPosition> onSheet;
  const std::vector<FRPosition> all = Intersect(utils, edge, curve, plane);
  for (const FRPosition& candidate : all)
    if (plane.face.isOnFace(candidate)) onSheet.push_back(candidate);
  // The count is checked on all points, not just those on the sheet: three candidates are rejected
  // even if a single one lies on the sheet.
  if (all.size() > 2 || onSheet.empty()) return false;
  // The first of two points wins only if it alone lies on the curve. When both or neither do, the
  // later one is taken.
  const bool firstOnly =
      onSheet.size() == 2 && !curve.TestPointOnCurve(onSheet[1], 0) && curve.TestPointOnCurve(onSheet[0], 0);
  point = firstOnly ? onSheet.front() : onSheet.back();
  return true;
}

bool FirstLimit(const FRParamUtils& utils, const FRFaceWithLimits& info, const CuttingPlane& plane, FRPosition& point) {
  FREDGE edge;
  FRCURVE curve;
  // A limit given as a point needs no cut; edge and curve are read only without one.
  if (info.GetPoint1(point)) return true;
  info.GetEdge1(edge);
  info.GetCurve1(curve);
  return PiercingPoint(utils, edge, curve, plane, point);
}

bool SecondLimit(const FRParamUtils& utils, const FRFaceWithLimits& info, const CuttingPlane& plane,
                 FRPosition& point) {
  FREDGE edge;
  FRCURVE curve;
  // Same order as in FirstLimit: a given point goes before the cut of edge and curve.
  if (info.GetPoint2(point)) return true;
  info.GetEdge2(edge);
  info.GetCurve2(curve);
  return PiercingPoint(utils, edge, curve, plane, point);
}

FRUnitVector TangentAt(const MOD_CURVE& curve, const FRPosition& point) {
  double t = 0;
  FRUnitVector tangent;
  // The tangent is evaluated by parameter, so the point is first converted to its parameter on the
  // curve.
  curve.GetParam(point, t);
  curve.GetTangent(t, tangent);
  return tangent;
}

/// On curved faces the section leaves the first limit to a definite side.
ProfileOrientation OrientationOf(const MOD_CURVE& section, const FRFaceWithLimits& info, const FRPosition& start) {
  FRCURVE limit;
  const MOD_SURFACE surface = info.GetSurface();
  // Without a curved face and a limit curve no side can be derived, and the orientation is left
  // open.
  if (surface.type() == mil_surf_type::plane || !info.GetCurve1(limit)) return ProfileOrientation::Unknown;
  // The cross product of surface normal and limit tangent lies in the face and points straight
  // away from the limit. Normal (0, 0, 1) and tangent (0, 1, 0) give (-1, 0, 0); a section that
  // starts along (1, 0, 0) is then Against, or Along if the flip flag is set.
  FRUnitVector direction = normalise(FRVector(surface.EvalNormalAtPos(start)) * FRVector(TangentAt(limit, start)));
  if (info.GetFlipDirectionFlag()) direction = -direction;
  // This has to follow the flip: a given start direction replaces the computed one and is not
  // reversed.
  if (info.GetCurveDirectionClueFlag()) direction = info.GetCurveStartDirection();
  return direction % TangentAt(section, start) >= 0 ? ProfileOrientation::Along : ProfileOrientation::Against;
}

FRProfileSegment* CutFace(const FRParamUtils& utils, const FRFaceWithLimits& info, const CuttingPlane& plane) {
  FRPosition start, end;
  // A limit that cannot be resolved yields no segment, which the caller notices by the count.
  if (!FirstLimit(utils, info, plane, start) || !SecondLimit(utils, info, plane, end)) return nullptr;
  const MOD_CURVE section = SectionThrough(info.GetSurface(), plane.surface, start, end);
  if (section.isNULL()) return nullptr;
  double from[3], to[3];
  start.get(from);
  end.get(to);
  auto* const segment = new FRProfileSegment(section, from, to);
  segment->SetCurveOrientation(OrientationOf(section, info, start));
  return segment;
}

}  // namespace

MOD_CURVE SectionThrough(const MOD_SURFACE& a, const MOD_SURFACE& b, const FRPosition& start, const FRPosition& end) {
  MODENT_LIST curves;
  MilIntersectors::IntersectSurfaceWithSurface(a, b, curves);
  // The first matching curve wins. Both ends must lie on the same curve, since two surfaces can
  // meet in several separate ones.
  for (const MOD_CURVE curve : curves)
    if (curve.TestPointOnCurve(start, 0) && curve.TestPointOnCurve(end, 0)) return curve;
  return {};
}

int FRParamUtils::CreateProfileSketchUsingIntersection(const AFR_Lin_List& infos, const MOD_BODY& cuttingSheet,
                                                       FRProfile*& profile, int mayBeOpen, int unused) {
  if (cuttingSheet.isNULL() || infos.num_entry() == 0) return 0;
  profile = new FRProfile;
  const CuttingPlane plane(cuttingSheet);
  // Collected apart from m_faceOfSegment, so that a failed sketch leaves no entries there.
  FaceOfSegment made;
  for (const FRFaceWithLimits* info : EntriesOf<FRFaceWithLimits>(infos)) {
    FRProfileSegment* const segment = info ? CutFace(*this, *info, plane) : nullptr;
    if (!segment) continue;
    profile->Append(segment);
    made[segment] = info->GetFace();
  }
  // Null infos count as well, so they make the sketch fail like a face that could not be cut: four
  // infos with three segments return 0. By then `profile` already points to the new, partly filled
  // profile.
  if (profile->Count() < infos.num_entry()) return 0;
  for (const auto& [segment, face] : made) m_faceOfSegment[segment] = face;
  if (!m_controls.GetSheetBodyCreationFlag()) return 1;
  MOD_BODY sheet;
  // A failed sheet body does not fail the sketch. The earlier sheet is deleted only once its
  // replacement exists.
  if (CreateSheetBodyFromProfile(*profile, plane.normal, sheet, mayBeOpen, unused, 0)) {
    m_sheet.delete_body();
    m_sheet = sheet;
  }
  return 1;
}

int FRParamUtils::GetIsoRevolveProfile(const FRFaceWithLimits* info, FRProfile* profile,
                                       const MOD_BODY& cuttingSheet) const {
  FRUnitVector axis;
  FRPosition onAxis;
  m_controls.GetRevolveAxisInfo(axis, onAxis);
  // A null axis means that the controls hold no revolve axis to work with.
  if (!info || !profile || cuttingSheet.isNULL() || axis == FRNullUnitVector) return 0;
  MOD_CURVE curve;
  FRInterval interval;
  if (!GetRevolveProfile(info->GetFace(), info, curve, interval, cuttingSheet.face())) return 0;
  FRPosition start, end;
  // The ends of the segment are the curve's positions at the interval's bounds, so start and end
  // follow the curve's own direction.
  curve.eval_position(interval.low(), start);
  curve.eval_position(interval.high(), end);
  double from[3], to[3];
  start.get(from);
  end.get(to);
  profile->Append(new FRProfileSegment(curve, from, to));
  return 1;
}

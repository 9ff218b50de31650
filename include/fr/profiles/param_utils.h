#pragma once

#include "fr/profiles/face_with_limits.h"
#include "fr/profiles/profile_segment.h"

class FR_API FRParamUtilsControls {
 public:
  /// Whether a section also becomes a sheet.
  int GetSheetBodyCreationFlag() const { return m_makeSheet; }
  void SetSheetBodyCreationFlag(int flag) { m_makeSheet = flag; }
  void SetRevolveAxisInfo(const FRUnitVector& direction, const FRPosition& point) {
    m_axis = direction;
    m_onAxis = point;
  }
  void GetRevolveAxisInfo(FRUnitVector& direction, FRPosition& point) const {
    direction = m_axis;
    point = m_onAxis;
  }
  /// Kept for the host; nothing reads it.
  int GetUseIsoCurvesForSplinesFlag() const { return m_useIsoCurves; }
  void SetUseIsoCurvesForSplinesFlag(int flag) { m_useIsoCurves = flag; }

 private:
  int m_makeSheet = 1;
  FRUnitVector m_axis;
  FRPosition m_onAxis;
  int m_useIsoCurves = 0;
};

/// Cuts outlines from faces and turns them into sheets. One object serves one outline: it
/// remembers from which face each segment came, and keeps the sheet. Operations answer 1 on
/// success. Arrays of positions that they hand out are freed by the caller with `delete[]`.
class FR_API FRParamUtils {
 public:
  using FaceOfSegment = FRMap<FRProfileSegment*, FRFACE>;

  FRParamUtils() = default;
  FRParamUtils(const FRParamUtils& other);
  FRParamUtils& operator=(const FRParamUtils& other);
  ~FRParamUtils();

  void SetControls(const FRParamUtilsControls& controls) { m_controls = controls; }
  /// A copy, which is the caller's; null without a sheet.
  MOD_BODY GetProfileSheetBody() const { return m_sheet.isNULL() ? MOD_BODY() : m_sheet.copy(); }
  FaceOfSegment GetProfileFaceIndexMap() const { return m_faceOfSegment; }

  // ---- lists of faces with limits (FRFaceWithLimits*), owned by the caller

  /// Bounds each face by the two consecutive edges that lie on it.
  void BuildFaceInfoList(const AFREntList<FREDGE>& edges, const AFREntList<FRFACE>& faces, AFR_Lin_List& infos) const;
  /// Bounds each face of a closed ring by its neighbours.
  void BuildSurfaceInfoList(const AFREntList<FRFACE>& ring, AFR_Lin_List& infos) const;
  /// Lets the sections of listed faces start along direction x normal, of those in `second` against it.
  void SetCurveDirectionClues(AFR_Lin_List& infos, const FRUnitVector& direction, const AFREntList<FRFACE>& first,
                              const AFREntList<FRFACE>& second) const;
  /// Deletes the entries; the list keeps its dead pointers.
  void DeleteFaceInfoList(AFR_Lin_List& infos) const;

  // ---- sections

  /// One segment for each face: where the cutting sheet's plane meets it between its limits. 0
  /// when one is missing; `profile`, new either way, holds the others.
  int CreateProfileSketchUsingIntersection(const AFR_Lin_List& infos, const MOD_BODY& cuttingSheet, FRProfile*& profile,
                                           int mayBeOpen, int unused);
  /// Makes nothing, and says so.
  int CreateProfileSketchUsingImprint(const AFR_Lin_List&, const MOD_BODY&, FRProfile*&, int, int) { return 0; }
  /// Appends the outline of a revolved face, cut by a half plane through the axis.
  int GetIsoRevolveProfile(const FRFaceWithLimits* info, FRProfile* profile, const MOD_BODY& cuttingSheet) const;
  void DeleteProfiles(FRProfile*& profile) const { DeleteFRProfile(profile); }
  FRProfile* CopyProfile(const FRProfile* profile) const;

  // ---- chains

  /// Deletes lines without length and segments between the ends of earlier ones.
  void FilterProfileList(FRProfile& profile);
  /// Lists the segments so that each touches the next; 0 when some can't be reached.
  int OrderProfileList(const FRProfile& profile, AFR_Lin_List& ordered, const double* tolerance = nullptr) const;
  /// The same by nearness, gaps allowed.
  int OrderDistProfileList(const FRProfile& profile, AFR_Lin_List& ordered) const;
  int GetClosestSegment(const FRProfileSegment* segment, const FRProfile& profile, FRProfileSegment*& closest) const;
  /// Turns segments so that each ends where the next starts; 1 when the chain is closed.
  int ArrangeProfileList(FRProfile& profile, double tolerance) const;

  // ---- sheets

  /// Cleans and orders the profile first. An open one is closed by a straight side if it may be open.
  int CreateSheetBodyFromProfile(FRProfile& profile, const FRUnitVector& normal, MOD_BODY& sheet, int mayBeOpen,
                                 int unused, double tolerance);
  /// From a closed chain as it is.
  int CreateSheetBodyFromProfile2(const FRProfile& profile, const FRUnitVector& normal, MOD_BODY& sheet) const;
  /// What the modeler layer makes a sheet from: where each side starts, and its curve. The
  /// arrays are the caller's, the curves belong to the segments; the side that closes an open
  /// chain lives until the next call. 0 for a chain with gaps.
  int CreatePositionAndCurveArray(const FRProfile& profile, double*& starts, XOMEdgeCurve**& curves, int isClosed);
  /// The position in the body's edges of the one that lies on the first segment; -1 without one.
  int GetFirstEdgeDiplacementID(const FRProfile& profile, const MOD_BODY& body) const;

  // ---- measures

  int FindDistPointAndPlane(const FRPosition& point, const MOD_SURFACE& plane, double& distance) const;
  int FindDistParallelSurfs(const MOD_SURFACE& a, const MOD_SURFACE& b, double& distance) const;
  int FindDistEdgesAndPlane(const MODENT_LIST& edges, const MOD_SURFACE& plane, double& least, double& most) const;
  int CreatePlaneFromEdges(const MODENT_LIST& edges, MOD_SURFACE& plane) const;
  /// Two vectors square to the given one and to each other, of any length.
  int GetPerpendicularVector(const FRVector& v, FRVector& first, FRVector& second) const;
  int IntersectCirclePlane(const MOD_EDGE& edge, const FRPosition& onPlane, const FRUnitVector& normal, int& count,
                           FRPosition*& points) const;
  int IntersectCurvePlane(const MOD_EDGE& edge, const MOD_CURVE& curve, const FRPosition& onPlane,
                          const FRUnitVector& normal, int& count, FRPosition*& points) const;
  int GetCurvePeriodicity(const MOD_CURVE& curve, int& isPeriodic, double& period) const;

  // ---- about the revolve axis of the controls

  /// 0 while no axis is set.
  double GetDistanceOfPointFromRevAxis(const FRPosition& point) const;
  int CheckSplineCurveCircular(const MOD_CURVE& curve, double& radius, FRPosition& centre) const;
  /// Whether a face looks at the axis in some places and away from it in others.
  int IsMixedVolTypeFace(const MOD_FACE& face) const;
  /// The same along a curve on the face, between two points.
  int IsMixedVolTypeCurve(const MOD_CURVE& curve, const MOD_FACE& face, const FRPosition& from, const FRPosition& to,
                          int alongV) const;
  /// The stretch of a parameter line of a face between the face's limits.
  int GetCurveInterval(const MOD_FACE& face, const FRFaceWithLimits* info, const MOD_CURVE& curve,
                       const FRParPosition& uv, int alongV, FRInterval& interval) const;
  int GetRevolveProfile(const MOD_FACE& face, const FRFaceWithLimits* info, MOD_CURVE& curve, FRInterval& interval,
                        const MOD_FACE& plane) const;

  // ---- the same for hosts that hold pointers: null makes nothing and gives 0

  void FilterProfileList(FRProfile* profile) {
    if (profile) FilterProfileList(*profile);
  }
  int OrderProfileList(const FRProfile* profile, AFR_Lin_List& ordered, const double* tolerance = nullptr) const {
    return profile && OrderProfileList(*profile, ordered, tolerance);
  }
  int OrderDistProfileList(const FRProfile* profile, AFR_Lin_List& ordered) const {
    return profile && OrderDistProfileList(*profile, ordered);
  }
  int GetClosestSegment(const FRProfileSegment* segment, const FRProfile* profile, FRProfileSegment*& closest) const {
    return profile && GetClosestSegment(segment, *profile, closest);
  }
  int CreateSheetBodyFromProfile(FRProfile* profile, const FRUnitVector& normal, MOD_BODY& sheet, int mayBeOpen,
                                 int unused, double tolerance) {
    return profile && CreateSheetBodyFromProfile(*profile, normal, sheet, mayBeOpen, unused, tolerance);
  }
  int CreateSheetBodyFromProfile2(const FRProfile* profile, const FRUnitVector& normal, MOD_BODY& sheet,
                                  double /*unused*/) const {
    return profile && CreateSheetBodyFromProfile2(*profile, normal, sheet);
  }
  /// -1 for null.
  int GetFirstEdgeDiplacementID(const FRProfile* profile, const MOD_BODY& body) const {
    return profile ? GetFirstEdgeDiplacementID(*profile, body) : -1;
  }
  int GetPerpendicularVector(const FRVector& v, FRVector* first, FRVector* second) const {
    return first && second && GetPerpendicularVector(v, *first, *second);
  }
  int GetCurvePeriodicity(const MOD_CURVE& curve, int* isPeriodic, double* period) const {
    return isPeriodic && period && GetCurvePeriodicity(curve, *isPeriodic, *period);
  }
  int CheckSplineCurveCircular(const MOD_CURVE& curve, double* radius, FRPosition* centre) const {
    return radius && centre && CheckSplineCurveCircular(curve, *radius, *centre);
  }

 private:
  FRPosition FootOnAxis(const FRPosition& point) const;

  MOD_BODY m_sheet;
  MOD_CURVE m_closer;  // keeps the last curve alive that CreatePositionAndCurveArray gave away
  FaceOfSegment m_faceOfSegment;
  FRParamUtilsControls m_controls;
};

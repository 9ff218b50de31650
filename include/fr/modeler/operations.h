#pragma once

#include "fr/modeler/body.h"

/// Local changes of topology. They never touch a surface, a curve or the position of a
/// surviving vertex; new entities carry no geometry until it is set. Refused operations
/// (0) change nothing.
class FR_API MilEulerOperators {
 public:
  static int CreateVertexSplitEdge(const MOD_COEDGE& c, MOD_VERTEX& newVertex, MOD_EDGE& newEdge);
  static int CreateEdgeAndVertex(const MOD_LOOP& l, const MOD_COEDGE& c, MOD_EDGE& newEdge, MOD_VERTEX& newVertex);
  static int CreateEdgeSplitFaces(const MOD_LOOP& l, const MOD_VERTEX& from, const MOD_VERTEX& to, MOD_EDGE& newEdge);
  static int CreateEdgeMergeLoops(const MOD_LOOP& l1, const MOD_LOOP& l2, const MOD_VERTEX& from, const MOD_VERTEX& to,
                                  MOD_EDGE& newEdge);
  static int CreateFaceSlitEdge(const MOD_COEDGE& c, MOD_FACE& newFace, MOD_EDGE& newEdge);
  static int OpenVertexIntoEdge(const MOD_VERTEX& v, const MOD_COEDGE& a, const MOD_COEDGE& b, MOD_EDGE& newEdge,
                                MOD_VERTEX& newVertex);
  static int CoverBoundaryLoops(const MODENT_LIST& faces, const MODENT_LIST& reserved, int perGroup, int numLoops,
                                const MODENT_LIST* loopEdges, MODENT_LIST& newFaces);
  static int TransferLoop(const MOD_LOOP& l, const MOD_FACE& to);

  static int DeleteEdgeMergeFaces(const MOD_EDGE& e, const MOD_FACE& gone);
  static int DeleteRingEdgeMergeFaces(const MOD_EDGE& e, const MOD_FACE& gone);
  static int DeleteEdgeSplitLoop(const MOD_EDGE& e, MOD_LOOP& newLoop);
  static int DeleteEdgeMergeVertices(const MOD_EDGE& e, const MOD_VERTEX& gone);
  static int DeleteVertexMergeEdges(const MOD_VERTEX& gone, const MOD_EDGE& kept);
  static int DeleteFaceUnslit(const MOD_FACE& gone, const MOD_EDGE& kept);
};

/// Attaches geometry. The forms that take an entity of the same kind re-set it from
/// itself after an edit: ranges, tolerances and missing curves are worked out again.
class FR_API MilSetGeometry {
 public:
  static int SetFaceGeometry(const MOD_FACE& f, const MOD_SURFACE& s, int sense);
  static int SetFaceGeometry(const MOD_FACE& f, const MOD_FACE& source, int sense);
  static int SetEdgeGeometry(const MOD_EDGE& e, const MOD_CURVE& c, int sense);
  static int SetEdgeGeometry(const MOD_EDGE& e, const MOD_EDGE& same, int sense);
  static int SetVertexGeometry(const MOD_VERTEX& v, const FRPosition& p);
  static int SetVertexGeometry(const MOD_VERTEX& v, const MOD_VERTEX& same);
};

/// The value is 1 exactly when there is at least one result; coinciding geometry gives 0.
/// Point arrays are new and freed by the caller with `delete[]`.
class FR_API MilIntersectors {
 public:
  static int IntersectSurfaceWithSurface(const MOD_SURFACE& a, const MOD_SURFACE& b, MODENT_LIST& curves);
  static int IntersectSurfaceWithCurve(const MOD_SURFACE& s, const MOD_CURVE& c, int& count, FRPosition*& points);
  static int IntersectCurveWithCurve(const MOD_CURVE& c1, const MOD_CURVE& c2, int& count, FRPosition*& points);
};

/// How a profile curve runs between its two points.
enum class MILGeomOrientation { unknown = 0, along = 1, against = 2 };

/// The factory of curves, surfaces, sheets and simple solids. It has no state.
class FR_API MIL_MODELER {
 public:
  void init(const void* session);

  MOD_CURVE CreateLineSegment(const FRPosition& from, const FRPosition& to, int flag);
  MOD_CURVE CreateCircle(const FRPosition& centre, const FRUnitVector& axis, double radius, const FRPosition& start);
  MOD_CURVE GetTrimmedCurve(const MOD_EDGE& edge);
  int SetMaxLimits(MOD_CURVE curve);
  int CreatePlaneSurface(const FRPosition& p, const FRUnitVector& n, MOD_SURFACE& out);
  int CreateSweepSurface(const MOD_CURVE& c, const FRUnitVector& d, MOD_SURFACE& out);
  int CreateOffsetSurface(const MOD_BODY& body, const MOD_SURFACE& s, double distance, MOD_SURFACE& out);
  int CreateExtendedSurface(const MOD_BODY& body, const MOD_SURFACE& s, const FRBox& box, MOD_SURFACE& out);

  MOD_BODY create_body_from_cyl(const FRPosition& base, const FRUnitVector& axis, double radius, double height);
  MOD_BODY create_body_from_box(const FRBox& box, const FRUnitVector& direction);

  int CreateSheetFromSurface(const MOD_SURFACE& s, const FRParBox& range, MOD_BODY& out);
  int CreateSheetFromSurface(const FRBox& box, const MOD_BODY& sheet, MOD_BODY& out);
  MOD_BODY CreateSheetBody(int n, XOMEdgeCurve** curves, double* starts, const FRUnitVector& normal, int unused,
                           MILGeomOrientation* run);
  MOD_BODY CreateSheetBody(int n, FRPosition* points, const FRUnitVector& normal, mil_curve_type* types, double* radii,
                           FRPosition* centres);
  MOD_BODY CreateProfileSheetBody(const MODENT_LIST& edges, FRPosition* corners, int n, const FRUnitVector& normal);
  MOD_BODY CreateDiffExtrapolSheetBody(const MOD_BODY& sheet, const MODENT_LIST& edges, double* distances, int flag);
  int CreateWireBodyFromEdges(const MODENT_LIST& edges, MOD_BODY& out);
  MOD_BODY CreateFillupSurface(const MODENT_LIST& curves);

  int StitchBodies(const MODENT_LIST& sheets, MOD_BODY& out, int solid);
  int SewSheet(MOD_BODY& body, const MOD_BODY& sheet);

  int ImprintBodies(MOD_BODY& sheet, const MOD_BODY& solid, MOD_FACE& inside);
  int ImprintEdgesNormalToBody(const MODENT_LIST& edges, MOD_BODY& sheet);
  int ProjectProfilesAndImprint(const MODENT_LIST& profiles, const FRVector& v, MOD_BODY& sheet,
                                MILMap<FRBODY, MODENT_LIST>& faces);
  int CheckImprint(const MOD_BODY& f, const MOD_BODY& g);
};
FR_API extern MIL_MODELER* const mil_modeler;

enum class MIL_CONTROL_TYPE { healingChecks = 0, looseSameness = 1, unused = 2, bodySense = 3 };
FR_API int mil_set_control_state(MIL_CONTROL_TYPE code, int value);
FR_API int mil_get_control_state(MIL_CONTROL_TYPE code, int& value);

class FR_API MILControls {
 public:
  /// At edges with more than two coedges: 0 pairs those that bound the same material, 1
  /// the same air. Returns the former setting.
  static int setPartnerAcrossAirFlag(int on);
};

/// Non-zero: suppression order `smartFirst` uses the modeler's route only.
FR_API extern int chamferSupressionThruSM;

class FR_API MDLGeometryUtils {
 public:
  /// The gap allowed between a vertex, its edges' curves and the faces' surfaces when
  /// geometry is set again from itself and loops are finished.
  static double m_resolution;
};

// The layer's own "delete this face" mark, which travels to copies, and its debug type.
FR_API void afr_define_delfas_attrib_type(const MOD_ENT& anchor);
FR_API void afr_remove_delfas_attrib_def();
FR_API void attach_delfas_attrib(const MOD_FACE& face);
FR_API int query_delfas_attrib(const MOD_FACE& face);
FR_API void remove_delfas_attrib(const MOD_FACE& face);
FR_API void remove_delfas_attrib(const MOD_BODY& body);
FR_API void afr_define_debug_attrib_type(const MOD_ENT& anchor);
FR_API void afr_remove_debug_attrib_def();

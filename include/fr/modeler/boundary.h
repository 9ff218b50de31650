#pragma once

#include "fr/modeler/entity_list.h"
#include "fr/modeler/geometry.h"

/// How two faces meet at a point of their common edge.
enum class mil_ed_convexity {
  convex = 0,
  concave = 1,
  smoothConvex = 2,   // smooth, the section bends convexly
  smoothConcave = 3,  // smooth, the section bends concavely
  smooth = 4,         // smooth, the section runs straight on
  knife = 5,          // knife edge of material
  slit = 6,           // knife edge of air
  unknown = 8,        // no partner, or a normal is undefined
};

/// An ordered ring of coedges that bounds a face, which lies on its left.
class FR_API MOD_LOOP : public FRENTITYBASE {
 public:
  FR_HANDLE_MEMBERS(MOD_LOOP, FRLOOP, MDLLoop, LoopRecord)
  MOD_ENT entity() const { return MOD_ENT(*this); }

  MOD_FACE face() const;
  /// The face's next loop, external ones first; empty after the last.
  MOD_LOOP next() const;
  MOD_COEDGE start() const;
  int external() const;
  int IsExternal() const { return external(); }
  int at_apex() const;
  int GetConeApexPos(FRPosition& apex) const;
  int num_coedges() const;
  int num_edges() const;
  int all_coedges(MODENT_LIST& out) const;
  int all_adjacent_faces(MODENT_LIST& out) const;
  /// Finishes a loop after geometry has been re-set; 0 when consecutive coedges do not meet.
  int Done();

  /// Prism over the area of the planar loop. `caps[1]` lies in the loop's plane, `caps[0]` at the far end.
  MOD_BODY sweep(const FRVector& v, double draft, MOD_FACE* caps) const;
  MOD_BODY revolvePlanarLoop(const FRPosition& p, const FRUnitVector& axis, double angle) const;
};
using MILLoop = MOD_LOOP;

/// One side of an edge: the edge as one loop of one face uses it. Start, end, next and
/// tangent mean the coedge's own direction; parameters are those of the edge's curve.
class FR_API MOD_COEDGE : public FRENTITYBASE {
 public:
  FR_HANDLE_MEMBERS(MOD_COEDGE, FRCOEDGE, MDLCoEdge, CoEdgeRecord)
  MOD_ENT entity() const { return MOD_ENT(*this); }

  MOD_COEDGE partner() const;
  MOD_COEDGE GetPartner() const;
  MOD_COEDGE next() const;
  MOD_COEDGE previous() const;
  MOD_EDGE edge() const;
  MOD_LOOP loop() const;
  MOD_LOOP GetLoop() const { return loop(); }
  MOD_FACE owner_face() const;
  MOD_FACE GetFace() const;
  MOD_FACE owner_face_partner() const;
  MOD_FACE GetPartnerFace() const;
  MOD_VERTEX GetStartVertex() const;
  MOD_VERTEX GetEndVertex() const;
  /// 1 along the edge, 0 against.
  int sense() const;

  FRPosition start_pos() const;
  FRPosition mid_pos() const;
  FRPosition end_pos() const;
  FRPosition GetStartPos() const { return start_pos(); }
  FRPosition GetMidPos() const { return mid_pos(); }
  FRPosition GetEndPos() const { return end_pos(); }
  int start_end_params_pos(double& t0, double& t1, FRPosition* start = nullptr, FRPosition* end = nullptr) const;
  int GetStartEndParamsPos(double& t0, double& t1, FRPosition* start = nullptr, FRPosition* end = nullptr) const {
    return start_end_params_pos(t0, t1, start, end);
  }
  double mid_param() const;
  FRPosition param_pos(double t) const;
  int extract_info(double t, FRPosition& point, FRUnitVector& tangent) const;
  int GetParamInfo(double t, FRPosition& point) const;
  int GetParamInfo2(double t, FRPosition& point, FRUnitVector& tangent, FRUnitVector* normal = nullptr) const;
  /// (u, v) on the own face's surface, continuous along the coedge.
  int GetSurfaceParams(double t, double& u, double& v) const;
  double length() const;
  void get_maxmin_points(const FRUnitVector& dir, FRPosition& farthest, FRPosition& nearest) const;

  FRUnitVector start_dir() const;
  FRUnitVector mid_tangent() const;
  FRUnitVector end_dir() const;
  FRUnitVector GetStartDir() const { return start_dir(); }
  FRUnitVector GetMidDir() const { return mid_tangent(); }
  FRUnitVector GetEndDir() const { return end_dir(); }
  FRUnitVector param_dir(double t) const;
  /// Outward normals of the coedge's own face.
  FRUnitVector start_norm() const;
  FRUnitVector mid_norm() const;
  FRUnitVector end_norm() const;
  FRUnitVector param_norm(double t) const;

  mil_curve_type type(FRPosition* centre = nullptr) const;
  mil_curve_type curve_type() const;
  mil_curve_type analytic_curve_type(FRPosition* centre = nullptr, FRVector* radius = nullptr) const;

  /// `angle` is the rotation about the tangent from the own to the partner face's normal, in [0, 2 pi).
  mil_ed_convexity edge_start_convexity(double* angle = nullptr) const;
  mil_ed_convexity edge_mid_convexity(double* angle = nullptr) const;
  mil_ed_convexity edge_end_convexity(double* angle = nullptr) const;
};
using MILCoEdge = MOD_COEDGE;

/// A stretch of a curve between two vertices, used by its coedges.
class FR_API MOD_EDGE : public FRENTITYBASE {
 public:
  FR_HANDLE_MEMBERS(MOD_EDGE, FREDGE, MDLEdge, EdgeRecord)
  MOD_ENT entity() const { return MOD_ENT(*this); }

  /// The edge's own coedge, which runs along it.
  MOD_COEDGE coedge() const;
  int GetAllCoEdges(MODENT_LIST& out) const;
  int adjacent_faces(MOD_FACE& first, MOD_FACE& second) const;
  MOD_VERTEX start_vertex() const;
  MOD_VERTEX end_vertex() const;
  MOD_CURVE geometry() const;
  MOD_CURVE GetCurve() const { return geometry(); }
  /// 1 when the edge runs along its curve.
  int sense() const;
  int IsNonManifold() const;

  FRPosition start_pos() const;
  FRPosition mid_pos() const;
  FRPosition end_pos() const;
  FRPosition GetStartPos() const { return start_pos(); }
  FRPosition GetMidPos() const { return mid_pos(); }
  FRPosition GetEndPos() const { return end_pos(); }
  int end_points(FRPosition& start, FRPosition& end) const;
  int GetStartEndParamsPos(double& t0, double& t1, FRPosition* start = nullptr, FRPosition* end = nullptr) const;
  int GetParamInfo(double t, FRPosition& point, FRUnitVector* tangent = nullptr) const;
  double length() const;
  int GetBox(FRBox& box) const;
  /// The nearest point within the edge, ends included, and its parameter.
  int getClosestPointOn(const FRPosition& p, FRPosition& q, double* t = nullptr) const;
  int GetClosestPointOn(const FRPosition& p, FRPosition& q, double* t = nullptr) const {
    return getClosestPointOn(p, q, t);
  }
  int is_on_edge(const FRPosition& p) const;
  int IsOnEdge(const FRPosition& p) const { return is_on_edge(p); }

  mil_curve_type analytic_type() const;
  int GetSimplifiedCurveType(MILCurveType& type, int reserved) const;
  int getAnalyticLineParams(FRPosition& point, FRUnitVector& dir) const;
  int getAnalyticCircleParams(FRPosition& centre, FRUnitVector& normal, double& radius) const;
  int GetSimplifiedCircleParams(FRPosition& centre, FRUnitVector& normal, double& radius) const {
    return getAnalyticCircleParams(centre, normal, radius);
  }
  int getAnalyticEllipseParams(FRPosition& centre, double& r1, FRUnitVector& axis1, double& r2,
                               FRUnitVector& axis2) const;
};
using MILEdge = MOD_EDGE;

/// A point where edges end.
class FR_API MOD_VERTEX : public FRENTITYBASE {
 public:
  FR_HANDLE_MEMBERS(MOD_VERTEX, FRVERTEX, MDLVertex, VertexRecord)
  MOD_ENT entity() const { return MOD_ENT(*this); }

  FRPosition get_point() const;
  FRPosition GetPoint() const { return get_point(); }
  int all_edges(MODENT_LIST& out) const;
  int GetAllEdges(MODENT_LIST& out) const { return all_edges(out); }
  int all_faces(MODENT_LIST& out) const;
};
using MILVertex = MOD_VERTEX;

/// 1 when the edges share a vertex; its point in `meet`.
FR_API int AreConnected(const MOD_EDGE& a, const MOD_EDGE& b, FRPosition* meet = nullptr);
/// 1 when edges given in chain order close on themselves.
FR_API int CheckConnectivity(const MODENT_LIST& edges);

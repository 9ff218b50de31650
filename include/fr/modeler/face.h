#pragma once

#include "fr/modeler/boundary.h"

/// A trimmed surface. Its normal points out of the material. On failure output
/// arguments keep the value that the caller preset.
class FR_API MOD_FACE : public FRENTITYBASE {
 public:
  FR_HANDLE_MEMBERS(MOD_FACE, FRFACE, MDLFace, FaceRecord)
  MOD_ENT entity() const { return MOD_ENT(*this); }

  MOD_BODY body() const;
  MOD_BODY GetBody() const;

  // Boundary. External loops come first; coedges, edges, vertices and neighbours follow
  // the walk along the loops.
  MOD_LOOP loop() const;
  MOD_LOOP external_loop() const;
  int all_loops(MODENT_LIST& all) const;
  int all_loops(MODENT_LIST& external, MODENT_LIST& inner) const;
  int num_loops() const;
  int num_external_loops() const;
  int num_internal_loops() const;
  int all_coedges(MODENT_LIST* external, MODENT_LIST* inner) const;
  int GetAllCoedges(MODENT_LIST& all) const;
  int GetAllCoEdges(MODENT_LIST& all) const { return GetAllCoedges(all); }
  int all_edges(MODENT_LIST& edges) const;
  int GetAllEdges(MODENT_LIST& edges) const { return all_edges(edges); }
  int num_edges() const;
  int GetNumEdges() const { return num_edges(); }
  int GetAllExternalEdges(MODENT_LIST& edges) const;
  int all_vertices(MODENT_LIST& vertices) const;
  int IsConeAtApex(FRPosition& apex, MOD_LOOP& loop1, MOD_LOOP& loop2) const;
  int IsConvex() const;

  // Neighbours across edges. A face is never its own neighbour.
  int get_adjacent_faces(MODENT_LIST& all, MODENT_LIST* acrossExternal = nullptr,
                         MODENT_LIST* acrossInner = nullptr) const;
  int GetAdjFaces(MODENT_LIST& all) const { return get_adjacent_faces(all); }
  int get_adjacent_faces(const MOD_LOOP& loop, MODENT_LIST& faces, int flag) const;
  int get_edge_and_vertex_adjacent_faces(MODENT_LIST& faces) const;
  /// This face's first coedge whose edge also borders `other`. A non-null `loop` restricts
  /// the search to it; a null one receives the loop found.
  MOD_COEDGE find_common_coedge(const MOD_FACE& other, MOD_LOOP* loop = nullptr) const;
  MODENT_LIST find_common_coedge_list(const MOD_FACE& other) const;
  int IsAdjacent(const MOD_FACE& other, int& convex) const;
  int IsAdjoining(const MOD_FACE& other) const;
  int AreConnected(const MOD_FACE& other, int vertexContact) const;

  // Kind and parameters.
  MOD_SURFACE geometry() const;
  MOD_SURFACE GetSurface() const { return geometry(); }
  /// 1 when the face runs with its surface.
  int sense() const;
  int GetSense() const { return sense(); }
  int surf_type(mil_surf_type& type, int& curved) const;
  mil_surf_type analytic_type() const;
  int surf_params(mil_surf_type& type, int& fitted, FRPosition& point, FRUnitVector& dir, double& a, double& b) const;
  int get_analytic_plane_params(FRPosition& root, FRUnitVector& normal) const;
  int get_analytic_cyl_params(FRPosition& root, double& radius, double& halfAngle, FRUnitVector& axis) const;
  int get_analytic_sphere_params(FRPosition& centre, double& radius) const;
  int get_analytic_torus_params(FRPosition& centre, double& major, double& minor, FRUnitVector& axis) const;
  int GetSimplifiedSurfaceType(MILSurfaceType& kind, int& simplified, MOD_SURFACE* surface = nullptr) const;
  int GetSimplifiedSurfaceType2(MILSurfaceType& kind, int& simplified, MOD_SURFACE* surface = nullptr) const {
    return GetSimplifiedSurfaceType(kind, simplified, surface);
  }
  int GetSimplifiedSurfParams(MILSurfaceType& kind, int& simplified, FRPosition& point, FRUnitVector& dir, double& a,
                              double& b) const;
  int GetSimplifiedSurfParams2(MILSurfaceType& kind, int& simplified, FRPosition& point, FRUnitVector& dir, double& a,
                               double& b) const {
    return GetSimplifiedSurfParams(kind, simplified, point, dir, a, b);
  }
  int GetSimplifiedPlaneParams(FRPosition& root, FRUnitVector& normal) const;
  int GetSimplifiedConeParams(FRPosition& root, double& radius, double& halfAngle, FRUnitVector& axis) const;
  int GetSimplifiedSphereParams(FRPosition& centre, double& radius) const;
  int GetSimplifiedTorusParams(FRPosition& centre, double& major, double& minor, FRUnitVector& axis) const;
  int GetSimplifiedExtrudeParams(FRUnitVector& dir, double& taper) const;
  int GetSimplifiedRevolveParams(FRUnitVector& axis, FRPosition& point) const;
  int is_planar() const;
  int IsPlanar() const { return is_planar(); }
  /// Null unless the face is planar.
  FRUnitVector planar_normal() const;
  FRUnitVector GetPlanarNormal() const { return planar_normal(); }

  // Points, boxes, measures.
  FRUnitVector normal(const FRPosition& p) const;
  /// A point strictly inside the face, the same for a copy of it.
  FRPosition get_point_on_face() const;
  FRPosition getPointOnFace() const { return get_point_on_face(); }
  FRPosition GetPointOnFace() const { return get_point_on_face(); }
  /// `mode` 0 counts the boundary in, 1 out.
  int isOnFace(const FRPosition& p, int mode = 0) const;
  int IsOnFace(const FRPosition& p, int mode = 0) const { return isOnFace(p, mode); }
  FRPosition get_closest_point(const FRPosition& p) const;
  int GetClosestPointOn(const FRPosition& p, FRPosition& closest) const;
  double get_shortest_distance(const FRPosition& p) const;
  double GetShortestDistance(const FRPosition& p) const { return get_shortest_distance(p); }
  FRBox get_box() const;
  FRBox GetBox() const { return get_box(); }
  double area(double accuracy) const;
  /// u low, u high, v low, v high.
  int GetUVBounds(double bounds[4]) const;

  // Extents of revolved faces: the ends along the axis, positions on it with the radius
  // there, and the points of the face nearest to and farthest from it.
  int getConeParamsAxialExtents(FRPosition& p1, FRPosition& p2, double& r1, double& r2) const;
  int getTorusParamsAxialExtents(FRPosition& p1, FRPosition& p2, double& r1, double& r2) const;
  int getSphereParamsAxialExtents(const FRUnitVector& axis, FRPosition& p1, FRPosition& p2, double& r1,
                                  double& r2) const;
  int GetRevolveParamsAxialExtents(FRPosition& p1, FRPosition& p2, double& r1, double& r2) const;
  int GetRadialExtentsOfConicalFace(FRPosition& inner, double& innerRadius, FRPosition& outer,
                                    double& outerRadius) const;
  int GetRadialExtentsOfSphericalFace(const FRUnitVector& axis, FRPosition& inner, double& innerRadius,
                                      FRPosition& outer, double& outerRadius) const;
  int GetRadialExtentsOfToroidalFace(FRPosition& inner, double& innerRadius, FRPosition& outer, double& outerRadius,
                                     int nu, int nv) const;
  int GetRadialExtentsOfRevolveFace(FRPosition& inner, double& innerRadius, FRPosition& outer, double& outerRadius,
                                    int nu, int nv) const;

  /// 1 when both faces lie on one surface as a point set.
  int geometry_is_same(const MOD_FACE& other) const;
  /// The same, looser and for general surfaces by shape: gathers the pieces of one split face.
  int geometry_is_same2(const MOD_FACE& other) const;

  /// A new body of one face with the same surface, sense and parametrisation.
  MOD_BODY make_sheet(const FRBox* box = nullptr) const;
};
using MILFace = MOD_FACE;

FR_API int spline_faces_are_same(const MOD_FACE& a, const MOD_FACE& b);

#pragma once

#include "fr/modeler.h"

// What templates know of a face and of the contact of two faces. Worked out once for each
// graph, so that matching never asks the model.

/// Kinds of surface by their number in templates.
enum UdfSurfaceCode : int {
  kUdfPlane = 0,
  kUdfCone = 1,
  kUdfCylinder = 2,
  kUdfTorus = 3,
  kUdfSphere = 4,
  kUdfGeneral = 5,
  kUdfNoSurface = 6,
};

struct UdfFaceData {
  // Runs of coedges along one neighbour count once.
  int ConvexCoedges = -1;
  int ConcaveCoedges = -1;
  int InnerLoops = -1;
  int ConvexityTransitions = -1;
  int ExternalLoops = -1;
  int ConcaveVertexChains = -1;
  int SurfaceCode = -1;
  FRVector Direction;  // of a plane's normal or an axis, turned with the face; null for others
  FRPosition Origin;
  int VolumeSense = 0;  // of cylinders and cones: 1 around material, -1 around air
};

struct UdfFace {
  MOD_FACE Face;
  UdfFaceData Data;
};

struct UdfArcGeometry {
  int Convexity = -1;
  int ConstantAngle = 0;
  double DihedralAngle = -1.0;  // between the faces' normals, in radians
  int HasAnalyticAngle = 0;
  double AnalyticAngle = -1.0;  // between the faces' directions, 0 to pi/2
  int CurveType = -1;
  FRVector MidTangent;
  FRPosition RunStart, MidPoint, RunEnd;  // of all edges side by side that the faces share
};

/// A coedge, and the face on this side of the contact. Where faces only meet at a vertex, the
/// second coedge lies on a third face.
struct UdfCoedge {
  MOD_COEDGE Coedge;
  MOD_FACE Face;
};

struct UdfArc {
  UdfCoedge First, Second;
  UdfArcGeometry Geometry;
};

UdfFaceData ComputeFaceData(const MOD_FACE& face);
UdfArcGeometry ComputeArcGeometry(const MOD_COEDGE& coedge, const UdfFaceData& first, const UdfFaceData& second);

/// Whether the same face lies across all edges of a loop, such as the rim of a hole in pieces.
bool UdfBordersOneFace(const MOD_LOOP& loop);

/// Between two lines, 0 to pi/2.
double UdfFoldedAngle(const FRVector& a, const FRVector& b);

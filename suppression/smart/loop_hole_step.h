#pragma once

#include "suppression/smart/run.h"

/// Something on the far side of a hole that the extended start edge meets: a face, or an
/// edge that lies on the same curve.
struct FROppositeResult {
  bool IsFace() const { return face != nullptr; }

  FRLoopHole* hole = nullptr;
  FRExternalEdge* edge = nullptr;
  FRExternalFace* face = nullptr;
  FRPosition point;
  double distance = 0;      // from the start edge's vertex, negative behind it
  double faceDistance = 0;  // of the point from the faces that `face` stands for
  bool adjacent = false;    // next to the start edge
  int misses = 0;           // faces whose border the point lies outside of
};

/// A new edge along the opposite face, from where the start edge meets it. While the hole is
/// open it has no length yet, but already the curve along which it will grow.
struct FRTrail {
  MOD_EDGE edge;
  MOD_VERTEX tip;
  MOD_COEDGE coedge;              // on the side of the new smaller hole
  std::vector<MOD_CURVE> curves;  // to choose from
  FREdgeCurve chosen;
  bool iso = false;
};

/// One step in closing a hole: the start edge is extended to an opposite face, and the hole
/// is cut there.
struct FRLoopHoleResult {
  FRExternalEdge* startEdge = nullptr;
  FROppositeResult opposite;
  FRTrail right, left;

  bool RunsBack() const { return opposite.distance < 0; }
};

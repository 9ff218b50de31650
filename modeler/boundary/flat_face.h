#pragma once

#include <gp_Pnt2d.hxx>
#include <optional>
#include <unordered_set>
#include <vector>

#include "modeler/records/records.h"

// A face in the parameter plane of its surface, as the way to a shape needs it. Loops run
// with the face on their left as the surface sees it, so that both senses of a face look
// alike.

struct FlatSide {
  const MDLCoEdge* coedge = nullptr;
  bool rising = true;          // runs with the parameter of the edge's curve
  Handle(Geom2d_Curve) curve;  // null on planes
  /// On the way, from start to end: a straight line has two, else every fourth ends a
  /// smooth stretch and the curve doesn't turn back in between.
  std::vector<double> stops;

  bool IsStraight() const { return stops.size() == 2; }
  gp_XY At(double t) const { return curve->Value(t).XY(); }
  gp_XY Start() const { return At(stops.front()); }
  gp_XY End() const { return At(stops.back()); }
  /// The face has the edge on both sides, and u (0) or v (1) keeps this value along it: so
  /// it is where a closed face touches others.
  std::optional<double> SlitAlong(int direction) const;
};

struct FlatLoop {
  std::vector<FlatSide> sides;
  int turns[2] = {0, 0};  // whole periods that it makes in u and v
  double area = 0;        // positive for an outer loop
};

struct FlatFace {
  const MDLFace* face = nullptr;
  Handle(Geom_Surface) surface;  // the face's own, or a sphere turned clear of the boundary
  double period[2] = {0, 0};
  std::vector<FlatLoop> loops;
  std::optional<double> seam[2];  // u and v at which the face is cut open

  bool IsPlane() const;
  /// Where a seam is needed to open the face: it winds, or has no outer loop.
  bool IsClosed(int direction) const;
};

/// The face has its surface and every edge its curve, which isn't so in the middle of an edit.
bool HasGeometry(const MDLFace* face);
/// The same of all faces. A face of a damaged part may have no surface, and then nothing can be cut.
bool IsComplete(const MDLBody* body);
bool HasCurves(const MDLLoop* loop);

/// Throws a Standard_Failure when the face can't be drawn.
FlatFace Flatten(const MDLFace* face, const std::unordered_set<const MDLLoop*>& without);
/// The same with one of its loops only.
FlatFace Flatten(const MDLLoop* loop);

/// The way from one side's end to the next one's start: nothing, or a run round a pole
/// with the face on the left.
gp_XY StepBetween(const FlatFace& face, const FlatSide& side, const FlatSide& next);

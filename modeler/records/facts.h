#pragma once

#include <optional>

#include "modeler/records/records.h"

// What queries work out once for an entity and read until an edit drops it (edit.h).

struct EdgeFacts : Pooled {
  std::optional<FRBox> box;
  std::optional<double> length;
};

struct CoEdgeFacts : Pooled {
  struct Sample {
    FRPosition point;
    FRUnitVector tangent, normal;
  };
  std::optional<Sample> start, middle, end;
  std::optional<mil_ed_convexity> convexity;  // at the middle
  double angle = 0;
  Handle(Geom2d_Curve) curve;     // see ParameterCurveOf
  std::optional<double> offFace;  // the largest distance of the edge from the own face's surface
};

/// What a face's surface is, in the terms of `GetSimplifiedSurfParams`.
struct FaceForm {
  MILSurfaceType kind = MILSurfaceType::unknown;
  FRPosition point;
  FRUnitVector dir;  // of a plane: the face's normal as stored
  double a = 0, b = 0;
};

/// With the face's normals.
struct TorusNearFace {
  MOD_SURFACE surface;  // null when there is no such torus
  FaceForm form;
};

/// What loops inside a face can't change, so that it outlives their edits: a plate has
/// thousands of holes, and loses one at a time.
struct OutlineFacts : Pooled {
  std::vector<MDLLoop*> external;  // in stored order; empty until asked for
  std::vector<MDLLoop*> unplaced;  // came or changed since, so that they may be external too
  std::optional<FaceForm> form;
  std::optional<TorusNearFace> nearTorus;  // see NearTorusOf
  std::optional<FRBox> box;
  std::optional<FRPosition> innerPoint;  // where a hole may have come since
};

class FaceRegion;
struct FaceMoments;
struct FaceFacts : Pooled {
  std::optional<FRPosition> innerPoint;
  std::shared_ptr<const FaceRegion> region;
  int pointsAsked = 0;                         // while there was no region, see MOD_FACE::isOnFace
  bool windowChosen = false;                   // by the present boundary
  std::optional<bool> concaveEdge[2];          // has one, for each body sense
  std::optional<bool> sound;                   // modeler/faces/check_face.h
  std::optional<bool> valid;                   // see IsStillValid
  std::shared_ptr<const FaceMoments> moments;  // modeler/faces/face_moments.h
};

/// An entity's facts, made when first asked.
EdgeFacts& FactsOf(const MDLEdge* edge);
CoEdgeFacts& FactsOf(const MDLCoEdge* coedge);
FaceFacts& FactsOf(const MDLFace* face);
OutlineFacts& OutlineOf(const MDLFace* face);
const FaceForm& FormOf(const MDLFace* face);
FRBox BoxOfEdges(const MDLLoop* loop);

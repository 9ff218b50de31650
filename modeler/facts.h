#pragma once

#include <optional>

#include "modeler/records.h"

// What queries work out once for an entity and read until an edit drops it (edit.h).

struct EdgeFacts {
  std::optional<FRBox> box;
  std::optional<double> length;
};

struct CoEdgeFacts {
  struct Sample {
    FRPosition point;
    FRUnitVector tangent, normal;
  };
  std::optional<Sample> start, middle, end;
  std::optional<mil_ed_convexity> convexity;  // at the middle
  double angle = 0;
};

struct FaceFacts {
  std::vector<MDLLoop*> loops;  // external ones first
  int externalLoops = 0;
  bool loopsKnown = false;
  std::optional<FRBox> box;
  std::optional<FRPosition> innerPoint;
  std::optional<FRParBox> bounds;
};

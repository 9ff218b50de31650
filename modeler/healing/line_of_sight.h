#pragma once

#include "modeler/healing/face_groups.h"

/// From the middle of an edge straight on across it, in the face that it ends.
struct LineAhead {
  explicit LineAhead(MDLCoEdge* edge);

  FRPosition from;
  FRUnitVector way;
  MOD_CURVE curve;
};

/// Whether one of the faces is seen by who looks along the edge's face and across the edge.
bool SeesOneOf(const FaceGroup& faces, MDLCoEdge* edge);

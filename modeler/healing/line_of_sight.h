#pragma once

#include "modeler/healing/face_groups.h"

/// From the middle of an edge straight on across it, in the face that it ends.
struct LineAhead {
  explicit LineAhead(MDLCoEdge* edge);

  FRPosition from;
  FRUnitVector way;
  MOD_CURVE curve;
};

/// The first of the faces that is seen from the middle of this one, straight ahead; null when there is none.
MDLFace* FirstSeen(const FaceGroup& faces, MDLFace* from);
/// Whether one of the faces is seen by who looks along the edge's face and across the edge.
bool SeesOneOf(const FaceGroup& faces, MDLCoEdge* edge);

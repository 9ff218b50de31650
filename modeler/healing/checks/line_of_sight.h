#pragma once

#include "modeler/healing/requests/face_groups.h"

/// From the middle of an edge straight on across it, in the face that it ends.
struct LineAhead {
  explicit LineAhead(MDLCoEdge* edge);

  FRPosition from;
  FRUnitVector way;
  MOD_CURVE curve;
};

/// What is seen from a point that way.
struct Sight {
  FRPosition from;
  FRUnitVector way;
  MOD_CURVE line;
  MDLFace* face = nullptr;  // the first of those looked for; null when there is none
  double distance = 0;      // to it
};
Sight FirstSeen(const FRPosition& from, const FRUnitVector& way, const FaceGroup& faces);
/// The same from a point on a face, across it.
Sight StraightAhead(MDLFace* face, const FRPosition& from, const FaceGroup& faces);
/// The face's surface, which may reach beyond it, passes before what is seen.
bool PassesBefore(const Sight& sight, MDLFace* face);
/// The same, with the face's material on the near side.
bool EndsBefore(const Sight& sight, MDLFace* face);
/// Whether one of the faces is seen by who looks along the edge's face and across the edge.
bool SeesOneOf(const FaceGroup& faces, MDLCoEdge* edge);

/// In the middle of the face, and a little inside each of its edges.
std::vector<FRPosition> SpotsOn(MDLFace* face);

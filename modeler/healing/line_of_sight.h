#pragma once

#include "modeler/healing/face_groups.h"

/// Whether one of the faces is seen by who looks along the edge's face and across the edge.
bool SeesOneOf(const FaceGroup& faces, MDLCoEdge* edge);

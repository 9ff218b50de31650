#pragma once

#include "modeler/faces/face_moments.h"

/// What a loop encloses in its plane, about this origin.
FaceMoments MomentsOnPlane(const MDLLoop* loop, const FRPosition& origin);

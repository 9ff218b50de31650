#pragma once

#include "afr/model/face_list.h"

/// The faces that close a feature some way beyond its walls.
struct EndFaces {
  FaceList nearest;        // all at one height over the floor
  FaceList overhanging;    // at the same height, beside them; only of protrusions that may hang over
  int numAcrossWalls = 0;  // faces beyond the walls that may close the feature
};

/// Looks over the walls of a planar floor for faces parallel to it, and takes the nearest of those
/// that lie above it (or, for a protrusion, below). There are none when another face beyond the walls
/// comes between. `around`: the walls and open sides.
EndFaces find_blind_hole_end_faces(const AFR_FACE* floor, const FaceList& around, bool isProtrusion);
/// The same for a feature that is open sideways: `openSides` are no walls.
FaceList find_virtual_feature_end_faces(const AFR_FACE* floor, const FaceList& around, const FaceList& openSides);

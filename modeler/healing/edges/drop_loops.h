#pragma once

#include "modeler/healing/requests/face_groups.h"

/// The loops of other faces that border these, each once.
std::vector<MDLLoop*> BorderLoops(const FaceGroup& faces, const FaceSet& set);

/// The loop is a hole in its face that nothing but these faces goes through.
bool IsFilledBy(const MDLLoop* loop, const FaceSet& set);

/// Of two loops on one surface: nothing but the gap lies between them, as between a pocket's rim and that of an island
/// in it, so that they vanish together and their faces become one.
bool AreBanks(const MDLLoop* one, const MDLLoop* other);

/// Removes the faces when the ones around them close without: every border is a whole hole.
/// No geometry changes. False, with nothing done, where it takes more.
bool DropLoops(const FaceGroup& faces, const FaceSet& set);
/// The same where a cone around them gets its tip back, as that of a drill that ran into a bore. Names these cones.
bool DropLoopsUpToTips(const FaceGroup& faces, const FaceSet& set, FaceGroup& touched);

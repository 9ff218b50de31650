#pragma once

#include <unordered_set>
#include <vector>

#include "modeler/records.h"

using FaceSet = std::unordered_set<const MDLFace*>;

/// Whether the loop is a hole in its face, which covers the gap when the loop goes.
bool IsHole(const MDLLoop* loop);

/// The loops of other faces that border these, each once.
std::vector<MDLLoop*> BorderLoops(const std::vector<MDLFace*>& faces, const FaceSet& set);

/// Removes the faces when the ones around them close without: every border is a whole hole.
/// No geometry changes. False, with nothing done, where it takes more.
bool DropLoops(const std::vector<MDLFace*>& faces, const FaceSet& set);

/// Takes faces out of their body with the edges and vertices that nothing else uses.
void RemoveFaces(const std::vector<MDLFace*>& faces);

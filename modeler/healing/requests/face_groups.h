#pragma once

#include <functional>
#include <unordered_set>
#include <vector>

#include "modeler/records/records.h"

using FaceGroup = std::vector<MDLFace*>;
using FaceSet = std::unordered_set<const MDLFace*>;

/// The body's own faces of the list, each once.
FaceGroup LiveFaces(const MDLBody* body, const MODENT_LIST& list);
MODENT_LIST ListOf(const FaceGroup& faces);
FRBox BoxOf(const FaceGroup& faces);
double AreaOf(const FaceGroup& faces);

/// In groups that hang together across edges.
std::vector<FaceGroup> GroupsOf(const FaceGroup& faces);

/// Some faces of a group may have gone with another one.
FaceGroup LeftOf(const FaceGroup& group);
bool RemoveLeftOf(const FaceGroup& group, const std::function<bool(const FaceGroup&)>& remove);

/// One group after the other: one may only close once its neighbour is gone. All go, or none.
bool RemoveInTurn(MDLBody* body, std::vector<FaceGroup> groups, const std::function<bool(const FaceGroup&)>& remove);

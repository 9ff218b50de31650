#pragma once

#include <functional>
#include <unordered_set>
#include <vector>

#include "modeler/records/records.h"

using FaceGroup = std::vector<MDLFace*>;
using FaceSet = std::unordered_set<const MDLFace*>;

/// The body's own faces of the list, each once.
FaceGroup LiveFaces(const MDLBody* body, const MODENT_LIST& list);
double AreaOf(const FaceGroup& faces);

/// In groups that hang together across edges.
std::vector<FaceGroup> GroupsOf(const FaceGroup& faces);
/// The same, but only across edges that join their faces.
std::vector<FaceGroup> GroupsOf(const FaceGroup& faces, const std::function<bool(const MDLCoEdge*)>& joins);

/// One group after the other: one may only close once its neighbour is gone. All go, or none.
bool RemoveInTurn(MDLBody* body, std::vector<FaceGroup> groups, const std::function<bool(const FaceGroup&)>& remove);

#pragma once

#include "modeler/healing/drop_loops.h"
#include "modeler/healing/quick_removal.h"

// Steps of removing faces. Each does its work or leaves the body as it was.

// By these a body tells apart what it refused (RemovalRequest).
constexpr unsigned kDeleteFaces = 0, kDeleteBlends = 1, kQuickly = 2;

/// The body's own faces of the list, each once.
std::vector<MDLFace*> LiveFaces(const MDLBody* body, const MODENT_LIST& list);

/// In groups that hang together across edges.
std::vector<std::vector<MDLFace*>> GroupsOf(const std::vector<MDLFace*>& faces);

/// Lets the faces around them grow until they meet.
bool RemoveQuickly(const std::vector<MDLFace*>& faces, const JudgeClosing& judge = {});

/// One group after the other: one may only close once its neighbour is gone.
bool RemoveInTurn(MDLBody* body, std::vector<std::vector<MDLFace*>> groups,
                  const std::function<bool(const std::vector<MDLFace*>&)>& remove);

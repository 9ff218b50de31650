#pragma once

#include <functional>
#include <vector>

#include "modeler/healing/checks/sound_removal.h"

/// Asked once for each sound way in which edges run on until a gap is closed; the next way is tried when it says no.
using JudgeClosing = std::function<bool()>;

/// Deletes the faces where the gap closes by edges that run on, which takes milliseconds. Nothing changes otherwise:
/// for callers who have another way then.
bool DeleteFacesQuickly(const MOD_BODY& body, const MODENT_LIST& faces, const JudgeClosing& judge = {},
                        Pieces pieces = Pieces::asBefore);
/// The same for faces that hang together.
bool RemoveQuickly(const std::vector<MDLFace*>& faces, const JudgeClosing& judge = {});

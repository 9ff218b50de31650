#pragma once

#include "modeler/healing/checks/closing_check.h"
#include "modeler/healing/requests/quick_removal.h"

/// Some way to remove the faces, which names those that it reshaped.
using RemovalWay = std::function<bool(FaceGroup& touched)>;

/// Removes the faces that way if the outcome is to be trusted, else the body is as it was.
bool RemoveBy(const RemovalWay& way, const ClosingCheck& check, const JudgeClosing& judge = {});

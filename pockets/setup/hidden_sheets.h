#pragma once

#include "pockets/setup/face_sheet.h"

/// Drops faces that are plainly hidden, which spares the drawing of their borders.
void DropHiddenSheets(const McPocketReferencePlane& plane, McPocketFaceSheets& sheets);

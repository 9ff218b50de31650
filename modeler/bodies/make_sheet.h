#pragma once

#include "fr/modeler.h"

/// Like `make_sheet`, with only those loops that may have suffered from changes since the
/// first undo mark, or from what went in the given room: so a face with thousands of loops is
/// checked in no time after an edit.
MOD_BODY MakeChangedSheet(const MOD_FACE& face, const FRBox& gone = FRBox());

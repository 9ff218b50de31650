#pragma once

#include "fr/cfl.h"

/// Takes out, and deletes, what looks like a fillet or chamfer but stands for no edge that somebody would blend.
void DropFalseBlends(const FRBODY& body, AFRList<CflFeature*>& features);

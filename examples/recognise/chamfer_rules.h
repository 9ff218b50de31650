#pragma once

#include "fr/cfl.h"

/// Takes out, and deletes, what looks like a chamfer but stands for no edge that somebody would bevel.
void DropFalseChamfers(const FRBODY& body, AFRList<CflFeature*>& features);

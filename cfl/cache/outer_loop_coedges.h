#pragma once

#include "fr/modeler.h"

/// Appends the coedges of every external loop of the face, or of its only loop.
void CflGetOuterLoopCoedges(const MOD_FACE& face, MODENT_LIST& coedges);

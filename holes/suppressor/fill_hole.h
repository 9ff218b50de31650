#pragma once

#include "fr/holes.h"

/// Whether a hole that ends in this one is to stay. Hosts say so by deleting its chain.
bool HasEndOfAnother(const FRHoleChain& chain);

/// Fills a hole between flat mouths with its own solid. Unlike deleting its faces this gives an end to the
/// holes that opened into it. 0 leaves the body as it was.
int FillHole(FRHoleChain& chain, MOD_BODY body);

#pragma once

#include "fr/modeler.h"

/// Fills a hollow of which only the walls were named, together with the rounds between them.
bool FillWithRoundsBetween(const MOD_BODY& body, const MODENT_LIST& walls);

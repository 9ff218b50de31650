#pragma once

#include "fr/modeler.h"

/// Removes the faces of hollows into which others run that can't run on, as a bore with a slot in its side: they end at
/// the wall that the hollow had. It may take a second, and closes more than a recogniser should believe in: for callers
/// who know that the faces are a feature, and could not delete them otherwise.
bool FillHollows(const MOD_BODY& body, const MODENT_LIST& faces);

#pragma once

#include "fr/modeler.h"

/// New bodies, into which the faces of the body divide a solid: some are in the body, some outside. Only faces near
/// the solid are cut, so that whatever the body has elsewhere can't spoil it.
void DivideSpace(const MOD_BODY& solid, const MOD_BODY& body, MODENT_LIST& pieces);

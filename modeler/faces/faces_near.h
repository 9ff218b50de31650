#pragma once

#include "fr/modeler.h"

/// The faces of a body whose box meets this one, in no particular order. After the first time
/// it no longer goes through all of them.
void FacesNear(const MOD_BODY& body, const FRBox& box, MODENT_LIST& near);

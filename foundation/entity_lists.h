#pragma once

#include "fr/foundation/list.h"
#include "fr/modeler.h"

AFREntList<FRFACE> FacesOf(const MOD_BODY& body);
bool HoldsAny(const AFREntList<FRFACE>& faces, const AFREntList<FRFACE>& wanted);

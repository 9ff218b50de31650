#pragma once

#include "fr/foundation/list.h"
#include "fr/modeler.h"

/// As the modeler layer takes them, in order.
template <class Handle>
MODENT_LIST EntitiesOf(const AFREntList<Handle>& handles) {
  MODENT_LIST entities;
  for (const Handle& handle : handles) entities.push(handle);
  return entities;
}

AFREntList<FRFACE> FacesOf(const MOD_BODY& body);
bool HoldsAny(const AFREntList<FRFACE>& faces, const AFREntList<FRFACE>& wanted);

/*
 * Finds an entity by its number through a lookup and a number by its entity through a scan of all
 * pairs, giving an empty entity or 0 when there is none.
 */
#include "fr/udf/entity_map.h"

FRENTITY UdfEntityMap::GetEntity(long id) const {
  const FRENTITY* const entity = m_map.Find(id);
  return entity ? *entity : FRENTITY();
}

long UdfEntityMap::GetId(const FRENTITY& entity) const {
  for (const auto& [id, known] : m_map) {
    if (known == entity) return id;
  }
  return 0;
}

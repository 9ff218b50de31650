#pragma once

#include "fr/foundation.h"
#include "fr/modeler.h"

using UdfMap = FRMap<long, FRENTITY>;

/// Numbers that a host gives to the faces and edges of a template, by which it finds their
/// counterparts in every feature.
class FR_API UdfEntityMap {
 public:
  void MakePair(long id, const FRENTITY& entity) { m_map[id] = entity; }
  /// Null when there is none.
  FRENTITY GetEntity(long id) const;
  /// The first number that the entity got; 0 when it has none.
  long GetId(const FRENTITY& entity) const;
  UdfMap* GetMap() { return &m_map; }
  const UdfMap* GetMap() const { return &m_map; }

 private:
  UdfMap m_map;
};

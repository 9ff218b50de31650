#pragma once

#include "fr/modeler.h"

/// A number on an entity while a graph is built.
class UdfEntityIdAttrib : public MOD_ATTRIB {
 public:
  using MOD_ATTRIB::MOD_ATTRIB;

  int Id = -1;
};

/// Null when the entity has none.
UdfEntityIdAttrib* FindUdfEntityIdAttrib(const MOD_ENT& entity);
/// Leaves the number of an entity that has one; null for a null entity.
UdfEntityIdAttrib* AttachUdfEntityIdAttrib(const MOD_ENT& entity, int id);
void RemoveUdfEntityIdAttrib(const MOD_ENT& entity);

#pragma once

#include <unordered_map>
#include <vector>

#include "fr/foundation.h"
#include "fr/modeler.h"

/// Low walls in a row, hardly farther apart than they are thick, are the teeth of a rack or of the seat of a belt.
class Teeth {
 public:
  /// What may be one, with the narrow ground beside it.
  void Add(const void* wall, const AFREntList<FRFACE>& gaps);
  bool Contain(const void* wall) const;

 private:
  std::vector<const void*> Neighbours(const void* wall) const;

  std::unordered_map<const void*, AFREntList<FRFACE>> m_gaps;
  std::unordered_map<const MDLEntity*, std::vector<const void*>> m_wallsAt;
};

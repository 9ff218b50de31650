#pragma once

#include <vector>

#include "fr/values/pointer_list.h"

/// The entries of an untyped list as what they are, to go over them.
template <class T>
std::vector<T*> EntriesOf(const AFR_Lin_List& list) {
  std::vector<T*> entries;
  for (int i = 0; i < list.num_entry(); ++i) entries.push_back(static_cast<T*>(list[i]));
  return entries;
}

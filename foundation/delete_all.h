#pragma once

#include "fr/foundation/list.h"

/// Deletes the objects of a list that owns them, and empties it.
template <class T>
void DeleteAll(AFRList<T*>& objects) {
  for (const T* object : objects) delete object;
  objects.Clear();
}

#pragma once

#include "fr/export.h"
#include "fr/foundation/list.h"

/// An item of a host's with the key by which SortContainerList orders it.
struct FR_API TXContainer {
  double key = 0.0;
  void* item = nullptr;
  int kind = 9;
};

/// Largest key first.
FR_API void SortContainerList(AFRList<TXContainer*>& list);

/// One key from several numbers, later ones counting more: their sum, each times its place.
FR_API double CreatureFeatureSortingKey(const double* values, int count);

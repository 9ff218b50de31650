/*
 * Supplies the comparison that sorts containers by key, and folds a row of numbers into one key.
 */
#include "fr/foundation/sorting.h"

#include "fr/values.h"

void SortContainerList(AFRList<TXContainer*>& list) {
  list.Sort([](const TXContainer* earlier, const TXContainer* later) {
    if (!earlier || !later) return 0;
    return later->key - FR_RESABS > earlier->key ? -1 : 1;
  });
}

double CreatureFeatureSortingKey(const double* values, int count) {
  double key = 0.0;
  // Weights grow from 1: {2, 3} gives 1 * 2 + 2 * 3 = 8. Null values give 0.
  for (int i = 0; values && i < count; ++i) key += (i + 1) * values[i];
  return key;
}

#pragma once

#include <unordered_map>

#include "fr/foundation.h"

/// Orders elements so that each comes after its children. What is caught in a cycle, or
/// depends on something that is, comes last in its old order. Sweeps go on while they place
/// something; a parent whose last child was placed can follow in the same sweep.
template <class T, class Related>
void OrderByDegree(AFRList<T*>& elements, const Related& children, const Related& parents) {
  std::unordered_map<const T*, long long> unplacedChildren;
  AFRList<T*> waiting;
  for (T* element : elements) {
    if (!element) continue;
    unplacedChildren[element] = (element->*children)().Count();
    waiting.Append(element);
  }
  elements.Clear();
  while (waiting.Count() != 0) {
    AFRList<T*> next;
    for (T* element : waiting) {
      if (unplacedChildren[element] != 0) {
        next.Append(element);
        continue;
      }
      elements.Append(element);
      for (T* parent : (element->*parents)())
        if (parent) --unplacedChildren[parent];
    }
    if (next.Count() == waiting.Count()) {
      elements.AddList(next);
      return;
    }
    waiting = next;
  }
}

#pragma once

#include <algorithm>
#include <vector>

#include "fr/modeler.h"

/// Puts the edges in the order in which they meet, from the first one on in both directions. False when one of them
/// is there twice or meets none of the others.
template <class Meet>
bool PutInMeetingOrder(std::vector<MOD_EDGE> edges, const Meet& meet, MODENT_LIST& ordered) {
  if (edges.empty()) return false;
  ordered.push(edges.front());
  edges.erase(edges.begin());
  while (!edges.empty()) {
    const MOD_EDGE first = ordered[0], last = ordered[ordered.num_ents() - 1];
    const auto next = std::find_if(edges.begin(), edges.end(),
                                   [&](const MOD_EDGE& edge) { return meet(edge, last) || meet(edge, first); });
    if (next == edges.end() || ordered.find(*next)) return false;
    ordered.insert(*next, meet(*next, last) ? ordered.num_ents() : 0);
    edges.erase(next);
  }
  return true;
}

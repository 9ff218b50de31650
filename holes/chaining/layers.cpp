/*
 * Splits chains into groups of related ones and makes a layer of each, with its chains ordered
 * children first. Chains leave the caller's list as they enter a layer, so after a stop by the
 * host the list holds exactly those without one.
 */
#include "holes/chaining/layers.h"

#include <unordered_map>

namespace {

HoleChains GroupAround(FRHoleChain* seed) {
  HoleChains group;
  group.Append(seed);
  for (const FRHoleChain* chain : group) {
    if (!chain) continue;
    // Relations may lead back to chains already in the group; adding only new ones keeps the
    // search from running in circles.
    group.AddUniqueList(chain->GetParentChains());
    group.AddUniqueList(chain->GetChildChains());
    group.AddUniqueList(chain->GetIntersectingChains());
  }
  return group;
}

}  // namespace

void MakeLayers(HoleChains& chains, AFRList<FRHoleLayer*>& layers) {
  int count = chains.Count();
  if (!afr_notify_application(FRMsg::FRHOLE_LAYERS_TO_PROCESS, &count)) return;
  while (chains.Count() > 0) {
    if (!chains[0]) {
      chains.RemoveAt(0);
      continue;
    }
    HoleChains group = GroupAround(chains[0]);
    OrderChainsByDegree(group);
    auto* const layer = new FRHoleLayer;
    layers.Append(layer);
    layer->SetChains(group);
    // Done before the host is asked, so that a stop leaves no chain both in a layer and in the
    // list, whose owner may delete what remains.
    chains.RemoveList(group);
    if (!afr_notify_application(FRMsg::FRHOLE_LAYERS_TO_PROCESS_FOR_COAXIALITY, layer)) return;
  }
}

void OrderChainsByDegree(HoleChains& chains) {
  std::unordered_map<FRHoleChain*, int> childrenLeft;
  HoleChains waiting;
  for (FRHoleChain* chain : chains) {
    if (!chain) continue;
    childrenLeft[chain] = chain->GetChildChains().Count();
    waiting.Append(chain);
  }
  HoleChains ordered;
  while (waiting.Count() > 0) {
    HoleChains later;
    for (FRHoleChain* chain : waiting) {
      if (childrenLeft[chain] != 0) {
        later.Append(chain);
        continue;
      }
      ordered.Append(chain);
      // Each chain placed lowers the count of its parents. If A is a child of B and B of C, the
      // list C, B, A yields A in the first pass, B in the second and C in the third.
      for (FRHoleChain* parent : chain->GetParentChains()) --childrenLeft[parent];
    }
    // A pass that placed nothing means that no later one will. The rest goes in as it stands:
    // cycles, chains that wait for them, and those with a child outside the list.
    if (later.Count() == waiting.Count()) {
      ordered.AddList(waiting);
      break;
    }
    waiting = later;
  }
  chains = ordered;
}

#include "fr/topology.h"
#include "pockets/recognizers/through_recognizer.h"

namespace {

using Faces = AFREntList<FRFACE>;

int ShareEdge(const MOD_FACE& a, const MOD_FACE& b) {
  return !a.find_common_coedge(b).isNULL();
}

/// One wall all around, as in a bore, has a loop at each end.
int IsClosedRing(const Faces& chain) {
  const MOD_FACE first = chain[0];
  return chain.Count() == 1 ? first.num_external_loops() > 1 : ShareEdge(first, chain[chain.Count() - 1]);
}

/// From the seed on, each wall leads to the first neighbour that isn't in the chain yet.
Faces GrowChain(const FRFACE& seed, const Faces& walls) {
  Faces chain;
  chain.Append(seed);
  for (int i = 0; i < chain.Count(); ++i) {
    const MOD_FACE last = chain[i];
    const auto next = std::find_if(walls.begin(), walls.end(),
                                   [&](const FRFACE& wall) { return !chain.Contains(wall) && ShareEdge(last, wall); });
    if (next != walls.end()) chain.Append(*next);
  }
  return chain;
}

}  // namespace

std::vector<Faces> GroupWallFaces(const Faces& walls) {
  if (walls.Count() == 0) return {};
  if (!FRNonManifoldUtil::IsNonManifoldEntityPresent(walls)) return {walls};

  std::vector<Faces> rings;
  for (Faces left = walls; left.Count() > 0;) {
    const Faces chain = GrowChain(left[0], walls);
    left.RemoveList(chain);
    if (IsClosedRing(chain)) rings.push_back(chain);
  }
  return rings;
}

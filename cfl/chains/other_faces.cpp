/*
 * Gives each loose face to the earliest leaf chain that has a feature on a face across its
 * outline.
 */
#include <unordered_map>

#include "cfl/chains/chaining.h"
#include "topology/coedges.h"

// A vertex blend stands in several leaf chains; the first of them answers for its face.
void AddOtherFacesToChains(const AFREntList<FRFACE>& faces, const AFRList<CflChain*>& chains) {
  struct Place {
    CflLeafChain* leaf;
    int order;
  };
  // A face keeps its first entry, because emplace leaves an existing key alone.
  std::unordered_map<const MDLFace*, Place> leafOfFace;
  int order = 0;
  for (const CflChain* chain : chains) {
    if (!chain) continue;
    for (CflLeafChain* leaf : chain->GetLeafChains()) {
      for (const CflFeature* feature : leaf->GetFeatures())
        if (feature && feature->GetFeatureData())
          leafOfFace.emplace(feature->GetFeatureData()->GetFace().data(), Place{leaf, order});
      ++order;
    }
  }

  for (const FRFACE& face : faces) {
    // Starts one past the last leaf chain, so whichever neighbour is found first wins. With
    // neighbours in leaves 4 and 1, leaf 1 gets the face.
    Place first{nullptr, order};
    for (const MOD_FACE neighbour : FacesAcrossOutline(face)) {
      const auto place = leafOfFace.find(neighbour.data());
      if (place != leafOfFace.end() && place->second.order < first.order) first = place->second;
    }
    if (first.leaf) first.leaf->AddOtherFace(face);
  }
}

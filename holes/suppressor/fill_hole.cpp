/*
 * Closes a hole by uniting the body with the solid of its chain. HasEndOfAnother tells whether a
 * feature outside any chain still ends in this one. FillHole checks the type and the mouths first,
 * then makes the solid if the chain has none yet.
 */
#include "holes/suppressor/fill_hole.h"

#include <algorithm>

#include "holes/chaining/profiles.h"
#include "modeler/healing/checks/sound_removal.h"

bool HasEndOfAnother(const FRHoleChain& chain) {
  const auto isLeft = [](const FRHoleFeature* other) { return !other->GetChain() && !other->IsSuppressed(); };
  for (const FRHoleFeature* feature : chain.GetFeatures()) {
    if (!feature) continue;
    const AFRList<FRHoleFeature*>& ending = feature->GetChildFeatures();
    if (std::any_of(ending.begin(), ending.end(), isLeft)) return true;
  }
  return false;
}

namespace {

/// Elsewhere the solid would stand out of the part, or leave a dent.
bool HasFlatMouths(const FRHoleChain& chain) {
  double components[3];
  chain.GetFeatureChainAxis(components);
  AFREntList<FRFACE> first, second;
  chain.GetChainEndFaces1(first);
  chain.GetChainEndFaces2(second);
  const AFREntList<FRFACE>& mouths = first.AddUniqueList(second);
  // Both lists are merged by now, so a single curved or slanted mouth at either end is enough to
  // refuse.
  return std::all_of(mouths.begin(), mouths.end(), [&](const MOD_FACE& mouth) {
    return mouth.is_planar() && parallel(mouth.planar_normal(), FRVector(components));
  });
}

}  // namespace

int FillHole(FRHoleChain& chain, MOD_BODY body) {
  if (chain.GetVolumeType() != FRHoleVolumeType::Depression || !HasFlatMouths(chain)) return 0;
  if (MOD_BODY(chain.GetChainFeatureSolid()).isNULL()) GenerateChainFeatureSolid(chain);
  const MOD_BODY own(chain.GetChainFeatureSolid());
  if (own.isNULL()) return 0;
  // The union works on a copy, so the chain keeps its own solid. If the change fails, the copy is
  // deleted here.
  MOD_BODY filling = own.copy();
  if (ChangeSoundly(body, own.get_box(), [&] { return body.unite(filling) != 0; })) return 1;
  filling.delete_body();
  return 0;
}

/*
 * Groups features that continue one another across their end edges into leaf chains, each started
 * inside a group of its own. The runs are grown first without going on through vertex blends,
 * which are then added to the chains they touch. Merging groups, splitting cyclic leaf chains and
 * flattening the list come after that. A feature that already has a chain doesn't start another
 * run.
 */
#include <cmath>

#include "cfl/chains/chaining.h"

namespace {

bool IsVertexBlend(const CflFeature* feature) {
  return feature->GetTopolType() == CflTopolType::Vertex;
}

double ChamferWidth(const CflFeature* feature) {
  const CflGeom* geometry = feature->GetGeom();
  const bool hasWidth = geometry && geometry->GetType() == CflGeomType::EdgeChamfer;
  return hasWidth ? static_cast<const CflEdgeChamfer*>(geometry)->GetWidth() : 0.0;
}

bool LeansOnPlanesOnly(const CflFeature* feature) {
  const CflFeatureData* topology = feature->GetFeatureData();
  for (const auto* faces : {&topology->GetSpringFaces1(), &topology->GetSpringFaces2()})
    for (const FRFACE& face : *faces)
      if (!MOD_FACE(face).is_planar()) return false;
  return true;
}

/// When chamfers are removed through the modeler, only those of one width chain together.
/// The last neighbour decides, but a width that differs between planes refuses at once.
bool CanFollowCrossFeatures(const CflFeature* feature, const AFRList<CflFeature*>& cross) {
  if (!feature || !feature->GetGeom()) return false;
  // Without neighbours the answer stays no. For a chamfer of width 2, a neighbour on planes with
  // width 2 lets the run go on, and one of width 3 ends it whatever came before.
  bool follow = false;
  for (const CflFeature* next : cross) {
    if (!next) continue;
    if (!LeansOnPlanesOnly(next))
      follow = true;
    else if (IsVertexBlend(next))
      follow = false;
    else if (next->GetGeom() && std::abs(ChamferWidth(next) - ChamferWidth(feature)) >= FR_RESABS)
      return false;
    else if (next->GetGeom())
      follow = true;
  }
  return follow;
}

/// The feature's cross features among those that are chained now. It may still know others
/// from an earlier call.
AFRList<CflFeature*> CrossFeaturesAmong(const AFRList<CflFeature*>& features, const CflFeature* feature) {
  AFRList<CflFeature*> cross;
  for (CflFeature* next : feature->GetCrossFeatures())
    if (features.Contains(next)) cross.Append(next);
  return cross;
}

/// Everything that continues the feature across end edges. Vertex blends end the run;
/// features that another chain holds are passed through.
void GrowAlongCross(const AFRList<CflFeature*>& features, CflLeafChain* leaf, CflFeature* start) {
  // Added before the walk because the loop passes over vertex blends, and a lone one must still
  // get into its leaf chain.
  leaf->AddFeature(start);
  AFRList<CflFeature*> reached;
  reached.Append(start);
  // The list grows while it is walked, so the count is read anew each time. A feature enters it
  // once, which ends the walk on a closed ring.
  for (int i = 0; i < reached.Count(); ++i) {
    CflFeature* feature = reached[i];
    if (!feature || IsVertexBlend(feature)) continue;
    if (!feature->GetChain()) leaf->AddFeature(feature);
    const AFRList<CflFeature*> cross = CrossFeaturesAmong(features, feature);
    // The feature keeps its place in its chain; only the way on to its neighbours is closed.
    if (chamferSupressionThruSM && !CanFollowCrossFeatures(feature, cross)) continue;
    reached.AddUniqueList(cross);
  }
}

void BuildLeafChains(const AFRList<CflFeature*>& features, AFRList<CflChain*>& chains) {
  for (CflFeature* feature : features) {
    if (!feature || !feature->GetFeatureData() || feature->GetChain()) continue;
    // Left for AddVertexBlendsToLeafChains. A run started here would stop at once and hold nothing
    // but the blend.
    if (IsVertexBlend(feature) && CrossFeaturesAmong(features, feature).Count() != 0) continue;
    auto* leaf = new CflLeafChain;
    auto* group = new CflChain;
    group->AddChain(leaf);
    chains.Append(group);
    GrowAlongCross(features, leaf, feature);
  }
}

void AddVertexBlendsToLeafChains(const AFRList<CflFeature*>& features, const AFRList<CflChain*>& chains) {
  // Runs on finished leaf chains, so a blend where several of them meet goes into each.
  for (const CflChain* chain : chains) {
    if (!chain) continue;
    for (CflLeafChain* leaf : chain->GetLeafChains())
      for (const CflFeature* feature : leaf->GetFeatures())
        for (CflFeature* cross : CrossFeaturesAmong(features, feature))
          if (IsVertexBlend(cross)) leaf->AddFeature(cross);
  }
}

}  // namespace

void ChainChamfils(const CflChainControls& controls, AFRList<CflFeature*>& features, AFRList<CflChain*>& chains) {
  BuildFeatureRelations(features);
  if (controls.GetChainCross()) {
    BuildLeafChains(features, chains);
    AddVertexBlendsToLeafChains(features, chains);
  }
  if (controls.GetChainVertexBlend() || controls.GetChainMitter())
    MergeConnectedChains(chains, controls.GetChainVertexBlend() != 0, controls.GetChainMitter() != 0);
  SplitCyclicLeafChains(chains);
  FlattenChainList(chains);
}

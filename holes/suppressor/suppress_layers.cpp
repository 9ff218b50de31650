#include <algorithm>

#include "fr/topology.h"
#include "holes/model/caps.h"
#include "holes/suppressor/suppressor.h"
#include "topology/coedges.h"

// Holes that nothing else touches are removed together, which is one run over the body
// instead of one for each hole. The other layers go one by one.

namespace {

using HoleLayers = AFRList<FRHoleLayer*>;

// The number that hosts know; the name in the catalogue doesn't fit.
constexpr FRMsg kLayersToSuppress = FRMsg::FRHOLE_FEATURES_TO_PROCESS;

constexpr double kShallowWrap = 0.5235987755983;  // 30 degrees

bool HasConcaveEdge(const AFREntList<FRCOEDGE>& coedges) {
  return std::any_of(coedges.begin(), coedges.end(), IsConcave);
}

/// A through hole that comes out in a corner: its last rim lies against other faces.
void KeepThroughHolesIntoCorners(const HoleLayers& layers) {
  for (FRHoleLayer* layer : layers) {
    if (!layer || layer->GetChains().Count() != 1) continue;
    FRHoleChain* const chain = layer->GetChains()[0];
    if (!chain || chain->GetChainType() != FRChainType::Through) continue;
    const FRHoleFeature* last = chain->GetFeatures()[chain->GetFeatures().Count() - 1];
    if (last && last->GetEndType1() == FRHoleEndType::Convex && HasConcaveEdge(last->GetEndCoedges1()))
      chain->SetSuppressFlag(0);
  }
}

/// Of all its chains; mixed when they differ.
FRHoleVolumeType VolumeTypeOf(FRHoleLayer& layer) {
  FRHoleVolumeType type = FRHoleVolumeType::None;
  for (const FRHoleChain* chain : layer.GetChains()) {
    if (!chain || chain->GetVolumeType() == type) continue;
    type = type == FRHoleVolumeType::None ? chain->GetVolumeType() : FRHoleVolumeType::Mixed;
  }
  return type;
}

/// No edge of the body ends at the layer's border.
bool IsIsolated(const FRHoleLayer& layer) {
  AFREntList<FRFACE> faces;
  layer.GetFeatureFaces(faces, 0);
  const FRRegion region(faces);
  for (const FRBoundary* boundary : region.GetOuterLoops()) {
    AFREntList<FRCOEDGE> external;
    if (boundary) boundary->GetExternalCoedges(external);
    if (external.Count() != 0) return false;
  }
  return true;
}

void MarkSuppressed(FRHoleLayer& layer) {
  for (FRHoleChain* chain : layer.GetChains())
    if (chain && chain->GetSuppressFlag()) chain->SetSuppressedFlag(1);
}

bool HasRoundWall(const FRHoleFeature& feature) {
  for (const MOD_FACE face : feature.GetShellFaces())
    if (face.geometry().type() == mil_surf_type::cone) return true;
  return false;
}

/// A sliver of a cylinder, such as the rounded bottom of a shallow groove.
bool IsShallowPartialCylinder(const FRHoleFeature& feature) {
  return feature.GetParam() && feature.GetParam()->GetWrapAngle() <= kShallowWrap - FR_RESABS && HasRoundWall(feature);
}

AFREntList<FRFACE> FacesOfShallowCylinders(FRHoleLayer& layer) {
  AFREntList<FRFACE> shallow;
  for (const FRHoleChain* chain : layer.GetChains()) {
    if (!chain) continue;
    for (const FRHoleFeature* feature : chain->GetFeatures()) {
      if (!feature || !IsShallowPartialCylinder(*feature)) continue;
      AFREntList<FRFACE> faces;
      feature->GetFeatureFaces(faces, 1);
      shallow.AddUniqueList(faces);
    }
  }
  return shallow;
}

}  // namespace

/// 1 only when that removed every layer of the list.
int FRHoleSuppressor::SuppressIsolatedLayers(const HoleLayers& layers) {
  HoleLayers isolated;
  for (FRHoleLayer* layer : layers)
    if (layer && VolumeTypeOf(*layer) == FRHoleVolumeType::Depression && IsIsolated(*layer)) isolated.Append(layer);

  bool all = isolated.Count() == layers.Count();
  AFREntList<FRFACE> faces;
  for (const FRHoleLayer* layer : isolated) {
    AFREntList<FRFACE> own;
    all = layer->GetFeatureFacesToBeSuppressed(own, 1) && all;
    faces.AddUniqueList(WithCaps(own, FRHoleVolumeType::Depression));
  }
  if (faces.Count() == 0 || !RemoveFaces(faces)) return 0;

  for (FRHoleLayer* layer : isolated) {
    AFREntList<FRFACE> own;
    if (layer->GetFeatureFacesToBeSuppressed(own, 1)) MarkSuppressed(*layer);
  }
  return all;
}

int FRHoleSuppressor::SuppressLayer(FRHoleLayer* layer) try {
  AFREntList<FRFACE> faces;
  if (!layer || !layer->GetFeatureFacesToBeSuppressed(faces, 1)) return 0;
  if (faces.Count() == 0) return 1;
  faces.RemoveList(FacesOfShallowCylinders(*layer));
  if (faces.Count() == 0) return 1;
  if (!Remove(faces, VolumeTypeOf(*layer))) return 0;
  MarkSuppressed(*layer);
  return 1;
} catch (...) {
  return 0;
}

int FRHoleSuppressor::SuppressLayers(HoleLayers& layers) {
  KeepThroughHolesIntoCorners(layers);
  const HoleLayers given = layers;
  layers.Clear();
  for (FRHoleLayer* layer : given) {
    const FRHoleChain* first = layer ? layer->GetChains()[0] : nullptr;
    if (!first || !IsSpared(first->GetVolumeType())) layers.Append(layer);
  }

  int count = layers.Count();
  if (!afr_notify_application(kLayersToSuppress, &count) || SuppressIsolatedLayers(layers)) return 1;
  for (FRHoleLayer* layer : layers) {
    if (!layer) continue;
    if (SuppressLayer(layer)) {
      if (!afr_notify_application(FRMsg::FRHOLE_POST_SUPPRESS_LAYER, layer)) return 1;
    } else if (layer->GetChains().Count() > 1) {
      AFRList<FRHoleChain*> chains = layer->GetChains();
      SuppressInPasses(chains);
    }
  }
  return 1;
}

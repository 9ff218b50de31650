#pragma once

#include <map>
#include <vector>

#include "fr/holes.h"

/// Removes holes and bosses from the body that their faces belong to, which is closed behind
/// them. A chain waits for the chains that end in it. What a chain or its features became is
/// kept in their flags.
class FRHoleSuppressor {
 public:
  explicit FRHoleSuppressor(const FRHoleSuppressorControls& controls) : m_controls(controls) {}

  /// Chains that are removed leave the list, and so do those of a kind that the controls spare.
  int SuppressChains(AFRList<FRHoleChain*>& chains);
  /// 1 when the chain is gone, by this call or an earlier one.
  int SuppressChain(FRHoleChain* chain);

  /// Layers go as a whole or, where that fails, chain by chain. Only those of a kind that the
  /// controls spare leave the list.
  int SuppressLayers(AFRList<FRHoleLayer*>& layers);
  /// 1 when nothing of the layer is left to remove.
  int SuppressLayer(FRHoleLayer* layer);

 private:
  bool IsSpared(FRHoleVolumeType type) const;
  int RemoveFaces(const AFREntList<FRFACE>& faces);
  int Remove(const AFREntList<FRFACE>& faces, FRHoleVolumeType type);
  bool WouldBeRefusedAgain(const FRHoleChain& chain) const;
  void SuppressInPasses(AFRList<FRHoleChain*>& chains);
  int SuppressIsolatedLayers(const AFRList<FRHoleLayer*>& layers);

  const FRHoleSuppressorControls m_controls;
  std::map<const FRHoleChain*, std::vector<MOD_COEDGE>> m_refusedHoles;  // with the borders in their way
};

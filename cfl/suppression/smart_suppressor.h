#pragma once

#include "cfl/suppression/blend_items.h"
#include "fr/cfl.h"

/// Removes blends by its own geometry: the supports grow until they meet, the blend faces shrink to
/// edges and vertices, and these get exact curves and points. A chain that can't be removed so leaves
/// the body as it was.
class CflSmartSuppressor {
 public:
  CflSmartSuppressor(const FRBODY& body, const CflSmartSuppressionControls& controls)
      : body_(body), controls_(controls) {}

  void SuppressChains(const AFRList<CflChain*>& chains);
  /// All chains of a cluster, or none.
  void SuppressClusters(const AFRList<CflCluster*>& clusters);

 private:
  enum class SupportCheck { Now, Later };

  bool SuppressEach(const AFRList<CflChain*>& chains, SupportCheck check);
  bool SuppressTogether(const AFRList<CflChain*>& chains, SupportCheck check);
  bool IsAdmitted(const CflChain* chain) const;
  bool SuppressChain(CflChain& chain);
  bool AreSound(const AFREntList<FRFACE>& supports) const;

  MOD_BODY body_;
  const CflSmartSuppressionControls controls_;
  AFREntList<FRFACE> feature_faces_;
  AFREntList<FRFACE> adjacent_faces_;
  FRBox support_box_;
};

// The steps of one chain, in this order; each false when the chain can't go on.

bool ExtendSupportSurfaces(const BLEND_CHAIN& blends, const FRBox& box);
/// Gives curves that are lines or circles in fact that form.
bool MakeSupportEdgesExact(const BLEND_CHAIN& blends);
bool CollapseBlendFaces(BLEND_CHAIN& blends);
bool ComputeNewGeometry(BLEND_CHAIN& blends);
bool ApplyNewGeometry(const BLEND_CHAIN& blends);
/// Edges whose ends came together.
bool RemoveZeroLengthEdges(BLEND_CHAIN& blends);
bool RefreshTouchedGeometry(const BLEND_CHAIN& blends);
bool CheckNewVertices(const BLEND_CHAIN& blends);

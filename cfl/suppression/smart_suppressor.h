#pragma once

#include "cfl/suppression/blend_items.h"
#include "fr/cfl.h"

/// Removes blends by its own geometry: the supports grow until they meet, the blend faces shrink to
/// edges and vertices, and these get exact curves and points. A chain that can't be removed so leaves
/// the body as it was.
class CflSmartSuppressor {
 public:
  CflSmartSuppressor(const FRBODY& body, const CflSmartSuppressionControls& controls)
      : m_body(body), m_controls(controls) {}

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

  MOD_BODY m_body;
  const CflSmartSuppressionControls m_controls;
  AFREntList<FRFACE> m_featureFaces;
  AFREntList<FRFACE> m_adjacentFaces;
  FRBox m_supportBox;
};

// The steps of one chain, in this order; each false when the chain can't go on.

bool ExtendSupportSurfaces(const BlendChain& blends, const FRBox& box);
/// Gives curves that are lines or circles in fact that form.
bool MakeSupportEdgesExact(const BlendChain& blends);
bool CollapseBlendFaces(BlendChain& blends);
bool ComputeNewGeometry(BlendChain& blends);
bool ApplyNewGeometry(const BlendChain& blends);
/// Edges whose ends came together.
bool RemoveZeroLengthEdges(BlendChain& blends);
bool RefreshTouchedGeometry(const BlendChain& blends);
bool CheckNewVertices(const BlendChain& blends);

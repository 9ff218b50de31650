#pragma once

#include "cfl/suppression/blend_items.h"
#include "cfl/suppression/created_edges.h"
#include "fr/cfl.h"

/// Removes blends by letting their supports grow until they meet. The modeler layer closes the gap. Long chains of many
/// small blends with corner patches leave one that it can't, and there each blend face shrinks to an edge or a vertex
/// instead. A chain that can't be removed so leaves the body as it was.
class CflSmartSuppressor {
 public:
  CflSmartSuppressor(const FRBODY& body, const CflSmartSuppressionControls& controls)
      : m_body(body), m_controls(controls) {
    m_createdEdges.StartFrom(m_body);
  }

  void SuppressChains(const AFRList<CflChain*>& chains);
  /// All chains of a cluster, or none.
  void SuppressClusters(const AFRList<CflCluster*>& clusters);

 private:
  bool SuppressTogether(const AFRList<CflChain*>& chains);
  bool IsAdmitted(const CflChain* chain) const;
  bool ShrinkFaces(CflChain& chain, const AFREntList<FRFACE>& featureFaces);

  MOD_BODY m_body;
  const CflSmartSuppressionControls m_controls;
  CreatedEdges m_createdEdges;
};

// The steps by which the faces of a chain shrink, in this order; each false when it can't go on.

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

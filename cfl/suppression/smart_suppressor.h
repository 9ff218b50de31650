#pragma once

#include "cfl/suppression/created_edges.h"
#include "fr/cfl.h"

/// Removes blends by letting their supports grow until they meet. A chain that can't be removed so leaves the body as
/// it was.
class CflSmartSuppressor {
 public:
  CflSmartSuppressor(const FRBODY& body, const CflSmartSuppressionControls& controls)
      : m_body(body), m_controls(controls) {}

  void SuppressChains(const AFRList<CflChain*>& chains);
  /// All chains of a cluster, or none.
  void SuppressClusters(const AFRList<CflCluster*>& clusters);

 private:
  bool SuppressTogether(const AFRList<CflChain*>& chains);
  bool IsAdmitted(const CflChain* chain) const;

  MOD_BODY m_body;
  const CflSmartSuppressionControls m_controls;
  CreatedEdges m_createdEdges;
};

#pragma once

#include "cfl/suppression/corner_faces.h"
#include "cfl/suppression/created_edges.h"
#include "fr/cfl.h"

/// Removes chains of fillets and chamfers from a body, by the routes that the body asks for: the
/// module's own one, which extends the supports, and chain by chain through the deletion of faces.
class CflSuppressor {
 public:
  CflSuppressor(const FRBODY& body, const CflSuppressionControls& controls) : m_body(body), m_controls(controls) {}

  void SuppressChains(AFRList<CflChain*>& chains);
  /// The chains of a cluster are suppressed together.
  void SuppressClusters(const AFRList<CflCluster*>& clusters);

 private:
  /// 1 when every feature is gone.
  int SuppressChainsSmart(AFRList<CflChain*>& chains);

  // By deleting faces, in passes: a chain may only be free once another is gone.
  void SuppressChainsThroughModeler(AFRList<CflChain*>& chains);
  AFRList<CflChain*> RunPasses(const AFRList<CflChain*>& chains);
  int SuppressChainThroughModeler(CflChain* chain);
  int TrySuppressChain(CflChain* chain);
  int IsTriTangentChain(const CflChain& chain) const;
  int SuppressChainByDeletion(CflChain& chain);
  int DeleteChainFaces(const AFREntList<FRFACE>& faces);

  MOD_BODY m_body;
  const CflSuppressionControls m_controls;
  CreatedEdges m_createdEdges;
  BlendsByFace m_blends;  // of all chains that are asked for
};

/// False for chains of another body, which must not be touched.
bool LiesOn(const MOD_BODY& body, const CflChain& chain);
/// Puts a chain whose springs are broken before the one that it is mitred with.
void OrderMitterChains(AFRList<CflChain*>& chains);
/// Recognises the features again that a removal around them may have changed: cliffs that are none
/// any more, and the radii at the ends of variable fillets.
void RefreshFeatures(const CflChain& chain);

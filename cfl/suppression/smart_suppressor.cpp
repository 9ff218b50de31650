#include "cfl/suppression/smart_suppressor.h"

#include "cfl/interface/guarded_call.h"
#include "cfl/suppression/chain_suppressor.h"
#include "cfl/suppression/edge_trees.h"
#include "cfl/suppression/volume_change.h"
#include "fr/topology.h"

namespace {

/// After the body was rolled back: the features are on it again.
void ResetChain(CflChain& chain) {
  chain.SetSuppressed(0);
  chain.Update();
  for (const CflFeature* feature : chain.GetFeatures())
    if (feature)
      for (CflEdgeFeature* record : feature->GetTreeData()->GetEdgeFeatures()) record->Nullify();
}

/// The edges that took the place of the blends go into their trees.
void RecordCollapsedEdges(CflChain& chain, const BlendChain& blends) {
  chain.SetSuppressed(1);
  for (const BlendFaceItem& item : blends.faces)
    if (item.is_collapsed && !item.edge.edge.isNULL()) AddTreeEdge(*item.feature, item.edge.edge);
}

AFRList<CflChain*> ChainsOf(const AFRList<CflCluster*>& clusters) {
  AFRList<CflChain*> chains;
  for (const CflCluster* cluster : clusters)
    if (cluster)
      for (CflChain* chain : cluster->GetChains()) chains.AddUnique(chain);
  return chains;
}

}  // namespace

void CflSmartSuppressor::SuppressChains(const AFRList<CflChain*>& chains) {
  const AFREntList<FREDGE> known = KnownTreeEdges(chains);
  if (!SuppressEach(chains, SupportCheck::Later)) SuppressEach(chains, SupportCheck::Now);
  RefreshEdgeTrees(m_body, chains, known);
}

/// Checking a support costs as much as it has edges, and chains often share one: so the supports can wait
/// until the last chain is gone. False, with the body as it was, when one of them is unsound then.
bool CflSmartSuppressor::SuppressEach(const AFRList<CflChain*>& chains, SupportCheck check) {
  MilRollback mark;
  mark.SetMark(m_body);
  AFRList<CflChain*> suppressed;
  AFREntList<FRFACE> supports;
  for (CflChain* chain : chains) {
    AFRList<CflChain*> alone;
    alone.Append(chain);
    if (!IsAdmitted(chain) || !SuppressTogether(alone, check)) continue;
    suppressed.Append(chain);
    supports.AddUniqueList(m_adjacentFaces);
  }
  const bool isDone = check == SupportCheck::Now || AreSound(supports);
  if (!isDone) {
    mark.Rollback(m_body);
    for (CflChain* chain : suppressed) ResetChain(*chain);
  }
  mark.DeleteMark(m_body);
  return isDone;
}

void CflSmartSuppressor::SuppressClusters(const AFRList<CflCluster*>& clusters) {
  const AFRList<CflChain*> chains = ChainsOf(clusters);
  const AFREntList<FREDGE> known = KnownTreeEdges(chains);
  for (CflCluster* cluster : clusters)
    if (cluster && !cluster->IsSuppressed() && SuppressTogether(cluster->GetChains(), SupportCheck::Now))
      cluster->SetSuppressed(1);
  RefreshEdgeTrees(m_body, chains, known);
}

bool CflSmartSuppressor::IsAdmitted(const CflChain* chain) const {
  return chain && LiesOn(m_body, *chain) && !chain->IsSuppressed() && chain->AreChildFeaturesSuppressed() &&
         chain->IsSuppressable() && !chain->IsCliff() && !(m_controls.SkipIntrudingOption == 1 && chain->IsIntruding());
}

/// All or none: whatever fails, the body goes back to what it was.
bool CflSmartSuppressor::SuppressTogether(const AFRList<CflChain*>& chains, SupportCheck check) {
  m_featureFaces.Clear();
  m_adjacentFaces.Clear();
  for (const CflChain* chain : chains)
    if (chain) m_featureFaces.AddUniqueList(chain->GetFeatureFaces());
  FRRegion(m_featureFaces).GetAdjacentFacesAndCoedges(m_adjacentFaces);
  m_supportBox = FRFaceUtil::GetUnionBox(m_adjacentFaces);

  const VolumeChange change(m_featureFaces);
  MilRollback mark;
  mark.SetMark(m_body);
  AFRList<CflChain*> tried;
  bool isDone = true;
  for (CflChain* chain : chains) {
    isDone = IsAdmitted(chain);
    if (!isDone) break;
    tried.Append(chain);
    isDone = SuppressChain(*chain);
    if (!isDone) break;
  }
  isDone = isDone && change.Suits(tried) && (check == SupportCheck::Later || AreSound(m_adjacentFaces));
  if (!isDone) {
    mark.Rollback(m_body);
    for (CflChain* chain : tried) ResetChain(*chain);
  }
  mark.DeleteMark(m_body);
  return isDone;
}

bool CflSmartSuppressor::SuppressChain(CflChain& chain) {
  BlendChain blends;
  const bool isDone = PrepareChain(chain, m_featureFaces, blends) && ExtendSupportSurfaces(blends, m_supportBox) &&
                      MakeSupportEdgesExact(blends) && CollapseBlendFaces(blends) && ComputeNewGeometry(blends) &&
                      ApplyNewGeometry(blends) && RemoveZeroLengthEdges(blends) && RefreshTouchedGeometry(blends) &&
                      m_body.Stamp(nullptr) == 1 && CheckNewVertices(blends);
  if (isDone) RecordCollapsedEdges(chain, blends);
  return isDone;
}

/// A support that went with a later chain needs no check.
bool CflSmartSuppressor::AreSound(const AFREntList<FRFACE>& supports) const {
  if (m_controls.CheckSupportFacesOption != 1) return true;
  for (const MOD_FACE face : supports) {
    if (!face.is_live()) continue;
    MOD_BODY sheet = face.make_sheet();
    int isValid = 0;
    const bool isChecked = sheet.mil_check(isValid) != 0;
    sheet.delete_body();
    if (!isChecked || !isValid) return false;
  }
  return true;
}

FROutcome CflSmartSuppressChains(const FRBODY& body, AFRList<CflChain*>& chains,
                                 const CflSmartSuppressionControls& controls) {
  return CflGuardedCall([&] { CflSmartSuppressor(body, controls).SuppressChains(chains); });
}

FROutcome CflSmartSuppressClusters(const FRBODY& body, AFRList<CflCluster*>& clusters,
                                   const CflSmartSuppressionControls& controls) {
  return CflGuardedCall([&] { CflSmartSuppressor(body, controls).SuppressClusters(clusters); });
}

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
void RecordCollapsedEdges(CflChain& chain, const BLEND_CHAIN& blends) {
  chain.SetSuppressed(1);
  for (const BLEND_FACE_ITEM& item : blends.faces)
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
  RefreshEdgeTrees(body_, chains, known);
}

/// Checking a support costs as much as it has edges, and chains often share one: so the supports can wait
/// until the last chain is gone. False, with the body as it was, when one of them is unsound then.
bool CflSmartSuppressor::SuppressEach(const AFRList<CflChain*>& chains, SupportCheck check) {
  MilRollback mark;
  mark.SetMark(body_);
  AFRList<CflChain*> suppressed;
  AFREntList<FRFACE> supports;
  for (CflChain* chain : chains) {
    AFRList<CflChain*> alone;
    alone.Append(chain);
    if (!IsAdmitted(chain) || !SuppressTogether(alone, check)) continue;
    suppressed.Append(chain);
    supports.AddUniqueList(adjacent_faces_);
  }
  const bool is_done = check == SupportCheck::Now || AreSound(supports);
  if (!is_done) {
    mark.Rollback(body_);
    for (CflChain* chain : suppressed) ResetChain(*chain);
  }
  mark.DeleteMark(body_);
  return is_done;
}

void CflSmartSuppressor::SuppressClusters(const AFRList<CflCluster*>& clusters) {
  const AFRList<CflChain*> chains = ChainsOf(clusters);
  const AFREntList<FREDGE> known = KnownTreeEdges(chains);
  for (CflCluster* cluster : clusters)
    if (cluster && !cluster->IsSuppressed() && SuppressTogether(cluster->GetChains(), SupportCheck::Now))
      cluster->SetSuppressed(1);
  RefreshEdgeTrees(body_, chains, known);
}

bool CflSmartSuppressor::IsAdmitted(const CflChain* chain) const {
  return chain && LiesOn(body_, *chain) && !chain->IsSuppressed() && chain->AreChildFeaturesSuppressed() &&
         chain->IsSuppressable() && !chain->IsCliff() && !(controls_.SkipIntrudingOption == 1 && chain->IsIntruding());
}

/// All or none: whatever fails, the body goes back to what it was.
bool CflSmartSuppressor::SuppressTogether(const AFRList<CflChain*>& chains, SupportCheck check) {
  feature_faces_.Clear();
  adjacent_faces_.Clear();
  for (const CflChain* chain : chains)
    if (chain) feature_faces_.AddUniqueList(chain->GetFeatureFaces());
  FRRegion(feature_faces_).GetAdjacentFacesAndCoedges(adjacent_faces_);
  support_box_ = FRFaceUtil::GetUnionBox(adjacent_faces_);

  const VolumeChange change(feature_faces_);
  MilRollback mark;
  mark.SetMark(body_);
  AFRList<CflChain*> tried;
  bool is_done = true;
  for (CflChain* chain : chains) {
    is_done = IsAdmitted(chain);
    if (!is_done) break;
    tried.Append(chain);
    is_done = SuppressChain(*chain);
    if (!is_done) break;
  }
  is_done = is_done && change.Suits(tried) && (check == SupportCheck::Later || AreSound(adjacent_faces_));
  if (!is_done) {
    mark.Rollback(body_);
    for (CflChain* chain : tried) ResetChain(*chain);
  }
  mark.DeleteMark(body_);
  return is_done;
}

bool CflSmartSuppressor::SuppressChain(CflChain& chain) {
  BLEND_CHAIN blends;
  const bool is_done = PrepareChain(chain, feature_faces_, blends) && ExtendSupportSurfaces(blends, support_box_) &&
                       MakeSupportEdgesExact(blends) && CollapseBlendFaces(blends) && ComputeNewGeometry(blends) &&
                       ApplyNewGeometry(blends) && RemoveZeroLengthEdges(blends) && RefreshTouchedGeometry(blends) &&
                       body_.Stamp(nullptr) == 1 && CheckNewVertices(blends);
  if (is_done) RecordCollapsedEdges(chain, blends);
  return is_done;
}

/// A support that went with a later chain needs no check.
bool CflSmartSuppressor::AreSound(const AFREntList<FRFACE>& supports) const {
  if (controls_.CheckSupportFacesOption != 1) return true;
  for (const MOD_FACE face : supports) {
    if (!face.is_live()) continue;
    MOD_BODY sheet = face.make_sheet();
    int is_valid = 0;
    const bool is_checked = sheet.mil_check(is_valid) != 0;
    sheet.delete_body();
    if (!is_checked || !is_valid) return false;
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

#include "cfl/suppression/smart_suppressor.h"

#include "cfl/interface/guarded_call.h"
#include "cfl/suppression/edge_trees.h"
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
  for (CflChain* chain : chains) {
    AFRList<CflChain*> alone;
    alone.Append(chain);
    if (IsAdmitted(chain)) SuppressTogether(alone);
  }
  RefreshEdgeTrees(body_, chains, known);
}

void CflSmartSuppressor::SuppressClusters(const AFRList<CflCluster*>& clusters) {
  const AFRList<CflChain*> chains = ChainsOf(clusters);
  const AFREntList<FREDGE> known = KnownTreeEdges(chains);
  for (CflCluster* cluster : clusters)
    if (cluster && !cluster->IsSuppressed() && SuppressTogether(cluster->GetChains())) cluster->SetSuppressed(1);
  RefreshEdgeTrees(body_, chains, known);
}

bool CflSmartSuppressor::IsAdmitted(const CflChain* chain) const {
  return chain && !chain->IsSuppressed() && chain->AreChildFeaturesSuppressed() && chain->IsSuppressable() &&
         !chain->IsCliff() && !(controls_.SkipIntrudingOption == 1 && chain->IsIntruding());
}

/// All or none: whatever fails, the body goes back to what it was.
int CflSmartSuppressor::SuppressTogether(const AFRList<CflChain*>& chains) {
  feature_faces_.Clear();
  adjacent_faces_.Clear();
  for (const CflChain* chain : chains)
    if (chain) feature_faces_.AddUniqueList(chain->GetFeatureFaces());
  FRRegion(feature_faces_).GetAdjacentFacesAndCoedges(adjacent_faces_);
  support_box_ = FRFaceUtil::GetUnionBox(adjacent_faces_);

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
  is_done = is_done && (controls_.CheckSupportFacesOption != 1 || CheckSupportFaces());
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

bool CflSmartSuppressor::CheckSupportFaces() const {
  for (const MOD_FACE face : adjacent_faces_) {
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

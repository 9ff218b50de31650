/*
 * Removes chains of blends by having the modeler delete their faces, one chain at a time. The
 * passes go over the chains again as long as one goes, since a chain may be refused until others
 * have made way. A chain is first tested for whether it may go, then deleted under a rollback mark
 * and judged by the change in volume; one refused as a whole is tried leaf by leaf. The blends by
 * face and the record of created edges have to be set up before the passes start.
 */
#include "cfl/suppression/chain_suppressor.h"
#include "cfl/suppression/edge_trees.h"
#include "cfl/suppression/volume_change.h"
#include "fr/suppression.h"

namespace {

/// A chain that is left as it is although the caller asked for it.
void NotifyCflSuppressionFailure() {
  constexpr int kRow = 13;
  FROutcome outcome(FRCflError.MessageCode(kRow));
  afr_notify_application(FRMsg::FR_FAILED, &outcome);
}

double FilletAngle(const CflGeom& geometry) {
  if (const auto* variable = dynamic_cast<const CflVariableEdgeFillet*>(&geometry)) return variable->GetAngle();
  if (const auto* constant = dynamic_cast<const CflConstEdgeFillet*>(&geometry)) return constant->GetAngle();
  return 0.0;
}

/// Whether the fillets of a leaf chain take up the whole of the face between their supports.
bool AreTriTangent(const CflLeafChain& leaf, double leastAngle) {
  bool isOne = false;
  for (const CflFeature* feature : leaf.GetFeatures()) {
    if (!feature) continue;
    if (feature->GetTopolType() == CflTopolType::Vertex || feature->GetType() == CflFeatureType::Chamfer) return false;
    isOne = feature->GetGeom() != nullptr;
    if (isOne && FilletAngle(*feature->GetGeom()) < leastAngle) return false;
  }
  return isOne;
}

}  // namespace

void CflSuppressor::SuppressChainsThroughModeler(AFRList<CflChain*>& chains) {
  m_createdEdges.StartFrom(chains);
  int count = chains.Count();
  afr_notify_application(FRMsg::CFL_CHAINS_TO_PROCESS, &count);
  // Has to be noted before the first deletion, for RefreshEdgeTrees to work from once the passes
  // are over.
  const AFREntList<FREDGE> known = KnownTreeEdges(chains);
  for (CflChain* chain : chains)
    if (chain) chain->SetSuppressed(chain->IsSuppressed());
  OrderMitterChains(chains);
  m_blends = BlendsByFace(chains);

  // The chains that went come first, in the order they went, then the rest. If of A, B, C first B
  // goes and then A in the next pass, the caller gets B, A, C.
  AFRList<CflChain*> ordered = RunPasses(chains);
  for (CflChain* chain : chains) ordered.AddUnique(chain);
  chains = ordered;
  for (const FREDGE& gone : RefreshEdgeTrees(m_body, chains, known)) m_createdEdges.Forget(gone);
  for (const CflChain* chain : chains) {
    if (!chain) continue;
    for (CflFeature* feature : chain->GetFeatures())
      if (feature && feature->IsSuppressed()) m_createdEdges.Record(*feature, {});
  }
  afr_notify_application(FRMsg::CFL_SUPPRESSION_OVER);
}

/// The chains that went, in order.
AFRList<CflChain*> CflSuppressor::RunPasses(const AFRList<CflChain*>& chains) {
  AFRList<CflChain*> done;
  for (bool hasProgress = true; hasProgress;) {
    hasProgress = false;
    for (CflChain* chain : chains) {
      if (!chain || chain->IsSuppressed()) continue;
      afr_notify_application(FRMsg::CFL_PRE_SUPPRESS_CHAIN, chain);
      if (SuppressChainThroughModeler(chain) != 1) continue;
      done.AddUnique(chain);
      hasProgress = true;
      // A zero answer from the application ends all passes at once, and the chains gone so far are
      // still returned.
      if (!afr_notify_application(FRMsg::CFL_POST_SUPPRESS_CHAIN, chain)) return done;
    }
    if (m_controls.GetQuickSuppressionOption()) break;
  }
  return done;
}

/// As a whole, or else what can be of it.
int CflSuppressor::SuppressChainThroughModeler(CflChain* chain) {
  if (TrySuppressChain(chain) == 1) return 1;
  const AFRList<CflLeafChain*> leaves = chain->GetLeafChains();
  // A single leaf would only repeat the attempt that has just failed.
  if (leaves.Count() < 2) return 0;
  int count = 0;
  for (CflLeafChain* leaf : leaves) count += TrySuppressChain(leaf) == 1;
  if (count == leaves.Count()) chain->SetSuppressed(1);
  // Removing a part is progress too: with two of three leaves gone, count is 2, the chain isn't
  // marked here, and RunPasses still gets a 1.
  return count > 0;
}

int CflSuppressor::TrySuppressChain(CflChain* chain) {
  if (!chain || chain->IsSuppressed() || !chain->AreChildFeaturesSuppressed() || !LiesOn(m_body, *chain)) return 0;
  // Earlier removals may have changed the faces around the chain, so it's brought up to date
  // before it is asked whether it can go.
  chain->Update();
  if (!chain->IsSuppressable()) return 0;
  if (chain->GetFeatureType() == CflFeatureType::Chamfer && !chain->IsChamferSuppressable()) return 0;
  const bool isAskedFor = chain->GetSuppressFlag() == 1;
  if (chain->IsCliff()) {
    if (isAskedFor || m_controls.GetCliffChamfilSuppressionOption() == 1) NotifyCflSuppressionFailure();
    return 0;
  }
  if ((isAskedFor || m_controls.GetTriTangentChamfilSuppressionOption() == 1) && IsTriTangentChain(*chain))
    NotifyCflSuppressionFailure();
  const int result = SuppressChainByDeletion(*chain);
  if (result) chain->UpdateSupportFaces();
  return result;
}

int CflSuppressor::IsTriTangentChain(const CflChain& chain) const {
  const AFRList<CflLeafChain*> leaves = chain.GetLeafChains();
  // The tolerance lets a fillet of just the least angle pass despite rounding.
  const double leastAngle = m_controls.GetMinTriTangentFilletAngle() - FR_KERN_RESNOR;
  for (const CflLeafChain* leaf : leaves)
    if (!leaf || leaf->IsCliff() || !AreTriTangent(*leaf, leastAngle)) return 0;
  return leaves.Count() > 0;
}

int CflSuppressor::SuppressChainByDeletion(CflChain& chain) {
  if (m_controls.GetVolumeIntrusionOption() == 1 && chain.IsIntruding()) return 0;
  AFREntList<FRFACE> faces = chain.GetFeatureFaces();
  const AFREntList<FRFACE> corners = FindCornerFaces(chain, m_blends);
  faces.AddUniqueList(chain.GetOtherFaces()).AddUniqueList(corners);
  RefreshFeatures(chain);
  const MODENT_LIST edges = EdgesOf(faces);
  // Measures the body on construction, so it has to come before the deletion, as do the edges
  // above, which can't be read from faces that are gone.
  const VolumeChange change(faces);
  MilRollback mark;
  mark.SetMark(m_body);
  const int result = DeleteChainFaces(faces);
  if (result != 1) return result;
  AFRList<CflChain*> alone;
  alone.Append(&chain);
  const bool hasOthers = chain.GetOtherFaces().Count() > 0;  // which may change the body either way
  if (hasOthers ? !change.IsInProportion() : !change.Suits(alone)) {
    mark.Rollback(m_body);
    return 0;
  }
  for (const MOD_EDGE edge : edges) m_createdEdges.Forget(edge);
  chain.SetSuppressed(1);
  // The corner blends went in the same deletion, so their root chains are marked as well and the
  // passes skip them from then on.
  for (const FRFACE& corner : corners)
    if (const CflFeature* blend = m_blends.At(corner)) blend->GetChain()->GetRootChain()->SetSuppressed(1);
  m_createdEdges.Record(chain);
  return 1;
}

int CflSuppressor::DeleteChainFaces(const AFREntList<FRFACE>& faces) {
  if (faces.Count() == 0) return 0;
  if (m_controls.GetDeleteFacesOption()) {
    FRVolumeFeature volume(faces, {}, FRVolumeType::neither);
    FRDeleteFacesControls controls;
    controls.CreatedFaceCheckFlag = 1;
    controls.VolumeCheckFlag = 0;
    controls.SingleShellCheckFlag = 0;
    // Only a result of 0 leads on to delete_blends; any other is handed back as it is.
    if (const int result = FRSuppressor().DeleteFaces(m_body, &volume, controls)) return result;
  }
  if (!m_controls.GetDeleteBlendsOption()) return 0;
  MODENT_LIST entities;
  for (const MOD_FACE face : faces) entities.push(face);
  return m_body.delete_blends(entities);
}

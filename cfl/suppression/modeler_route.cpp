#include <cmath>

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
bool AreTriTangent(const CflLeafChain& leaf, double least_angle) {
  bool is_one = false;
  for (const CflFeature* feature : leaf.GetFeatures()) {
    if (!feature) continue;
    if (feature->GetTopolType() == CflTopolType::Vertex || feature->GetType() == CflFeatureType::Chamfer) return false;
    is_one = feature->GetGeom() != nullptr;
    if (is_one && FilletAngle(*feature->GetGeom()) < least_angle) return false;
  }
  return is_one;
}

}  // namespace

void CflSuppressor::SuppressChainsThroughModeler(AFRList<CflChain*>& chains) {
  body_edges_.Clear();
  MODENT_LIST edges;
  body_.all_edges(edges);
  for (int i = 0; i < edges.num_ents(); ++i) body_edges_.Append(MOD_EDGE(edges[i]));
  int count = chains.Count();
  afr_notify_application(FRMsg::CFL_CHAINS_TO_PROCESS, &count);
  const AFREntList<FREDGE> known = KnownTreeEdges(chains);
  for (CflChain* chain : chains)
    if (chain) chain->SetSuppressed(chain->IsSuppressed());
  OrderMitterChains(chains);
  blends_ = BlendsByFace(chains);

  AFRList<CflChain*> ordered = RunPasses(chains);
  for (CflChain* chain : chains) ordered.AddUnique(chain);
  chains = ordered;
  for (const FREDGE& gone : RefreshEdgeTrees(body_, chains, known)) {
    created_edges_.Remove(gone);
    body_edges_.Remove(gone);
  }
  for (const CflChain* chain : chains) {
    if (!chain) continue;
    for (CflFeature* feature : chain->GetFeatures())
      if (feature && feature->IsSuppressed()) RecordFeatureCreatedEdges(*feature, {});
  }
  afr_notify_application(FRMsg::CFL_SUPPRESSION_OVER);
}

/// The chains that went, in order.
AFRList<CflChain*> CflSuppressor::RunPasses(const AFRList<CflChain*>& chains) {
  AFRList<CflChain*> done;
  for (bool has_progress = true; has_progress;) {
    has_progress = false;
    for (CflChain* chain : chains) {
      if (!chain || chain->IsSuppressed()) continue;
      afr_notify_application(FRMsg::CFL_PRE_SUPPRESS_CHAIN, chain);
      if (SuppressChainThroughModeler(chain) != 1) continue;
      done.AddUnique(chain);
      has_progress = true;
      if (!afr_notify_application(FRMsg::CFL_POST_SUPPRESS_CHAIN, chain)) return done;
    }
    if (controls_.GetQuickSuppressionOption()) break;
  }
  return done;
}

/// As a whole, or else what can be of it.
int CflSuppressor::SuppressChainThroughModeler(CflChain* chain) {
  if (TrySuppressChain(chain) == 1) return 1;
  const AFRList<CflLeafChain*> leaves = chain->GetLeafChains();
  if (leaves.Count() < 2) return 0;
  int count = 0;
  for (CflLeafChain* leaf : leaves) count += TrySuppressChain(leaf) == 1;
  if (count == leaves.Count()) chain->SetSuppressed(1);
  return count > 0;
}

int CflSuppressor::TrySuppressChain(CflChain* chain) {
  if (!chain || chain->IsSuppressed() || !chain->AreChildFeaturesSuppressed() || !LiesOn(body_, *chain)) return 0;
  chain->Update();
  if (!chain->IsSuppressable()) return 0;
  if (chain->GetFeatureType() == CflFeatureType::Chamfer && !chain->IsChamferSuppressable()) return 0;
  const bool is_asked_for = chain->GetSuppressFlag() == 1;
  if (chain->IsCliff()) {
    if (is_asked_for || controls_.GetCliffChamfilSuppressionOption() == 1) NotifyCflSuppressionFailure();
    return 0;
  }
  if ((is_asked_for || controls_.GetTriTangentChamfilSuppressionOption() == 1) && IsTriTangentChain(*chain))
    NotifyCflSuppressionFailure();
  const int result = SuppressChainByDeletion(*chain);
  if (result) chain->UpdateSupportFaces();
  return result;
}

int CflSuppressor::IsTriTangentChain(const CflChain& chain) const {
  const AFRList<CflLeafChain*> leaves = chain.GetLeafChains();
  const double least_angle = controls_.GetMinTriTangentFilletAngle() - FR_KERN_RESNOR;
  for (const CflLeafChain* leaf : leaves)
    if (!leaf || leaf->IsCliff() || !AreTriTangent(*leaf, least_angle)) return 0;
  return leaves.Count() > 0;
}

int CflSuppressor::SuppressChainByDeletion(CflChain& chain) {
  if (controls_.GetVolumeIntrusionOption() == 1 && chain.IsIntruding()) return 0;
  AFREntList<FRFACE> faces = chain.GetFeatureFaces();
  const AFREntList<FRFACE> corners = FindCornerFaces(chain, blends_);
  faces.AddUniqueList(chain.GetOtherFaces()).AddUniqueList(corners);
  RefreshFeatures(chain);
  MODENT_LIST edges;
  for (const MOD_FACE face : faces) {
    MODENT_LIST own;
    face.all_edges(own);
    edges.add(own);
  }
  const VolumeChange change(faces);
  MilRollback mark;
  mark.SetMark(body_);
  const int result = DeleteChainFaces(faces);
  if (result != 1) return result;
  AFRList<CflChain*> alone;
  alone.Append(&chain);
  if (chain.GetOtherFaces().Count() == 0 && !change.Suits(alone)) {
    mark.Rollback(body_);
    return 0;
  }
  for (int i = 0; i < edges.num_ents(); ++i) body_edges_.Remove(MOD_EDGE(edges[i]));
  has_deleted_ = true;
  chain.SetSuppressed(1);
  for (const FRFACE& corner : corners)
    if (const CflFeature* blend = blends_.At(corner)) blend->GetChain()->GetRootChain()->SetSuppressed(1);
  RecordChainCreatedEdges(chain);
  return 1;
}

int CflSuppressor::DeleteChainFaces(const AFREntList<FRFACE>& faces) {
  if (faces.Count() == 0) return 0;
  if (controls_.GetDeleteFacesOption()) {
    FRVolumeFeature volume(faces, {}, FRVolumeType::neither);
    FRDeleteFacesControls controls;
    controls.CreatedFaceCheckFlag = 1;
    controls.VolumeCheckFlag = 0;
    controls.SingleShellCheckFlag = 0;
    if (const int result = FRSuppressor().DeleteFaces(body_, &volume, controls)) return result;
  }
  if (!controls_.GetDeleteBlendsOption()) return 0;
  MODENT_LIST entities;
  for (const MOD_FACE face : faces) entities.push(face);
  return body_.delete_blends(entities);
}

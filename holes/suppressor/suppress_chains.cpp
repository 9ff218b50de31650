#include "fr/suppression.h"
#include "holes/suppressor/fill_hole.h"
#include "holes/suppressor/suppressor.h"
#include "suppression/block_faces.h"
#include "suppression/undo_mark.h"
#include "topology/body_volume.h"

namespace {

// Hosts know these notices by their numbers, which the names in the catalogue don't fit.
constexpr FRMsg kChainsToSuppress = FRMsg::FRHOLE_LAYERS_TO_PROCESS;
constexpr FRMsg kChainSuppressed = FRMsg::FRHOLE_FACES_TO_PROCESS;

bool WaitsForChild(const FRHoleChain& chain) {
  for (const FRHoleChain* child : chain.GetChildChains())
    if (child && child->GetSuppressedFlag() == 0) return true;
  return false;
}

/// Faces may have gone with those of other chains.
AFREntList<FRFACE> FacesLeft(const AFREntList<FRFACE>& faces) {
  AFREntList<FRFACE> left;
  for (const FRFACE& face : faces)
    if (face.is_live()) left.Append(face);
  return left;
}

}  // namespace

bool FRHoleSuppressor::IsSpared(FRHoleVolumeType type) const {
  return (type == FRHoleVolumeType::Depression && m_controls.GetSuppressHoleFlag() == 0) ||
         (type == FRHoleVolumeType::Protrusion && m_controls.GetSuppressBossFlag() == 0);
}

int FRHoleSuppressor::RemoveFaces(const AFREntList<FRFACE>& faces) {
  FRVolumeFeature feature(faces, {}, FRVolumeType::neither);
  FRDeleteFacesControls controls;
  controls.LoopIndependentHealingFlag = 1;
  controls.CreatedFaceCheckFlag = 1;
  controls.VolumeCheckFlag = m_controls.GetCheckVolumeIntrusionFlag();
  controls.SingleShellCheckFlag = m_controls.GetSingleShellCheckFlag();
  return FRSuppressor().DeleteFaces(MOD_FACE(faces[0]).body(), &feature, controls);
}

/// Holes in it end lower. The faces around it may also meet beyond it, as those of a screw's head do below its shank:
/// then the part has grown, and the boss isn't gone.
int FRHoleSuppressor::RemoveBoss(const AFREntList<FRFACE>& faces) {
  const MOD_BODY body = MOD_FACE(faces[0]).body();
  const double before = BodyVolume(body);
  const auto remove = [&](const AFREntList<FRFACE>& all) {
    FRUndoMark undo(body);
    return RemoveFaces(all) && BodyVolume(body) < before && undo.Keep();
  };
  return remove(faces) || RemoveBlock(body, faces, remove);
}

int FRHoleSuppressor::SuppressChain(FRHoleChain* chain) {
  if (!chain) return 0;
  if (chain->GetSuppressedFlag()) return 1;
  if (chain->GetSuppressFlag() == 0 || WaitsForChild(*chain)) return 0;
  AFREntList<FRFACE> faces;
  chain->GetFeatureFaces(faces, 1);
  if (faces.Count() == 0) return 0;
  faces = FacesLeft(faces);
  const bool isBoss = chain->GetVolumeType() == FRHoleVolumeType::Protrusion;
  const bool isGone = faces.Count() == 0 || (isBoss ? RemoveBoss(faces) : RemoveFaces(faces)) ||
                      (HasEndOfAnother(*chain) && FillHole(*chain, MOD_FACE(faces[0]).body()));
  if (!isGone) return 0;
  chain->SetSuppressedFlag(1);
  return 1;
}

/// Each pass may free chains for the next one: those that waited for a chain that it removed.
void FRHoleSuppressor::SuppressInPasses(AFRList<FRHoleChain*>& chains) {
  bool progress = true;
  while (progress && chains.Count() != 0) {
    progress = false;
    for (int i = 0; i < chains.Count();) {
      FRHoleChain* const chain = chains[i];
      if (!SuppressChain(chain)) {
        ++i;
        continue;
      }
      progress = true;
      chains.Remove(chain);
      if (!afr_notify_application(kChainSuppressed, chain)) return;
    }
  }
}

int FRHoleSuppressor::SuppressChains(AFRList<FRHoleChain*>& chains) {
  const AFRList<FRHoleChain*> all = chains;
  chains.Clear();
  for (FRHoleChain* chain : all)
    if (!chain || !IsSpared(chain->GetVolumeType())) chains.Append(chain);

  int count = chains.Count();
  if (afr_notify_application(kChainsToSuppress, &count)) SuppressInPasses(chains);
  return 1;
}

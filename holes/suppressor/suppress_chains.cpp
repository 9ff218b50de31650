#include <algorithm>

#include "fr/suppression.h"
#include "fr/topology/face_util.h"
#include "fr/topology/region.h"
#include "holes/model/caps.h"
#include "holes/suppressor/fill_hole.h"
#include "holes/suppressor/suppressor.h"
#include "modeler/bodies/volume_gain.h"
#include "suppression/block_faces.h"
#include "suppression/undo_mark.h"
#include "topology/coedges.h"

namespace {

// Hosts know these notices by their numbers, which the names in the catalogue don't fit.
constexpr FRMsg kChainsToSuppress = FRMsg::FRHOLE_LAYERS_TO_PROCESS;
constexpr FRMsg kChainSuppressed = FRMsg::FRHOLE_FACES_TO_PROCESS;

/// Of two holes that run into each other side by side, each may be the other's child. Then either goes first.
bool WaitsForChild(FRHoleChain& chain) {
  for (const FRHoleChain* child : chain.GetChildChains())
    if (child && child->GetSuppressedFlag() == 0 && !child->GetChildChains().Contains(&chain)) return true;
  return false;
}

/// Faces may have gone with those of other chains.
AFREntList<FRFACE> FacesLeft(const AFREntList<FRFACE>& faces) {
  AFREntList<FRFACE> left;
  for (const FRFACE& face : faces)
    if (face.is_live()) left.Append(face);
  return left;
}

/// Everything that hangs together with the face, the wall of a hole apart.
AFREntList<FRFACE> Beyond(const AFREntList<FRFACE>& wall, const FRFACE& face) {
  AFREntList<FRFACE> faces;
  faces.Append(face);
  for (int i = 0; i < faces.Count(); ++i)
    for (const MOD_FACE next : FacesAround(faces[i]))
      if (!wall.Contains(next)) faces.AddUnique(next);
  return faces;
}

bool LieWithin(const FRBox& box, const AFREntList<FRFACE>& faces) {
  return std::all_of(faces.begin(), faces.end(), [&](const MOD_FACE& face) { return box >> face.get_box(); });
}

/// What stands in a hole, held by nothing but its wall, such as the roof that a crossing hole left over it when it
/// went. A hollow that the hole opens is no such thing.
AFREntList<FRFACE> InsideOf(const AFREntList<FRFACE>& wall) {
  constexpr double kMargin = 0.1;
  FRBox box;
  for (const MOD_FACE face : wall) box |= face.get_box();
  box.expand(kMargin * (box.high() - box.low()).len());
  AFREntList<FRFACE> seen, inside;
  for (const MOD_FACE face : wall)
    for (const MOD_FACE next : FacesAround(face)) {
      if (wall.Contains(next) || seen.Contains(next)) continue;
      const AFREntList<FRFACE> faces = Beyond(wall, next);
      seen.AddUniqueList(faces);
      if (LieWithin(box, faces)) inside.AddUniqueList(faces);
    }
  return inside;
}

/// Where the faces next to a hole end in its room. While all of these stay, nothing that was in its way has gone.
std::vector<MOD_COEDGE> BordersInRoom(const AFREntList<FRFACE>& hole) {
  FRBox room = FRFaceUtil::GetUnionBox(hole);
  room.expand(FR_SPLINE_POS_TOL);
  std::vector<MOD_COEDGE> borders;
  for (const MOD_FACE next : FRRegion(hole).GetNeighbourFaces())
    for (const MOD_COEDGE& side : CoedgesOf(next))
      if (room >> side.start_pos() || room >> side.mid_pos()) borders.push_back(side);
  return borders;
}

/// Such as a screw. Mostly a single face of the part tells that there is more of it.
bool ArePartItself(const AFREntList<FRFACE>& faces, const MOD_BODY& body) {
  const FRBox box = FRFaceUtil::GetUnionBox(faces);
  return box >> body.face().get_box() && box >> body.get_box();
}

bool ChangesAsItShould(FRHoleVolumeType type, double gained) {
  if (type == FRHoleVolumeType::Depression) return gained > 0;
  return type != FRHoleVolumeType::Protrusion || gained < 0;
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

/// Holes in a boss end lower. The faces around may also meet elsewhere, as those of a screw's head do below its shank:
/// then the part has changed the wrong way, and the hole or boss isn't gone.
int FRHoleSuppressor::Remove(const AFREntList<FRFACE>& named, FRHoleVolumeType type) {
  const AFREntList<FRFACE> faces = WithCaps(named, type);
  const MOD_BODY body = MOD_FACE(faces[0]).body();
  if (type != FRHoleVolumeType::Depression && ArePartItself(faces, body)) return 0;
  const auto remove = [&](const AFREntList<FRFACE>& all) {
    FRUndoMark undo(body);
    return RemoveFaces(all) && ChangesAsItShould(type, VolumeGained(body)) && undo.Keep();
  };
  if (remove(faces)) return 1;
  if (type == FRHoleVolumeType::Protrusion) return RemoveBlock(body, faces, remove);
  const AFREntList<FRFACE> inside = InsideOf(faces);
  return inside.Count() > 0 && remove(AFREntList<FRFACE>(faces).AddUniqueList(inside));
}

/// A boss may also wait for another one that stands beside it, and is tried again each time.
bool FRHoleSuppressor::WouldBeRefusedAgain(const FRHoleChain& chain) const {
  const auto refused = m_refusedHoles.find(&chain);
  return refused != m_refusedHoles.end() && std::all_of(refused->second.begin(), refused->second.end(),
                                                        [](const MOD_COEDGE& border) { return border.is_live(); });
}

int FRHoleSuppressor::SuppressChain(FRHoleChain* chain) {
  if (!chain) return 0;
  if (chain->GetSuppressedFlag()) return 1;
  if (chain->GetSuppressFlag() == 0 || WaitsForChild(*chain) || WouldBeRefusedAgain(*chain)) return 0;
  AFREntList<FRFACE> faces;
  chain->GetFeatureFaces(faces, 1);
  if (faces.Count() == 0) return 0;
  faces = FacesLeft(faces);
  const bool isGone = faces.Count() == 0 || Remove(faces, chain->GetVolumeType()) ||
                      (HasEndOfAnother(*chain) && FillHole(*chain, MOD_FACE(faces[0]).body()));
  if (!isGone) {
    if (chain->GetVolumeType() == FRHoleVolumeType::Depression) m_refusedHoles[chain] = BordersInRoom(faces);
    return 0;
  }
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

#include "ribs/rib_suppressor.h"

#include "fr/suppression.h"
#include "fr/topology.h"
#include "ribs/rib_profile.h"
#include "ribs/rib_recognizer.h"

namespace {

using Faces = AFREntList<FRFACE>;

/// Patches in the corners where blends meet: they touch several, and run smoothly into all around them.
Faces CornersBetween(const Faces& blends, const Faces& known) {
  Faces corners;
  for (const MOD_FACE blend : blends) {
    MODENT_LIST around;
    blend.get_adjacent_faces(around);
    for (const MOD_FACE face : around) {
      if (blends.Contains(face) || known.Contains(face) || corners.Contains(face)) continue;
      const std::vector<MOD_COEDGE> boundary = OuterCoedges(face);
      const auto leads_to_blend = [&](const MOD_COEDGE& c) { return blends.Contains(c.partner().owner_face()); };
      const bool is_smooth = std::all_of(boundary.begin(), boundary.end(),
                                         [](const MOD_COEDGE& c) { return FREdgeUtil::IsSmooth(c.edge()); });
      if (is_smooth && std::count_if(boundary.begin(), boundary.end(), leads_to_blend) > 1) corners.Append(face);
    }
  }
  return corners;
}

/// The blends that lead from these faces of the rib to others of it, or to what it stands on.
Faces BlendsOf(const FRRibFeature& rib, const Faces& own) {
  Faces blends, known = rib.GetRibSupportFaces();
  known.AddUniqueList(rib.GetRibEndFaces()).AddUniqueList(rib.GetRibShellFaces());
  for (const MOD_FACE face : own) {
    for (const MOD_COEDGE& coedge : OuterCoedges(face)) {
      const MOD_FACE across = coedge.partner().owner_face();
      if (!known.Contains(across) && known.Contains(FRCoedgeUtil::GetPartnerIgnoringFillets(coedge, 1, 1).owner_face()))
        blends.AddUnique(across);
    }
  }
  return blends.AddList(CornersBetween(blends, known));
}

/// What belongs to the rib alone.
Faces FacesToRemove(const FRRibFeature& rib) {
  Faces faces, shared;
  for (const MOD_COEDGE coedge : rib.GetRibEndCoedges()) faces.AddUnique(coedge.owner_face());
  for (const MOD_COEDGE coedge : rib.GetRibShellCoedges()) faces.AddUnique(coedge.owner_face());
  for (const MOD_COEDGE coedge : rib.GetRibSharedCoedges()) shared.AddUnique(coedge.owner_face());
  faces.RemoveList(shared);
  return faces.AddUniqueList(BlendsOf(rib, faces));
}

Faces FacesAtFoot(const FRRibFeature& rib) {
  const Faces supports = rib.GetRibSupportFaces();
  Faces faces;
  for (const MOD_COEDGE coedge : rib.GetRibSupportCoedges()) {
    const MOD_FACE across = coedge.partner().owner_face();
    faces.AddUnique(supports.Contains(across) ? across
                                              : FRCoedgeUtil::GetPartnerIgnoringFillets(coedge, 1, 1).owner_face());
  }
  return faces;
}

/// Whether the faces hang together and leave several holes, each of which closes by itself.
bool IsMultiLoopRegion(const Faces& faces) {
  AFRList<FRRegion*> regions;
  CreateRegions(faces, regions);
  const bool is_multi_loop =
      regions.Count() == 1 && regions[0]->GetOuterLoops().Count() + regions[0]->GetInnerLoops().Count() > 1;
  DeleteRegions(regions);
  return is_multi_loop;
}

}  // namespace

void RibSuppressor::SuppressRibList() {
  bool any_went = true;
  while (any_went) {
    any_went = false;
    for (FRRibFeature* rib : ribs_) {
      any_went |= SuppressRib(rib);
      if (!afr_notify_application(FRMsg::RFR_POST_FACE_PROCESSED, rib)) return;
    }
  }
}

bool RibSuppressor::MayGo(const FRRibFeature& rib) const {
  if (rib.IsSuppressed() || rib.UnEqualDraft()) return false;
  if (rib.GetSuppressFlag() >= 0) return rib.GetSuppressFlag() > 0;
  return rib.GetRibOtherFaces().Count() == 0 &&
         (rib.GetRibSharedFaces().Count() == 0 || controls_.GetAllowSharedFacesFlag()) &&
         (rib.GetRibSupportFaces1().Count() >= 2 || controls_.GetAllowSingleSupportFlag());
}

bool RibSuppressor::SuppressRib(FRRibFeature* rib) {
  if (!rib || !MayGo(*rib)) return false;
  const Faces foot = FacesAtFoot(*rib);
  FRVolumeFeature feature(FacesToRemove(*rib), foot, FRVolumeType::protrusion);
  const RibSides sides(*rib);

  FRDeleteFacesControls controls;
  controls.LoopIndependentHealingFlag =
      controls_.GetForcedSuppressFlag() == 1 || IsMultiLoopRegion(feature.GetFeatureFaces());
  FRSuppressor suppressor;
  MOD_BODY solid;
  const int went = suppressor.CreateSolidFromFaces(body_, &feature, solid, 1)
                       ? suppressor.DeleteFaces(body_, &feature, controls)
                       : suppressor.DeleteFacesAndCreateSolid(body_, &feature, controls, solid);
  if (!went) {
    solid.delete_body();
    return false;
  }
  rib->SetSuppressed(1);
  rib->SetFeatureSolid(solid);
  BuildRibProfile(*rib, sides, body_, foot);
  return true;
}

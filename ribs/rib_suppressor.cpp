#include "ribs/rib_suppressor.h"

#include "fr/suppression.h"
#include "fr/topology.h"
#include "modeler/bodies/volume_gain.h"
#include "ribs/rib_profile.h"
#include "ribs/rib_recognizer.h"
#include "suppression/block_faces.h"
#include "suppression/undo_mark.h"
#include "topology/coedges.h"

namespace {

using Faces = AFREntList<FRFACE>;

/// Patches in the corners where blends meet: they touch several, and run smoothly into all around them.
Faces CornersBetween(const Faces& blends, const Faces& known) {
  Faces corners;
  for (const MOD_FACE blend : blends) {
    for (const MOD_FACE face : FacesAround(blend)) {
      if (blends.Contains(face) || known.Contains(face) || corners.Contains(face)) continue;
      const std::vector<MOD_COEDGE> boundary = OuterCoedges(face);
      const auto leadsToBlend = [&](const MOD_COEDGE& c) { return blends.Contains(c.partner().owner_face()); };
      const bool isSmooth = std::all_of(boundary.begin(), boundary.end(),
                                        [](const MOD_COEDGE& c) { return FREdgeUtil::IsSmooth(c.edge()); });
      if (isSmooth && std::count_if(boundary.begin(), boundary.end(), leadsToBlend) > 1) corners.Append(face);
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

/// The walls of holes through the rib.
Faces FacesThrough(const FRRibFeature& rib) {
  Faces walls;
  for (const MOD_FACE side : rib.GetRibEndFaces()) {
    MODENT_LIST all, acrossInner;
    side.get_adjacent_faces(all, nullptr, &acrossInner);
    for (const MOD_FACE wall : acrossInner) walls.AddUnique(wall);
  }
  return walls;
}

/// What belongs to the rib alone.
Faces FacesToRemove(const FRRibFeature& rib) {
  Faces faces, shared;
  for (const MOD_COEDGE coedge : rib.GetRibEndCoedges()) faces.AddUnique(coedge.owner_face());
  for (const MOD_COEDGE coedge : rib.GetRibShellCoedges()) faces.AddUnique(coedge.owner_face());
  for (const MOD_COEDGE coedge : rib.GetRibSharedCoedges()) shared.AddUnique(coedge.owner_face());
  faces.RemoveList(shared);
  return faces.AddUniqueList(FacesThrough(rib)).AddUniqueList(BlendsOf(rib, faces));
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
  const bool isMultiLoop =
      regions.Count() == 1 && regions[0]->GetOuterLoops().Count() + regions[0]->GetInnerLoops().Count() > 1;
  DeleteRegions(regions);
  return isMultiLoop;
}

/// The sides of a groove look at each other.
bool IsGroove(const FRRibFeature& rib) {
  const MOD_FACE side = rib.GetRibEndFaces1()[0], other = rib.GetRibEndFaces2()[0];
  const FRPosition p = side.get_point_on_face();
  return (other.get_closest_point(p) - p) % side.normal(p) > 0;
}

bool LieOnOneAnother(const FRRibFeature& a, const FRRibFeature& b) {
  double point[2][3], normal[2][3];
  a.GetRibParam()->GetRibMidPlane(point[0], normal[0]);
  b.GetRibParam()->GetRibMidPlane(point[1], normal[1]);
  return parallel(FRVector(normal[0]), FRVector(normal[1])) &&
         FRPosition(point[1]).is_on_plane(normalise(FRVector(normal[0])), FRPosition(point[0]), FR_KERN_RESABS);
}

/// A rib that others crossed is a longer one when they are gone, with other faces. Null when it can't be told.
std::unique_ptr<FRRibFeature> FindAgain(const FRRibFeature& rib) {
  Faces sides;
  for (const FRFACE& side : rib.GetRibEndFaces())
    if (MOD_FACE(side).is_live()) sides.Append(side);
  FRRibControls controls;
  controls.SetMaxAllowedRibThickness(rib.GetRibParam()->GetRibThickness() + FR_KERN_RESABS);
  controls.SetAllowFillets(1);
  controls.SetConsiderEndFacesWithInternalLoops(1);
  RibRecognizer recognizer(controls);
  recognizer.RecognizeRibsOnSelection(sides);
  std::unique_ptr<FRRibFeature> found;
  for (FRRibFeature* candidate : recognizer.Ribs()) {
    std::unique_ptr<FRRibFeature> owned(candidate);
    if (!found && LieOnOneAnother(rib, *candidate)) found = std::move(owned);
  }
  return found;
}

}  // namespace

void RibSuppressor::SuppressRibList() {
  bool isFirst = true;
  for (bool anyWent = true; anyWent; isFirst = false) {
    anyWent = false;
    for (FRRibFeature* rib : m_ribs) {
      anyWent |= SuppressRib(rib, isFirst);
      if (!afr_notify_application(FRMsg::RFR_POST_FACE_PROCESSED, rib)) return;
    }
  }
}

bool RibSuppressor::MayGo(const FRRibFeature& rib) const {
  const bool isFilled = rib.GetRibParam();
  if (!isFilled || rib.IsSuppressed() || rib.UnEqualDraft()) return false;
  if (rib.GetSuppressFlag() >= 0) return rib.GetSuppressFlag() > 0;
  return rib.GetRibOtherFaces().Count() == 0 &&
         (rib.GetRibSharedFaces().Count() == 0 || m_controls.GetAllowSharedFacesFlag()) &&
         (rib.GetRibSupportFaces1().Count() >= 2 || m_controls.GetAllowSingleSupportFlag());
}

bool RibSuppressor::SuppressRib(FRRibFeature* rib, bool isAsFound) {
  if (!rib || !MayGo(*rib)) return false;
  const std::unique_ptr<FRRibFeature> again = isAsFound ? nullptr : FindAgain(*rib);
  if (again) again->SetSuppressFlag(rib->GetSuppressFlag());
  return Remove(*rib, again && MayGo(*again) ? *again : *rib);
}

/// `now` has the faces that the rib has on the body as it is. When the faces around it meet beyond it, the part has
/// grown, and the rib isn't gone.
bool RibSuppressor::Remove(FRRibFeature& rib, const FRRibFeature& now) {
  const Faces faces = FacesToRemove(now), foot = FacesAtFoot(now);
  if (faces.Count() == 0) return false;
  const RibSides sides(now);
  MOD_BODY solid;
  const bool mayGrow = IsGroove(now);
  const auto remove = [&](const Faces& all) {
    FRUndoMark undo(m_body);
    if (!RemoveFaces(all, foot, solid)) return false;
    const double gained = VolumeGained(m_body);
    return (mayGrow ? gained > 0 : gained <= 0) && undo.Keep();
  };
  if (!remove(faces) && !RemoveBlock(m_body, faces, remove)) {
    solid.delete_body();
    return false;
  }
  rib.SetSuppressed(1);
  rib.SetFeatureSolid(solid);
  BuildRibProfile(rib, sides, m_body, foot);
  return true;
}

bool RibSuppressor::RemoveFaces(const Faces& faces, const Faces& foot, MOD_BODY& solid) {
  FRVolumeFeature feature(faces, foot, FRVolumeType::neither);  // a groove may count as a rib, too
  solid.delete_body();
  solid = MOD_BODY();
  FRDeleteFacesControls controls;
  controls.LoopIndependentHealingFlag = m_controls.GetForcedSuppressFlag() == 1 || IsMultiLoopRegion(faces);
  FRSuppressor suppressor;
  return suppressor.CreateSolidFromFaces(m_body, &feature, solid, 1)
             ? suppressor.DeleteFaces(m_body, &feature, controls)
             : suppressor.DeleteFacesAndCreateSolid(m_body, &feature, controls, solid);
}

/*
 * Turns faces into hole features, one wall at a time. Each round takes the first face left,
 * gathers its wall and ends into a fresh candidate record, and judges that record against the
 * controls. The judging also fills the record in: axis and volume type come first, then the
 * ordered ends and the faces beyond them, then the end types, and later steps read what earlier
 * ones wrote. A candidate that passes becomes a feature, and pieces of divided holes are combined
 * once the loop is over.
 */
#include "holes/recognizer/recognizer.h"

#include <cmath>

#include "foundation/entity_lists.h"
#include "holes/recognizer/ends.h"
#include "holes/recognizer/interactions.h"
#include "holes/recognizer/spherical_walls.h"
#include "holes/recognizer/volume_type.h"
#include "holes/recognizer/wall_faces.h"
#include "holes/recognizer/wall_geometry.h"
#include "holes/recognizer/wrap_angle.h"

FRHoleRecognizer::FRHoleRecognizer(const FRHoleRecognizerControls& controls) : m_controls(controls) {
  double setup[3];
  controls.GetSetup(setup);
  m_setup = FRUnitVector(setup);
}

int FRHoleRecognizer::RecognizeBody(const FRBODY& body, AFRList<FRHoleFeature*>& features) {
  const int result = RecognizeFaces(FacesOf(body), features);
  RemoveFRHoleAttribsOnBody(body);
  return result;
}

// A face leaves the list when it is looked at, and so do the others of its wall.
int FRHoleRecognizer::RecognizeFaces(AFREntList<FRFACE> faces, AFRList<FRHoleFeature*>& features) {
  int count = faces.Count();
  if (!afr_notify_application(FRMsg::FRHOLE_CHAINS_TO_PROCESS, &count)) return 0;
  while (faces.Count() != 0) {
    const MOD_FACE face(faces[0]);
    // A refusal from the host, here or after a feature, only ends the loop: the features found so
    // far stay, pieces may still be combined and the result is 1.
    if (!afr_notify_application(FRMsg::FRHOLE_FACE_PROCESSED, face.data())) break;
    // Removed before anything is built, so a face that yields no candidate does not come up again
    // and the loop is sure to end.
    faces.RemoveAt(0);
    FRHoleRecogInfo info;
    if (!BuildCandidate(face, faces, info) || !Accept(info)) continue;
    features.Append(CreateHoleFeature(info));
    if (!afr_notify_application(FRMsg::FRHOLE_POST_FEATURE_RECOG, features[features.Count() - 1])) break;
  }
  if (m_controls.GetCombineDisconnectedHolesFlag()) CombineDisconnectedHoles(features);
  return 1;
}

bool FRHoleRecognizer::BuildCandidate(const MOD_FACE& face, AFREntList<FRFACE>& remaining,
                                      FRHoleRecogInfo& info) const {
  info.FeatureType = GetFaceHoleType(face);
  if (info.FeatureType == FRHoleFeatureType::None) return false;
  if (info.FeatureType == FRHoleFeatureType::Revolution && !m_controls.GetRecognizeRevolvesFlag()) return false;
  if (IsSpherical(info.FeatureType))
    return m_controls.GetRecognizeSphericalHolesFlag() && BuildSphericalCandidate(face, m_controls, remaining, info);
  // A full cylinder between two circles has two external loops and closes by itself. Half a
  // cylinder has one, so it needs other faces to close it or is taken as a partial wall. With any
  // other count there is no candidate.
  const int loops = face.num_external_loops();
  if (loops == 2) return BuildClosedWall(face, remaining, info);
  return loops == 1 && BuildSplitWall(face, remaining, info);
}

bool FRHoleRecognizer::IsClosedRim(const FRBoundary& boundary, FRHoleRecogInfo& info) const {
  // A boundary that covers only half a turn fails; one that misses the full turn by less than the
  // angle tolerance passes.
  return std::abs(ComputeWrapAngle(boundary, info) - kFullTurn) < m_controls.GetAngleTolerance();
}

namespace {

AFREntList<FRCOEDGE> CoedgesOf(const MOD_LOOP& loop) {
  MODENT_LIST coedges;
  loop.all_coedges(coedges);
  return CoedgesOf(coedges);
}

}  // namespace

/// A wall that goes all the way round by itself.
bool FRHoleRecognizer::BuildClosedWall(const MOD_FACE& face, AFREntList<FRFACE>& remaining,
                                       FRHoleRecogInfo& info) const {
  info.ShellFaces.Append(face);
  if (m_controls.GetPropagateVertexFlag()) {
    CollectSameSurfaceFaces(face, info.ShellFaces);
    // Done ahead of the tests below, so these faces are not tried again even when the wall is
    // refused.
    remaining.RemoveList(info.ShellFaces);
  }
  MOD_LOOP end1, end2;
  FindWallEndLoops(info.ShellFaces, end1, end2);
  const FRRegion region(info.ShellFaces);
  if (!m_controls.GetNonManifoldRecognitionFlag() && region.IsNonManifold()) return false;
  // Two loops on a torus need not go round its axis, so at least one boundary has to prove that it
  // does.
  if (IsToroidal(info.FeatureType)) {
    bool closed = false;
    for (const FRBoundary* boundary : region.GetOuterLoops()) closed = closed || IsClosedRim(*boundary, info);
    if (!closed) return false;
  }
  info.EndCoedges1 = CoedgesOf(end1);
  info.EndCoedges2 = CoedgesOf(end2);
  info.WrapAngle = kFullTurn;
  return true;
}

namespace {

bool RunsToApex(const MOD_FACE& face, FRHoleFeatureType type) {
  // Lets a conical wall with a single closed rim end in a point: each external loop has to yield
  // an apex position.
  if (!IsConical(type)) return true;
  FRPosition apex;
  for (MOD_LOOP loop = face.loop(); loop.data() && loop.external(); loop = loop.next())
    if (!loop.GetConeApexPos(apex)) return false;
  return true;
}

}  // namespace

/// A wall made of pieces, or one that goes round only part of the way.
bool FRHoleRecognizer::BuildSplitWall(const MOD_FACE& face, AFREntList<FRFACE>& remaining,
                                      FRHoleRecogInfo& info) const {
  info.ShellFaces.Append(face);
  if (m_controls.GetSplitHoleFlag() == 1) CollectSplitHoleFaces(face, info.ShellFaces);
  const FRRegion region(info.ShellFaces);
  if (!m_controls.GetNonManifoldRecognitionFlag() && region.IsNonManifold()) return false;
  // These point to boundaries of the local region, so they are of use only while it lives.
  std::vector<const FRBoundary*> rims;
  for (const FRBoundary* boundary : region.GetOuterLoops())
    if (IsClosedRim(*boundary, info)) rims.push_back(boundary);
  remaining.RemoveList(info.ShellFaces);
  if (IsToroidal(info.FeatureType) && region.GetOuterLoops().Count() == 2 && rims.empty()) return false;

  if (rims.size() >= 3) {
    SelectFarthestEndBoundaries(rims, info);
    return true;
  }
  if (rims.size() == 2 || (rims.size() == 1 && RunsToApex(face, info.FeatureType))) {
    EndAtRims(rims, info);
    return true;
  }
  // Reached when no rim goes all the way round, or when a conical wall has one such rim but does
  // not run to an apex. The wall is then treated as partial.
  SelectHoleBoundary(region.GetOuterLoops(), info);
  if (!info.HoleBoundary || !FindPartialEnds(m_controls.GetRecognizeMixedTypeHoleFlag() != 0, info)) return false;
  info.Partial = true;
  info.WrapAngle = ComputeWrapAngle(*info.HoleBoundary, info);
  return true;
}

bool FRHoleRecognizer::IsWantedVolume(const FRHoleRecogInfo& info) const {
  switch (info.VolumeType) {
    case FRHoleVolumeType::Depression:
      return true;
    case FRHoleVolumeType::Protrusion:
      return info.Partial ? m_controls.GetRecognizePartialBossesFlag() : m_controls.GetRecognizeBossFlag();
    case FRHoleVolumeType::Mixed:
      return m_controls.GetRecognizeMixedTypeHoleFlag();
    default:
      return false;
  }
}

void FRHoleRecognizer::LookAcrossEnds(FRHoleRecogInfo& info) const {
  // Relies on the axis that ComputeVolumeType has set. The ends are put in order first because the
  // lists of end faces are numbered like them.
  OrderEnds(info);
  FindEndFaces(m_controls.GetAngleTolerance(), info);
  FindVirtualEndFaces(info);
}

/// What stands in a ring groove reaches up to the groove's wall, but not to the bevel at its rim.
bool FRHoleRecognizer::IsBevelAroundProtrusion(const FRHoleRecogInfo& info) const {
  if (!IsConical(info.FeatureType) || std::abs(info.DraftOrMinorRadius) < FR_RESABS) return false;
  for (const MOD_FACE next : Union(info.SupportEndFaces1, info.SupportEndFaces2)) {
    FRHoleRecogInfo wall;
    // A list of its own, so that trying out a neighbour takes no face away from the search in
    // progress.
    AFREntList<FRFACE> others;
    if (!IsConical(GetFaceHoleType(next)) || !BuildCandidate(next, others, wall)) continue;
    ComputeVolumeType(wall);
    if (wall.VolumeType != FRHoleVolumeType::Depression) continue;
    LookAcrossEnds(wall);
    if (HasInteractingProtrusion(wall)) return true;
  }
  return false;
}

bool FRHoleRecognizer::Accept(FRHoleRecogInfo& info) const {
  // Has to come first, since it also sets the axis that the setup direction is compared with.
  ComputeVolumeType(info);
  if (m_setup.len() != 0 && m_controls.GetRejectOtherDirnsFlag() && !parallel(info.Axis, m_setup)) return false;
  if (!IsWantedVolume(info)) return false;
  LookAcrossEnds(info);
  if (info.VolumeType == FRHoleVolumeType::Depression) {
    if (!CheckPartialRim(info)) return false;
    // The second test reads the support faces, which LookAcrossEnds has to have gathered, and it
    // builds further walls only when the first test finds nothing.
    info.InteractingProtrusion = HasInteractingProtrusion(info) || IsBevelAroundProtrusion(info);
    if (info.InteractingProtrusion && !m_controls.GetHolesWithProtrusionsFlag()) return false;
    if (info.HasInteractions && !m_controls.GetRecognizePartialHolesWithInteractionsFlag()) return false;
  }
  ComputeEndTypes(info);
  CompleteCandidateEnds(info);
  return IsDiameterWithinLimit(info, m_controls.GetUpperLimitDiameter());
}

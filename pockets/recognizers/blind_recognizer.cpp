/*
 * Tries flat faces as floors: the ranked candidates first, then edge rings if the options ask for
 * them, and last the faces without concave edges. Each face is widened to its whole floor, whose
 * islands come before its outer boundary. A loop that is tried goes through one chain of steps,
 * which fills a record and ends in a refusal or a feature. Attributes on the faces tell later
 * tries what is taken, while refused floors and the feet of found islands are remembered from face
 * to face, so the order affects the result.
 */
#include "pockets/recognizers/blind_recognizer.h"

#include "fr/topology.h"
#include "pockets/model/attributes.h"
#include "pockets/recognizers/blind_steps.h"
#include "pockets/recognizers/edge_rings.h"

namespace {

bool FacesPreferredDirection(const MOD_FACE& face, const McPocketUtil::DirectionMap& directions) {
  // Directions are compared with the reversed normal: a floor with normal (0, 0, 1) matches the
  // entry (0, 0, -1).
  const FRUnitVector direction = -face.planar_normal();
  return std::any_of(directions.begin(), directions.end(), [&](const auto& entry) { return entry.value == direction; });
}

}  // namespace

int McPocketBlindRecognizer::Recognize(const Faces& faces, Features& features) {
  m_directions = m_util.BuildDirectionMap();
  Faces planar, nonConcave;
  CollectPlanarFacesByDirections(faces, planar);
  CandidateFaces candidates;
  AnalyzeCandidateFaces(m_util, m_directions, planar, candidates, nonConcave);

  RecognizeFaces(candidates, features);
  if (m_util.Options.GetEdgeRecognitionFlag() == 1) RecognizeFromEdges(m_util, faces, features);
  RecognizeNonConcaveFaces(nonConcave, features);
  return 1;
}

void McPocketBlindRecognizer::CollectPlanarFacesByDirections(const Faces& faces, Faces& planar) const {
  const bool onlyPreferred = m_util.Options.GetIgnoreOtherClueDirectionsFlag();
  for (const MOD_FACE face : faces) {
    if (!face.is_planar() || QueryMcPocketFeatureFaceAttrib(face)) continue;
    if (!onlyPreferred || FacesPreferredDirection(face, m_directions)) planar.AddUnique(face);
  }
}

void McPocketBlindRecognizer::RecognizeFaces(CandidateFaces& candidates, Features& features) {
  SortCandidateFaces(candidates);
  for (const McPocketCandidateFace& candidate : candidates) {
    // Asked again although the collecting step did so, since the pocket of a better candidate may
    // have taken this face in the meantime.
    if (QueryMcPocketFeatureFaceAttrib(candidate.FloorFace)) continue;
    if (!RecognizeFace(candidate.FloorFace, features, candidate.Extrusion, McPocketFloorLoops::OuterAndIslands))
      continue;
    if (!afr_notify_application(FRMsg::FRMCPOCKET_POST_FEATURE_RECOG, features[0])) return;
  }
}

/// The outer boundary of faces that no pocket has, and that carry one or have an inner loop: what
/// stands around them may still be a shallow pocket.
void McPocketBlindRecognizer::RecognizeNonConcaveFaces(const Faces& faces, Features& features) {
  Features found;
  for (const MOD_FACE face : faces) {
    if (QueryMcPocketFeatureFaceAttrib(face)) continue;
    const bool isUsed = QueryMcPocketSupportFaceAttrib(face) || face.num_internal_loops() > 0;
    if (isUsed || m_util.Options.GetAllowMillTurnFlatFlag())
      RecognizeFace(face, found, true, McPocketFloorLoops::Outer);
  }
  features.AddUniqueList(found);
}

int McPocketBlindRecognizer::RecognizeFace(const MOD_FACE& face, Features& features, bool isExtrusion,
                                           McPocketFloorLoops loops) {
  MOD_FACE processed = face;
  if (!afr_notify_application(FRMsg::FRMCPOCKET_FACE_PROCESSED, &processed)) return 0;
  const int before = features.Count();
  // Reset for each face. Once a loop sets it, the remaining islands yield nothing and the outer
  // boundary is skipped, but pockets already found on this face stay.
  m_stopped = 0;
  const PocketFloor floor = FloorAround(face);

  int earlierFeature = 0;
  if (loops == McPocketFloorLoops::OuterAndIslands) {
    for (const MODENT_LIST& loop : floor.islands) {
      // Loops are remembered whole, so one coedge is enough to recognise them. When a refused
      // floor is tried again, a known island gives no second feature but still counts as an
      // earlier one for the outer boundary.
      if (!m_islandFeet.find(loop[0])) {
        FRMcPocketFeature* feature = nullptr;
        if (!RecognizeIsland(floor, loop, feature)) continue;
        features.AddUnique(feature);
        m_islandFeet.push(loop);
      }
      earlierFeature = 1;
    }
  }
  if (floor.boundary.num_ents() > 0 && !m_stopped) {
    FRMcPocketFeature* feature = nullptr;
    if (RecognizeFromFloor(floor, earlierFeature, feature)) {
      // Only cleared here, never set: with a true argument the feature keeps the flag it was made
      // with. Pockets around islands are left alone.
      if (!isExtrusion) feature->SetExtrusionFlag(0);
      features.AddUnique(feature);
      RecognizeFromSupportFaces(feature, features);
    }
  }
  return features.Count() > before;
}

int McPocketBlindRecognizer::RecognizeFromEndFace(FRMcPocketFeature* feature) {
  if (!feature || feature->GetCreatedEndFaces().Count() == 0) return 0;
  return RecognizeFromFloor(FloorAround(feature->GetCreatedEndFaces()[0]), 0, feature);
}

int McPocketBlindRecognizer::RecognizeFromFloor(const PocketFloor& floor, int earlierFeature,
                                                FRMcPocketFeature*& feature) {
  McPocketFeatureData record;
  record.Type = FRMcFeatureType::Floor;
  return RecognizeCandidate(record, floor, floor.boundary, earlierFeature, feature);
}

int McPocketBlindRecognizer::RecognizeIsland(const PocketFloor& floor, const MODENT_LIST& loop,
                                             FRMcPocketFeature*& feature) {
  McPocketFeatureData record;
  record.Type = FRMcFeatureType::Island;
  return CheckGenericProtrusion(m_util, record, loop) && RecognizeCandidate(record, floor, loop, 0, feature);
}

int McPocketBlindRecognizer::RecognizeCandidate(McPocketFeatureData& record, const PocketFloor& floor,
                                                const MODENT_LIST& loop, int earlierFeature,
                                                FRMcPocketFeature*& feature) {
  const bool isFloor = record.Type == FRMcFeatureType::Floor;
  record.CreatedEndFaces = floor.faces;
  ClassifyWallFaces(m_util, record, loop);
  // A boundary without rising walls can still matter when an island on the same floor gave a
  // pocket. The walls are counted before the blends among them are taken out.
  if (isFloor && earlierFeature && record.CreatedShellFaces.Count() == 0) record.OpenSlotWithIslandFlag = 1;
  RemoveFilletWalls(m_util, record);
  CompleteOrderedShellFaces(m_util, record, loop);
  CollectShellEdges(record);
  if (isFloor) FindVirtualWalls(m_util, record);
  m_util.CollectPocketFillets(&record, loop);
  m_util.OrientTwoWallShell(&record, loop);
  FindTopBoundary(record);
  FindSupportFaces(m_util, record, loop);
  // Without faces around the opening, the walls may go on above their first top edge. If upper
  // walls are added, the top has moved, so the boundary and the support faces found before are
  // worked out afresh.
  if (isFloor && record.SharedEndFaces2.Count() == 0 && AddUpperWalls(m_util, record, loop)) {
    FindTopBoundary(record);
    FindSupportFaces(m_util, record, loop);
  }
  FindSupportFacesFromVirtualWalls(m_util, record, loop);

  if (IsCandidateRejected(m_util, record)) {
    // All pieces are kept, so that a later pocket resting on any one of them can bring the floor
    // back.
    m_deferred.AddUniqueList(floor.faces);
    return 0;
  }
  if (!m_util.Options.GetNonManifoldFeatureRecognitionFlag() && m_util.HasNonManifoldFaces(record, m_manifold))
    m_stopped = 1;
  return m_stopped ? 0 : m_util.CreatePocketFeature(record, feature);
}

void McPocketBlindRecognizer::RecognizeFromSupportFaces(FRMcPocketFeature* feature, Features& features) {
  const Faces supports = feature->GetSharedEndFaces2();
  for (const MOD_FACE face : supports) {
    // A retried floor that gives a pocket has its own support faces examined in turn, so a stepped
    // pocket can be followed from ledge to ledge.
    if (m_deferred.Contains(face) && !QueryMcPocketFeatureFaceAttrib(face))
      RecognizeFace(face, features, true, McPocketFloorLoops::OuterAndIslands);
  }
}

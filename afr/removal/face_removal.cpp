/*
 * Tries a quick deletion of a feature's created faces on the body itself and measures it against
 * the volume of the tool. A TrialEdit spans the attempt; an accepted one is taken back and handed
 * to the caller, otherwise the result is null.
 */
#include <cmath>

#include "afr/features/widening_holes.h"
#include "afr/model/round_mouth.h"
#include "afr/removal/removal.h"
#include "modeler/healing/changes/removal_volume.h"
#include "modeler/healing/requests/quick_removal.h"

MODENT_LIST PartFaces(const FaceList& faces) {
  MODENT_LIST partFaces;
  for (const AFR_FACE* face : faces) partFaces.push(face->get_part_face());
  return partFaces;
}

namespace {

/// A hole drilled into the floor of a pocket stays when the pocket is filled, and keeps its room there. One that widens
/// would take ever more.
bool HasPassage(const FEATURE_CANDIDATE& candidate) {
  if (candidate.info.volume == FEA_DEPRESSION && WallsOfWideningHoles(PartFaces(candidate.created)).num_ents() > 0)
    return false;
  for (const AFR_FACE* face : candidate.created)
    for (const AFR_LOOP* loop = face->loop(); loop; loop = loop->next())
      if (IsPassedOver(loop)) return true;
  return false;
}

}  // namespace

std::unique_ptr<TrialEdit> try_to_delete_faces(const FEATURE_CANDIDATE& candidate, MOD_BODY& body,
                                               const MOD_BODY& tool) {
  constexpr double kOfVolume = 1e-3;
  if (candidate.created.empty()) return nullptr;
  const MODENT_LIST faces = PartFaces(candidate.created);
  const bool hasPassage = HasPassage(candidate);
  const int numFaces = body.num_faces();
  double own = 0;
  const RemovalVolume removal(faces);
  auto trial = std::make_unique<TrialEdit>(body);
  if (!tool.volume(own) || !DeleteFacesQuickly(body, faces)) return nullptr;
  // Filling a depression gains volume and removing a protrusion loses it, so a change in the right
  // direction is positive for both.
  const double change = candidate.info.volume == FEA_DEPRESSION ? removal.Gained() : -removal.Gained();
  // With a tool volume of 50, a change of 49.96 is enough by itself, but 45 only if there is a
  // passage.
  const bool isAsLarge = std::abs(change - own) <= kOfVolume * own;
  const bool isPart = change > 0 && change <= own;
  if (!isAsLarge && !(isPart && hasPassage)) return nullptr;
  // Of 20 faces with 3 created, 17 must remain, or a generic hole is turned down.
  const bool takesOthers = numFaces - body.num_faces() != candidate.created.size();
  if (candidate.info.type == FEA_GENERIC_HOLE && takesOthers) return nullptr;
  trial->TakeBack();
  return trial;
}

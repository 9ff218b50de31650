#include "pockets/recognizers/through_recognizer.h"

#include "fr/topology.h"

namespace {

/// Deletes the clues of a run however it ends.
class OwnedClues {
 public:
  OwnedClues() = default;
  ~OwnedClues() {
    for (McThroughPocketClue* clue : list) delete clue;
  }
  OwnedClues(const OwnedClues&) = delete;
  OwnedClues& operator=(const OwnedClues&) = delete;

  McPocketThroughRecognizer::Clues list;
};

/// Orders clues for Sort: those with a top face, small openings and many walls first. The first of
/// two clues that share a wall gets it.
int CompareThroughPocketClues(const McThroughPocketClue* a, const McThroughPocketClue* b) {
  if (a->HasTopFace != b->HasTopFace) return a->HasTopFace - b->HasTopFace;
  if (a->NumTopCoedges != b->NumTopCoedges) return b->NumTopCoedges - a->NumTopCoedges;
  return a->NumWallFaces - b->NumWallFaces;
}

int IsFloor(const MOD_FACE& face) {
  MODENT_LIST concave;
  FRFaceUtil::GetConcaveCoedges(face, &concave, nullptr);
  return concave.num_ents() > 0;
}

/// Both ends of a pocket give a clue. When it opens in the floor of a blind pocket, the other end
/// comes first: then both pockets have one axis, and the blind one supports the other.
McPocketRecognizer::Faces FloorsLast(const McPocketRecognizer::Faces& faces) {
  McPocketRecognizer::Faces ordered, floors;
  for (const FRFACE& face : faces) (IsFloor(face) ? floors : ordered).Append(face);
  return ordered.AddList(floors);
}

}  // namespace

int McPocketThroughRecognizer::Recognize(const Faces& faces, Features& features) {
  OwnedClues clues;
  FindTopCoedgeClues(FloorsLast(faces), clues.list);
  if (!GetOptions().GetNonManifoldFeatureRecognitionFlag()) RemoveNonManifoldClues(clues.list);
  clues.list.Sort(CompareThroughPocketClues);

  for (const McThroughPocketClue* clue : clues.list) {
    FRMcPocketFeature* feature = nullptr;
    if (!CreateThroughFeature(clue, feature)) continue;
    features.AddUnique(feature);
    if (!afr_notify_application(FRMsg::FRMCPOCKET_POST_FEATURE_RECOG, feature)) break;
  }
  return 1;
}

void McPocketThroughRecognizer::RemoveNonManifoldClues(Clues& clues) const {
  const Clues all = clues;
  for (McThroughPocketClue* clue : all) {
    if (!FRNonManifoldUtil::IsNonManifoldEntityPresent(clue->WallFaces)) continue;
    clues.Remove(clue);
    delete clue;
  }
}

/*
 * Answers questions about pockets that run through a body. The two searches first call
 * KeepFilletFaceTags and hold a McPocketBodySense until they return, then hand the work to
 * McPocketThroughRecognizer.
 */
#include "foundation/entity_lists.h"
#include "fr/pockets.h"
#include "pockets/pool/body_sense.h"
#include "pockets/pool/fillet_tags.h"
#include "pockets/recognizers/through_recognizer.h"

FROutcome FRMcPocketFindTopCoEdgesOfPocket(const FRFACE& face, const FRMcPocketRecognitionOptions& options,
                                           AFRList<McThroughPocketClue*>& clues) {
  // Without an inner loop the clues stay as they were and the outcome is 0.
  if (MOD_FACE(face).num_internal_loops() == 0) return FROutcome(0);
  KeepFilletFaceTags(MOD_FACE(face).body(), options);
  const McPocketBodySense sense(options.GetBodySenseFlag());
  AFREntList<FRFACE> faces;
  faces.Append(face);
  McPocketThroughRecognizer(options).FindTopCoedgeClues(faces, clues);
  return FROutcome(1);
}

FROutcome FRMcPocketRecognizeThroughPockets(const FRFACE& face, const AFREntList<FRCOEDGE>& coedges,
                                            FRMcPocketRecognitionOptions& options, FRMcPocketFeature*& feature) {
  KeepFilletFaceTags(MOD_FACE(face).body(), options);
  const McPocketBodySense sense(options.GetBodySenseFlag());
  const McPocketThroughRecognizer recognizer(options);
  // Needs at least one coedge, as the first one gives the loop. The first clue that yields a
  // feature ends the search; if none does, feature keeps the value it came with.
  for (const auto& clue : recognizer.CluesOfOpening(face, MOD_COEDGE(coedges[0]).loop(), EntitiesOf(coedges), false)) {
    FRMcPocketFeature* found = nullptr;
    if (!recognizer.CreateThroughFeature(clue.get(), found)) continue;
    feature = found;
    break;
  }
  return FROutcome(0);
}

FROutcome FRMcPocketDeleteListOfCoedges(AFRList<AFREntList<FRCOEDGE>*>& lists) {
  for (AFREntList<FRCOEDGE>* list : lists)
    if (list) FRDelete(list);
  // The list still holds pointers to what was just deleted.
  lists.Clear();
  return FROutcome(0);
}

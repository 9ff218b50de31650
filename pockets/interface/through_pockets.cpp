#include <memory>

#include "fr/pockets.h"
#include "pockets/interface/modeler_state.h"
#include "pockets/recognizers/through_recognizer.h"

namespace {

/// The walls of an opening that the host names by its coedges, all in one clue; null without walls.
std::unique_ptr<McThroughPocketClue> BuildThroughPocketClue(const FRFACE& face, const AFREntList<FRCOEDGE>& coedges,
                                                            const FRMcPocketRecognitionOptions& options) {
  const McPocketUtil util(options);
  AFREntList<FRFACE> walls, exits;
  for (const MOD_COEDGE coedge : coedges) {
    const McPocketWayDown way = FollowWallDown(util, coedge);
    if (!way.IsOpen) continue;
    walls.AddUnique(way.Wall);
    if (!way.Exit.isNULL()) exits.AddUnique(way.Exit);
  }
  if (walls.Count() == 0) return nullptr;
  return std::make_unique<McThroughPocketClue>(face, MOD_COEDGE(coedges[0]).loop(), walls, exits, nullptr);
}

}  // namespace

FROutcome FRMcPocketFindTopCoEdgesOfPocket(const FRFACE& face, const FRMcPocketRecognitionOptions& options,
                                           AFRList<McThroughPocketClue*>& clues) {
  if (MOD_FACE(face).num_internal_loops() == 0) return FROutcome(0);
  const McPocketFilletMarks marks;
  const McPocketBodySense sense(options);
  AFREntList<FRFACE> faces;
  faces.Append(face);
  McPocketThroughRecognizer(options).FindTopCoedgeClues(faces, clues);
  return FROutcome(1);
}

FROutcome FRMcPocketRecognizeThroughPockets(const FRFACE& face, const AFREntList<FRCOEDGE>& coedges,
                                            FRMcPocketRecognitionOptions& options, FRMcPocketFeature*& feature) {
  const McPocketFilletMarks marks;
  const McPocketBodySense sense(options);
  const std::unique_ptr<McThroughPocketClue> clue = BuildThroughPocketClue(face, coedges, options);
  FRMcPocketFeature* found = nullptr;
  if (McPocketThroughRecognizer(options).CreateThroughFeature(clue.get(), found)) feature = found;
  return FROutcome(0);
}

FROutcome FRMcPocketDeleteListOfCoedges(AFRList<AFREntList<FRCOEDGE>*>& lists) {
  for (AFREntList<FRCOEDGE>* list : lists)
    if (list) FRDelete(list);
  lists.Clear();
  return FROutcome(0);
}

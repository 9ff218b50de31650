#pragma once

#include <memory>
#include <vector>

#include "fr/pockets/through_clue.h"
#include "pockets/recognizers/recognizer.h"

/// Finds pockets that run through the part: from an opening in a top face, down its walls, to the
/// faces on another side.
///
/// A feature tells of the pocket as it is machined from those other faces: they support it, its
/// axis runs from them to the top face, and its bottom lies there.
class McPocketThroughRecognizer : public McPocketRecognizer {
 public:
  using Clues = AFRList<McThroughPocketClue*>;

  explicit McPocketThroughRecognizer(const FRMcPocketRecognitionOptions& options) : McPocketRecognizer(options) {}

  int Recognize(const Faces& faces, Features& features) override;

  /// Adds a new clue for each ring of walls below an inner loop of the faces. They are the caller's.
  void FindTopCoedgeClues(const Faces& faces, Clues& clues) const;
  /// One for each ring of walls below the coedges of an opening. The loop is null for one in several
  /// faces. `strict`: none when a wall ends on a ledge.
  std::vector<std::unique_ptr<McThroughPocketClue>> CluesOfOpening(const MOD_FACE& top, const MOD_LOOP& loop,
                                                                   const MODENT_LIST& opening, bool strict) const;
  /// 1 with a new feature.
  int CreateThroughFeature(const McThroughPocketClue* clue, FRMcPocketFeature*& feature) const;

 private:
  void RemoveNonManifoldClues(Clues& clues) const;
  int IsNewThroughClue(const McThroughPocketClue& clue) const;
  int CollectShellEdges(const McThroughPocketClue& clue, McPocketFeatureData& record) const;
  int ParameterizeThroughFeature(const McThroughPocketClue& clue, McPocketFeatureData& record) const;
};

/// The way from a coedge at the top of an opening down a wall: over a convex edge into the wall,
/// and over its far edge out of it, in both cases across blends.
struct McPocketWayDown {
  MOD_FACE Wall;   // null when the first edge leads into none
  int IsOpen = 0;  // whether the far edge is convex, too
  MOD_FACE Exit;   // beyond the far edge; null at the border of a sheet
  MOD_COEDGE Far;  // of the wall
};
McPocketWayDown FollowWallDown(const McPocketUtil& util, const MOD_COEDGE& top);

/// The openings over a joint of two faces of one surface, each by its coedges in order.
std::vector<AFREntList<FRCOEDGE>> FindSplitOpenings(const AFREntList<FRFACE>& faces);

/// The walls in groups that enclose one pocket each. Walls of a solid are one group. Where more than
/// two faces meet at an edge, several pockets may open in one loop: only closed rings count there.
std::vector<AFREntList<FRFACE>> GroupWallFaces(const AFREntList<FRFACE>& walls);

#pragma once

#include <vector>

#include "pockets/pool/pocket_util.h"

/// A flat face that may be the floor of a pocket, and what speaks for it.
struct McPocketCandidateFace {
  MOD_FACE FloorFace;
  int ConcaveCoedgeCount = 0;  // of the outer loop, seen across blends
  int OtherCoedgeCount = 0;
  int DirectionRank = 0;        // 1 for the direction in which most candidates look
  int DirectionPriority = 100;  // the number of the preferred direction that it looks in
  int InnerLoopConcave = 0;
  int FilletNeighbourOnly = 0;  // blends stand beside it, but none leads to a wall
  int SameTopNormal = 0;        // all walls end at faces that look as the floor does
  int UniformFilletRadius = 1;
  int Extrusion = 0;  // the walls are swept along the floor's normal
};
using CandidateFaces = std::vector<McPocketCandidateFace>;

/// Studies flat faces as floors. Those without a concave edge come back apart; those with a wall
/// that has no free top are no floors.
void AnalyzeCandidateFaces(const McPocketUtil& util, const McPocketUtil::DirectionMap& preferred,
                           const AFREntList<FRFACE>& faces, CandidateFaces& candidates, AFREntList<FRFACE>& nonConcave);

/// The most promising floors first: a face that is taken by one pocket can't belong to another.
void SortCandidateFaces(CandidateFaces& candidates);

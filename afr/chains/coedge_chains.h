#pragma once

#include <vector>

#include "afr/model/candidate.h"

// Features that show in the border of a face rather than on a floor: where the border bends in,
// the walls beyond it turn round the feature.

/// A stretch of a loop between two corners where the walls beyond it turn. Its edges are of one kind;
/// `turn` is the other kind.
struct CoedgeChain {
  AFR_COEDGE* first;
  AFR_COEDGE* last;
  ANGLE_TYPE turn;
};

/// Cuts the outer loops of a face into stretches.
std::vector<CoedgeChain> walk_loop_chains(const AFR_FACE* face);

enum class ChainSlots { through, virtualOnly };
Candidate build_chain_slot_candidate(const CoedgeChain& chain, ChainSlots wanted);
/// Features of any kind that pass through the part; only over convex edges.
Candidate generic_thru_chain_handler(const CoedgeChain& chain);

/// The walls that the open sides meet first: one or two.
struct WallPair {
  AFR_FACE* first = nullptr;
  AFR_FACE* second = nullptr;
};
WallPair pick_two_list_faces(const FaceList& openSides, const FaceList& walls);

/// Whether two open sides stand on their walls within 10 degrees of a right angle to each other.
bool faces_near_perpendicular(const AFR_FACE* a, const AFR_FACE* b, const AFR_FACE* wallA, const AFR_FACE* wallB);

bool AreSlotsAllowed();
bool AreCornerSlotsAllowed();

#include "afr/chains/coedge_chains.h"
#include "afr/chains/face_walker.h"

namespace {

/// One open side or none, two on one surface, or two in a corner of the part.
bool FindType(const FaceList& openSides, const FaceList& walls, FEA_TYPE& type) {
  type = openSides.empty() ? FEA_HOLE : FEA_SLOT;
  if (openSides.size() != 2) return true;
  if (openSides[0]->get_part_face().geometry_is_same(openSides[1]->get_part_face())) return AreSlotsAllowed();
  type = FEA_CORNER_SLOT;
  const WallPair pair = pick_two_list_faces(openSides, walls);
  return AreCornerSlotsAllowed() && faces_near_perpendicular(openSides[0], openSides[1], pair.first, pair.second);
}

bool IsWholeRimOfTwo(const CoedgeChain& chain) {
  return HasTwoRims(chain.first->get_owner()) && chain.first->next() == chain.last && chain.last->next() == chain.first;
}

/// A walk that comes back to a wall as an end has lost its way among several features.
bool HaveOneRoleEach(const FACE_WALKER& walker) {
  for (const AFR_FACE* wall : walker.side)
    if (walker.base.has(wall) || walker.end.has(wall)) return false;
  return true;
}

}  // namespace

Candidate generic_thru_chain_handler(const CoedgeChain& chain) {
  if (chain.turn == AFR_EDGE_CONVEX || IsWholeRimOfTwo(chain)) return nullptr;
  const std::unique_ptr<FACE_WALKER> walker = FACE_WALKER::Make(chain.first, chain.last);
  FEA_TYPE type;
  if (!walker || !walker->Run() || walker->base.empty() || walker->end.empty() || !HaveOneRoleEach(*walker) ||
      !FindType(walker->openSide, walker->side, type))
    return nullptr;
  auto found = std::make_unique<FEATURE_CANDIDATE>(FEATURE_CANDIDATE{
      walker->base, walker->end, walker->side, walker->openSide, {type, FEA_THROUGH, FEA_DEPRESSION}});
  found->mode = type == FEA_HOLE ? BuildMode::twoEnds : BuildMode::openSides;
  return found;
}

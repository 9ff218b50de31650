#include "afr/chains/coedge_chains.h"
#include "afr/chains/face_walker.h"
#include "afr/model/walk.h"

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

/// Whether walls all around run round the outside of the part, and not round a hole.
bool LieOutside(const FaceList& walls, const FaceList& mouth) {
  const FRPosition origin = mouth[0]->get_part_face().get_point_on_face();
  double area = 0;
  for (const AFR_FACE* face : mouth) {
    for (const AFR_LOOP* loop = face->loop(); loop; loop = loop->next()) {
      for (const AFR_COEDGE* coedge : Ring(loop)) {
        if (!walls.has(coedge->get_nonfillet_neighbour())) continue;
        const MOD_COEDGE& side = coedge->get_part_coedge();
        const FRVector start = side.start_pos() - origin, middle = side.mid_pos() - origin,
                       end = side.end_pos() - origin;
        area += (start * middle + middle * end) % side.mid_norm();
      }
    }
  }
  return area > 0;
}

}  // namespace

Candidate generic_thru_chain_handler(const CoedgeChain& chain) {
  if (chain.turn == AFR_EDGE_CONVEX || IsWholeRimOfTwo(chain)) return nullptr;
  const std::unique_ptr<FACE_WALKER> walker = FACE_WALKER::Make(chain.first, chain.last);
  FEA_TYPE type;
  if (!walker || !walker->Run() || walker->base.empty() || walker->end.empty() || !HaveOneRoleEach(*walker) ||
      !FindType(walker->openSide, walker->side, type))
    return nullptr;
  if (type == FEA_HOLE && LieOutside(walker->side, walker->base)) return nullptr;
  auto found = std::make_unique<FEATURE_CANDIDATE>(FEATURE_CANDIDATE{
      walker->base, walker->end, walker->side, walker->openSide, {type, FEA_THROUGH, FEA_DEPRESSION}});
  found->mode = type == FEA_HOLE ? BuildMode::twoEnds : BuildMode::openSides;
  return found;
}

/*
 * Finds the walls of a notch that runs through to one far face, and the blends around them.
 * FindFaceBeyondWalls tests the coedges of the chain and settles pocket.FarFace; CollectWallFaces
 * ends its strips at that face, so it has to run second. Both write into the shared CornerPocket.
 * Walls are gathered before the boundary beside the notch is followed, since a blend there is
 * judged by the walls that it touches.
 */
#include "fr/topology.h"
#include "pockets/pool/blends.h"
#include "pockets/recognizers/corner_steps.h"

namespace {

/// Whether a face runs smoothly into the first of the walls that it touches.
int IsTangentToWalls(const MOD_FACE& face, const AFREntList<FRFACE>& walls) {
  for (const MOD_FACE wall : walls) {
    const MODENT_LIST common = wall.find_common_coedge_list(face);
    if (common.num_ents() == 0) continue;
    // All edges shared with this wall must be smooth at their middle: one sharp edge among several
    // gives 0, and so does a face that touches no wall.
    return std::all_of(common.begin(), common.end(), [](const MOD_COEDGE& coedge) {
      const mil_ed_convexity kind = FREdgeUtil::GetMidConvexity(coedge.edge());
      return kind == mil_ed_convexity::smoothConvex || kind == mil_ed_convexity::smoothConcave;
    });
  }
  return 0;
}

/// Gathers the faces between a coedge of the notch and the far face.
void FollowStrip(const McPocketUtil& util, const MOD_COEDGE& start, CornerPocket& pocket) {
  CflFeature* fillet = nullptr;
  int flag = 0;
  MOD_COEDGE reached = util.GetCoedgeAcrossFillets(start, fillet, flag);
  if (fillet) pocket.EdgeFillets.AddUnique(fillet);
  AFREntList<FRFACE> passed;
  // A strip ends at the far face, or where a face comes round a second time: AddUnique then adds
  // nothing, which keeps a closed band of faces from being walked forever.
  while (!reached.isNULL() && reached.owner_face() != pocket.FarFace && passed.AddUnique(reached.owner_face())) {
    CflFeature* blend = nullptr;
    if (!util.GetFilletFeature(reached.owner_face(), blend)) {
      pocket.Walls.AddUnique(reached.owner_face());
    } else if (blend) {
      pocket.WallFillets.AddUnique(blend);
    }
    MOD_COEDGE opposite;
    util.GetOppositeCoedge(reached, opposite, 0);
    if (opposite.isNULL()) return;
    reached = util.GetCoedgeAcrossFillets(opposite, fillet, flag);
    if (fillet && reached.owner_face() == pocket.FarFace) pocket.EdgeFillets.AddUnique(fillet);
  }
}

/// Goes on along the base's boundary over blends that round the mouth of the pocket, to the face
/// that closes it; null when the boundary turns concave first.
template <class Step>
MOD_FACE FollowBoundary(const McPocketUtil& util, MOD_COEDGE coedge, Step next, CornerPocket& pocket) {
  // The walk stays outside the chain. Coming back into it means that the whole boundary was passed
  // without a closing face, hence the null below.
  for (; !pocket.Chain.Contains(coedge); coedge = next(coedge)) {
    MOD_COEDGE across;
    CflFeature *crossed = nullptr, *blend = nullptr;
    int flag = 0;
    if (!util.IsConvexAcrossFillets(coedge, across, crossed, flag) || across.isNULL()) return {};
    const MOD_FACE face = across.owner_face();
    util.GetFilletFeature(face, blend);
    if (!blend || !IsTangentToWalls(face, pocket.Walls)) return face;
    pocket.WallFillets.AddUnique(blend);
  }
  return {};
}

}  // namespace

int FindFaceBeyondWalls(const McPocketUtil& util, CornerPocket& pocket) {
  for (const MOD_COEDGE coedge : pocket.Chain) {
    MOD_COEDGE entry, far, beyond;
    CflFeature *near = nullptr, *last = nullptr, *other = nullptr;
    int flag = 0;
    if (!util.IsConvexAcrossFillets(coedge, entry, near, flag)) return 0;
    util.GetOppositeCoedge(entry, far, 1);
    const MOD_COEDGE exit = util.GetCoedgeAcrossFillets(far, last, flag);
    if (exit.isNULL() || !util.IsConvexAcrossFillets(exit, beyond, other, flag)) return 0;
    // All strips have to reach the same face: with exits A, A and B, the third coedge ends the
    // search with 0.
    if (!pocket.FarFace.isNULL() && pocket.FarFace != exit.owner_face()) return 0;
    pocket.FarFace = exit.owner_face();

    const MOD_FACE across = coedge.owner_face_partner();
    if (near) pocket.HasNearFillet = 1;
    if (last) pocket.HasFarFillet = 1;
    for (const CflFeature* fillet : {near, last})
      if (fillet && (fillet->GetTopolType() == CflTopolType::Vertex || LeansOn(*fillet, across)))
        pocket.LeansOnBlend = 1;
  }
  return !pocket.FarFace.isNULL();
}

void CollectWallFaces(const McPocketUtil& util, CornerPocket& pocket) {
  for (const FRCOEDGE& coedge : pocket.Chain) FollowStrip(util, coedge, pocket);
  for (const MOD_COEDGE coedge : pocket.Chain) CollectCornerFillets(util, coedge.GetStartVertex(), pocket);
  const MOD_COEDGE first = pocket.Chain[0], last = pocket.Chain[pocket.Chain.Count() - 1];
  // A chain of n coedges has n + 1 corners: with three coedges, the loop above takes three start
  // vertices and this adds the end of the last.
  CollectCornerFillets(util, last.GetEndVertex(), pocket);

  const auto back = [](const MOD_COEDGE& coedge) { return coedge.previous(); };
  const auto on = [](const MOD_COEDGE& coedge) { return coedge.next(); };
  pocket.FaceBefore = FollowBoundary(util, first.previous(), back, pocket);
  pocket.FaceAfter = FollowBoundary(util, last.next(), on, pocket);
}

#include "fr/topology.h"
#include "pockets/pool/pocket_util.h"

namespace {

/// The farthest coedge across the face of this one; null when none faces it.
MOD_COEDGE FarthestFacingCoedge(const MOD_COEDGE& coedge) {
  MODENT_LIST facing;
  FRCoedgeUtil::GetOppositeFacingCoedges(coedge, &facing, 0);
  if (facing.num_ents() <= 1) return facing[0];
  return FRCoedgeUtil::GetFarthestCoedgeIn3D(coedge, facing);
}

int IsCliffBlend(const McPocketUtil& util, const MOD_FACE& face) {
  CflFeature* fillet = nullptr;
  util.GetFilletFeature(face, fillet);
  return fillet && fillet->GetFeatureData() && fillet->GetFeatureData()->IsCliff();
}

/// Whether the edge that was reached only cuts one surface in two.
int SplitsOneSurface(const McPocketUtil& util, const MOD_COEDGE& from, const MOD_COEDGE& reached) {
  const MOD_FACE here = reached.owner_face(), beyond = reached.owner_face_partner();
  if (beyond.isNULL()) return 0;
  switch (FREdgeUtil::GetMidConvexity(reached.edge())) {
    case mil_ed_convexity::smooth:
      return (here.is_planar() && beyond.is_planar()) || here.geometry_is_same(beyond);
    case mil_ed_convexity::smoothConcave:
      return here.geometry_is_same(beyond) && IsCliffBlend(util, here) && IsCliffBlend(util, beyond);
    default:
      return from.owner_face_partner() != beyond && here.geometry_is_same(beyond);
  }
}

}  // namespace

void McPocketUtil::GetOppositeCoedge(const MOD_COEDGE& coedge, MOD_COEDGE& opposite, int check) const {
  AFREntList<FRCOEDGE> passed;  // pieces of one surface may close into a ring
  MOD_COEDGE from = coedge;
  while (!from.isNULL() && passed.AddUnique(from)) {
    const MOD_COEDGE reached = FarthestFacingCoedge(from);
    if (reached.isNULL()) return;
    opposite = reached;
    if (!check || !SplitsOneSurface(*this, from, reached)) return;
    from = reached.partner();
  }
}

#include <algorithm>
#include <optional>

#include "cfl/cache/outer_loop_coedges.h"
#include "cfl/suppression/blend_items.h"

// Three blends of one size meet in a patch that touches their common support in a point only. Where one of
// them stays, the patch can't shrink to a corner: the support grows along that blend, up to an edge which
// takes the patch's place. So the point opens into an edge first, and then the patch goes like a blend
// between the two.

namespace {

/// The patch's sides in loop order: the blend that stays, then the two that go.
struct PatchSides {
  MOD_COEDGE staying, going[2];
};

std::optional<PatchSides> FindSides(const CflFeature& patch, const AFREntList<FRFACE>& featureFaces) {
  MODENT_LIST outline;
  CflGetOuterLoopCoedges(MOD_FACE(patch.GetFeatureData()->GetFace()), outline);
  const auto stays = [&](const MOD_COEDGE& coedge) { return !featureFaces.Contains(coedge.owner_face_partner()); };
  const auto staying = std::find_if(outline.begin(), outline.end(), stays);
  if (outline.num_ents() != 3 || std::count_if(outline.begin(), outline.end(), stays) != 1) return std::nullopt;
  const MOD_COEDGE first(*staying);
  return PatchSides{first, {first.next(), first.previous()}};
}

/// The next coedge that ends at the same vertex.
MOD_COEDGE Turn(const MOD_COEDGE& coedge) {
  return coedge.next().partner();
}

bool HasFourEdges(const MOD_VERTEX& vertex) {
  MODENT_LIST edges;
  return vertex.all_edges(edges) == 4;
}

}  // namespace

bool MakeEdgePatchItems(CflFeature& patch, const AFREntList<FRFACE>& featureFaces, BlendSides& sides,
                        BlendChain& blends) {
  const std::optional<PatchSides> found = FindSides(patch, featureFaces);
  if (!found) return false;
  const auto& [staying, going] = *found;
  const MOD_VERTEX tip = going[0].GetEndVertex();
  const BlendSide* beside[] = {sides.Find(going[0].partner().next()), sides.Find(going[1].partner().next())};
  for (const BlendSide* side : beside)
    if (!side || !side->claimer) return false;
  for (const MOD_VERTEX& corner : {tip, staying.GetStartVertex(), staying.GetEndVertex()})
    if (!HasFourEdges(corner)) return false;

  blends.corners.push_back({tip, going[0], Turn(Turn(going[0]))});
  blends.faces.push_back({&patch, {{staying}, {}}, staying.mid_pos(), beside[0]->claimer->angle});
  // Where the blend that stays runs out, its border with a wall goes on up to the new edge.
  const MOD_EDGE borders[] = {going[0].partner().next().partner().next().edge(),
                              going[1].partner().previous().partner().previous().edge()};
  for (const int i : {0, 1})
    blends.end_runs.push_back({{going[i].edge()}, {borders[i]}, true, beside[i]->claimer, going[i].mid_pos()});
  for (const MOD_COEDGE& coedge : {staying, going[0], going[1]})
    for (const MOD_COEDGE& claimed : {coedge, coedge.partner()})
      if (BlendSide* side = sides.Find(claimed)) side->is_claimed = true;
  return true;
}

/*
 * Sorts the faces of a chain into the pieces that will shrink to edges or vertices. A shared
 * record of blend sides drives this: each item claims the coedges it accounts for, and the chain
 * is ready only when every feature's sides are claimed. Edge blends go first, because corner
 * patches look up which edge blend claimed the spring beside them.
 */
#include "cfl/suppression/blend_items.h"

#include <algorithm>

#include "cfl/cache/outer_loop_coedges.h"
#include "fr/topology.h"

namespace {

std::vector<MOD_COEDGE> OuterCoedges(const CflFeature& feature) {
  MODENT_LIST found;
  CflGetOuterLoopCoedges(MOD_FACE(feature.GetFeatureData()->GetFace()), found);
  std::vector<MOD_COEDGE> coedges;
  for (int i = 0; i < found.num_ents(); ++i) coedges.emplace_back(found[i]);
  return coedges;
}

bool Has(const std::vector<MOD_COEDGE>& coedges, const MOD_COEDGE& coedge) {
  return std::find(coedges.begin(), coedges.end(), coedge) != coedges.end();
}

/// Coedges that follow each other on the blend have to do so on the support as well.
bool MeetsSupportInOrder(const std::vector<MOD_COEDGE>& side) {
  return std::all_of(side.begin(), side.end(), [&](const MOD_COEDGE& coedge) {
    // The partner loop runs the other way, so b after a on the blend means b's partner comes just
    // before a's on the support. An edge in between, or a change of support face, fails the test.
    return !Has(side, coedge.next()) || coedge.partner().previous() == coedge.next().partner();
  });
}

/// From the first coedge of a run in the order of the loop.
void OrderAlongLoop(std::vector<MOD_COEDGE>& side) {
  if (side.size() < 2) return;
  const auto first =
      std::find_if(side.begin(), side.end(), [&](const MOD_COEDGE& coedge) { return !Has(side, coedge.previous()); });
  // In a loop of six with side {1, 2, 6}, only 6 has a previous coedge outside the side, so the
  // order becomes 6, 1, 2. A side that fills the loop has no such start and begins anywhere.
  const MOD_COEDGE start = first == side.end() ? side.front() : *first;
  std::vector<MOD_COEDGE> ordered{start};
  for (MOD_COEDGE coedge = start.next(); !(coedge == start); coedge = coedge.next())
    if (Has(side, coedge)) ordered.push_back(coedge);
  side = ordered;
}

BlendFaceItem* MakeBlendFaceItem(CflFeature& feature, BlendSides& sides, std::deque<BlendFaceItem>& items) {
  BlendFaceItem item{&feature, {}};
  for (const MOD_COEDGE& coedge : OuterCoedges(feature)) {
    const BlendSide* side = sides.Find(coedge);
    if (side && !side->is_claimed && side->kind == CflCoedgeType::Support1)
      item.sides[side->support - 1].push_back(coedge);
  }
  // Both refusals come before anything is stored or claimed, so a refused feature leaves the
  // record as it was.
  if (!MeetsSupportInOrder(item.sides[0]) || !MeetsSupportInOrder(item.sides[1])) return nullptr;
  if (item.sides[0].empty() && item.sides[1].empty()) return nullptr;
  items.push_back(item);
  // Claims point to the stored item, not the local one; a deque keeps that address valid as more
  // are appended.
  BlendFaceItem& made = items.back();
  const FRPosition start = MOD_FACE(feature.GetFeatureData()->GetFace()).loop().start().mid_pos();
  FRPosition middles[] = {start, start};
  for (int i : {0, 1}) {
    for (const MOD_COEDGE& coedge : made.sides[i]) {
      BlendSide* side = sides.Find(coedge);
      side->is_claimed = true;
      side->claimer = &made;
    }
    OrderAlongLoop(made.sides[i]);
    if (!made.sides[i].empty()) middles[i] = made.sides[i].front().mid_pos();
  }
  // Halfway between the sides: (0, 0, 0) and (2, 0, 4) give (1, 0, 2).
  made.middle = middles[0] + (middles[1] - middles[0]) / 2;
  made.angle = feature.GetGeom()->GetAngleType();
  return &made;
}

bool IsCross(BlendSides& sides, const MOD_COEDGE& coedge) {
  const BlendSide* side = sides.Find(coedge);
  return side && side->kind == CflCoedgeType::Cross;
}

/// The next coedge that ends at the same vertex.
MOD_COEDGE Turn(const MOD_COEDGE& coedge) {
  return coedge.next().partner();
}

void MakeCornerItem(const CflFeature& feature, BlendSides& sides, std::deque<CornerItem>& items) {
  constexpr int kMaxEdges = 4;
  const MOD_LOOP loop = MOD_FACE(feature.GetFeatureData()->GetFace()).loop();
  MOD_COEDGE cross = loop.start();
  for (int left = loop.num_coedges(); !IsCross(sides, cross) || !IsCross(sides, cross.next()); cross = cross.next())
    if (left-- == 0) return;
  MOD_COEDGE around = Turn(cross);
  // Circles the vertex until it is back at the cross edge. An open edge gives a null coedge and
  // ends the attempt, as does a fifth edge; four still pass.
  for (int edges = 1; !(around == cross); around = Turn(around))
    if (around.isNULL() || ++edges > kMaxEdges) return;
  // Two turns on: with edges 0 to 3 around the vertex and the cross edge as 0, this is edge 2, the
  // one opposite.
  items.push_back({cross.GetEndVertex(), cross, Turn(Turn(cross))});
}

void MakeVertexBlendItem(const CflFeature& feature, BlendSides& sides, std::deque<VertexBlendItem>& items) {
  VertexBlendItem item{OuterCoedges(feature), {}};
  for (const MOD_COEDGE& coedge : item.coedges) {
    const BlendSide* across = sides.Find(coedge.partner());
    if (!IsCross(sides, coedge) || (across && across->kind != CflCoedgeType::Cross)) return;
    const BlendSide* beside = sides.Find(coedge.partner().next());
    // The claimer is set by MakeBlendFaceItem, so a blend not yet made into an item is missed
    // here. Several edges may lead to the same blend, which is listed once.
    const bool isNew = beside && beside->kind == CflCoedgeType::Support1 && beside->claimer &&
                       std::find(item.blends.begin(), item.blends.end(), beside->claimer) == item.blends.end();
    if (isNew) item.blends.push_back(beside->claimer);
  }
  if (item.coedges.empty()) return;
  // Claimed only after every coedge has passed, on both sides of each edge, so an early return
  // leaves no partial claims.
  for (const MOD_COEDGE& coedge : item.coedges)
    for (const MOD_COEDGE& claimed : {coedge, coedge.partner()})
      if (BlendSide* side = sides.Find(claimed)) side->is_claimed = true;
  items.push_back(item);
}

}  // namespace

bool PrepareChain(CflChain& chain, const AFREntList<FRFACE>& featureFaces, BlendChain& blends) {
  BlendSides sides;
  sides.Add(chain.GetFeatures());
  // Parent chains are recorded too, so that lookups across an edge can find their sides.
  for (const CflChain* parent : chain.GetParentChains())
    if (parent) sides.Add(parent->GetFeatures());

  const AFRList<CflFeature*> features = chain.GetFeatures();
  const auto isLeft = [](const CflFeature* feature, CflTopolType type) {
    return feature && feature->GetFeatureData() && feature->GetGeom() && !feature->IsSuppressed() &&
           feature->GetTopolType() == type;
  };
  for (CflFeature* feature : features) {
    if (!isLeft(feature, CflTopolType::Edge)) continue;
    const BlendFaceItem* blend = MakeBlendFaceItem(*feature, sides, blends.faces);
    MakeEndRunItems(*feature, featureFaces, sides, blend, blends.end_runs);
    const CflFeatureData& data = *feature->GetFeatureData();
    // One support and two ends: the shape that opens into an edge at its corner.
    if (data.GetSpringCoedges2().Count() == 0 && data.GetCrossCoedges().Count() == 2)
      MakeCornerItem(*feature, sides, blends.corners);
  }
  for (CflFeature* feature : features)
    if (isLeft(feature, CflTopolType::Vertex) && !MakeEdgePatchItems(*feature, featureFaces, sides, blends))
      MakeVertexBlendItem(*feature, sides, blends.vertex_blends);
  // A feature that is null or has no data refuses the whole chain. Items made so far stay in
  // `blends`, so a caller can't use it after false.
  for (const CflFeature* feature : features)
    if (!feature || !feature->GetFeatureData() || !sides.AreAllClaimed(*feature)) return false;
  FRRegion(chain.GetFeatureFaces()).GetAdjacentFacesAndCoedges(blends.support_faces, blends.support_coedges);
  return true;
}

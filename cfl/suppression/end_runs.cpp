/*
 * Walks the loop of a blend face, picks out the runs of coedges that close the blend off between
 * its two supports, and queues an item for each. A run ends either at a wall or against another
 * blend, and the two cases are tested and given neighbour edges differently. The records in sides
 * are the shared state: they tell what a coedge is, and the claimed mark on them keeps an end from
 * being queued twice.
 */
#include <algorithm>

#include "cfl/suppression/blend_items.h"

namespace {

using Run = std::vector<MOD_COEDGE>;

MOD_FACE FaceAcross(const MOD_COEDGE& coedge) {
  return coedge.owner_face_partner();
}

/// The coedges from here on that have the same face across.
Run CollectFaceRun(const MOD_COEDGE& start) {
  Run run{start};
  // Coming back to the start stops the walk too, so a loop with one face across all its coedges
  // yields them once instead of going round for ever.
  for (MOD_COEDGE next = start.next(); !(next == start) && FaceAcross(next) == FaceAcross(start); next = next.next())
    run.push_back(next);
  return run;
}

std::vector<MOD_EDGE> EdgesOf(const Run& run) {
  std::vector<MOD_EDGE> edges;
  for (const MOD_COEDGE& coedge : run) edges.push_back(coedge.edge());
  return edges;
}

void AddEdge(std::vector<MOD_EDGE>& edges, const MOD_EDGE& edge) {
  if (std::find(edges.begin(), edges.end(), edge) == edges.end()) edges.push_back(edge);
}

/// The edges of the end wall on either side of the run.
std::vector<MOD_EDGE> SideEdges(const Run& run) {
  std::vector<MOD_EDGE> edges;
  // A partner runs the other way round on the face across, so next() from the front's partner
  // leaves the run at its start, and previous() from the back's partner leaves it at its end.
  AddEdge(edges, run.front().partner().next().edge());
  AddEdge(edges, run.back().partner().previous().edge());
  return edges;
}

/// Where this blend and the one beyond the run lean on different faces: the edge between these.
std::vector<MOD_EDGE> CornerEdges(const Run& run, BlendSides& sides) {
  const auto differ = [&](const MOD_COEDGE& own, const MOD_COEDGE& beyond) {
    const BlendSide *a = sides.Find(own), *b = sides.Find(beyond);
    return a && b && a->kind == CflCoedgeType::Support1 && b->kind == CflCoedgeType::Support1 &&
           !(FaceAcross(own) == FaceAcross(beyond));
  };
  std::vector<MOD_EDGE> edges;
  const MOD_COEDGE before = run.front().previous(), after = run.back().next();
  if (differ(before, run.front().partner().next())) AddEdge(edges, before.partner().previous().edge());
  if (differ(after, run.back().partner().previous())) AddEdge(edges, after.partner().next().edge());
  return edges;
}

/// One support before the run and the other behind it.
bool LiesBetweenSupports(const Run& run, BlendSides& sides) {
  const BlendSide *before = sides.Find(run.front().previous()), *after = sides.Find(run.back().next());
  return before && after && before->IsSupport() && after->IsSupport() && before->support != after->support;
}

bool EndsAtOneWall(const Run& run) {
  return FaceAcross(run.back().next().partner().next()) == FaceAcross(run.front().previous().partner().previous());
}

bool IsVertexBlend(const MOD_FACE& face, const BlendSides& sides) {
  const CflFeature* feature = sides.FeatureOf(face);
  return feature && feature->GetTopolType() == CflTopolType::Vertex;
}

MOD_COEDGE FindStart(const MOD_LOOP& loop, BlendSides& sides) {
  const auto isEnd = [&](const MOD_COEDGE& coedge) {
    const BlendSide* side = sides.Find(coedge);
    return !side || side->kind == CflCoedgeType::None || side->kind == CflCoedgeType::Cross;
  };
  // Past the end coedges, so that an end met later is met at its first coedge. The count stops the
  // search after one round if the loop has nothing else.
  MOD_COEDGE coedge = loop.start();
  for (int left = loop.num_coedges(); left > 0 && isEnd(coedge); --left) coedge = coedge.next();
  return coedge;
}

}  // namespace

void MakeEndRunItems(CflFeature& feature, const AFREntList<FRFACE>& featureFaces, BlendSides& sides,
                     const BlendFaceItem* blend, std::deque<EndRunItem>& items) {
  const MOD_LOOP loop = MOD_FACE(feature.GetFeatureData()->GetFace()).loop();
  MOD_COEDGE coedge = FindStart(loop, sides);
  for (int left = loop.num_coedges(); left > 0; --left, coedge = coedge.next()) {
    const BlendSide* side = sides.Find(coedge);
    if (!side || side->is_claimed || side->IsSupport()) continue;
    const Run run = CollectFaceRun(coedge);
    if (!LiesBetweenSupports(run, sides)) continue;
    // A Cross coedge counts as shared with another blend even when the face across isn't among
    // featureFaces.
    const bool endsAtWall = side->kind != CflCoedgeType::Cross && !featureFaces.Contains(FaceAcross(coedge));
    if (endsAtWall ? !EndsAtOneWall(run) : IsVertexBlend(FaceAcross(coedge), sides)) continue;
    const std::vector<MOD_EDGE> neighbours = endsAtWall ? SideEdges(run) : CornerEdges(run, sides);
    // ComputeEndRunGeometry places the vertex on the first corner edge alone, so an end with two
    // different ones is left out.
    if (!endsAtWall && neighbours.size() > 1) continue;
    items.push_back({EdgesOf(run), neighbours, endsAtWall, blend, run.front().edge().mid_pos()});
    // The partners are claimed as well: they lie on the face across, whose own walk could
    // otherwise queue this end again.
    for (const MOD_COEDGE& member : run)
      for (const MOD_COEDGE& claimed : {member, member.partner()})
        if (BlendSide* record = sides.Find(claimed)) record->is_claimed = true;
  }
}

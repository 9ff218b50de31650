#include "fr/topology.h"
#include "pockets/recognizers/blind_steps.h"

// One edge for each corner between two walls that follow each other: what a pocket's outline is
// made from later.

namespace {

constexpr double kFarthest = 2147483647.0;

/// Whether the border of a wall comes back to the floor here, as it does where the ring goes on to the
/// next wall. A notch shares an edge with the same wall on either side.
bool RunsToFloor(const MOD_COEDGE& coedge, const Plane& floor) {
  const auto height = [&](const FRPosition& point) { return std::fabs((point - floor.root) % floor.up); };
  return height(coedge.end_pos()) < height(coedge.start_pos()) - FR_RESABS;
}

MODENT_LIST WhereRingGoesOn(const MODENT_LIST& shared, const Plane& floor) {
  MODENT_LIST there;
  for (const MOD_COEDGE coedge : shared)
    if (RunsToFloor(coedge, floor)) there.push(coedge);
  return there.num_ents() > 0 ? there : shared;
}

/// The best new edge of several that two walls share: the longest, or the nearest to the floor when
/// the walls are stretches of one surface.
MOD_EDGE BestSharedEdge(const MODENT_LIST& shared, const AFREntList<FREDGE>& taken, const Plane& floor,
                        bool oneSurface) {
  MOD_EDGE best;
  double rank = oneSurface ? -kFarthest : 0;
  for (const MOD_COEDGE coedge : shared) {
    const MOD_EDGE edge = coedge.edge();
    if (taken.Contains(edge)) continue;
    const double value = oneSurface ? -std::fabs((edge.mid_pos() - floor.root) % floor.up) : edge.length();
    if (value <= rank + FR_KERN_RESABS) continue;
    best = edge;
    rank = value;
  }
  return best;
}

/// The edge of a wall that leaves the vertex most nearly along the floor's normal.
MOD_EDGE SteepestEdge(const MODENT_LIST& atVertex, const MODENT_LIST& ofWall, const MOD_EDGE& used,
                      const FRUnitVector& up) {
  MOD_EDGE best;
  double rank = -1;
  for (const MOD_EDGE edge : atVertex) {
    if (edge == used || !ofWall.find(edge)) continue;
    const double value = std::fabs(edge.coedge().mid_tangent() % up);
    if (value <= rank + FR_RESABS) continue;
    best = edge;
    rank = value;
  }
  return best;
}

/// The edge at a vertex where two walls meet that share no edge.
MOD_EDGE EdgeAtSharedVertex(const MOD_FACE& wall, const MOD_FACE& next, const MOD_FACE& owner, const MOD_EDGE& used,
                            const FRUnitVector& up) {
  MODENT_LIST vertices, others, ofOwner;
  wall.all_vertices(vertices);
  next.all_vertices(others);
  owner.all_edges(ofOwner);
  for (const MOD_VERTEX vertex : vertices) {
    if (!others.find(vertex)) continue;
    MODENT_LIST atVertex;
    if (vertex.all_edges(atVertex) < 4) continue;
    const MOD_EDGE edge = SteepestEdge(atVertex, ofOwner, used, up);
    if (!edge.isNULL()) return edge;
  }
  return {};
}

}  // namespace

void CollectShellEdges(McPocketFeatureData& record) {
  if (record.CliffFeatureFlag || record.CreatedEndFaces.Count() == 0) return;
  const Plane floor = PlaneOfFloor(record);
  const AFREntList<FRFACE>& ring = record.OrderedShellFaces;

  AFREntList<FREDGE> edges;
  MOD_EDGE last;
  record.DegenerateFlag = 0;
  for (int i = 0; i < ring.Count(); ++i) {
    const MOD_FACE wall = ring[i], next = ring[(i + 1) % ring.Count()];
    const MODENT_LIST shared = wall.find_common_coedge_list(next);
    MOD_EDGE edge = shared.num_ents() == 1
                        ? MOD_COEDGE(shared[0]).edge()
                        : BestSharedEdge(WhereRingGoesOn(shared, floor), edges, floor, wall.geometry_is_same(next));
    if (edge.isNULL()) {
      const MOD_FACE owner = record.CreatedShellFaces.Contains(wall) ? wall : next;
      edge = EdgeAtSharedVertex(wall, next, owner, last, floor.up);
      if (edge.isNULL()) continue;
      record.DegenerateFlag = 1;
    }
    last = edge;
    edges.AddUnique(edge);
  }
  record.ShellEdges = edges;
}

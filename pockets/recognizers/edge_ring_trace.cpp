#include "fr/topology.h"
#include "pockets/model/attributes.h"
#include "pockets/recognizers/blind_steps.h"
#include "pockets/recognizers/edge_rings.h"

// The walk around a prism: from an edge to the one that faces it across the same wall, and on to
// the next wall, always in one cross-section.

namespace {

/// The coedge across the face. What stands on an inner loop only counts when it rises from the face.
MOD_COEDGE FacingCoedge(const McPocketUtil& util, const MOD_COEDGE& coedge, const FRPosition& section) {
  const int withIslands = FRFaceUtil::CheckInnerLoopOfFaceForProtusions(coedge.owner_face());
  MODENT_LIST facing;
  FRCoedgeUtil::GetOppositeFacingCoedgesAtPos(coedge, &facing, section, withIslands);
  if (facing.num_ents() < 2) return facing[0];

  const MOD_COEDGE closest = FRCoedgeUtil::GetClosestCoedgeIn3D(coedge, facing);
  MOD_COEDGE partner;
  if (!withIslands || util.IsConcaveCoedge(closest, partner)) return closest;
  MODENT_LIST passed;
  closest.loop().all_coedges(passed);
  for (const MOD_ENT& other : passed) facing.remove(other);
  return facing.num_ents() > 0 ? FRCoedgeUtil::GetClosestCoedgeIn3D(coedge, facing) : MOD_COEDGE();
}

struct Ring {
  AFREntList<FRFACE> free, taken, ordered;  // taken: by a pocket

  void Add(const MOD_FACE& face) {
    (QueryMcPocketFeatureFaceAttrib(face) ? taken : free).AddUnique(face);
    ordered.Append(face);
  }
};

}  // namespace

int TraceEdgeRing(const McPocketUtil& util, const MOD_EDGE& start, const FRUnitVector& direction,
                  McPocketFeatureData& record) {
  record.ShellEdges.Clear();
  record.ShellEdges.Append(start);
  MOD_COEDGE at = start.coedge();
  if (at.mid_tangent() == -direction) at = at.partner();
  const FRPosition section = at.mid_pos();
  Ring ring;
  ring.Add(at.owner_face());
  for (;;) {
    const MOD_COEDGE facing = FacingCoedge(util, at, section);
    if (facing.isNULL() || !parallel(facing.mid_tangent(), direction)) return 0;
    at = facing.partner();
    if (at.isNULL()) return 0;
    if (record.ShellEdges.Contains(at.edge())) break;
    ring.Add(at.owner_face());
    record.ShellEdges.Append(at.edge());
  }
  if (ring.ordered.Count() < 3) return 0;

  record.CreatedShellFaces = ring.free;
  record.VirtualShellFaces = ring.taken;
  record.OrderedShellFaces = ring.ordered;
  record.Direction = -direction;
  return 1;
}

void ClassifyRingWinding(McPocketFeatureData& record) {
  const std::vector<MOD_EDGE> edges(record.ShellEdges.begin(), record.ShellEdges.end());
  const double area = AreaAroundEdges(edges, -record.Direction);
  record.Type = area > 0 ? FRMcFeatureType::Ring : area < 0 ? FRMcFeatureType::Island : FRMcFeatureType::None;
}

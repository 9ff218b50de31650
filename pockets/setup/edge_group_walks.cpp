#include "pockets/setup/view.h"
#include "pockets/setup/visible_marks.h"

// From one edge group of a view to the next: across the faces that it bounds, or across a blend.

namespace {

/// The coedge of an edge that looks at the faces from outside; null when none does.
MOD_COEDGE CoedgeBeside(const AFREntList<FRFACE>& faces, const MOD_EDGE& edge) {
  const MOD_COEDGE coedge = edge.coedge();
  if (faces.Contains(coedge.owner_face())) return coedge.partner();
  return faces.Contains(coedge.owner_face_partner()) ? coedge : MOD_COEDGE();
}

/// The edge on the other side of a region. In a ring, as a conical boss leaves one, it lies on the
/// inner loop, which doesn't count otherwise.
MOD_EDGE EdgeAcross(const McPocketUtil& util, const MOD_COEDGE& coedge) {
  MOD_COEDGE facing;
  util.GetOppositeCoedge(coedge, facing, 0);
  if (!facing.isNULL() && facing != coedge) return facing.edge();
  MODENT_LIST all;
  FRCoedgeUtil::GetOppositeFacingCoedges(coedge, &all, 1);
  for (const MOD_COEDGE candidate : all)
    if (candidate.loop() != coedge.loop()) return candidate.edge();
  return MOD_EDGE();
}

bool StandsOn(const McPocketVisibleEdgeGroup& group, const MOD_EDGE& edge, const MOD_FACE& face) {
  if (group.ModelEdges.Contains(edge)) return true;
  return group.WallFaces.Count() && MOD_FACE(group.WallFaces[0]).geometry_is_same(face);
}

}  // namespace

void FindOppositeEdgeGroup(const McPocketUtil& util, McPocketVisibleEdgeGroup* edges,
                           McPocketVisibleEdgeGroup*& opposite, int flag) {
  if (!edges) return;
  opposite = edges;
  if (!flag && edges->WallFaces.Count()) return;
  const McPocketVisibleFaceGroup* upper = edges->UpperGroup;
  if (!upper || upper->IsNormalPlane || !edges->Edges.Count() || !upper->Faces.Count()) return;
  MOD_COEDGE coedge = CoedgeBeside(upper->Faces, edges->Edges[0]).partner();
  for (int i = 0; i < upper->Faces.Count() && !coedge.isNULL(); ++i) {
    const MOD_EDGE across = EdgeAcross(util, coedge);
    McPocketVisibleEdgeGroup* const group = VisibleEdgeGroup(across);
    if (group && group->UpperGroup) opposite = group;
    if (!group || group->UpperGroup) return;
    // A line inside the region, as between the halves of a round face.
    const MOD_COEDGE side = across.coedge();
    coedge = side.owner_face() == coedge.owner_face() ? side.partner() : side;
  }
}

int IsFilletRegion(const McPocketUtil& util, const McPocketVisibleFaceGroup* group, CflFeature*& fillet) {
  if (!group || group->IsNormalPlane || !group->ModelFaces.Count()) return 0;
  for (const FRFACE& face : group->ModelFaces)
    if (!util.GetFilletFeature(face, fillet)) return 0;
  return 1;
}

void FindNeighbourRegion(const McPocketUtil& util, McPocketVisibleEdgeGroup* edges, McPocketVisibleFaceGroup* faces,
                         McPocketVisibleEdgeGroup*& neighbour, CflFeature*& fillet) {
  if (!edges) return;
  neighbour = edges;
  if (!IsFilletRegion(util, faces, fillet) || !edges->ModelEdges.Count()) return;
  const MOD_EDGE start = edges->ModelEdges[0];
  const MOD_COEDGE outside = CoedgeBeside(faces->ModelFaces, start);
  if (outside.isNULL()) return;
  int flag = 0;
  const MOD_COEDGE beyond = util.GetCoedgeAcrossFillets(outside, fillet, flag);
  if (beyond.isNULL() || beyond.edge() == start) return;
  for (McPocketVisibleEdgeGroup* group : faces->EdgeGroups) {
    if (!group || group == edges || !StandsOn(*group, beyond.edge(), beyond.owner_face())) continue;
    neighbour = group;
    return;
  }
}

#include "pockets/model/attributes.h"
#include "pockets/pool/pocket_util.h"

// The loops around regions of a reference sheet. Which of them encloses the others shows in what
// lies outside each: around the enclosing one that is larger than around any hole.

namespace {

FRBox BoxOutside(const FRBoundary& loop) {
  AFREntList<FRCOEDGE> coedges;
  loop.GetBoundaryCoedges(coedges);
  AFREntList<FRFACE> outside;
  for (const FRCOEDGE& coedge : coedges) {
    const MOD_FACE face = MOD_COEDGE(coedge).owner_face_partner();
    if (!face.isNULL()) outside.AddUnique(face);
  }
  return FRFaceUtil::GetUnionBox(outside);
}

FRBoundary* EnclosingLoop(const AFRList<FRBoundary*>& loops) {
  FRBoundary* enclosing = loops[0];
  if (!enclosing || loops.Count() == 1) return enclosing;
  const FRBox outsideFirst = BoxOutside(*enclosing);
  for (FRBoundary* loop : loops)
    if (loop && loop != loops[0] && BoxOutside(*loop) >> outsideFirst) enclosing = loop;
  return enclosing;
}

}  // namespace

void McPocketUtil::CollectVisibleEdgeLists(const Edges& edges, EdgeGroups& groups) const {
  for (const FREDGE& edge : edges)
    if (McPocketVisibleEdgeGroup* group = VisibleEdgeGroup(edge)) groups.AddUnique(group);
}

void McPocketUtil::CollectBoundaryVisibleEdgeLists(const Coedges& coedges, EdgeGroups& groups) const {
  Edges edges;
  for (const FRCOEDGE& coedge : coedges) edges.Append(MOD_COEDGE(coedge).edge());
  CollectVisibleEdgeLists(edges, groups);
}

void McPocketUtil::BuildRegionBoundaries(const FaceGroups& groups, AFRList<FRBoundary*>& others,
                                         AFRList<FRBoundary*>& enclosing) const {
  Faces faces;
  MergeFaceLists(groups, faces);
  const FRRegion region(faces);
  others.Clear();
  for (const FRBoundary* loop : region.GetOuterLoops())
    if (loop) others.Append(new FRBoundary(*loop));
  if (FRBoundary* chosen = EnclosingLoop(others)) {
    enclosing.Append(chosen);
    others.Remove(chosen);
  }
}

int McPocketUtil::CheckFaceRegions(const Faces& faces, Coedges& coedges) const {
  const FRRegion region(faces);
  if (const FRBoundary* chosen = EnclosingLoop(region.GetOuterLoops())) chosen->GetBoundaryCoedges(coedges);
  return coedges.Count();
}

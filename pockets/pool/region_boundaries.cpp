#include "pockets/pool/region_boundaries.h"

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

}  // namespace

FRBoundary* EnclosingLoop(const AFRList<FRBoundary*>& loops) {
  FRBoundary* enclosing = loops[0];
  if (!enclosing || loops.Count() == 1) return enclosing;
  const FRBox outsideFirst = BoxOutside(*enclosing);
  for (FRBoundary* loop : loops)
    if (loop && loop != loops[0] && BoxOutside(*loop) >> outsideFirst) enclosing = loop;
  return enclosing;
}

int CheckFaceRegions(const AFREntList<FRFACE>& faces, AFREntList<FRCOEDGE>& coedges) {
  const FRRegion region(faces);
  if (const FRBoundary* chosen = EnclosingLoop(region.GetOuterLoops())) chosen->GetBoundaryCoedges(coedges);
  return coedges.Count();
}

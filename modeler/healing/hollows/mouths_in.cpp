#include "modeler/healing/hollows/mouths_in.h"

#include "modeler/edits/edit.h"
#include "modeler/faces/external_loops.h"

namespace {

bool SticksOut(MDLCoEdge* coedge) {
  return MOD_COEDGE(coedge).edge_mid_convexity() == mil_ed_convexity::convex;
}

/// Of a hollow that stays.
bool IsMouth(const MDLLoop* loop, const FaceSet& gone) {
  if (!IsHole(loop)) return false;
  for (MDLCoEdge* coedge : Ring(loop->start))
    if (!coedge->partner[0] || gone.count(coedge->partner[0]->loop->face) || !SticksOut(coedge)) return false;
  return true;
}

}  // namespace

std::vector<MDLLoop*> MouthsIn(const FaceGroup& faces) {
  const FaceSet gone(faces.begin(), faces.end());
  std::vector<MDLLoop*> mouths;
  for (const MDLFace* face : faces)
    for (MDLLoop* loop = face->loops; loop; loop = loop->next)
      if (IsMouth(loop, gone)) mouths.push_back(loop);
  return mouths;
}

MDLFace* CoverMouth(MDLLoop* mouth) {
  const MDLFace* const wall = mouth->face;
  MDLFace* const cover = NewFace(wall->body);
  AttachSurface(cover, *wall->surface, !wall->along);
  MoveLoop(mouth, cover);
  return cover;
}

#include "modeler/healing/edges/split_outlines.h"

#include <algorithm>
#include <cmath>

#include "modeler/boundary/face_region.h"
#include "modeler/boundary/loop_trace.h"
#include "modeler/edits/edit.h"
#include "modeler/faces/external_loops.h"

// When the last gap in a wall closes that goes all the way round, the ground inside it has nothing in common with that
// outside any more.

namespace {

bool GoesRound(const MDLLoop* outline, const MDLLoop* hole) {
  double uv[2];
  const FaceRegion inside({outline}, *outline->face->surface, outline->face->along);
  const MDLEdge* const edge = hole->start->edge;
  return ParametersAt(hole->start, (edge->t0 + edge->t1) / 2, uv) && inside.Contains(uv[0], uv[1]);
}

}  // namespace

FaceGroup SplitAtOutlines(MDLFace* face) {
  if (!face->loops || !face->loops->next || !MOD_FACE(face).is_planar()) return {};
  std::vector<MDLLoop*> outlines, holes;
  for (MDLLoop* loop = face->loops; loop; loop = loop->next) (IsHole(loop) ? holes : outlines).push_back(loop);
  if (outlines.size() < 2) return {};
  const auto isSmaller = [](const MDLLoop* a, const MDLLoop* b) {
    return std::fabs(Trace(a).area) < std::fabs(Trace(b).area);
  };
  std::sort(outlines.begin(), outlines.end(), isSmaller);
  FaceGroup pieces;
  for (MDLLoop* outline : outlines) {
    if (outline == outlines.back()) break;  // the largest keeps the face
    std::vector<MDLLoop*> own{outline};
    for (MDLLoop* hole : holes)
      if (hole->face == face && GoesRound(outline, hole)) own.push_back(hole);
    pieces.push_back(NewFace(face->body));
    AttachSurface(pieces.back(), *face->surface, face->along);
    for (MDLLoop* loop : own) MoveLoop(loop, pieces.back());
  }
  return pieces;
}

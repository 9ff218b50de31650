#include "modeler/healing/cover_hollows.h"

#include <Geom_Line.hxx>
#include <algorithm>
#include <memory>

#include "modeler/bodies/lumps.h"
#include "modeler/edits/edit.h"
#include "modeler/faces/external_loops.h"
#include "modeler/geometry/geometry.h"
#include "modeler/healing/drop_loops.h"
#include "modeler/healing/quick_removal.h"
#include "modeler/records/occt_values.h"

// A bore from below may end in a pocket, with nothing across that it could run on to. When the pocket is filled, the
// bore has to end there. So it gets a face of its own over its mouth, on the surface of the pocket's wall and looking
// the other way. Then nothing of it is left in the gap.

namespace {

using Mouths = std::vector<MDLLoop*>;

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

Mouths MouthsIn(const FaceGroup& faces) {
  const FaceSet gone(faces.begin(), faces.end());
  Mouths mouths;
  for (const MDLFace* face : faces)
    for (MDLLoop* loop = face->loops; loop; loop = loop->next)
      if (IsMouth(loop, gone)) mouths.push_back(loop);
  return mouths;
}

bool Hits(MDLFace* face, const FRPosition& from, const FRUnitVector& along) {
  const MOD_CURVE line = FreeCurve(NaturalCurve(new Geom_Line(ToPnt(from), ToDir(along))));
  int count = 0;
  FRPosition* found = nullptr;
  MilIntersectors::IntersectSurfaceWithCurve(MOD_FACE(face).geometry(), line, count, found);
  const std::unique_ptr<FRPosition[]> points(found);
  return std::any_of(found, found + count, [&](const FRPosition& point) {
    return (point - from) % along > FR_SPLINE_POS_TOL && MOD_FACE(face).isOnFace(point);
  });
}

/// Who looks out of it along the hollow's wall sees one of the faces.
bool IsBlocked(const MDLLoop* mouth, const FaceGroup& faces) {
  const MOD_COEDGE side(mouth->start->partner[0]);
  const FRPosition from = side.mid_pos();
  const FRUnitVector out(side.mid_tangent() * MOD_FACE(mouth->start->partner[0]->loop->face).normal(from));
  return std::any_of(faces.begin(), faces.end(), [&](MDLFace* face) { return Hits(face, from, out); });
}

void Cover(MDLLoop* mouth) {
  const MDLFace* const wall = mouth->face;
  MDLFace* const cover = NewFace(wall->body);
  AttachSurface(cover, *wall->surface, !wall->along);
  MoveLoop(mouth, cover);
}

bool RemoveWithCovers(const FaceGroup& faces, const Mouths& mouths) {
  MDLBody* const body = faces.front()->body;
  const int shells = CountShells(body);
  EditScope scope(body);
  for (MDLLoop* mouth : mouths) Cover(mouth);
  if (BorderLoops(faces, FaceSet(faces.begin(), faces.end())).empty()) return false;  // all the outside of the part
  // A hollow that was open to these faces only would stay behind as a bubble.
  return RemoveQuickly(faces) && CountShells(body) <= shells && scope.Keep();
}

}  // namespace

bool RemoveBesideHollows(const FaceGroup& faces) {
  const Mouths mouths = MouthsIn(faces);
  Mouths blocked;  // the others may run on
  for (MDLLoop* mouth : mouths)
    if (IsBlocked(mouth, faces)) blocked.push_back(mouth);
  return (!blocked.empty() && RemoveWithCovers(faces, blocked)) ||
         (blocked.size() < mouths.size() && RemoveWithCovers(faces, mouths));
}

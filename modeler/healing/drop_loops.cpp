#include "modeler/healing/drop_loops.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "modeler/boundary/extremes.h"
#include "modeler/boundary/loop_trace.h"
#include "modeler/edits/edit.h"
#include "modeler/faces/external_loops.h"

namespace {

bool Borders(const MDLLoop* loop, const FaceSet& set) {
  for (const MDLCoEdge* coedge : Ring(loop->start))
    if (!coedge->partner[0] || !set.count(coedge->partner[0]->loop->face)) return false;
  return true;
}

}  // namespace

bool IsFilledBy(const MDLLoop* loop, const FaceSet& set) {
  return Borders(loop, set) && IsHole(loop);
}

std::vector<MDLLoop*> BorderLoops(const std::vector<MDLFace*>& faces, const FaceSet& set) {
  std::vector<MDLLoop*> border;
  std::unordered_set<const MDLLoop*> seen;
  for (const MDLFace* face : faces)
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
      for (const MDLCoEdge* coedge : Ring(loop->start)) {
        MDLLoop* across = coedge->partner[0] ? coedge->partner[0]->loop : nullptr;
        if (across && !set.count(across->face) && seen.insert(across).second) border.push_back(across);
      }
  return border;
}

namespace {

bool DropLoopsWhere(const std::vector<MDLFace*>& faces, const FaceSet& set,
                    const std::function<bool(const MDLLoop*)>& closes) {
  const std::vector<MDLLoop*> border = BorderLoops(faces, set);
  if (!std::all_of(border.begin(), border.end(), closes)) return false;
  for (MDLLoop* loop : border) Kill(loop);
  RemoveFaces(faces);
  return true;
}

/// How far along the axis the loop reaches from the cone's apex.
FRInterval ReachFromApex(const MDLLoop* loop, const FaceForm& cone) {
  const FRPosition apex = cone.point - cone.dir * (cone.a / std::tan(cone.b));
  double low = HUGE_VAL, high = -HUGE_VAL;
  for (MDLCoEdge* coedge : Ring(loop->start))
    for (const double way : {1., -1.}) {
      const Extremes reach = ExtremesOf(coedge->edge, cone.dir * way);
      const double height = (reach.farthest - apex) % cone.dir;
      low = std::min(low, height);
      high = std::max(high, height);
    }
  return {low, high};
}

/// The loop is the one that cuts the tip of a cone off, and nothing but these faces lies beyond it.
bool CutsTipOff(const MDLLoop* loop, const FaceSet& set) {
  const FaceForm& form = FormOf(loop->face);
  if (form.kind != MILSurfaceType::cone || form.b <= 0 || loop->face->loopCount != 2 || !Borders(loop, set) ||
      IsHole(loop))
    return false;
  const MDLLoop* const other = loop->next ? loop->next : loop->previous;
  const FRInterval own = ReachFromApex(loop, form), rest = ReachFromApex(other, form);
  return own.low() > FR_KERN_RESABS && own.high() < rest.low() + FR_KERN_RESABS;
}

}  // namespace

bool DropLoops(const std::vector<MDLFace*>& faces, const FaceSet& set) {
  return DropLoopsWhere(faces, set, [&](const MDLLoop* loop) { return IsFilledBy(loop, set); });
}

bool DropLoopsUpToTips(const std::vector<MDLFace*>& faces, const FaceSet& set, std::vector<MDLFace*>& touched) {
  return DropLoopsWhere(faces, set,
                        [&](const MDLLoop* loop) {
                          if (IsFilledBy(loop, set)) return true;
                          touched.push_back(loop->face);
                          return CutsTipOff(loop, set);
                        }) &&
         !touched.empty();
}

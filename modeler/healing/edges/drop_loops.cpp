#include "modeler/healing/edges/drop_loops.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "modeler/boundary/extremes.h"
#include "modeler/boundary/face_region.h"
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

namespace {

bool IsOnBall(const MDLLoop* loop) {
  return loop->face->surface && FormOf(loop->face).kind == MILSurfaceType::sphere;
}

/// Whether the other loop lies on the side of this one where its face is.
bool HasOnItsSide(const MDLLoop* loop, const MDLLoop* other) {
  const MDLSurface& surface = *loop->face->surface;
  const MDLEdge* const edge = other->start->edge;
  double uv[2] = {0, 0};
  return ParametersAt(other->start, surface, (edge->t0 + edge->t1) / 2, uv) &&
         FaceRegion({loop}, surface, loop->face->along).Contains(uv[0], uv[1]);
}

}  // namespace

bool AreBanks(const MDLLoop* one, const MDLLoop* other) {
  if (!IsOnBall(one)) return !(IsHole(one) && IsHole(other));
  return one->face != other->face && !HasOnItsSide(one, other) && !HasOnItsSide(other, one);
}

std::vector<MDLLoop*> BorderLoops(const FaceGroup& faces, const FaceSet& set) {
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

/// A ball closes over any loop, but not over another piece of itself.
bool HasBanksOnBall(const std::vector<MDLLoop*>& border) {
  std::vector<MDLLoop*> onBalls;
  for (MDLLoop* loop : border)
    if (IsOnBall(loop)) onBalls.push_back(loop);
  for (MDLLoop* one : onBalls)
    for (MDLLoop* other : onBalls)
      if (one->face != other->face && MOD_FACE(one->face).geometry_is_same(MOD_FACE(other->face)) &&
          AreBanks(one, other))
        return true;
  return false;
}

bool DropLoopsWhere(const FaceGroup& faces, const FaceSet& set, const std::function<bool(const MDLLoop*)>& closes) {
  const std::vector<MDLLoop*> border = BorderLoops(faces, set);
  if (!std::all_of(border.begin(), border.end(), closes) || HasBanksOnBall(border)) return false;
  for (MDLLoop* loop : border) Kill(loop);
  RemoveFaces(faces);
  return true;
}

FRPosition ApexOf(const FaceForm& cone) {
  return cone.point - cone.dir * (cone.a / std::tan(cone.b));
}

/// How far along the axis the loop reaches from the cone's apex.
FRInterval ReachFromApex(const MDLLoop* loop, const FaceForm& cone) {
  const FRPosition apex = ApexOf(cone);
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

/// The loop is the one that cuts the tip of a cone off, and nothing but these faces lies beyond it. The tip was in
/// their room: that of a hole with a little draft would stick out of the part.
bool CutsTipOff(const MDLLoop* loop, const FaceSet& set, const FRBox& room) {
  const FaceForm& form = FormOf(loop->face);
  if (form.kind != MILSurfaceType::cone || form.b <= 0 || loop->face->loopCount != 2 || !Borders(loop, set) ||
      IsHole(loop) || !(room >> ApexOf(form)))
    return false;
  const MDLLoop* const other = loop->next ? loop->next : loop->previous;
  const FRInterval own = ReachFromApex(loop, form), rest = ReachFromApex(other, form);
  return own.low() > FR_KERN_RESABS && own.high() < rest.low() + FR_KERN_RESABS;
}

/// Two tips that point past each other would cross, as those of the countersinks at the ends of a hole.
bool PassEachOther(const FaceGroup& cones) {
  return std::any_of(cones.begin(), cones.end(), [&](const MDLFace* cone) {
    const FaceForm& form = FormOf(cone);
    return std::any_of(cones.begin(), cones.end(), [&](const MDLFace* other) {
      const FRVector away = ApexOf(FormOf(other)) - ApexOf(form);
      return away % form.dir > std::cos(form.b) * away.len() + FR_RESABS;
    });
  });
}

}  // namespace

bool DropLoops(const FaceGroup& faces, const FaceSet& set) {
  return DropLoopsWhere(faces, set, [&](const MDLLoop* loop) { return IsFilledBy(loop, set); });
}

bool DropLoopsUpToTips(const FaceGroup& faces, const FaceSet& set, FaceGroup& touched) {
  const FRBox room = BoxOf(faces);
  return DropLoopsWhere(faces, set,
                        [&](const MDLLoop* loop) {
                          if (IsFilledBy(loop, set)) return true;
                          touched.push_back(loop->face);
                          return CutsTipOff(loop, set, room);
                        }) &&
         !touched.empty() && !PassEachOther(touched);
}

#include <algorithm>
#include <cmath>

#include "../print.h"
#include "../rooms.h"

// The groove for a seal goes around the inside of a cover, and an engraved O around its middle. What they surround is
// no boss: it is as high as what lies around them.

namespace {

struct SealGroove {
  MOD_FACE floor;
  Faces outer, inner;  // walls
  double width, length;
};

/// Empty unless it stands on the floor all along that loop.
Faces WallsAlong(const MOD_LOOP& loop) {
  Faces walls;
  MOD_COEDGE edge = loop.start();
  do {
    if (!IsHollowCorner(edge)) return {};
    walls.AddUnique(edge.owner_face_partner());
    edge = edge.next();
  } while (edge != loop.start());
  return walls;
}

/// The faces above walls that look the same way as the floor.
Faces TopsOf(const Faces& walls, const MOD_FACE& floor) {
  Faces tops;
  for (const MOD_COEDGE& rim : EdgesOf(walls)) {
    const MOD_FACE top = rim.owner_face_partner();
    if (!IsHollowCorner(rim) && LooksTo(floor.planar_normal(), top)) tops.AddUnique(top);
  }
  return tops;
}

/// Two loops without anything else on the floor.
SealGroove GrooveOver(const MOD_FACE& floor) {
  SealGroove groove{floor, {}, {}, 0, 0};
  if (!floor.is_planar() || floor.num_loops() != 2) return groove;
  for (MOD_LOOP loop = floor.loop(); !loop.isNULL(); loop = loop.next())
    (loop.external() ? groove.outer : groove.inner) = WallsAlong(loop);
  const std::vector<MOD_COEDGE> border = EdgesOf(floor);
  groove.length =
      LengthOf(border, [&](const MOD_COEDGE& edge) { return groove.inner.Contains(edge.owner_face_partner()); });
  groove.width = 2 * floor.area(1e-3) / LengthOf(border);
  return groove;
}

/// Much longer than wide.
bool IsNarrow(const SealGroove& groove) {
  constexpr double kLeast = 8;  // widths
  return groove.length > kLeast * groove.width;
}

bool IsSealGroove(const SealGroove& groove) {
  if (groove.outer.Count() == 0 || groove.inner.Count() == 0 || !IsNarrow(groove)) return false;
  return AnyPair(TopsOf(groove.outer, groove.floor), TopsOf(groove.inner, groove.floor), AreInOnePlane);
}

/// Its strokes are wide for its size.
bool IsLetter(const SealGroove& groove) {
  constexpr double kLongest = 20;  // widths
  return groove.length < kLongest * groove.width;
}

}  // namespace

void PrintSealGrooves(Part& part) {
  for (const MOD_FACE& floor : FacesOn(part.body)) {
    if (!floor.is_live() || part.known.Contains(floor)) continue;
    const SealGroove groove = GrooveOver(floor);
    if (!IsSealGroove(groove)) continue;
    Faces faces = groove.outer;
    faces.AddUniqueList(groove.inner).AddUnique(floor);
    const double depth = HeightOver(floor, groove.outer);
    part.Print(IsLetter(groove) ? "pocket" : "groove", part.blends.WithCorners(faces, faces),
               Word("width", groove.width) + DepthAlong(floor.planar_normal(), depth));
    part.known.AddUniqueList(faces);
    part.Fill(faces);
  }
  part.FollowMerges();
}

#include <algorithm>

#include "../faces_by_surface.h"
#include "../print.h"
#include "../rooms.h"

// The head of a screw between cooling fins needs room: a round recess is cut into them down to their ground. Its wall
// is left at their ends only, each piece too narrow for the wall of a hole.

namespace {

/// The ground between the fins with the hole for the screw; null for other round walls.
MOD_FACE GroundWithHole(const MOD_FACE& piece) {
  const Cone room = *ConeOf(piece);
  const auto isHole = [&](const MOD_COEDGE& rim) {
    const MOD_FACE wall = rim.owner_face_partner();
    if (IsHollowCorner(rim) || SideOfAxis(wall) >= 0) return false;
    const Cone hole = *ConeOf(wall);
    return hole.radius < room.radius && AreAroundOneAxis(hole, room);
  };
  for (const MOD_COEDGE& foot : OuterEdges(piece)) {
    const MOD_FACE ground = foot.owner_face_partner();
    if (IsHollowCorner(foot) && LiesAcross(room.axis, ground) && AnyOf(EdgesOf(ground), isHole)) return ground;
  }
  return {};
}

}  // namespace

void PrintHeadRooms(const Part& part) {
  const FacesBySurface bySurface(part.body, Blends());
  Faces seen;
  for (const MOD_FACE& piece : FacesOn(part.body)) {
    if (seen.Contains(piece) || part.known.Contains(piece) || SideOfAxis(piece) >= 0) continue;
    const MOD_FACE ground = GroundWithHole(piece);
    if (ground.isNULL()) continue;
    const Faces room = Those(bySurface.Beside(piece), [&](const MOD_FACE& other) {
      return SideOfAxis(other) < 0 && GroundWithHole(other) == ground;
    });
    seen.AddUniqueList(room);
    if (room.Count() < 3 || !AnyPair(room, LookAtEachOther)) continue;
    part.Print(
        "hole", room,
        Word("diameters", 2 * ConeOf(piece)->radius) + DepthAlong(ground.planar_normal(), HeightOver(ground, room)));
  }
}

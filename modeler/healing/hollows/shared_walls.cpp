#include "modeler/healing/hollows/shared_walls.h"

#include <algorithm>

#include "modeler/healing/checks/line_of_sight.h"
#include "modeler/healing/checks/walls.h"

bool LookAtEachOther(const FaceGroup& walls) {
  return std::any_of(walls.begin(), walls.end(), [&](MDLFace* wall) {
    return IsHollowRound(wall) || StraightAhead(wall, MOD_FACE(wall).get_point_on_face(), walls).face;
  });
}

FaceSet SharedWalls(const FaceGroup& walls) {
  FaceSet shared;
  if (!LookAtEachOther(walls)) return shared;
  const FaceSet set(walls.begin(), walls.end());
  for (const MDLFace* wall : walls)
    ForEachSide(wall, [&](MDLCoEdge* side) {
      if (side->partner[0] && !set.count(side->partner[0]->loop->face) &&
          MOD_COEDGE(side).edge_mid_convexity() == mil_ed_convexity::concave)
        shared.insert(wall);
    });
  return shared;
}

#include "modeler/healing/hollows/walls_beyond.h"

#include <algorithm>
#include <map>

#include "modeler/edits/edit.h"
#include "modeler/euler/euler_rings.h"
#include "modeler/faces/external_loops.h"
#include "modeler/geometry/geometry.h"
#include "modeler/healing/edges/drop_loops.h"
#include "modeler/healing/requests/quick_removal.h"

namespace {

/// On the same surface, on the far side of the others.
MDLFace* FindWallBeyond(MDLFace* face, const std::vector<MDLLoop*>& border) {
  const auto continues = [&](const MDLLoop* loop) {
    return !HaveCommonEdge(loop->face, face) && MOD_FACE(loop->face).geometry_is_same(MOD_FACE(face));
  };
  const auto loop = std::find_if(border.begin(), border.end(), continues);
  return loop == border.end() ? nullptr : (*loop)->face;
}

/// For now the wall has two pieces.
void HandOver(MDLFace* face, MDLFace* wall) {
  while (MDLLoop* const loop = face->loops) {
    for (MDLCoEdge* coedge : Ring(loop->start)) {
      Touch(coedge);
      coedge->pcurve.Nullify();  // in the parameters of the other surface
    }
    MoveLoop(loop, wall);
  }
  Kill(face);
}

}  // namespace

bool RemoveBeforeWallsBeyond(const FaceGroup& faces) {
  const std::vector<MDLLoop*> border = BorderLoops(faces, FaceSet(faces.begin(), faces.end()));
  EditScope scope(faces.front()->body);
  FaceGroup others;
  std::map<MDLFace*, int> walls;  // and in how many pieces they are
  for (MDLFace* face : faces) {
    MDLFace* const wall = FindWallBeyond(face, border);
    if (!wall) {
      others.push_back(face);
      continue;
    }
    walls.emplace(wall, MOD_FACE(wall).num_external_loops());
    HandOver(face, wall);
  }
  const auto isWhole = [](const std::pair<MDLFace* const, int>& wall) {
    return MOD_FACE(wall.first).num_external_loops() <= wall.second;
  };
  return !walls.empty() && !others.empty() && RemoveQuickly(others) &&
         std::all_of(walls.begin(), walls.end(), isWhole) && scope.Keep();
}

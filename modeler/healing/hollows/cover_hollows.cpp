#include "modeler/healing/hollows/cover_hollows.h"

#include <algorithm>

#include "modeler/bodies/lumps.h"
#include "modeler/edits/edit.h"
#include "modeler/faces/external_loops.h"
#include "modeler/healing/checks/line_of_sight.h"
#include "modeler/healing/edges/drop_loops.h"
#include "modeler/healing/hollows/mouths_in.h"
#include "modeler/healing/requests/quick_removal.h"

// A bore from below may end in a pocket, with nothing across that it could run on to. When the pocket is filled, the
// bore has to end there. So it gets a face of its own over its mouth, on the surface of the pocket's wall and looking
// the other way. Then nothing of it is left in the gap. But a bore whose end is seen through the pocket's mouth runs
// on, or the pocket stays: nobody wants it stopped.

namespace {

/// Covers those that look at one of the faces, or at another cover.
bool CoverMouthsIn(const FaceGroup& faces) {
  std::vector<MDLLoop*> mouths = MouthsIn(faces);
  FaceGroup seen = faces;
  for (std::size_t before = 0; before < seen.size();) {
    before = seen.size();
    mouths.erase(std::remove_if(mouths.begin(), mouths.end(),
                                [&](MDLLoop* mouth) {
                                  const bool isBlocked = SeesOneOf(seen, mouth->start->partner[0]);
                                  if (isBlocked) seen.push_back(CoverMouth(mouth));
                                  return isBlocked;
                                }),
                 mouths.end());
  }
  return seen.size() > faces.size();
}

/// Not with all the outside of a part, nor when a hollow that was open to the faces only would stay behind as a bubble.
bool RemoveWhole(const FaceGroup& faces, int shells) {
  return !BorderLoops(faces, FaceSet(faces.begin(), faces.end())).empty() && RemoveQuickly(faces) &&
         CountShells(faces.front()->body) <= shells;
}

}  // namespace

bool RemoveBesideHollows(const FaceGroup& faces) {
  MDLBody* const body = faces.front()->body;
  const int shells = CountShells(body);
  EditScope scope(body);
  return CoverMouthsIn(faces) && RemoveWhole(faces, shells) && scope.Keep();
}

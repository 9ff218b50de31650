#include "modeler/healing/voids_inside.h"

#include <algorithm>

#include "modeler/bodies/volume_checks.h"
#include "modeler/edits/edit.h"
#include "modeler/faces/faces_near.h"
#include "modeler/healing/drop_loops.h"
#include "modeler/records/guarded.h"

namespace {

/// Whether the face and all that hang together with it are closed and lie within the box. If not, they join those that
/// are known to belong to something larger.
bool IsClosedWithin(const FRBox& box, const MDLFace* start, FaceSet& others) {
  FaceSet piece;
  std::vector<const MDLFace*> open{start};
  bool isClosed = true;
  while (isClosed && !open.empty()) {
    const MDLFace* const face = open.back();
    open.pop_back();
    isClosed = !others.count(face) && (box >> MOD_FACE(const_cast<MDLFace*>(face)).get_box());
    if (!piece.insert(face).second) continue;
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next)
      for (const MDLCoEdge* coedge : Ring(loop->start)) {
        isClosed = isClosed && coedge->partner[0];
        if (isClosed && !piece.count(coedge->partner[0]->loop->face)) open.push_back(coedge->partner[0]->loop->face);
      }
  }
  if (!isClosed) others.insert(piece.begin(), piece.end());
  return isClosed;
}

/// Most solids have none, and then nothing has to be measured.
bool MayHoldVoids(const FaceGroup& faces) {
  FRBox box;
  for (MDLFace* face : faces) box |= MOD_FACE(face).get_box();
  MODENT_LIST near;
  FacesNear(MOD_BODY(faces.front()->body), box, near);
  FaceSet others(faces.begin(), faces.end());
  return std::any_of(near.begin(), near.end(), [&](const MOD_FACE& face) {
    return !others.count(face.data()) && IsClosedWithin(box, face.data(), others);
  });
}

}  // namespace

bool RemoveRoundNoVoid(const FaceGroup& faces, const std::function<bool()>& remove) {
  const MOD_BODY body(faces.front()->body);
  EditScope scope(body.data());
  return Guarded([&] {
    const bool mayLeaveVoids = MayHoldVoids(faces) && IsRightWayOut(body);
    return remove() && (!mayLeaveVoids || IsRightWayOut(body)) && scope.Keep();
  });
}

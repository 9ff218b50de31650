#include "modeler/healing/requests/one_by_one.h"

#include "modeler/healing/changes/removal_volume.h"
#include "modeler/healing/checks/closing_check.h"
#include "modeler/healing/requests/quick_removal.h"
#include "modeler/healing/requests/removal_request.h"

namespace {

/// Of faces that all go in the end, few have to wait for others. These may be many in a long chain.
constexpr int kMostWaiting = 4;

/// A bevel may end at others where its border bends the other way, so that it doesn't tell whether material is to be
/// added or taken. Then the whole chain does. A round shows it by itself.
bool RemoveFace(MDLFace* face, int chainDirection) {
  const MODENT_LIST faces = ListOf({face});
  const MOD_BODY body(face->body);
  if (!MOD_FACE(face).is_planar()) return DeleteFacesQuickly(body, faces);
  const RemovalRequest request(body, faces, kPiece + 1 + chainDirection);
  if (request.WasRefused()) return false;
  const int own = DirectionOfGap({face}, BorderTells::always);
  const int direction = own ? own : chainDirection;
  const RemovalVolume volume(faces);
  if (DeleteFacesQuickly(body, faces, [&] { return volume.Gained() * direction >= -FR_RESABS; })) return true;
  request.NoteRefusal();
  return false;
}

/// Again as long as any of them goes.
bool RemoveEachInTurn(const FaceGroup& faces, int direction) {
  std::vector<FaceGroup> each;
  for (MDLFace* face : faces) each.push_back({face});
  int waiting = 0;
  return RemoveInTurn(faces.front()->body, std::move(each), [&](const FaceGroup& face) {
    if (waiting == kMostWaiting) return false;
    const bool isGone = RemoveFace(face.front(), direction);
    waiting += isGone ? -1 : 1;
    return isGone;
  });
}

}  // namespace

bool RemoveOneByOne(const FaceGroup& faces) {
  const RemovalRequest request(MOD_BODY(faces.front()->body), ListOf(faces), kOneByOne);
  if (request.WasRefused()) return false;
  const int direction = DirectionOfGap(faces, BorderTells::always);
  if (RemoveEachInTurn(faces, direction)) return true;
  request.NoteRefusal();
  return false;
}

#include "modeler/healing/one_by_one.h"

#include "modeler/healing/closing_check.h"
#include "modeler/healing/quick_removal.h"
#include "modeler/healing/removal_volume.h"

namespace {

/// Of faces that all go in the end, few have to wait for others. These may be many in a long chain.
constexpr int kMostWaiting = 3;

/// Around one face of a chain the border may not tell whether material is to be added or taken, where around the whole
/// chain it does.
bool RemoveOne(MDLFace* face, int direction) {
  MODENT_LIST one;
  one.add(MOD_FACE(face));
  const RemovalVolume volume(one);
  return DeleteFacesQuickly(MOD_BODY(face->body), one, [&] { return volume.Gained() * direction >= -FR_RESABS; });
}

}  // namespace

bool RemoveOneByOne(const FaceGroup& faces) {
  const int direction = ClosingCheck(faces, BorderTells::always).Direction();
  std::vector<FaceGroup> each;
  for (MDLFace* face : faces) each.push_back({face});
  int waiting = 0;
  return RemoveInTurn(faces.front()->body, each, [&](const FaceGroup& face) {
    if (waiting == kMostWaiting) return false;
    const bool isGone = RemoveOne(face.front(), direction);
    waiting += isGone ? -1 : 1;
    return isGone;
  });
}

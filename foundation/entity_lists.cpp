#include "fr/foundation/list.h"
#include "fr/modeler.h"

namespace {

template <class Handle>
void Push(const AFREntList<Handle>& handles, MODENT_LIST& entities) {
  for (const Handle& handle : handles) entities.push(handle);
}

}  // namespace

void FaceListToModentList(const AFREntList<FRFACE>& faces, MODENT_LIST& entities) {
  Push(faces, entities);
}

void EdgeListToModentList(const AFREntList<FREDGE>& edges, MODENT_LIST& entities) {
  Push(edges, entities);
}

void CopyCoedgesToModentList(const AFREntList<FRCOEDGE>& coedges, MODENT_LIST& entities) {
  Push(coedges, entities);
}

#include "foundation/entity_lists.h"

#include <algorithm>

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

AFREntList<FRFACE> FacesOf(const MOD_BODY& body) {
  MODENT_LIST all;
  body.all_faces(all);
  AFREntList<FRFACE> faces;
  for (const MOD_FACE face : all) faces.Append(face);
  return faces;
}

bool HoldsAny(const AFREntList<FRFACE>& faces, const AFREntList<FRFACE>& wanted) {
  return std::any_of(wanted.begin(), wanted.end(), [&](const FRFACE& face) { return faces.Contains(face); });
}

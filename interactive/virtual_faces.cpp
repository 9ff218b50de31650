#include "fr/interactive/utils.h"
#include "topology/coedges.h"

int InterAFRUtils::GetVirtualFaces(const AFREntList<FRFACE>& feature, const AFREntList<FRFACE>& supports,
                                   const AFREntList<FREDGE>& ignored, AFREntList<FRFACE>* goingOn) {
  int result = 1;
  for (const MOD_FACE face : feature) {
    for (const MOD_COEDGE& coedge : CoedgesOf(face)) {
      const MOD_FACE across = coedge.owner_face_partner();
      if (feature.Contains(across) || supports.Contains(across) || ignored.Contains(coedge.edge())) continue;
      if (!goingOn) return 0;
      goingOn->AddUnique(face);
      result = 0;
    }
  }
  return result;
}

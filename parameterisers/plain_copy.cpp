/*
 * Copies the body of the faces, takes the blends near them off the copy, and pairs faces of both
 * bodies by their index in two lists. The constructor needs at least one face, and takes the body
 * from the first.
 */
#include "parameterisers/plain_copy.h"

#include "fr/cfl.h"
#include "parameterisers/local_blends.h"

PlainCopy::PlainCopy(const AFREntList<FRFACE>& faces) {
  const MOD_BODY body = MOD_FACE(faces[0]).body();
  copy_ = body.copy();
  // Both lists must be filled before blends are removed, while the two bodies still match face for
  // face.
  body.all_faces(originals_);
  copy_.all_faces(copies_);
  AFREntList<FRFACE> around = Of(Surroundings(faces));
  AFRList<CflFeature*> blends;
  AFRList<CflChain*> chains;
  CflRecognizeFilletsAndChamfersLocal(around, blends);
  CflChainChamfils(blends, chains);
  CflSuppressChamfils(copy_, chains);
  CflDeleteChains(chains);
  CflDeleteFeatures(blends);
}

MOD_FACE PlainCopy::Of(const MOD_FACE& face) const {
  int index = 0;
  if (!originals_.find(face, &index)) return {};
  const MOD_FACE copy(copies_[index]);
  // Removed faces keep their place in the list, so that later indices still fit; they are sorted
  // out here.
  return copy.is_live() ? copy : MOD_FACE();
}

AFREntList<FRFACE> PlainCopy::Of(const AFREntList<FRFACE>& faces) const {
  AFREntList<FRFACE> copies;
  for (const MOD_FACE face : faces) {
    const MOD_FACE copy = Of(face);
    if (!copy.isNULL()) copies.AddUnique(copy);
  }
  return copies;
}

AFREntList<FRFACE> PlainCopy::Originals(const AFREntList<FRFACE>& copies) const {
  AFREntList<FRFACE> originals;
  for (const FRFACE& copy : copies) {
    int index = 0;
    if (copies_.find(copy, &index)) originals.AddUnique(MOD_FACE(originals_[index]));
  }
  return originals;
}

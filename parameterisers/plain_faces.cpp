#include "parameterisers/plain_faces.h"

#include "fr/cfl.h"
#include "parameterisers/local_blends.h"

PlainFaces::PlainFaces(const AFREntList<FRFACE>& faces) : faces_(faces) {
  if (!AnyIsMarked(Surroundings(faces))) return;
  const MOD_BODY body = MOD_FACE(faces[0]).body();
  copy_ = body.copy();
  MODENT_LIST originals, copies;  // in the same order
  body.all_faces(originals);
  copy_.all_faces(copies);
  faces_.Clear();
  for (int i = 0; i < originals.num_ents(); ++i)
    if (faces.Contains(MOD_FACE(originals[i]))) faces_.Append(MOD_FACE(copies[i]));
  TakeBlendsOff();
}

/// The copy carries the marks, too: they tell which of the blends found there are to go.
void PlainFaces::TakeBlendsOff() {
  AFREntList<FRFACE> around = Surroundings(faces_);
  AFRList<CflFeature*> found, marked;
  AFRList<CflChain*> chains;
  CflRecognizeFilletsAndChamfersLocal(around, found);
  for (CflFeature* blend : found)
    if (AnyIsMarked(blend->GetFeatureData()->GetFaceList())) marked.Append(blend);
  CflChainChamfils(marked, chains);
  CflSuppressChamfils(copy_, chains);
  CflDeleteChains(chains);
  CflDeleteFeatures(found);
  const AFREntList<FRFACE> all = faces_;
  for (const MOD_FACE face : all)
    if (!face.is_live()) faces_.Remove(face);
}

#include "parameterisers/plain_faces.h"

#include "fr/cfl.h"
#include "parameterisers/local_blends.h"

PlainFaces::PlainFaces(const AFREntList<FRFACE>& faces) : m_faces(faces) {
  if (!AnyIsMarked(Surroundings(faces))) return;
  const MOD_BODY body = MOD_FACE(faces[0]).body();
  m_copy = body.copy();
  MODENT_LIST originals, copies;  // in the same order
  body.all_faces(originals);
  m_copy.all_faces(copies);
  m_faces.Clear();
  for (int i = 0; i < originals.num_ents(); ++i)
    if (faces.Contains(MOD_FACE(originals[i]))) m_faces.Append(MOD_FACE(copies[i]));
  TakeBlendsOff();
}

/// The copy carries the marks, too: they tell which of the blends found there are to go.
void PlainFaces::TakeBlendsOff() {
  AFREntList<FRFACE> around = Surroundings(m_faces);
  AFRList<CflFeature*> found, marked;
  AFRList<CflChain*> chains;
  CflRecognizeFilletsAndChamfersLocal(around, found);
  for (CflFeature* blend : found)
    if (AnyIsMarked(blend->GetFeatureData()->GetFaceList())) marked.Append(blend);
  CflChainChamfils(marked, chains);
  CflSuppressChamfils(m_copy, chains);
  CflDeleteChains(chains);
  CflDeleteFeatures(found);
  const AFREntList<FRFACE> all = m_faces;
  for (const MOD_FACE face : all)
    if (!face.is_live()) m_faces.Remove(face);
}

#include "parameterisers/plain_faces.h"

#include "fr/cfl.h"
#include "parameterisers/local_blends.h"

/// The blends are looked for again, as chains and removal write into their records: the marked ones are the host's.
PlainFaces::PlainFaces(const AFREntList<FRFACE>& faces) : m_undo(MOD_FACE(faces[0]).body()) {
  AFREntList<FRFACE> around = Surroundings(faces);
  AFRList<CflFeature*> found, marked;
  AFRList<CflChain*> chains;
  CflRecognizeFilletsAndChamfersLocal(around, found);
  for (CflFeature* blend : found)
    if (AnyIsMarked(blend->GetFeatureData()->GetFaceList())) marked.Append(blend);
  CflChainChamfils(marked, chains);
  CflSuppressChamfils(MOD_FACE(faces[0]).body(), chains);
  CflDeleteChains(chains);
  CflDeleteFeatures(found);
  for (const MOD_FACE face : faces)
    if (face.is_live()) m_faces.Append(face);
}

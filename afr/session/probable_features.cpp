/*
 * Hands the host's body straight to the local search, with no working copy made here, and lets the
 * host read the faces of what turned up. The list holds its features by bare pointer, so the host
 * ends with LAFRDeleteProbFeatures.
 */
#include "afr/extraction/recognition.h"
#include "fr/afr/session.h"
#include "values/entries.h"

int LAFRFindProbableFeatures(const FRBODY& body, MODENT_LIST& seeds, AFR_Lin_List& features, int) {
  const afr_globals run;
  AFR_LBODY view(MOD_BODY(body), seeds, 1);
  view.SetFeatureList(&features);
  if (view.init() != 1) return 0;
  run_local_extractor_chain(view, features);
  return features.num_entry();
}

void LAFRDeleteProbFeatures(AFR_Lin_List& features) {
  for (ATOMIC_FORM_FEATURE* feature : EntriesOf<ATOMIC_FORM_FEATURE>(features)) delete feature;
  features.clear();
}

int LAFRGetProbFeatureEntityList(int index, const AFR_Lin_List& features, AFREntList<FRFACE>& faces) {
  const auto* const feature = static_cast<const ATOMIC_FORM_FEATURE*>(features[index]);
  if (!feature) return 0;
  for (const FEA_FACE* face = feature->created_face(); face; face = face->next) faces.AddUnique(face->face);
  // Counts the whole created list, while `faces` takes each face once and keeps what it held
  // before, so the two numbers may differ.
  return feature->num_cr_faces();
}

void LAFRBuildCreatedEntList(const AFREntList<FRFACE>& picked, const void* set, int count,
                             AFREntList<FRFACE>& remaining, AFREntList<FRFACE>& created) {
  // The host may pass one list for both, which is then thinned out in place.
  if (&remaining != &picked) remaining = picked;
  if (!set) return;
  for (int i = 0; i < count; ++i) {
    const int id = afr_get_atomic_featureID(set, i);
    // Features count from 0 here and their faces from 1, as AskFace expects.
    for (int j = 1; j <= afr_get_nof_created_faces(set, id); ++j) {
      const FRFACE face = afr_get_created_face_on_part(set, id, j);
      created.Append(face);
      remaining.Remove(face);
    }
  }
}

/*
 * Keeps the faces of recognised features, either as feature and base faces or as a row of lists
 * whose length is fixed at construction and which fill up in order. Deleting a feature also
 * deletes the fillets kept with it.
 */
#include "fr/cfl.h"
#include "fr/udf/feature.h"

UdfFeatureBase::~UdfFeatureBase() {
  CflDeleteFeatures(m_fillets);
}

UdfFacesetFeature::UdfFacesetFeature(const UdfFacesetTemplate* definition, const AFREntList<FRFACE>& featureFaces,
                                     const AFREntList<FRFACE>& baseFaces, UdfEntityMap* map)
    : m_featureFaces(featureFaces), m_baseFaces(baseFaces), m_map(map) {
  SetFeatureDef(definition);
}

UdfGrammarFeature::UdfGrammarFeature(const UdfGrammarTemplate* definition, int numLists)
    : m_lists(static_cast<std::size_t>(std::max(numLists, 0))) {
  SetFeatureDef(definition);
}

void UdfGrammarFeature::AddFaceList(const AFREntList<FRFACE>& faces) {
  // With two lists, a third call changes nothing.
  if (m_count >= static_cast<int>(m_lists.size())) return;
  m_lists[static_cast<std::size_t>(m_count++)] = faces;
}

const AFREntList<FRFACE>& UdfGrammarFeature::GetFaceList(int i) const {
  // Static, so that the reference returned for an index out of range stays valid after the call.
  static const AFREntList<FRFACE> none;
  return i >= 0 && i < static_cast<int>(m_lists.size()) ? m_lists[static_cast<std::size_t>(i)] : none;
}

void UdfGrammarFeature::init() {
  m_lists.clear();
  m_count = 0;
}

#include "fr/cfl.h"
#include "fr/udf/feature.h"

UdfFeatureBase::~UdfFeatureBase() {
  CflDeleteFeatures(m_fillets);
}

UdfFacesetFeature::UdfFacesetFeature(const UdfFacesetTemplate* definition, const AFREntList<FRFACE>& feature_faces,
                                     const AFREntList<FRFACE>& base_faces, UdfEntityMap* map)
    : m_feature_faces(feature_faces), m_base_faces(base_faces), m_map(map) {
  SetFeatureDef(definition);
}

UdfGrammarFeature::UdfGrammarFeature(const UdfGrammarTemplate* definition, int num_lists)
    : m_lists(static_cast<std::size_t>(std::max(num_lists, 0))) {
  SetFeatureDef(definition);
}

void UdfGrammarFeature::AddFaceList(const AFREntList<FRFACE>& faces) {
  if (m_count >= static_cast<int>(m_lists.size())) return;
  m_lists[static_cast<std::size_t>(m_count++)] = faces;
}

void UdfGrammarFeature::init() {
  m_lists.clear();
  m_count = 0;
}

#pragma once

#include <vector>

#include "fr/cfl/feature.h"

/// Where the features lie on the body. Some that hosts make themselves lie nowhere: these are left out.
inline std::vector<CflFeatureData*> TopologiesOf(const AFRList<CflFeature*>& features) {
  std::vector<CflFeatureData*> topologies;
  for (const CflFeature* feature : features)
    if (feature && feature->GetFeatureData()) topologies.push_back(feature->GetFeatureData());
  return topologies;
}

#pragma once

#include "fr/foundation.h"
#include "fr/modeler.h"

/// Whether a feature took material away or added it.
enum class FRVolumeType : int { neither = 0, depression = 1, protrusion = 2 };

/// The same as recognition tells it.
enum VOLUME_TYPE : int { FEA_DEPRESSION = 0, FEA_PROTRUSION = 1, FEA_UNDECIDED = 2 };

constexpr FRVolumeType VolumeTypeOf(VOLUME_TYPE type) {
  return type == FEA_PROTRUSION ? FRVolumeType::protrusion : FRVolumeType::depression;
}

/// What a suppression removes: the feature's faces, and faces around it that stay.
class FR_API FRVolumeFeature : public FRObject {
 public:
  FRVolumeFeature(const AFREntList<FRFACE>& featureFaces, const AFREntList<FRFACE>& baseFaces, FRVolumeType type);

  const AFREntList<FRFACE>& GetFeatureFaces() const { return m_featureFaces; }
  const AFREntList<FRFACE>& GetBaseFaces() const { return m_baseFaces; }
  FRVolumeType GetVolumeType() const { return m_type; }
  void SetFeatureFaces(const AFREntList<FRFACE>& faces);
  void SetBaseFaces(const AFREntList<FRFACE>& faces);

 private:
  AFREntList<FRFACE> m_featureFaces;  // each face once, as in the base faces
  AFREntList<FRFACE> m_baseFaces;
  FRVolumeType m_type;
};

class FR_API FRFeatureUtil {
 public:
  /// The feature faces' coedges along which they meet the rest of the body.
  static AFREntList<FRCOEDGE> GetBoundaryCoedges(const FRVolumeFeature* feature);
};

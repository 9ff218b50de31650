#pragma once

#include "fr/suppression.h"
#include "tests/solids.h"

// What the tests of this module say about features.

inline bool LiesOn(const MOD_BODY& body, const FRPosition& point) {
  MODENT_LIST faces;
  body.all_faces(faces);
  for (const MOD_FACE face : faces)
    if (face.get_shortest_distance(point) < 1e-5) return true;
  return false;
}

/// The faces that a part has and the same part without the feature hasn't.
inline AFREntList<FRFACE> FeatureFaces(const MOD_BODY& body, const MOD_BODY& without) {
  MODENT_LIST faces;
  body.all_faces(faces);
  AFREntList<FRFACE> feature;
  for (const MOD_FACE face : faces)
    if (!LiesOn(without, face.get_point_on_face())) feature.Append(face);
  return feature;
}

inline FRVolumeFeature FeatureOf(const MOD_BODY& body, const MOD_BODY& without,
                                 FRVolumeType type = FRVolumeType::neither) {
  return FRVolumeFeature(FeatureFaces(body, without), {}, type);
}

#include "parameterisers/local_blends.h"

#include <algorithm>

LocalBlends::LocalBlends(const AFREntList<FRFACE>& faces) {
  AFREntList<FRFACE> around = Surroundings(faces);
  if (AnyIsMarked(around)) return;
  CflRecognizeFilletsAndChamfersLocal(around, m_blends);
  CflAddFeatureFaceAttribs(m_blends);
}
LocalBlends::~LocalBlends() {
  CflRemoveFeatureFaceAttribs(m_blends);
  CflDeleteFeatures(m_blends);
}

/// Blends lean on the faces, their corners on them. Openings inside a face lead to other features: a plate has
/// thousands of them.
AFREntList<FRFACE> Surroundings(AFREntList<FRFACE> faces) {
  constexpr int kRings = 3;
  for (int ring = 0; ring < kRings; ++ring) {
    for (const MOD_FACE face : AFREntList<FRFACE>(faces)) {
      MODENT_LIST all, beside;
      face.get_adjacent_faces(all, &beside);
      for (const MOD_FACE next : beside) faces.AddUnique(next);
    }
  }
  return faces;
}

bool AnyIsMarked(const AFREntList<FRFACE>& faces) {
  return std::any_of(faces.begin(), faces.end(),
                     [](const FRFACE& face) { return QueryCflFeatureFaceAttrib(face) != nullptr; });
}

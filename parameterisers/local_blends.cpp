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
      MODENT_LIST outline;
      face.all_coedges(&outline, nullptr);
      for (const MOD_COEDGE coedge : outline)
        if (!coedge.partner().isNULL()) faces.AddUnique(coedge.owner_face_partner());
    }
  }
  return faces;
}

bool AnyIsMarked(const AFREntList<FRFACE>& faces) {
  return std::any_of(faces.begin(), faces.end(),
                     [](const FRFACE& face) { return QueryCflFeatureFaceAttrib(face) != nullptr; });
}

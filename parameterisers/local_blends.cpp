#include "parameterisers/local_blends.h"

#include <algorithm>

#include "fr/topology.h"

LocalBlends::LocalBlends(const AFREntList<FRFACE>& faces) {
  AFREntList<FRFACE> around = Surroundings(faces);
  if (AnyIsMarked(around)) return;
  CflRecognizeFilletsAndChamfersLocal(around, blends_);
  CflAddFeatureFaceAttribs(blends_);
}
LocalBlends::~LocalBlends() {
  CflRemoveFeatureFaceAttribs(blends_);
  CflDeleteFeatures(blends_);
}

/// Blends lean on the faces, their corners on them.
AFREntList<FRFACE> Surroundings(AFREntList<FRFACE> faces) {
  constexpr int kRings = 3;
  for (int ring = 0; ring < kRings; ++ring) {
    AFREntList<FRFACE> around;
    FRFaceUtil::GetAdjacentFaces(faces, around);
    faces.AddUniqueList(around);
  }
  return faces;
}

bool AnyIsMarked(const AFREntList<FRFACE>& faces) {
  return std::any_of(faces.begin(), faces.end(),
                     [](const FRFACE& face) { return QueryCflFeatureFaceAttrib(face) != nullptr; });
}

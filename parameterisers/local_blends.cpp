#include "parameterisers/local_blends.h"

#include "fr/topology.h"

LocalBlends::LocalBlends(const AFREntList<FRFACE>& faces) {
  AFREntList<FRFACE> around = Surroundings(faces);
  CflRecognizeFilletsAndChamfersLocal(around, blends_);
  CflAddFeatureFaceAttribs(blends_);
}
/// Faces that the host has marked keep its marks.
LocalBlends::~LocalBlends() {
  for (const CflFeature* blend : blends_) {
    const AFREntList<FRFACE> faces = blend->GetFeatureData()->GetFaceList();
    if (QueryCflFeatureFaceAttrib(faces[0]) == blend) CflRemoveFeatureFaceAttribs2(faces);
  }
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

/*
 * Runs a recognizer given as template argument on a part and holds the features it finds until the
 * test is done. The two free functions turn a pocket's raw arrays into geometry types that tests
 * can compare.
 */
#pragma once

#include "fr/cfl.h"
#include "pockets/pool/fillet_tags.h"
#include "tests/pockets/parts.h"

/// What one recognizer finds on a part, or on its faces at these points.
template <class Recognizer>
class FoundPockets {
 public:
  explicit FoundPockets(const MOD_BODY& part, const FRMcPocketRecognitionOptions& options = {}) : body(part) {
    Recognizer(options).RecognizeBody(body, features);
  }
  FoundPockets(const MOD_BODY& part, std::initializer_list<FRPosition> faces) : body(part) {
    Recognizer(FRMcPocketRecognitionOptions()).RecognizeOnFaces(body, FacesAt(body, faces), features);
  }
  ~FoundPockets() {
    // Features and fillet tags go here, in the body of the destructor, while the part and the
    // session still exist.
    for (FRMcPocketFeature* feature : features) delete feature;
    RemoveFilletFaceTags(body);
  }
  // The features are owned through plain pointers, so a copy would delete them twice.
  FoundPockets(const FoundPockets&) = delete;
  FoundPockets& operator=(const FoundPockets&) = delete;

 private:
  // Declared first, so it starts before the recognizer runs and ends after the body is gone.
  PocketSession m_session;

 public:
  MOD_BODY body;
  AFRList<FRMcPocketFeature*> features;
};

inline FRUnitVector AxisOf(const FRMcPocketFeature& pocket) {
  double axis[3];
  pocket.GetAxis(axis);
  return FRUnitVector(axis);
}

inline FRPosition BottomOf(const FRMcPocketFeature& pocket) {
  double bottom[3];
  pocket.GetBottomAxialPoint(bottom);
  return FRPosition(bottom);
}

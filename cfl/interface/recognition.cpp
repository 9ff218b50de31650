#include "cfl/interface/guarded_call.h"
#include "cfl/recognizers/chamfer_recognizer.h"
#include "cfl/recognizers/fillet_recognizer.h"

// Each call makes the recognisers it needs on private copies of the controls, and leaves
// no cache behind, also when something throws half-way.

namespace {

/// The caches that recognition leaves on faces and edges, for one call.
struct CallCaches {
  CallCaches() = default;
  ~CallCaches() { CflDropCaches(); }
  CallCaches(const CallCaches&) = delete;
  CallCaches& operator=(const CallCaches&) = delete;
};

/// What both recognisers found, chamfers first. Features that an exception leaves here go
/// with it.
class FoundFeatures {
 public:
  FoundFeatures() = default;
  ~FoundFeatures() {
    CflDeleteFeatures(chamfers);
    CflDeleteFeatures(fillets);
  }
  FoundFeatures(const FoundFeatures&) = delete;
  FoundFeatures& operator=(const FoundFeatures&) = delete;
  void HandOver(AFRList<CflFeature*>& features) {
    features.AddUniqueList(chamfers).AddUniqueList(fillets);
    chamfers.Clear();
    fillets.Clear();
  }
  AFRList<CflFeature*> chamfers, fillets;
};

CflLocalPropagation SpreadOf(const CflInteractiveControls* controls) {
  return CopyOf(controls).GetLocalPropagation();
}

}  // namespace

FROutcome CflRecognizeFillets(const FRBODY& body, AFRList<CflFeature*>& features, const CflFilletControls* controls) {
  const CflFilletControls copy = CopyOf(controls);
  return CflGuardedCall([&] {
    features.Clear();
    const CallCaches caches;
    CflFilletRecognizer(copy).Recognize(body, features);
  });
}

FROutcome CflRecognizeChamfers(const FRBODY& body, AFRList<CflFeature*>& features, const CflChamferControls* controls) {
  const CflChamferControls copy = CopyOf(controls);
  return CflGuardedCall([&] {
    features.Clear();
    const CallCaches caches;
    CflChamferRecognizer(copy).Recognize(body, features);
  });
}

// Chamfers first: their marks on the faces keep the fillet tests away from them.
FROutcome CflRecognizeFilletsAndChamfers(const FRBODY& body, AFRList<CflFeature*>& features,
                                         const CflFilletControls* filletControls,
                                         const CflChamferControls* chamferControls) {
  const CflFilletControls filletCopy = CopyOf(filletControls);
  const CflChamferControls chamferCopy = CopyOf(chamferControls);
  return CflGuardedCall([&] {
    features.Clear();
    const CallCaches caches;
    FoundFeatures found;
    CflFilletRecognizer fillets(filletCopy);
    CflChamferRecognizer(chamferCopy).Recognize(body, found.chamfers);
    fillets.Recognize(body, found.fillets);
    found.HandOver(features);
  });
}

FROutcome CflRecognizeFilletsLocal(AFREntList<FRFACE>& faces, AFRList<CflFeature*>& features,
                                   const CflFilletControls* controls, const CflInteractiveControls* spread) {
  const CflFilletControls copy = CopyOf(controls);
  return CflGuardedCall([&] {
    features.Clear();
    const CallCaches caches;
    CflFilletRecognizer(copy).RecognizeLocal(faces, features, SpreadOf(spread));
  });
}

FROutcome CflRecognizeChamfersLocal(AFREntList<FRFACE>& faces, AFRList<CflFeature*>& features,
                                    const CflChamferControls* controls, const CflInteractiveControls* spread) {
  const CflChamferControls copy = CopyOf(controls);
  return CflGuardedCall([&] {
    features.Clear();
    const CallCaches caches;
    CflChamferRecognizer(copy).RecognizeLocal(faces, features, SpreadOf(spread));
  });
}

FROutcome CflRecognizeFilletsAndChamfersLocal(AFREntList<FRFACE>& faces, AFRList<CflFeature*>& features,
                                              const CflFilletControls* filletControls,
                                              const CflChamferControls* chamferControls,
                                              const CflInteractiveControls* spread) {
  const CflFilletControls filletCopy = CopyOf(filletControls);
  const CflChamferControls chamferCopy = CopyOf(chamferControls);
  return CflGuardedCall([&] {
    features.Clear();
    const CallCaches caches;
    FoundFeatures found;
    CflFilletRecognizer fillets(filletCopy);
    CflChamferRecognizer(chamferCopy).RecognizeLocal(faces, found.chamfers, SpreadOf(spread));
    fillets.RecognizeLocal(faces, found.fillets, SpreadOf(spread));
    found.HandOver(features);
  });
}

/*
 * Runs fillet and chamfer recognition on a whole body or from given faces. The public calls go
 * through Fill, which guards against exceptions, empties the result list and drops the caches at
 * the end. Calls for one kind write straight into the caller's list; calls for both collect in
 * FoundFeatures and hand over only when both recognisers have finished. Features that reach the
 * caller's list are the caller's to delete.
 */
#include "cfl/interface/guarded_call.h"
#include "cfl/recognizers/chamfer_recognizer.h"
#include "cfl/recognizers/fillet_recognizer.h"

// Each call makes the recognisers it needs, on copies of the controls, and leaves no cache behind, also when something
// throws half-way.

namespace {

/// The caches that recognition leaves on faces and edges, for one call.
struct CallCaches {
  CallCaches() = default;
  ~CallCaches() { CflDropCaches(); }
  // A copy would drop the caches a second time, possibly while recognition still uses them.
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
    // The destructor deletes what is still in these lists, so without the clearing the caller
    // would be left with dangling pointers.
    chamfers.Clear();
    fillets.Clear();
  }
  AFRList<CflFeature*> chamfers, fillets;
};

// Null controls give the propagation of default-constructed ones.
CflLocalPropagation SpreadOf(const CflInteractiveControls* controls) {
  return CopyOf(controls).GetLocalPropagation();
}

/// `recognise` puts its features into the list, which is emptied before.
template <class Recognise>
FROutcome Fill(AFRList<CflFeature*>& features, const Recognise& recognise) {
  return CflGuardedCall([&] {
    // Clearing only forgets the pointers: a caller that still owns features in the list has to
    // delete them before the call.
    features.Clear();
    // Needs a name: a temporary would drop the caches at once, before `recognise` runs.
    const CallCaches caches;
    recognise();
  });
}

/// Chamfers first: their marks on the faces keep the fillet tests away from them.
template <class Recognise>
FROutcome FillWithBoth(AFRList<CflFeature*>& features, const CflFilletControls* filletControls,
                       const CflChamferControls* chamferControls, const Recognise& recognise) {
  return Fill(features, [&] {
    FoundFeatures found;
    CflFilletRecognizer fillets(CopyOf(filletControls));
    CflChamferRecognizer chamfers(CopyOf(chamferControls));
    recognise(chamfers, found.chamfers);
    // If this throws, the chamfers already found are deleted with `found`, and the caller's list
    // stays empty.
    recognise(fillets, found.fillets);
    found.HandOver(features);
  });
}

}  // namespace

FROutcome CflRecognizeFillets(const FRBODY& body, AFRList<CflFeature*>& features, const CflFilletControls* controls) {
  return Fill(features, [&] { CflFilletRecognizer(CopyOf(controls)).Recognize(body, features); });
}

FROutcome CflRecognizeChamfers(const FRBODY& body, AFRList<CflFeature*>& features, const CflChamferControls* controls) {
  return Fill(features, [&] { CflChamferRecognizer(CopyOf(controls)).Recognize(body, features); });
}

FROutcome CflRecognizeFilletsAndChamfers(const FRBODY& body, AFRList<CflFeature*>& features,
                                         const CflFilletControls* filletControls,
                                         const CflChamferControls* chamferControls) {
  // The lambda runs twice, first for the chamfer list and then for the fillet list.
  return FillWithBoth(
      features, filletControls, chamferControls,
      [&](CflRecognizer& recogniser, AFRList<CflFeature*>& found) { recogniser.Recognize(body, found); });
}

FROutcome CflRecognizeFilletsLocal(AFREntList<FRFACE>& faces, AFRList<CflFeature*>& features,
                                   const CflFilletControls* controls, const CflInteractiveControls* spread) {
  return Fill(features,
              [&] { CflFilletRecognizer(CopyOf(controls)).RecognizeLocal(faces, features, SpreadOf(spread)); });
}

FROutcome CflRecognizeChamfersLocal(AFREntList<FRFACE>& faces, AFRList<CflFeature*>& features,
                                    const CflChamferControls* controls, const CflInteractiveControls* spread) {
  return Fill(features,
              [&] { CflChamferRecognizer(CopyOf(controls)).RecognizeLocal(faces, features, SpreadOf(spread)); });
}

FROutcome CflRecognizeFilletsAndChamfersLocal(AFREntList<FRFACE>& faces, AFRList<CflFeature*>& features,
                                              const CflFilletControls* filletControls,
                                              const CflChamferControls* chamferControls,
                                              const CflInteractiveControls* spread) {
  return FillWithBoth(features, filletControls, chamferControls,
                      [&](CflRecognizer& recogniser, AFRList<CflFeature*>& found) {
                        // Both runs get the same list of faces and the same propagation setting.
                        recogniser.RecognizeLocal(faces, found, SpreadOf(spread));
                      });
}

#include "fr/holes.h"
#include "holes/interface/guarded_call.h"

namespace {

template <class T>
FROutcome DeleteAll(AFRList<T*>& list) {
  return FRHoleGuardedCall([&] {
    for (T* element : list) delete element;
    list.Clear();
  });
}

/// Nothing is worked out, and that is what the host hears.
FROutcome NotWorkedOut() {
  return FRHoleAbortableCall([] { return FROutcome(FRMsg::FRHOLE_ERROR_exception); });
}

}  // namespace

FROutcome FRHoleDeleteFeatures(AFRList<FRHoleFeature*>& features) {
  return DeleteAll(features);
}
FROutcome FRHoleDeleteChains(AFRList<FRHoleChain*>& chains) {
  return DeleteAll(chains);
}
FROutcome FRHoleDeleteLayers(AFRList<FRHoleLayer*>& layers) {
  return DeleteAll(layers);
}

FROutcome FRHoleCollectCoaxialChains(AFRList<FRHoleLayer*>&, AFRList<FRCoaxialChainInfo*>&,
                                     const FRHoleCoaxialChainControls&) {
  return NotWorkedOut();
}
FROutcome FRHoleGetNCHoleInfo(FRHoleFeature*, const FRCoaxialChainInfo&, FRHoleNCMcInfo&, const FRHoleNCInfoControls&) {
  return NotWorkedOut();
}
FROutcome FRHoleDeleteCoaxChainInfo(AFRList<FRCoaxialChainInfo*>&) {
  return FRMsg::FRHOLE_ERROR_exception;
}

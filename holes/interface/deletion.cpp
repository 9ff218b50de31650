/*
 * Deletes the objects in the host's lists under the exception guard alone, without asking whether
 * to go on, while the coaxial functions do no work and return an error.
 */
#include "foundation/delete_all.h"
#include "fr/holes.h"
#include "holes/interface/guarded_call.h"

namespace {

/// Nothing is worked out, and that is what the host hears.
FROutcome NotWorkedOut() {
  // A host that answers 0, before or after, gets the termination code instead.
  return FRHoleAbortableCall([] { return FROutcome(FRMsg::FRHOLE_ERROR_exception); });
}

}  // namespace

FROutcome FRHoleDeleteFeatures(AFRList<FRHoleFeature*>& features) {
  return FRHoleGuardedCall([&] { DeleteAll(features); });
}
FROutcome FRHoleDeleteChains(AFRList<FRHoleChain*>& chains) {
  return FRHoleGuardedCall([&] { DeleteAll(chains); });
}
FROutcome FRHoleDeleteLayers(AFRList<FRHoleLayer*>& layers) {
  return FRHoleGuardedCall([&] { DeleteAll(layers); });
}

FROutcome FRHoleCollectCoaxialChains(AFRList<FRHoleLayer*>&, AFRList<FRCoaxialChainInfo*>&,
                                     const FRHoleCoaxialChainControls&) {
  return NotWorkedOut();
}
FROutcome FRHoleGetNCHoleInfo(FRHoleFeature*, const FRCoaxialChainInfo&, FRHoleNCMcInfo&, const FRHoleNCInfoControls&) {
  return NotWorkedOut();
}
// Returns the code directly, so the host isn't asked here.
FROutcome FRHoleDeleteCoaxChainInfo(AFRList<FRCoaxialChainInfo*>&) {
  return FRMsg::FRHOLE_ERROR_exception;
}

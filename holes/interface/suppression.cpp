/*
 * Passes chains or layers to the suppressor inside the abortable frame, without using the body, so
 * a termination outcome can also follow work already done.
 */
#include "holes/interface/guarded_call.h"
#include "holes/suppressor/suppressor.h"

FROutcome FRHoleSuppressFeatures(FRBODY, AFRList<FRHoleChain*>& chains, const FRHoleSuppressorControls& controls) {
  return FRHoleAbortableCall([&] { FRHoleSuppressor(controls).SuppressChains(chains); });
}

FROutcome FRHoleSuppressFeatures(FRBODY, AFRList<FRHoleLayer*>& layers, const FRHoleSuppressorControls& controls) {
  return FRHoleAbortableCall([&] { FRHoleSuppressor(controls).SuppressLayers(layers); });
}

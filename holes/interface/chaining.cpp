/*
 * Hands the host's lists to the chainer, the profile generator and the rounding functions. Chains
 * and layers are cleared inside the abortable frame, so a refusal before the work leaves the
 * caller's list as it was. A refusal after the work changes only the outcome, and the lists keep
 * what was done.
 */
#include "holes/chaining/chainer.h"
#include "holes/chaining/profiles.h"
#include "holes/chaining/rounding.h"
#include "holes/interface/guarded_call.h"

FROutcome FRHoleChainFeatures(AFRList<FRHoleFeature*>& features, AFRList<FRHoleChain*>& chains,
                              const FRHoleChainerControls& controls) {
  return FRHoleAbortableCall([&] {
    chains.Clear();
    FRHoleChainer(controls).CreateChains(features, chains);
  });
}

FROutcome FRHoleChainFeatures(AFRList<FRHoleFeature*>& features, AFRList<FRHoleLayer*>& layers,
                              const FRHoleChainerControls& controls) {
  return FRHoleAbortableCall([&] {
    layers.Clear();
    FRHoleChainer(controls).CreateLayers(features, layers);
  });
}

FROutcome FRHoleChainGenerateProfiles(AFRList<FRHoleChain*>& chains) {
  return FRHoleAbortableCall([&] { GenerateChainProfiles(chains); });
}

FROutcome FRHoleRoundParameterValuesByDigits(AFRList<FRHoleChain*>& chains, int digits) {
  return FRHoleAbortableCall([&] {
    const double power = std::pow(10.0, std::abs(digits));
    // The step is a power of ten: 2 digits give 0.01, 0 gives 1 and -1 gives 10.
    RoundParameterValues(chains, ToMultipleOf(digits > 0 ? 1 / power : power));
  });
}

FROutcome FRHoleRoundParameterValuesByTolerance(AFRList<FRHoleChain*>& chains, double tolerance) {
  // A negative tolerance rounds nothing; the host is asked just once, and its answer decides
  // between the default outcome and termination.
  if (tolerance < 0)
    return FRHoleGuardedCall([] { return FRHoleMayGoOn() ? FROutcome() : FRMsg::FRHOLE_ERROR_termination; });
  return FRHoleAbortableCall([&] { RoundParameterValues(chains, ToWholeNumberWithin(tolerance)); });
}

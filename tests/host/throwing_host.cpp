/*
 * Expects recognition, chain, removal and rounding calls to turn an exception thrown by the host's
 * callback into an exception code. The body and lists are made first, the callback is put in place
 * next, and the calls run while the table is being filled.
 */
#include <gtest/gtest.h>

#include <new>

#include "fr/cfl.h"
#include "fr/holes.h"
#include "tests/solids.h"

namespace {

int Throw(int, ...) {
  throw std::bad_alloc();
}

}  // namespace

// Runs out of memory whenever it is told something. The calls answer with their exception codes.
TEST(ThrowingHost, HearsOfItInTheOutcome) {
  const MOD_BODY body = Fillet(Plate(20) - Drill(8, 40), 2, {{50, 30, -10}});
  AFRList<CflFeature*> fillets;
  AFRList<FRHoleFeature*> holes;
  AFRList<FRHoleChain*> chains;
  AFRList<FRHoleLayer*> layers;
  AFRList<FRCoaxialChainInfo*> coaxial;
  AFREntList<FRFACE> faces;
  faces.Append(body.face());
  afr_register_notifications(Throw, nullptr);
  const struct {
    const char* what;
    FROutcome outcome;
    FRMsg code;
  } calls[] = {
      {"fillets", CflRecognizeFillets(body, fillets), FRMsg::CFL_ERROR_exception},
      {"holes", FRHoleRecognizeFeatures(body, holes, {}), FRMsg::FRHOLE_ERROR_exception},
      {"holes around a face", FRHoleRecognizeLocalFeatures(faces, holes, {}, {}), FRMsg::FRHOLE_ERROR_exception},
      {"holes of a surface model", FRHoleRecognizeFeaturesOnSurfaceModels(body, body.face(), holes, {}),
       FRMsg::FRHOLE_ERROR_exception},
      {"chains", FRHoleChainFeatures(holes, chains, {}), FRMsg::FRHOLE_ERROR_exception},
      {"coaxial chains", FRHoleCollectCoaxialChains(layers, coaxial, {}), FRMsg::FRHOLE_ERROR_exception},
      {"removal", FRHoleSuppressFeatures(body, chains, {}), FRMsg::FRHOLE_ERROR_exception},
      {"rounding", FRHoleRoundParameterValuesByTolerance(chains, -1), FRMsg::FRHOLE_ERROR_exception},
  };
  // The outcomes are already stored in the table, so the callback can go before they are compared
  // and won't throw into tests that run later.
  afr_register_notifications(nullptr, nullptr);
  for (const auto& call : calls) EXPECT_EQ(call.outcome.GetErrorCode(), FRMessageCode(call.code)) << call.what;
}

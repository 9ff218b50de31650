#include "foundation/guarded_call.h"
#include "fr/pockets.h"
#include "pockets/interface/modeler_state.h"
#include "pockets/model/suppressor.h"

FROutcome FRMcPocketSuppressAndParameterizeExtrudes(const FRBODY& body, AFRList<FRMcPocketCluster*>& clusters) {
  return FRGuardedCall(FRMsg::MCPOCKET_ERROR_exception, [&] {
    const McPocketFilletMarks marks;
    McPocketSuppressor(body).SuppressPocketFeatures(clusters);
  });
}

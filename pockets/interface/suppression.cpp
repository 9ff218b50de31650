/*
 * Hands the clusters to McPocketSuppressor, once the body's fillet tags have been kept under
 * default options.
 */
#include "foundation/guarded_call.h"
#include "fr/pockets.h"
#include "pockets/interface/suppressor.h"
#include "pockets/pool/fillet_tags.h"

FROutcome FRMcPocketSuppressAndParameterizeExtrudes(const FRBODY& body, AFRList<FRMcPocketCluster*>& clusters) {
  return FRGuardedCall(FRMsg::MCPOCKET_ERROR_exception, [&] {
    KeepFilletFaceTags(body, FRMcPocketRecognitionOptions());
    McPocketSuppressor(body).SuppressPocketFeatures(clusters);
  });
}

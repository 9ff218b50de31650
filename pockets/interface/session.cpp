/*
 * Defines and removes the attribute types that pocket recognition uses, and frees the clusters and
 * features that a caller holds.
 */
#include "foundation/guarded_call.h"
#include "fr/pockets.h"
#include "pockets/model/attributes.h"
#include "pockets/pool/fillet_tags.h"
#include "pockets/setup/visible_marks.h"

// The types of the visible groups come with their first mark.
FROutcome McPocketInitializeSession() {
  return FRGuardedCall(FRMsg::MCPOCKET_ERROR_exception, [] {
    // The types are defined through a face, so a small cylinder lends one and is deleted after the
    // last definition.
    MOD_BODY anchor = mil_modeler->create_body_from_cyl(FRPosition(0, 0, 0), FRXAxis, 1.0, 1.0);
    const MOD_ENT face = anchor.face().entity();
    DefineFilletTagTypes(face);
    DefineMcPocketSupportFaceAttribType(face);
    DefineMcPocketFeatureFaceAttribType(face);
    anchor.delete_body();
  });
}

FROutcome McPocketTerminateSession(FRBODY body) {
  return FRGuardedCall(FRMsg::MCPOCKET_ERROR_exception, [&] {
    // The body's tags go while their types still exist. With a null body only the types and the
    // negated fillets are dealt with.
    if (!body.isNULL()) RemoveFilletFaceTags(body);
    RemoveFilletTagTypes();
    RemoveMcPocketFeatureFaceAttribType();
    RemoveMcPocketSupportFaceAttribType();
    RemoveMcPocketVisibleFaceAttribType();
    RemoveMcPocketVisibleEdgeAttribType();
    ClearNegatedFillets();
  });
}

FROutcome FRMcPocketDeleteClusters(AFRList<FRMcPocketCluster*>& clusters) {
  return FRGuardedCall(FRMsg::MCPOCKET_ERROR_exception, [&] {
    for (FRMcPocketCluster* cluster : clusters) {
      if (!cluster) continue;
      // Features go first, as they are reached through their cluster.
      for (FRMcPocketFeature* feature : cluster->GetFeatures()) delete feature;
      delete cluster;
    }
    clusters.Clear();
  });
}

// Nulls the caller's own pointer, so a second call with it deletes nothing.
FROutcome FRMcPocketDeleteFeature(FRMcPocketFeature*& feature) {
  return FRGuardedCall(FRMsg::MCPOCKET_ERROR_exception, [&] {
    delete feature;
    feature = nullptr;
  });
}

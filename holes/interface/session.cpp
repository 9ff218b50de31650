/*
 * Defines the two kinds of face mark when a session starts and removes them when it ends, so the
 * host has to start the session before it calls anything that finds or attaches marks.
 */
#include "fr/holes.h"
#include "holes/interface/guarded_call.h"
#include "holes/model/attribute_types.h"

AttributeType<FRHoleAttribute> g_holeAttribType("KVR_QVBFEATURE_ATTRIBUTE");
AttributeType<FRHoleFeatureFaceAttrib> g_holeFeatureFaceAttribType("FRHoleFeatureFaceAttrib");

namespace {

/// The session functions alone tell the host of an exception.
FROutcome TellOfException(const FROutcome& outcome) {
  if (!outcome.ok()) FRTellOfException();
  return outcome;
}

void DefineHoleAttribTypes() {
  // A definition needs an entity, so a small cylinder lends its face and is deleted once both
  // types are defined.
  MOD_BODY anchor = mil_modeler->create_body_from_cyl(FRPosition(0, 0, 0), FRXAxis, 1.0, 1.0);
  g_holeAttribType.Define(anchor.face().entity());
  g_holeFeatureFaceAttribType.Define(anchor.face().entity());
  anchor.delete_body();
}

void RemoveHoleAttribTypes() {
  g_holeAttribType.Remove();
  g_holeFeatureFaceAttribType.Remove();
}

}  // namespace

FROutcome FRHoleInitializeSession() {
  return TellOfException(FRHoleGuardedCall(DefineHoleAttribTypes));
}
FROutcome FRHoleTerminateSession() {
  return TellOfException(FRHoleGuardedCall(RemoveHoleAttribTypes));
}

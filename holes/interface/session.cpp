#include "fr/holes.h"
#include "holes/interface/guarded_call.h"
#include "holes/model/attribute_types.h"

MOD_ATTRIB_DEF* g_holeAttribType = nullptr;
MOD_ATTRIB_DEF* g_holeFeatureFaceAttribType = nullptr;

namespace {

const MOD_ATTRIB_DEF& Defined(MOD_ATTRIB_DEF*& type, const char* name, const MOD_ENT& entity) {
  if (!type) type = MOD_ATTRIB_DEF::define_attrib_type(name, entity);
  return *type;
}

/// The session functions alone tell the host of an exception.
FROutcome TellOfException(const FROutcome& outcome) {
  int none = 0;
  if (!outcome.ok()) afr_notify_application(FRMsg::AFR_EXCEPTION, &none);
  return outcome;
}

}  // namespace

const MOD_ATTRIB_DEF& HoleAttribType(const MOD_ENT& entity) {
  return Defined(g_holeAttribType, "KVR_QVBFEATURE_ATTRIBUTE", entity);
}
const MOD_ATTRIB_DEF& HoleFeatureFaceAttribType(const MOD_ENT& entity) {
  return Defined(g_holeFeatureFaceAttribType, "FRHoleFeatureFaceAttrib", entity);
}

void DefineHoleAttribTypes() {
  MOD_BODY anchor = mil_modeler->create_body_from_cyl(FRPosition(0, 0, 0), FRXAxis, 1.0, 1.0);
  HoleAttribType(anchor.face().entity());
  HoleFeatureFaceAttribType(anchor.face().entity());
  anchor.delete_body();
}

void RemoveHoleAttribTypes() {
  MOD_ATTRIB_DEF::remove_attrib_type(g_holeAttribType);
  MOD_ATTRIB_DEF::remove_attrib_type(g_holeFeatureFaceAttribType);
}

FROutcome FRHoleInitializeSession() {
  return TellOfException(FRHoleGuardedCall(DefineHoleAttribTypes));
}
FROutcome FRHoleTerminateSession() {
  return TellOfException(FRHoleGuardedCall(RemoveHoleAttribTypes));
}

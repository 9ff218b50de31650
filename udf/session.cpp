/*
 * Opens and closes the session, of which there is one at a time. Starting registers the attribute
 * kinds, asks the application for the modeler's factory, and makes a box on whose face the
 * attribute types are defined. CloseSession removes types, body and kinds in the reverse order,
 * after a failed start as well as at the end.
 */
#include "foundation/guarded_call.h"
#include "fr/udf.h"
#include "udf/faces/attributes.h"
#include "udf/faces/kind_registry.h"

std::ofstream* udf_globals::UdfLogFile = nullptr;
std::ofstream* udf_globals::UdfDebugFile = nullptr;

namespace {

bool is_open = false;
MOD_BODY session_body;

/// A host may use one stream for both.
void DeleteStreams() {
  if (udf_globals::UdfDebugFile != udf_globals::UdfLogFile) delete udf_globals::UdfDebugFile;
  delete udf_globals::UdfLogFile;
  udf_globals::UdfLogFile = udf_globals::UdfDebugFile = nullptr;
}

void CloseSession() {
  RemoveUdfAttributeTypes();
  session_body.delete_body();
  session_body = MOD_BODY();
  ClearAttributeKinds();
}

}  // namespace

FROutcome UdfInitializeSession() {
  if (is_open) return FRMsg::UDF_ERROR_cannot_create_template;
  const FROutcome outcome = FRReportedCall(FRMsg::UDF_ERROR_initialize_failed, [] {
    RegisterAttributeKinds();
    void* factory = nullptr;
    afr_notify_application(FRMsg::PRE_GENAFR_GET_MODELER, &factory);
    mil_modeler->init(factory);
    session_body = mil_modeler->create_body_from_box(FRBox({-5, -5, -5}, {5, 5, 5}), FRZAxis);
    DefineUdfAttributeTypes(session_body.face());
    // Set last: if a step above fails it is still false, and the check below clears what was half
    // set up.
    is_open = true;
  });
  if (!is_open) CloseSession();
  return outcome;
}

FROutcome UdfTerminateSession() {
  return FRReportedCall(FRMsg::UDF_ERROR_terminate_failed, [] {
    CloseSession();
    // Not part of CloseSession, so a failed start leaves the streams as they are.
    DeleteStreams();
    is_open = false;
  });
}

/*
 * Entry points for a host: set up the session, find ribs, suppress them, free them, end the
 * session. Recognizer and suppressor last for one call, so the ribs pass between calls in the
 * caller's list.
 */
#include "foundation/delete_all.h"
#include "foundation/guarded_call.h"
#include "fr/ribs.h"
#include "ribs/rib_recognizer.h"
#include "ribs/rib_suppressor.h"

/// The host names its geometry factory.
FROutcome RfrInitialiseSession() {
  return FRReportedCall(FRMsg::RIB_MODULE_INIT_FAILED, [] {
    // Stays null, and reaches the modeler so, if the host doesn't fill it in.
    void* factory = nullptr;
    afr_notify_application(FRMsg::PRE_GENAFR_GET_MODELER, &factory);
    mil_modeler->init(factory);
    DefineRibAttribType(MOD_ENT());
  });
}

FROutcome RfrTerminateSession() {
  return FRReportedCall(FRMsg::RIB_MODULE_TERMINATE_FAILED, RemoveRibAttribType);
}

FROutcome RfrRecognizeRibs(const FRBODY& body, AFRList<FRRibFeature*>& ribs, const FRRibControls& controls) {
  return FRReportedCall(FRMsg::RIB_RECOGNITION_FAILED, [&] {
    RibRecognizer recognizer(controls);
    recognizer.RecognizeRibsOnBody(body);
    // The recognizer doesn't delete its ribs when it goes, so they are the caller's until
    // RfrCleanupList.
    ribs = recognizer.Ribs();
  });
}

// The body isn't used: the picked faces alone say where to look.
FROutcome RfrRecognizeRibsLocal(const FRBODY&, AFREntList<FRFACE>& faces, AFRList<FRRibFeature*>& ribs,
                                const FRRibControls& controls) {
  return FRReportedCall(FRMsg::RIB_RECOGNITION_FAILED, [&] {
    RibRecognizer recognizer(controls);
    recognizer.RecognizeRibsOnSelection(faces);
    ribs = recognizer.Ribs();
  });
}

// Ribs taken off stay in the list, marked as suppressed. The host's answer after each rib can end
// the run early.
FROutcome RfrSuppressRibs(const FRBODY& body, AFRList<FRRibFeature*>& ribs, const FRRibSuppressionControls& controls) {
  return FRReportedCall(FRMsg::RIB_SUPPRESSION_FAILED, [&] { RibSuppressor(body, ribs, controls).SuppressRibList(); });
}

FROutcome RfrCleanupList(AFRList<FRRibFeature*>& ribs) {
  return FRGuardedCall(FRMsg::RIB_CLEANUP_FAILED, [&] { DeleteAll(ribs); });
}

#pragma once

#include "foundation/guarded_call.h"

/// The frame of every function of the module's interface: whatever is thrown inside
/// becomes a notice and the module's exception code.
template <class Work>
FROutcome CflGuardedCall(const Work& work) {
  return FRReportedCall(FRMsg::CFL_ERROR_exception, work);
}

/// Each call works on its own copy of the controls; the defaults stand in for those that the host leaves out.
template <class Controls>
Controls CopyOf(const Controls* given) {
  return given ? *given : Controls();
}

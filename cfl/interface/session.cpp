#include "cfl/interface/attribute_types.h"
#include "cfl/interface/guarded_call.h"
#include "fr/cfl.h"

namespace {

// Other modules open sessions for runs of their own inside the host's: only the last one
// to close may take the types, and with them everybody's marks.
int g_openSessions = 0;

}  // namespace

FROutcome CflInitializeSession() {
  return CflGuardedCall([] {
    DefineCflAttribTypes();
    ++g_openSessions;
  });
}

FROutcome CflTerminateSession() {
  return CflGuardedCall([] {
    if (g_openSessions > 0) --g_openSessions;
    if (g_openSessions == 0) RemoveCflAttribTypes();
  });
}

#pragma once

#include "fr/pockets.h"
#include "tests/solids.h"

/// A session for the length of a test. It ends after the features that the test made.
class PocketSession {
 public:
  PocketSession() { McPocketInitializeSession(); }
  ~PocketSession() { McPocketTerminateSession(FRBODY()); }
  PocketSession(const PocketSession&) = delete;
  PocketSession& operator=(const PocketSession&) = delete;
};

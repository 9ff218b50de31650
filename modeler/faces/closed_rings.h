#pragma once

#include "fr/modeler.h"

/// The loop comes back to its start, over live edges that share their ends. One that doesn't would be walked along for
/// ever, so ask before anything else looks at a face whose loops were linked anew.
bool IsClosedRing(const MDLLoop* loop);

#pragma once

#include "modeler/records/records.h"

/// Puts one curve on the edge for the stretches that it was joined from, when they
/// continue each other smoothly.
bool JoinStretches(MDLEdge* edge);

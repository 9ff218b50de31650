#pragma once

#include "modeler/records/records.h"

/// Takes the edge out, so that the faces on both sides are one.
bool JoinOver(MDLEdge* edge);

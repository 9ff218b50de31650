#pragma once

#include "modeler/booleans/operand.h"

/// Takes the edges out of a result that divide what is one face to the host: where a face
/// was cut for no reason, and where the tool continues a face of the body. `turned`: the
/// tool's faces show their other side, as those that cut do.
void RejoinFaces(ShapeTopology& tables, const Origins& origins, const Operand& body, bool turned);

#pragma once

#include "modeler/records/records.h"

/// Joins the open edges of a body that lie on each other: shared vertices become one,
/// borders divided differently are divided alike, and edges that run opposite ways are
/// made one. Faces keep their orientation, so edges that run the same way stay open.
/// False when any edge is open at the end.
bool JoinOpenEdges(MDLBody* body);

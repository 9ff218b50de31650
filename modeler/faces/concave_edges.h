#pragma once

#include "fr/modeler.h"

/// Whether the face meets a neighbour in a concave or smoothly concave edge. Remembered until
/// an edit, so that a face with thousands of loops can be asked often.
bool HasConcaveEdge(const MOD_FACE& face);

#pragma once

#include "modeler/records/facts.h"

/// The torus that a free-form face comes near; null when there is none, and for other faces.
const TorusNearFace* NearTorusOf(const MDLFace* face);

#pragma once

// From one picked face to the parameters of the feature that it belongs to: its faces, outline, axis, depth
// or angle, volume, and the sharp edges behind its fillets and chamfers.

#include "fr/parameterisers/extrude.h"
#include "fr/parameterisers/extrude_recognizer.h"
#include "fr/parameterisers/param_utils.h"
#include "fr/parameterisers/revolve.h"
#include "fr/parameterisers/rib.h"

#pragma once

#include <optional>

#include "fr/modeler.h"

/// How often the solid winds round what lies before the point on a ray.
int WindingAt(const MOD_BODY& solid, const FRPosition& p, const FRUnitVector& ray);

/// Unknown on the surface.
std::optional<bool> IsInside(const MOD_BODY& solid, const FRPosition& p);

/// Whether the solid lies once behind the face: it doesn't where the face is left in the air, or within the solid.
bool IsBehind(const MOD_BODY& solid, const MOD_FACE& face);

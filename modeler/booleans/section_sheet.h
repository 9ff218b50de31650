#pragma once

#include "fr/modeler.h"

/// A face of the solid's section with the plane as a sheet with the plane's normal, which the caller owns. Null where
/// the plane misses the solid.
MOD_BODY SectionSheet(const MOD_BODY& solid, const FRPosition& point, const FRUnitVector& normal);

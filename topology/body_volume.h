#pragma once

#include <cmath>

#include "fr/modeler.h"

/// 0 for a body that is null or encloses nothing, and not a number for one that can't be measured: it is neither larger
/// nor smaller than any other.
double BodyVolume(const MOD_BODY& body);

/// Of two areas or volumes, in any unit. Equal ones differ in their last digits.
inline bool IsLarger(double a, double b) {
  constexpr double kSame = 1e-7;
  return a > b + kSame * std::abs(b);
}

#pragma once

#include <functional>

#include "holes/chaining/chainer.h"

using FRRounding = std::function<double(double)>;

/// To the nearest multiple of a step, halves upwards.
FRRounding ToMultipleOf(double step);
/// To the nearest whole number when that is nearer than the tolerance.
FRRounding ToWholeNumberWithin(double tolerance);

/// Rounds what the chains and their features were measured to be: every length, and every
/// coordinate of points and directions. Directions are not made unit vectors again.
void RoundParameterValues(const HoleChains& chains, const FRRounding& round);

#pragma once

/// Real roots of a*x^2 - b*x + c = 0 (mind the minus), the larger first; their number.
/// A double root fills both slots.
int roots(double a, double b, double c, double x[2], int* unused);

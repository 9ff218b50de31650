#pragma once

#include <cmath>

/// A parameter between `a` and `b` where `f` passes zero, given values of different sign at
/// both: false position, halving now and then so that it never creeps. Ends early when
/// `f` answers exactly 0, which is how it tells "near enough".
template <class Function>
double ZeroBetween(double a, double fa, double b, double fb, const Function& f) {
  double t = fa == 0 ? a : b;
  int side = 0;
  for (int i = 0; i < 100 && fa != 0 && fb != 0 && std::fabs(b - a) > 1e-15 * (std::fabs(a) + std::fabs(b)); ++i) {
    t = i % 8 == 7 ? (a + b) / 2 : a - fa * (b - a) / (fb - fa);
    const double ft = f(t);
    if (ft == 0) return t;
    const bool replaceA = (ft < 0) == (fa < 0);
    (replaceA ? a : b) = t;
    (replaceA ? fa : fb) = ft;
    // An end that stays for the second time counts half, or the other would crawl.
    if (side == (replaceA ? 1 : -1)) (replaceA ? fb : fa) /= 2;
    side = replaceA ? 1 : -1;
  }
  return t;
}

#include "values/roots.h"

#include <algorithm>
#include <cmath>

namespace {
// A discriminant this small against its terms is rounding: the equal curvatures of a
// sphere must not come out as no roots at all.
constexpr double kRounding = 1e-12;
}  // namespace

int roots(double a, double b, double c, double x[2], int*) {
  if (a == 0) {
    if (b == 0) return 0;
    x[0] = c / b;
    return 1;
  }
  const double square = b * b, product = 4 * a * c;
  double discriminant = square - product;
  if (std::fabs(discriminant) <= kRounding * std::max(square, std::fabs(product))) discriminant = 0;
  if (discriminant < 0) return 0;
  // Adding like signs keeps all digits; the other root follows from the product c / a.
  const double sum = b + std::copysign(std::sqrt(discriminant), b);
  x[0] = sum / (2 * a);
  x[1] = sum == 0 ? 0 : 2 * c / sum;
  if (x[0] < x[1]) std::swap(x[0], x[1]);
  return 2;
}

#pragma once

#include <cmath>
#include <optional>

/// How much a support that is curved itself changes the angle between the supports of a blend. `ratio` is its
/// curvature across the edge against that of the blend. None when it turns away before the blend ends.
inline std::optional<double> AngleCorrection(double angle, double ratio) {
  const double cosine = std::cos(angle) * (ratio + 1) - ratio;
  if (cosine < -1.0 || cosine > 1.0) return std::nullopt;
  return std::abs(std::acos(cosine) - angle);
}

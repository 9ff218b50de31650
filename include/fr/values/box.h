#pragma once

#include <limits>

#include "fr/export.h"
#include "fr/values/intervals.h"
#include "fr/values/vectors.h"

/// An axis-aligned box. A default box is empty, which differs from a flat one: planar
/// faces have flat boxes. Comparisons allow FR_RESABS of play, since neighbouring faces
/// only touch. `|` and `&` bind more loosely than `==`: write `(a & b) == c`.
class FRBox {
 public:
  constexpr FRBox() = default;
  /// Two opposite corners, in any order.
  constexpr FRBox(const FRPosition& a, const FRPosition& b)
      : low_(std::min(a.x(), b.x()), std::min(a.y(), b.y()), std::min(a.z(), b.z())),
        high_(std::max(a.x(), b.x()), std::max(a.y(), b.y()), std::max(a.z(), b.z())) {}

  constexpr bool is_empty() const { return low_.x() > high_.x(); }
  /// The corners; both the origin for an empty box, so that its diagonal is 0.
  constexpr FRPosition low() const { return is_empty() ? FRPosition() : low_; }
  constexpr FRPosition high() const { return is_empty() ? FRPosition() : high_; }
  constexpr FRInterval x_range() const { return {low().x(), high().x()}; }
  constexpr FRInterval y_range() const { return {low().y(), high().y()}; }
  constexpr FRInterval z_range() const { return {low().z(), high().z()}; }

  FRBox& operator|=(const FRBox& other) { return *this = *this | other; }
  /// Grows by `d` on every side, in place. Shrinking past nothing leaves an empty box.
  FRBox& expand(double d) { return Grow({d, d, d}); }
  FRBox& offset_along_x(double d) { return Grow({d, 0, 0}); }
  FRBox& offset_along_y(double d) { return Grow({0, d, 0}); }
  FRBox& offset_along_z(double d) { return Grow({0, 0, d}); }

  /// The smallest box around both.
  friend constexpr FRBox operator|(const FRBox& a, const FRBox& b) {
    if (a.is_empty()) return b;
    if (b.is_empty()) return a;
    return {
        {std::min(a.low_.x(), b.low_.x()), std::min(a.low_.y(), b.low_.y()), std::min(a.low_.z(), b.low_.z())},
        {std::max(a.high_.x(), b.high_.x()), std::max(a.high_.y(), b.high_.y()), std::max(a.high_.z(), b.high_.z())}};
  }
  /// The common part; empty when apart.
  friend constexpr FRBox operator&(const FRBox& a, const FRBox& b) {
    if (!(a && b)) return {};
    return {
        {std::max(a.low_.x(), b.low_.x()), std::max(a.low_.y(), b.low_.y()), std::max(a.low_.z(), b.low_.z())},
        {std::min(a.high_.x(), b.high_.x()), std::min(a.high_.y(), b.high_.y()), std::min(a.high_.z(), b.high_.z())}};
  }
  /// They meet or touch.
  friend constexpr int operator&&(const FRBox& a, const FRBox& b) {
    return Below(a.low_, b.high_) && Below(b.low_, a.high_);
  }
  /// The box holds the point, edge included.
  friend constexpr int operator>>(const FRBox& box, const FRPosition& p) {
    return Below(box.low_, p) && Below(p, box.high_);
  }
  /// `a` contains `b`. An empty box contains nothing and lies in none.
  friend constexpr int operator>>(const FRBox& a, const FRBox& b) {
    return !b.is_empty() && Below(a.low_, b.low_) && Below(b.high_, a.high_);
  }
  friend bool operator==(const FRBox& a, const FRBox& b) {
    return a.is_empty() == b.is_empty() && a.low() == b.low() && a.high() == b.high();
  }
  friend bool operator!=(const FRBox& a, const FRBox& b) { return !(a == b); }

 private:
  static constexpr double kFar = std::numeric_limits<double>::infinity();

  static constexpr bool Below(const FRPosition& a, const FRPosition& b) {
    return a.x() - b.x() < FR_RESABS && a.y() - b.y() < FR_RESABS && a.z() - b.z() < FR_RESABS;
  }
  FRBox& Grow(const FRVector& d) {
    if (is_empty()) return *this;
    low_ -= d, high_ += d;
    if (low_.x() > high_.x() || low_.y() > high_.y() || low_.z() > high_.z()) *this = FRBox();
    return *this;
  }

  FRPosition low_{kFar, kFar, kFar}, high_{-kFar, -kFar, -kFar};
};

/// The range of p . direction over the box: its extent along a unit direction.
FR_API FRInterval operator%(const FRBox& box, const FRVector& direction);

/// Box of the eight corners projected on the plane.
FR_API FRBox GetProjectedBox(const FRBox& box, const FRPosition& onPlane, const FRVector& normal);

/// The corner farthest along the direction.
FR_API FRPosition GetFarthestPointOnBoxAlongDirection(const FRBox& box, const FRVector& direction);

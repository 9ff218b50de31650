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
      : m_low(std::min(a.x(), b.x()), std::min(a.y(), b.y()), std::min(a.z(), b.z())),
        m_high(std::max(a.x(), b.x()), std::max(a.y(), b.y()), std::max(a.z(), b.z())) {}

  constexpr bool is_empty() const { return m_low.x() > m_high.x(); }
  /// The corners; both the origin for an empty box, so that its diagonal is 0.
  constexpr FRPosition low() const { return is_empty() ? FRPosition() : m_low; }
  constexpr FRPosition high() const { return is_empty() ? FRPosition() : m_high; }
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
        {std::min(a.m_low.x(), b.m_low.x()), std::min(a.m_low.y(), b.m_low.y()), std::min(a.m_low.z(), b.m_low.z())},
        {std::max(a.m_high.x(), b.m_high.x()), std::max(a.m_high.y(), b.m_high.y()),
         std::max(a.m_high.z(), b.m_high.z())}};
  }
  /// The common part; empty when apart.
  friend constexpr FRBox operator&(const FRBox& a, const FRBox& b) {
    if (!(a && b)) return {};
    return {
        {std::max(a.m_low.x(), b.m_low.x()), std::max(a.m_low.y(), b.m_low.y()), std::max(a.m_low.z(), b.m_low.z())},
        {std::min(a.m_high.x(), b.m_high.x()), std::min(a.m_high.y(), b.m_high.y()),
         std::min(a.m_high.z(), b.m_high.z())}};
  }
  /// They meet or touch.
  friend constexpr int operator&&(const FRBox& a, const FRBox& b) {
    return Below(a.m_low, b.m_high) && Below(b.m_low, a.m_high);
  }
  /// The box holds the point, edge included.
  friend constexpr int operator>>(const FRBox& box, const FRPosition& p) {
    return Below(box.m_low, p) && Below(p, box.m_high);
  }
  /// `a` contains `b`. An empty box contains nothing and lies in none.
  friend constexpr int operator>>(const FRBox& a, const FRBox& b) {
    return !b.is_empty() && Below(a.m_low, b.m_low) && Below(b.m_high, a.m_high);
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
    m_low -= d, m_high += d;
    if (m_low.x() > m_high.x() || m_low.y() > m_high.y() || m_low.z() > m_high.z()) *this = FRBox();
    return *this;
  }

  FRPosition m_low{kFar, kFar, kFar}, m_high{-kFar, -kFar, -kFar};
};

/// The range of p . direction over the box: its extent along a unit direction.
FR_API FRInterval operator%(const FRBox& box, const FRVector& direction);

/// Box of the eight corners projected on the plane.
FR_API FRBox GetProjectedBox(const FRBox& box, const FRPosition& onPlane, const FRVector& normal);

/// The corner farthest along the direction.
FR_API FRPosition GetFarthestPointOnBoxAlongDirection(const FRBox& box, const FRVector& direction);

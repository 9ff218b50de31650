#pragma once

#include <algorithm>
#include <cmath>

#include "fr/values/tolerances.h"

class FRUnitVector;

/// A direction with length, or the difference of two positions. Hosts hand over and get vectors and positions as three
/// numbers; where there are none, a null pointer, they stand for null, and nothing is written.
class FRVector {
 public:
  constexpr FRVector() = default;
  constexpr FRVector(double x, double y, double z) : m_x(x), m_y(y), m_z(z) {}
  constexpr explicit FRVector(const double* xyz) : FRVector(xyz ? FRVector(xyz[0], xyz[1], xyz[2]) : FRVector()) {}

  constexpr double x() const { return m_x; }
  constexpr double y() const { return m_y; }
  constexpr double z() const { return m_z; }
  void get(double out[3]) const {
    if (out) out[0] = m_x, out[1] = m_y, out[2] = m_z;
  }

  FRVector& operator+=(const FRVector& v) { return *this = FRVector(m_x + v.m_x, m_y + v.m_y, m_z + v.m_z); }
  FRVector& operator-=(const FRVector& v) { return *this = FRVector(m_x - v.m_x, m_y - v.m_y, m_z - v.m_z); }
  FRVector& operator*=(double factor) { return *this = FRVector(m_x * factor, m_y * factor, m_z * factor); }
  constexpr FRVector operator-() const { return {-m_x, -m_y, -m_z}; }

  double len() const { return std::sqrt(m_x * m_x + m_y * m_y + m_z * m_z); }
  /// The unsigned angle, 0 to pi. 0 with `out` untouched when either vector is null.
  int angle(const FRVector& other, double& out) const;
  [[nodiscard]] FRUnitVector normalize() const;

 private:
  double m_x = 0, m_y = 0, m_z = 0;
};

constexpr FRVector operator+(const FRVector& a, const FRVector& b) {
  return {a.x() + b.x(), a.y() + b.y(), a.z() + b.z()};
}
constexpr FRVector operator-(const FRVector& a, const FRVector& b) {
  return {a.x() - b.x(), a.y() - b.y(), a.z() - b.z()};
}
constexpr FRVector operator*(const FRVector& v, double factor) {
  return {v.x() * factor, v.y() * factor, v.z() * factor};
}
constexpr FRVector operator*(double factor, const FRVector& v) {
  return v * factor;
}
constexpr FRVector operator/(const FRVector& v, double divisor) {
  return {v.x() / divisor, v.y() / divisor, v.z() / divisor};
}
/// Dot product.
constexpr double operator%(const FRVector& a, const FRVector& b) {
  return a.x() * b.x() + a.y() * b.y() + a.z() * b.z();
}
/// Cross product, right-hand rule.
constexpr FRVector operator*(const FRVector& a, const FRVector& b) {
  return {a.y() * b.z() - a.z() * b.y(), a.z() * b.x() - a.x() * b.z(), a.x() * b.y() - a.y() * b.x()};
}
/// Equality of directions: for unit vectors it agrees with `parallel(a, b) == 1`.
inline bool operator==(const FRVector& a, const FRVector& b) {
  return (a - b).len() < FR_RESANG;
}
inline bool operator!=(const FRVector& a, const FRVector& b) {
  return !(a == b);
}

/// A vector of length 1, or null: no direction known.
class FRUnitVector : public FRVector {
 public:
  constexpr FRUnitVector() = default;
  // These normalise what they get.
  FRUnitVector(double x, double y, double z);
  explicit FRUnitVector(const double* xyz);
  explicit FRUnitVector(const FRVector& v);

  constexpr FRUnitVector operator-() const { return {Exact{}, -x(), -y(), -z()}; }
  FRVector& operator+=(const FRVector&) = delete;
  FRVector& operator-=(const FRVector&) = delete;
  FRVector& operator*=(double) = delete;

  /// The unit vector of axis 0, 1 or 2.
  static constexpr FRUnitVector Axis(int i) { return {Exact{}, i == 0 ? 1. : 0., i == 1 ? 1. : 0., i == 2 ? 1. : 0.}; }

 private:
  struct Exact {};
  constexpr FRUnitVector(Exact, double x, double y, double z) : FRVector(x, y, z) {}
  friend FRUnitVector normalise(const FRVector& v);
};

/// Null for a length below FR_RESABS or not finite, so that positions which compare
/// equal have no direction between them.
inline FRUnitVector normalise(const FRVector& v) {
  const double length = v.len();
  if (!(length >= FR_RESABS) || !std::isfinite(length)) return {};
  return {FRUnitVector::Exact{}, v.x() / length, v.y() / length, v.z() / length};
}
inline FRUnitVector::FRUnitVector(double x, double y, double z) : FRUnitVector(normalise({x, y, z})) {}
inline FRUnitVector::FRUnitVector(const double* xyz) : FRUnitVector(normalise(FRVector(xyz))) {}
inline FRUnitVector::FRUnitVector(const FRVector& v) : FRUnitVector(normalise(v)) {}

/// The cosine, never outside [-1, 1]: callers hand it to `acos`.
constexpr double operator%(const FRUnitVector& a, const FRUnitVector& b) {
  return std::clamp(static_cast<const FRVector&>(a) % static_cast<const FRVector&>(b), -1., 1.);
}

inline FRUnitVector FRVector::normalize() const {
  return normalise(*this);
}
/// `atan2`, since `acos` loses half the digits near 0 and pi.
inline int FRVector::angle(const FRVector& other, double& out) const {
  if (len() < FR_RESABS || other.len() < FR_RESABS) return 0;
  out = std::atan2((*this * other).len(), *this % other);
  return 1;
}

inline constexpr FRVector FRNullVector{};
inline constexpr FRUnitVector FRNullUnitVector{};
inline constexpr FRUnitVector FRXAxis = FRUnitVector::Axis(0);
inline constexpr FRUnitVector FRYAxis = FRUnitVector::Axis(1);
inline constexpr FRUnitVector FRZAxis = FRUnitVector::Axis(2);

class FRPosition {
 public:
  constexpr FRPosition() = default;
  constexpr FRPosition(double x, double y, double z) : m_x(x), m_y(y), m_z(z) {}
  constexpr explicit FRPosition(const double* xyz) : FRPosition(FRVector(xyz)) {}
  constexpr explicit FRPosition(const FRVector& v) : FRPosition(v.x(), v.y(), v.z()) {}

  constexpr double x() const { return m_x; }
  constexpr double y() const { return m_y; }
  constexpr double z() const { return m_z; }
  void get(double out[3]) const {
    if (out) out[0] = m_x, out[1] = m_y, out[2] = m_z;
  }

  FRPosition& operator+=(const FRVector& v) { return *this = FRPosition(m_x + v.x(), m_y + v.y(), m_z + v.z()); }
  FRPosition& operator-=(const FRVector& v) { return *this = FRPosition(m_x - v.x(), m_y - v.y(), m_z - v.z()); }

  double distance(const FRPosition& other) const;
  /// Foot on a line. The direction may have any length; a null one gives `onLine`.
  FRPosition project(const FRPosition& onLine, const FRVector& direction) const;
  /// Foot on a plane; a null normal gives the point itself.
  FRPosition project_on_plane(const FRPosition& onPlane, const FRVector& normal) const;
  /// Mind the order: the direction comes first here.
  int is_on_line(const FRVector& direction, const FRPosition& onLine, double tol = FR_RESABS) const;
  int is_on_plane(const FRVector& normal, const FRPosition& onPlane, double tol = FR_RESABS) const;

 private:
  double m_x = 0, m_y = 0, m_z = 0;
};

constexpr FRVector operator-(const FRPosition& a, const FRPosition& b) {
  return {a.x() - b.x(), a.y() - b.y(), a.z() - b.z()};
}
constexpr FRPosition operator+(const FRPosition& p, const FRVector& v) {
  return {p.x() + v.x(), p.y() + v.y(), p.z() + v.z()};
}
constexpr FRPosition operator-(const FRPosition& p, const FRVector& v) {
  return {p.x() - v.x(), p.y() - v.y(), p.z() - v.z()};
}
inline bool operator==(const FRPosition& a, const FRPosition& b) {
  return (a - b).len() < FR_RESABS;
}
inline bool operator!=(const FRPosition& a, const FRPosition& b) {
  return !(a == b);
}

inline double FRPosition::distance(const FRPosition& other) const {
  return (*this - other).len();
}
inline FRPosition FRPosition::project(const FRPosition& onLine, const FRVector& direction) const {
  const FRVector along = normalise(direction);
  return onLine + along * ((*this - onLine) % along);
}
inline FRPosition FRPosition::project_on_plane(const FRPosition& onPlane, const FRVector& normal) const {
  const FRVector up = normalise(normal);
  return *this - up * ((*this - onPlane) % up);
}
inline int FRPosition::is_on_line(const FRVector& direction, const FRPosition& onLine, double tol) const {
  return distance(project(onLine, direction)) < tol;
}
inline int FRPosition::is_on_plane(const FRVector& normal, const FRPosition& onPlane, double tol) const {
  return distance(project_on_plane(onPlane, normal)) < tol;
}

#pragma once

#include "fr/export.h"
#include "fr/values/vectors.h"

/// A rigid motion. Factors apply from left to right: `p * (A * B)` moves p by A, then by B.
class FR_API FRTransf {
 public:
  constexpr FRTransf() = default;
  /// Row i of `rotation` is the image of axis i. Without a rotation nothing is turned.
  FRTransf(const double rotation[3][3], const double shift[3]) : m_shift(shift) {
    for (int i = 0; rotation && i < 3; ++i) m_axes[i] = FRVector(rotation[i]);
  }
  void get(double rotation[3][3], double shift[3]) const;

  FRTransf& operator*=(const FRTransf& next);
  FRTransf inverse() const;

  friend FRVector operator*(const FRVector& v, const FRTransf& t) {
    return t.m_axes[0] * v.x() + t.m_axes[1] * v.y() + t.m_axes[2] * v.z();
  }
  friend FRPosition operator*(const FRPosition& p, const FRTransf& t) {
    return FRPosition(FRVector(p.x(), p.y(), p.z()) * t + t.m_shift);
  }

 private:
  FRVector m_axes[3] = {FRXAxis, FRYAxis, FRZAxis};
  FRVector m_shift;
};

inline FRTransf operator*(FRTransf a, const FRTransf& b) {
  return a *= b;
}
/// Turned, not moved.
inline FRVector& operator*=(FRVector& v, const FRTransf& t) {
  return v = v * t;
}
FRVector& operator*=(FRUnitVector&, const FRTransf&) = delete;
inline FRPosition& operator*=(FRPosition& p, const FRTransf& t) {
  return p = p * t;
}

FR_API FRTransf GetTranslateTransf(const FRVector& shift);
/// About an axis through the origin, right-hand rule; a null axis gives the identity.
FR_API FRTransf GetRotateTransf(double angle, const FRVector& axis);
FR_API FRTransf GetRotateTransf(double angle, const FRPosition& onAxis, const FRVector& axis);

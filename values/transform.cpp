/*
 * Composes, inverts and builds transformations, kept as the images of the three axes and a shift
 * that follows the turn.
 */
#include "fr/values/transform.h"

void FRTransf::get(double rotation[3][3], double shift[3]) const {
  for (int i = 0; rotation && i < 3; ++i) m_axes[i].get(rotation[i]);
  m_shift.get(shift);
}

FRTransf& FRTransf::operator*=(const FRTransf& next) {
  // Built apart, as next may be this very object.
  FRTransf both;
  for (int i = 0; i < 3; ++i) both.m_axes[i] = m_axes[i] * next;
  // The old shift is turned by next before next's own is added.
  both.m_shift = m_shift * next + next.m_shift;
  return *this = both;
}

FRTransf FRTransf::inverse() const {
  FRTransf back;
  // Swapping rows and columns inverts the turn only while the axes are perpendicular unit vectors.
  back.m_axes[0] = {m_axes[0].x(), m_axes[1].x(), m_axes[2].x()};
  back.m_axes[1] = {m_axes[0].y(), m_axes[1].y(), m_axes[2].y()};
  back.m_axes[2] = {m_axes[0].z(), m_axes[1].z(), m_axes[2].z()};
  back.m_shift = -(m_shift * back);
  return back;
}

FRTransf GetTranslateTransf(const FRVector& shift) {
  double xyz[3];
  shift.get(xyz);
  return {nullptr, xyz};
}

FRTransf GetRotateTransf(double angle, const FRVector& axis) {
  return GetRotateTransf(angle, FRPosition(), axis);
}

FRTransf GetRotateTransf(double angle, const FRPosition& onAxis, const FRVector& axis) {
  const FRUnitVector along = normalise(axis);
  if (along % along == 0) return {};
  const auto turn = [&](const FRVector& v) {
    // The angle is in radians; a quarter turn about z takes x to y.
    return v * std::cos(angle) + along * v * std::sin(angle) + along * ((along % v) * (1 - std::cos(angle)));
  };
  double rotation[3][3], shift[3];
  const FRVector axes[] = {FRXAxis, FRYAxis, FRZAxis};
  for (int i = 0; i < 3; ++i) turn(axes[i]).get(rotation[i]);
  const FRVector fixed = onAxis - FRPosition();
  (fixed - turn(fixed)).get(shift);
  return {rotation, shift};
}

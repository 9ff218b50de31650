#include "fr/values/transform.h"

void FRTransf::get(double rotation[3][3], double shift[3]) const {
  for (int i = 0; i < 3; ++i) axes_[i].get(rotation[i]);
  shift_.get(shift);
}

FRTransf& FRTransf::operator*=(const FRTransf& next) {
  FRTransf both;
  for (int i = 0; i < 3; ++i) both.axes_[i] = axes_[i] * next;
  both.shift_ = shift_ * next + next.shift_;
  return *this = both;
}

FRTransf FRTransf::inverse() const {
  FRTransf back;
  back.axes_[0] = {axes_[0].x(), axes_[1].x(), axes_[2].x()};
  back.axes_[1] = {axes_[0].y(), axes_[1].y(), axes_[2].y()};
  back.axes_[2] = {axes_[0].z(), axes_[1].z(), axes_[2].z()};
  back.shift_ = -(shift_ * back);
  return back;
}

FRTransf GetTranslateTransf(const FRVector& shift) {
  const double rotation[3][3] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
  double xyz[3];
  shift.get(xyz);
  return {rotation, xyz};
}

FRTransf GetRotateTransf(double angle, const FRVector& axis) {
  return GetRotateTransf(angle, FRPosition(), axis);
}

FRTransf GetRotateTransf(double angle, const FRPosition& onAxis, const FRVector& axis) {
  const FRUnitVector along = normalise(axis);
  if (along % along == 0) return {};
  const auto turn = [&](const FRVector& v) {
    return v * std::cos(angle) + along * v * std::sin(angle) + along * ((along % v) * (1 - std::cos(angle)));
  };
  double rotation[3][3], shift[3];
  const FRVector axes[] = {FRXAxis, FRYAxis, FRZAxis};
  for (int i = 0; i < 3; ++i) turn(axes[i]).get(rotation[i]);
  const FRVector fixed = onAxis - FRPosition();
  (fixed - turn(fixed)).get(shift);
  return {rotation, shift};
}

#pragma once

/// A range of a parameter or coordinate. `low` exceeds `high` for a stretch of an open
/// curve that runs backwards; its length is then negative.
class FRInterval {
 public:
  constexpr FRInterval() = default;
  constexpr FRInterval(double low, double high) : low_(low), high_(high) {}

  constexpr double low() const { return low_; }
  constexpr double high() const { return high_; }
  void set_low(double low) { low_ = low; }
  void set_high(double high) { high_ = high; }
  constexpr double length() const { return high_ - low_; }
  constexpr double start_pt() const { return low_; }
  constexpr double end_pt() const { return high_; }
  constexpr double mid_pt() const { return low_ + (high_ - low_) / 2; }

 private:
  double low_ = 0, high_ = 0;
};

/// A surface's range of parameters.
class FRParBox {
 public:
  constexpr FRParBox() = default;
  constexpr FRParBox(const FRInterval& u, const FRInterval& v) : u_(u), v_(v) {}

  constexpr FRInterval u_range() const { return u_; }
  constexpr FRInterval v_range() const { return v_; }

 private:
  FRInterval u_, v_;
};

class FRParPosition {
 public:
  constexpr FRParPosition() = default;
  constexpr FRParPosition(double u, double v) : u_(u), v_(v) {}

  constexpr double u() const { return u_; }
  constexpr double v() const { return v_; }

 private:
  double u_ = 0, v_ = 0;
};

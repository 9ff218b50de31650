#pragma once

/// A range of a parameter or coordinate. `low` exceeds `high` for a stretch of an open
/// curve that runs backwards; its length is then negative.
class FRInterval {
 public:
  constexpr FRInterval() = default;
  constexpr FRInterval(double low, double high) : m_low(low), m_high(high) {}

  constexpr double low() const { return m_low; }
  constexpr double high() const { return m_high; }
  void set_low(double low) { m_low = low; }
  void set_high(double high) { m_high = high; }
  constexpr double length() const { return m_high - m_low; }
  constexpr double start_pt() const { return m_low; }
  constexpr double end_pt() const { return m_high; }
  constexpr double mid_pt() const { return m_low + (m_high - m_low) / 2; }

 private:
  double m_low = 0, m_high = 0;
};

/// A surface's range of parameters.
class FRParBox {
 public:
  constexpr FRParBox() = default;
  constexpr FRParBox(const FRInterval& u, const FRInterval& v) : m_u(u), m_v(v) {}

  constexpr FRInterval u_range() const { return m_u; }
  constexpr FRInterval v_range() const { return m_v; }

 private:
  FRInterval m_u, m_v;
};

class FRParPosition {
 public:
  constexpr FRParPosition() = default;
  constexpr FRParPosition(double u, double v) : m_u(u), m_v(v) {}

  constexpr double u() const { return m_u; }
  constexpr double v() const { return m_v; }

 private:
  double m_u = 0, m_v = 0;
};

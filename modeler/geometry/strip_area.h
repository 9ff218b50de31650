#pragma once

#include <optional>

#include "modeler/records/records.h"

/// Calls `visit(x, weight)` for the points of a Gauss sum over [0, 1].
template <class Visit>
void ForGaussPoints(const Visit& visit) {
  // Exact to 1e-14 for a quarter turn.
  constexpr double kPoints[][2] = {{0.1834346424956498, 0.3626837833783620},
                                   {0.5255324099163290, 0.3137066458778873},
                                   {0.7966664774136267, 0.2223810344533745},
                                   {0.9602898564975363, 0.1012285362903763}};
  for (const auto& [x, weight] : kPoints) visit((1 - x) / 2, weight / 2), visit((1 + x) / 2, weight / 2);
}

/// The size of an area element of an elementary surface: flat + linear * v + wave * cos(v).
struct AreaElement {
  double flat = 0, linear = 0, wave = 0;

  double At(double v) const { return flat + linear * v + wave * std::cos(v); }
  double UpTo(double v) const { return flat * v + linear * v * v / 2 + wave * std::sin(v); }
};

/// Areas of strips of a surface, for a unit of one parameter, which go across from a fixed
/// value of the other.
class StripArea {
 public:
  /// `across`: along u (0) or v (1), from the start of `range`, which most strips stay in.
  StripArea(const Handle(Geom_Surface) & geom, int across, const FRInterval& range);
  /// Up to a point.
  double To(const double uv[2]) const;

 private:
  double Sum(const double uv[2], const std::vector<double>& pieces, double to) const;

  Handle(Geom_Surface) m_geom;
  int m_across;
  double m_from;
  std::vector<double> m_pieces;
  std::optional<AreaElement> m_element;  // closed form, for elementary surfaces
};

/// Values between `low` and `high` where a surface's pieces meet, ends included.
std::vector<double> PiecesOf(const Handle(Geom_Surface) & geom, int direction, double low, double high);

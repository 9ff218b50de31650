#pragma once

#include <map>
#include <tuple>

#include "fr/values.h"

/// Numbers directions from 0 on; equal ones get the same number. Takes the same time however many
/// there are: a turned part may have as many directions as faces.
class DirectionClasses {
 public:
  int Count() const { return m_count; }

  /// -1 for a new direction.
  int Find(const FRVector& direction) const {
    int found = -1;
    ForCells(direction, [&](const Cell& cell) {
      const auto [from, to] = m_cells.equal_range(cell);
      for (auto it = from; it != to; ++it) {
        const auto& [known, number] = it->second;
        if (known == direction && (found < 0 || number < found)) found = number;
      }
    });
    return found;
  }

  int Add(const FRVector& direction) {
    m_cells.emplace(Cell{Place(direction.x()), Place(direction.y()), Place(direction.z())},
                    std::make_pair(direction, m_count));
    return m_count++;
  }

 private:
  using Cell = std::tuple<int, int, int>;

  static int Place(double coordinate) { return static_cast<int>(std::floor(coordinate / kCell)); }

  /// The cells that directions equal to this one may lie in: seldom more than one.
  template <class Visit>
  static void ForCells(const FRVector& v, const Visit& visit) {
    for (int x = Place(v.x() - FR_RESANG); x <= Place(v.x() + FR_RESANG); ++x)
      for (int y = Place(v.y() - FR_RESANG); y <= Place(v.y() + FR_RESANG); ++y)
        for (int z = Place(v.z() - FR_RESANG); z <= Place(v.z() + FR_RESANG); ++z) visit(Cell{x, y, z});
  }

  static constexpr double kCell = 0.01;
  std::multimap<Cell, std::pair<FRVector, int>> m_cells;
  int m_count = 0;
};

#pragma once

#include <vector>

/// Gives each of some things one of two labels at the least cost (a minimum cut).
class LeastCut {
 public:
  static constexpr double kNever = 1e30;

  explicit LeastCut(int things) : m_arcs(things + 2), m_level(things + 2), m_next(things + 2) {}

  /// What it costs when the thing doesn't get the label.
  void Want(int thing, bool label, double cost);
  /// What it costs when the first is true and the second false.
  void Part(int first, int second, double cost);

  /// False when something comes out that should never be.
  bool Solve(std::vector<bool>& labels);

 private:
  struct Arc {
    int to, back;  // index of the arc that leads back
    double room;
  };
  int True() const { return static_cast<int>(m_arcs.size()) - 2; }
  int False() const { return static_cast<int>(m_arcs.size()) - 1; }
  void Add(int from, int to, double room);
  bool FindLevels();
  double Push(int from, double flow);

  std::vector<std::vector<Arc>> m_arcs;
  std::vector<int> m_level;
  std::vector<std::size_t> m_next;
};

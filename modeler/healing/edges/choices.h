#pragma once

#include <cstddef>
#include <vector>

/// Tries a decision that forks again and again in every way, the most likely one first. Whoever decides simply does so
/// anew from the start and asks at each fork which way to go: what was decided before the last fork that has another
/// way left comes out the same, and there he turns.
class Choices {
 public:
  /// Which of the ways to go, counted from 0.
  std::size_t Take(std::size_t ways) {
    if (m_at == m_forks.size()) m_forks.push_back({0, ways});
    return m_forks[m_at++].way;
  }

  /// Starts again. False when every way has been gone.
  bool Next() {
    m_at = 0;
    while (!m_forks.empty() && m_forks.back().way + 1 == m_forks.back().ways) m_forks.pop_back();
    if (m_forks.empty()) return false;
    ++m_forks.back().way;
    return true;
  }

 private:
  struct Fork {
    std::size_t way, ways;
  };
  std::vector<Fork> m_forks;
  std::size_t m_at = 0;
};

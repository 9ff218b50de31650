#pragma once

/// Visits Gauss' `Count` nodes between two limits with their weights: exact for
/// polynomials up to degree 2 Count - 1. Eight are as good for a quarter turn.
template <int Count, class Visit>
void VisitNodes(double from, double to, const Visit& visit) {
  static_assert(Count == 2 || Count == 4 || Count == 8, "no table for this number of nodes");
  struct Node {
    double at, weight;
  };
  constexpr Node kTwo[] = {{0.5773502691896257, 1}};
  constexpr Node kFour[] = {{0.3399810435848563, 0.6521451548625461}, {0.8611363115940526, 0.3478548451374538}};
  constexpr Node kEight[] = {{0.1834346424956498, 0.3626837833783620},
                             {0.5255324099163290, 0.3137066458778873},
                             {0.7966664774136267, 0.2223810344533745},
                             {0.9602898564975363, 0.1012285362903763}};
  const Node* nodes = Count == 2 ? kTwo : Count == 4 ? kFour : kEight;
  const double middle = (from + to) / 2, half = (to - from) / 2;
  for (int i = 0; i < Count / 2; ++i) {
    visit(middle - half * nodes[i].at, half * nodes[i].weight);
    visit(middle + half * nodes[i].at, half * nodes[i].weight);
  }
}

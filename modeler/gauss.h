#pragma once

/// Visits Gauss' nodes between two limits with their weights. Eight are exact for
/// polynomials up to degree 15 and nearly so for a quarter turn.
template <class Visit>
void VisitNodes(double from, double to, const Visit& visit) {
  constexpr double kNodes[] = {0.1834346424956498, 0.5255324099163290, 0.7966664774136267, 0.9602898564975363};
  constexpr double kWeights[] = {0.3626837833783620, 0.3137066458778873, 0.2223810344533745, 0.1012285362903763};
  const double middle = (from + to) / 2, half = (to - from) / 2;
  for (int i = 0; i < 4; ++i)
    for (const int side : {-1, 1}) visit(middle + side * half * kNodes[i], half * kWeights[i]);
}

/// Two nodes, exact up to degree 3.
template <class Visit>
void VisitTwoNodes(double from, double to, const Visit& visit) {
  constexpr double kNode = 0.5773502691896257;
  const double middle = (from + to) / 2, half = (to - from) / 2;
  visit(middle - half * kNode, half);
  visit(middle + half * kNode, half);
}

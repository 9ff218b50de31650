#pragma once

#include "fr/modeler.h"

/// How an edge, or the corner of a face, looks from outside the material.
enum class FRConvexity : int { undetermined = 0, concave = 1, convex = 2 };

constexpr FRConvexity ConvexityOf(mil_ed_convexity code) {
  switch (code) {
    case mil_ed_convexity::convex:
    case mil_ed_convexity::smoothConvex:
    case mil_ed_convexity::knife:
      return FRConvexity::convex;
    case mil_ed_convexity::concave:
    case mil_ed_convexity::smoothConcave:
    case mil_ed_convexity::slit:
      return FRConvexity::concave;
    default:
      return FRConvexity::undetermined;
  }
}

constexpr int IsSmooth(mil_ed_convexity code) {
  return code == mil_ed_convexity::smoothConvex || code == mil_ed_convexity::smoothConcave ||
         code == mil_ed_convexity::smooth;
}

class FR_API FRVertexUtil {
 public:
  /// The corner of their face between two neighbouring coedges of a loop, given in either
  /// order. In a loop of two coedges it is the one at the first argument's end.
  static FRConvexity GetVertexConvexity(const MOD_COEDGE& c1, const MOD_COEDGE& c2);
};

#include "fr/topology/convexity.h"
#include "fr/topology/edge_util.h"

namespace {

/// Where the boundary runs on smoothly, the corner shows in the three edges that meet there:
/// the two of the boundary and one between the faces across them.
FRConvexity SmoothCorner(const MOD_COEDGE& before, const MOD_COEDGE& after) {
  const MOD_COEDGE third = before.partner().previous();
  if (third.isNULL() || third != after.partner().next().partner()) return FRConvexity::undetermined;

  const FRConvexity between = FREdgeUtil::GetMidConvexityType(third.edge());
  int convex = between == FRConvexity::convex;
  for (const MOD_COEDGE& c : {before, after}) {
    convex += FREdgeUtil::GetMidConvexityType(c.edge()) == FRConvexity::convex;
  }
  if (convex == 0 || convex == 3) return FRConvexity::convex;
  if (convex == 2 || between == FRConvexity::undetermined) return between;
  return between == FRConvexity::convex ? FRConvexity::concave : FRConvexity::convex;
}

}  // namespace

FRConvexity FRVertexUtil::GetVertexConvexity(const MOD_COEDGE& c1, const MOD_COEDGE& c2) {
  if (c1.isNULL() || c2.isNULL()) return FRConvexity::undetermined;
  const int inOrder = c1.next() == c2;
  if (!inOrder && c1.previous() != c2) return FRConvexity::undetermined;
  const MOD_COEDGE& before = inOrder ? c1 : c2;
  const MOD_COEDGE& after = inOrder ? c2 : c1;

  const FRUnitVector arriving = before.end_dir(), leaving = after.start_dir();
  if (parallel(arriving, leaving)) return SmoothCorner(before, after);
  // The tip of a cone has no normal of its own; that of the side which ends there holds all along it.
  const bool mayEndAtTip =
      before.type() == mil_curve_type::line && before.owner_face().analytic_type() == mil_surf_type::cone;
  const FRUnitVector normal = mayEndAtTip ? before.mid_norm() : before.end_norm();
  const double leftTurn = normalise(arriving * leaving) % normal;
  // It vanishes only at the tip of a half cone, whose sides enclose less than half a turn.
  return leftTurn > -FR_RESABS ? FRConvexity::convex : FRConvexity::concave;
}

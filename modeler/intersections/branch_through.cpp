#include "modeler/intersections/branch_through.h"

#include "modeler/geometry/geometry.h"
#include "modeler/intersections/branch_walk.h"
#include "modeler/intersections/elementary_intersection.h"
#include "modeler/intersections/joined_branches.h"
#include "modeler/records/guarded.h"

std::vector<MOD_CURVE> BranchesNear(const MOD_SURFACE& a, const MOD_SURFACE& b, const FRPosition& p,
                                    const FRBox& region) {
  const MDLSurface *first = a.data(), *second = b.data();
  if (!first || !second || first->geom.IsNull() || second->geom.IsNull() || first->geom == second->geom) return {};
  return Guarded([&] {
    const auto exact = ElementaryIntersection(first->geom, second->geom);
    std::vector<MOD_CURVE> branches;
    for (CurveState curve : exact ? *exact : WalkedBranch(*first, *second, p, region)) {
      StartAtBorder(curve, *first, *second);
      branches.push_back(FreeCurve(curve));
    }
    return branches;
  });
}

MOD_CURVE BranchThrough(const MOD_SURFACE& a, const MOD_SURFACE& b, const FRPosition& p, const FRBox& region) {
  MOD_CURVE nearest;
  double least = HUGE_VAL;
  for (const MOD_CURVE& branch : BranchesNear(a, b, p, region)) {
    FRPosition foot;
    if (!branch.GetClosestPoint(p, foot) || foot.distance(p) >= least) continue;
    least = foot.distance(p);
    nearest = branch;
  }
  return nearest;
}

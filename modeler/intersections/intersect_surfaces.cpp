#include <GeomAPI_IntSS.hxx>
#include <Geom_BSplineSurface.hxx>

#include "modeler/geometry/geometry.h"
#include "modeler/intersections/elementary_intersection.h"
#include "modeler/intersections/joined_branches.h"
#include "modeler/intersections/surface_reach.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

namespace {

bool LiesOn(const FRPosition& p, const MDLSurface& surface, double tolerance) {
  double u, v;
  return NearestParameters(surface, p, u, v) && FromOcct(surface.geom->Value(u, v)).distance(p) < tolerance;
}

/// On both surfaces, which also leaves out what lies beyond a cone's apex, but not a border
/// of a region in which both run together: beside that they still coincide.
bool IsCrossing(const CurveState& curve, const MDLSurface& a, const MDLSurface& b) {
  constexpr double kLoose = 1e-4, kBeside = 0.1;
  const MOD_CURVE free = FreeCurve(curve);
  FRPosition p;
  FRUnitVector tangent;
  const double range = curve.high - curve.low, inner = curve.low + range / 2 + std::min(0.13 * range, 1.);
  if (!free.eval_position(inner, p, &tangent)) return false;
  if (!LiesOn(p, a, kLoose) || !LiesOn(p, b, kLoose)) return false;

  const MOD_SURFACE first = FreeSurface(a);
  const FRVector aside = first.EvalNormalAtPos(p) * tangent * kBeside;
  const auto coincide = [&](const FRPosition& q) {
    const FRPosition on = first.GetClosestPoint(q);
    return on.distance(p) > kBeside / 2 && LiesOn(on, b, FR_KERN_RESABS);
  };
  return !coincide(p + aside) && !coincide(p - aside);
}

int PolesOf(const Handle(Geom_Surface) & geom) {
  const auto spline = Handle(Geom_BSplineSurface)::DownCast(geom);
  return spline.IsNull() ? 0 : spline->NbUPoles() * spline->NbVPoles();
}

/// Branches of the surfaces in general position, in their full extent.
std::vector<CurveState> GeneralIntersection(const MDLSurface& a, const MDLSurface& b) {
  if (AreApart(a.geom, b.geom)) return {};
  // With the simpler of two free-form surfaces first, the same search can take thirty times as long.
  if (PolesOf(a.geom) > 0 && PolesOf(a.geom) < PolesOf(b.geom)) return GeneralIntersection(b, a);
  const GeomAPI_IntSS meeting(WithinReach(a.geom, b.geom), WithinReach(b.geom, a.geom), Precision::Confusion());
  if (!meeting.IsDone()) return {};
  std::vector<Handle(Geom_Curve)> pieces;
  for (int i = 1; i <= meeting.NbLines(); ++i) pieces.push_back(meeting.Line(i));
  std::vector<CurveState> branches = JoinedBranches(pieces);
  branches.erase(std::remove_if(branches.begin(), branches.end(),
                                [&](const CurveState& curve) { return !IsCrossing(curve, a, b); }),
                 branches.end());
  return branches;
}

}  // namespace

int MilIntersectors::IntersectSurfaceWithSurface(const MOD_SURFACE& a, const MOD_SURFACE& b, MODENT_LIST& curves) {
  const MDLSurface *first = a.data(), *second = b.data();
  if (!first || !second || first->geom.IsNull() || second->geom.IsNull() || first->geom == second->geom) return 0;
  return Guarded([&] {
    const auto exact = ElementaryIntersection(first->geom, second->geom);
    std::vector<CurveState> found = exact ? *exact : GeneralIntersection(*first, *second);
    for (CurveState& curve : found) StartAtBorder(curve, *first, *second);
    for (const CurveState& curve : found) curves.add(FreeCurve(curve));
    return int(!found.empty());
  });
}

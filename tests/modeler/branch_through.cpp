#include "modeler/intersections/branch_through.h"

#include <GeomLib.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Plane.hxx>
#include <Geom_ToroidalSurface.hxx>

#include "modeler/records/occt_values.h"
#include "tests/modeler/geometry.h"

namespace {

using Geometry = Handle(Geom_Surface);

Geometry Plane(const gp_Pnt& p, const gp_Dir& normal) {
  return new Geom_Plane(p, normal);
}
Geometry Cylinder(const gp_Pnt& p, const gp_Dir& axis, double radius) {
  return new Geom_CylindricalSurface(gp_Ax3(p, axis), radius);
}
/// It goes on straight from its borders.
Geometry LongerHill() {
  Handle(Geom_BoundedSurface) hill = Handle(Geom_BoundedSurface)::DownCast(Hill());
  for (const bool after : {false, true}) GeomLib::ExtendSurfByLength(hill, 2, 1, false, after);
  return hill;
}
FRBox Around(const FRPosition& p, double reach) {
  return FRBox(p, p).expand(reach);
}

}  // namespace

TEST(BranchThrough, FollowsTheBranchAtThePointAsFarAsTheRegion) {
  const Geometry hill = Hill(), pipe = Cylinder({0, 0, 0}, gp::DZ(), 5), bore = Cylinder({0, 0, 0}, gp::DX(), 3);
  const Geometry ring = new Geom_ToroidalSurface(gp_Ax3(), 10, 2);
  const FRPosition top{5, 5, 6}, mouth{4, 0, 3};
  const struct {
    const char* what;
    Geometry a, b;
    FRPosition through;
    double reach;
    double least, most;  // length; 0 for no branch
    bool closed;
  } cases[] = {
      {"a plane over a spline, from border to border", Plane({5, 0, 0}, gp::DX()), hill, top, 99, 16.352, 16.354,
       false},
      {"a plane over a spline, out of the region", Plane({5, 5, 0}, gp::DY()), hill, top, 2, 4, 10, false},
      {"over a spline, from where it was extended",
       Plane({5, 0, 0}, gp::DX()),
       LongerHill(),
       {5, 0, 0},
       999,
       20.352,
       20.354,
       false},
      {"a closed branch", pipe, bore, mouth, 99, 19.362, 19.363, true},
      {"a closed branch, out of the region", pipe, bore, mouth, 1, 1.9, 3, false},
      {"the other one of two", pipe, bore, {-4, 0, 3}, 99, 19.362, 19.363, true},
      {"a point beside the branch", pipe, bore, {4.3, 0.1, 3.2}, 99, 19.362, 19.363, true},
      {"a loop from where the surfaces touch", Plane({8, 0, 0}, gp::DX()), ring, {8, 6, 2}, 99, 20.6544, 20.6545, true},
      {"surfaces that touch", Plane({5, 5, 6}, gp::DZ()), hill, top, 99, 0, 0, false},
      {"surfaces that lie apart", Plane({5, 5, 9}, gp::DZ()), hill, top, 99, 0, 0, false},
      {"a line, which has no end", Plane({5, 0, 0}, gp::DX()), Plane({0, 0, 6}, gp::DZ()), top, 2, 2e5, 2e5, false},
  };
  for (const auto& c : cases)
    for (const bool swapped : {false, true}) {
      const MOD_SURFACE a = Surface(swapped ? c.b : c.a), b = Surface(swapped ? c.a : c.b);
      const MOD_CURVE branch = BranchThrough(a, b, c.through, Around(c.through, c.reach));
      FRInterval range;
      const double length = branch.getInterval(range) ? branch.length(range.low(), range.high()) : 0;
      EXPECT_GE(length, c.least) << c.what;
      EXPECT_LE(length, c.most) << c.what;
      EXPECT_EQ(length && Period(branch.data()->geom) > 0, c.closed) << c.what;
      for (int i = 0; i <= 200 && length; ++i) {
        FRPosition p;
        branch.eval_position(range.low() + range.length() * i / 200, p);
        EXPECT_LT(a.GetClosestPoint(p).distance(p) + b.GetClosestPoint(p).distance(p), FR_KERN_RESABS) << c.what;
      }
    }
}

#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepOffsetAPI_MakeFilling.hxx>

#include "fr/occt.h"
#include "modeler/construction/profile.h"
#include "modeler/records/guarded.h"

// A patch across a closed chain of curves.

namespace {

/// Curves chained into a loop in any order of their ends; empty when they don't close.
ProfileLoop Chained(std::vector<ProfileSide> sides) {
  ProfileLoop loop;
  if (sides.empty()) return loop;
  loop.push_back(sides.back());
  sides.pop_back();
  while (!sides.empty()) {
    const FRPosition at = loop.back().End();
    std::size_t next = sides.size();
    for (std::size_t i = 0; i < sides.size() && next == sides.size(); ++i) {
      if (POSEQ(sides[i].End(), at, FR_SPLINE_POS_TOL)) sides[i] = sides[i].Reversed();
      if (POSEQ(sides[i].Start(), at, FR_SPLINE_POS_TOL)) next = i;
    }
    if (next == sides.size()) return {};
    loop.push_back(sides[next]);
    sides.erase(sides.begin() + static_cast<std::ptrdiff_t>(next));
  }
  return POSEQ(loop.back().End(), loop.front().Start(), FR_SPLINE_POS_TOL) ? loop : ProfileLoop();
}

FRUnitVector PlaneNormal(const ProfileLoop& loop) {
  std::vector<FRPosition> points;
  for (const ProfileSide& side : loop)
    for (int i = 0; i < 4; ++i) points.push_back(side.At(side.t0 + (side.t1 - side.t0) * i / 4));
  FRPosition root;
  FRUnitVector normal;
  simArePointsCoplanar(points.data(), static_cast<int>(points.size()), root, normal);
  return normal;
}

MOD_BODY Filled(const ProfileLoop& loop) {
  BRepOffsetAPI_MakeFilling filling;
  for (const ProfileSide& side : loop) {
    const double low = std::min(side.t0, side.t1), high = std::max(side.t0, side.t1);
    filling.Add(BRepBuilderAPI_MakeEdge(side.curve.geom, low, high).Edge(), GeomAbs_C0);
  }
  filling.Build();
  return filling.IsDone() ? BodyFromShape(filling.Shape()) : MOD_BODY();
}

}  // namespace

MOD_BODY MIL_MODELER::CreateFillupSurface(const MODENT_LIST& curves) {
  return Guarded([&]() -> MOD_BODY {
    std::vector<ProfileSide> sides;
    for (int i = 0; i < curves.num_ents(); ++i) {
      const MDLCurve* curve = MOD_CURVE(curves[i]).data();
      if (curve && !curve->geom.IsNull()) sides.push_back({*curve, curve->low, curve->high});
    }
    const ProfileLoop loop = Chained(sides);
    if (loop.empty()) return {};
    const MOD_BODY plane = PlanarSheet({loop}, PlaneNormal(loop));
    return plane.isNULL() ? Filled(loop) : plane;
  });
}

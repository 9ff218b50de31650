#include <GeomAdaptor_Curve.hxx>
#include <GeomPlate_BuildPlateSurface.hxx>
#include <GeomPlate_CurveConstraint.hxx>
#include <GeomPlate_MakeApprox.hxx>
#include <GeomPlate_Surface.hxx>
#include <Geom_BSplineSurface.hxx>
#include <algorithm>

#include "modeler/construction/profile.h"
#include "modeler/faces/external_loops.h"
#include "modeler/geometry/geometry.h"
#include "modeler/records/guarded.h"
#include "modeler/records/occt_values.h"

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

/// As a thin plate would lie that is held along the curves.
Handle(Geom_Surface) PlateThrough(const ProfileLoop& loop) {
  constexpr int kDegree = 2, kPoints = 15, kRounds = 4, kMostPieces = 9, kHighestDegree = 8;
  constexpr double kTolerance = 1e-4;
  GeomPlate_BuildPlateSurface plate(kDegree, kPoints, kRounds);
  for (const ProfileSide& side : loop) {
    const auto [low, high] = std::minmax(side.t0, side.t1);
    plate.Add(new GeomPlate_CurveConstraint(new GeomAdaptor_Curve(side.curve.geom, low, high), GeomAbs_C0, kPoints));
  }
  plate.Perform();
  if (!plate.IsDone()) return nullptr;
  const double farthest = std::max(kTolerance, 10 * plate.G0Error());
  return GeomPlate_MakeApprox(plate.Surface(), kTolerance, kMostPieces, kHighestDegree, farthest).Surface();
}

/// How far the edge keeps from its face.
double GapOf(const MDLEdge* edge, const MDLSurface& surface) {
  constexpr int kSteps = 20;
  double gap = 0, u, v;
  for (int i = 0; i <= kSteps; ++i) {
    const gp_Pnt p = edge->curve->geom->Value(edge->t0 + (edge->t1 - edge->t0) * i / kSteps);
    if (NearestParameters(surface, FromOcct(p), u, v)) gap = std::max(gap, surface.geom->Value(u, v).Distance(p));
  }
  return gap;
}

MOD_BODY Filled(const ProfileLoop& loop) {
  const Handle(Geom_Surface) plate = PlateThrough(loop);
  if (plate.IsNull()) return {};
  const SurfaceState surface = NaturalSurface(plate);
  MOD_BODY sheet = SheetOn(surface, {loop});
  if (sheet.isNULL()) return {};
  if (IsHole(sheet.face().data()->loops)) {
    sheet.delete_body();
    sheet = SheetOn(surface, {Reversed(loop)});
    if (sheet.isNULL()) return {};
  }
  const MDLFace* face = sheet.face().data();
  for (const MDLCoEdge* coedge : Ring(face->loops->start))
    coedge->edge->tolerance = GapOf(coedge->edge, *face->surface);
  return sheet;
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

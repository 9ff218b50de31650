#include <algorithm>
#include <cmath>

#include "modeler/construction/profile.h"
#include "modeler/geometry/geometry.h"
#include "modeler/records/guarded.h"

// Sheets cut out of a surface: a rectangle of its parameters, or what a box holds of a plane.

namespace {

bool IsWholeTurn(const FRInterval& range, double period) {
  return period != 0 && std::abs(range.length() - period) < FR_RESABS;
}

/// A pole, an apex or the collapsed side of a spline patch bounds nothing.
bool IsPoint(const ProfileSide& side) {
  for (int i = 1; i <= 4; ++i)
    if (side.At(side.t0 + (side.t1 - side.t0) * i / 4) != side.Start()) return false;
  return true;
}

void AddSide(ProfileLoop& loop, const Handle(Geom_Curve) & iso, double t0, double t1) {
  const ProfileSide side{NaturalCurve(iso), t0, t1};
  if (!IsPoint(side)) loop.push_back(side);
}

/// The border of the parameter rectangle with the surface on its left. Closed directions
/// have no border across.
std::vector<ProfileLoop> Border(const Handle(Geom_Surface) & geom, const FRInterval& u, const FRInterval& v) {
  ProfileLoop low, right, high, left;
  AddSide(low, geom->VIso(v.low()), u.low(), u.high());
  AddSide(high, geom->VIso(v.high()), u.high(), u.low());
  AddSide(right, geom->UIso(u.high()), v.low(), v.high());
  AddSide(left, geom->UIso(u.low()), v.high(), v.low());

  const bool aroundU = IsWholeTurn(u, PeriodU(geom)), aroundV = IsWholeTurn(v, PeriodV(geom));
  std::vector<ProfileLoop> loops;
  if (aroundU && aroundV) return loops;
  if (aroundU)
    loops = {low, high};
  else if (aroundV)
    loops = {right, left};
  else {
    ProfileLoop all;
    for (const ProfileLoop& side : {low, right, high, left}) all.insert(all.end(), side.begin(), side.end());
    loops = {all};
  }
  loops.erase(std::remove_if(loops.begin(), loops.end(), [](const ProfileLoop& loop) { return loop.empty(); }),
              loops.end());
  return loops;
}

using Polygon = std::vector<FRPosition>;

/// What lies on the side of the plane that `inwards` points to.
Polygon Clip(const Polygon& polygon, const FRPosition& onPlane, const FRVector& inwards) {
  Polygon kept;
  for (std::size_t i = 0; i < polygon.size(); ++i) {
    const FRPosition &a = polygon[i], &b = polygon[(i + 1) % polygon.size()];
    const double da = (a - onPlane) % inwards, db = (b - onPlane) % inwards;
    if (da >= 0) kept.push_back(a);
    if ((da > 0 && db < 0) || (da < 0 && db > 0)) kept.push_back(interpolate(a, b, da / (da - db)));
  }
  return kept;
}

/// The plane's section with the box, counter-clockwise about the normal. Play only at the
/// box's sides that are parallel to the plane: the sheet may lie in one of them.
Polygon SectionOfBox(const FRBox& box, const FRPosition& root, const FRUnitVector& normal) {
  const FRPosition middle = interpolate(box.low(), box.high(), 0.5).project_on_plane(root, normal);
  const FRUnitVector x = normalise(std::abs(normal.x()) < 0.9 ? normal * FRXAxis : normal * FRYAxis);
  const FRVector y = normal * x;
  const double reach = 2 * (box.high() - box.low()).len() + 1;
  Polygon polygon{middle - x * reach - y * reach, middle + x * reach - y * reach, middle + x * reach + y * reach,
                  middle - x * reach + y * reach};
  for (const FRUnitVector& axis : {FRXAxis, FRYAxis, FRZAxis}) {
    const double play = parallel(axis, normal) ? FR_RESABS : 0;
    polygon = Clip(polygon, box.low() - axis * play, axis);
    polygon = Clip(polygon, box.high() + axis * play, -axis);
  }
  return polygon;
}

/// Clipping by its sides does.
bool IsConvexPolygon(const MOD_BODY& sheet, const ProfileLoop& outline, const FRUnitVector& normal) {
  if (sheet.num_faces() != 1 || sheet.face().num_loops() != 1) return false;
  for (std::size_t i = 0; i < outline.size(); ++i) {
    const ProfileSide &side = outline[i], &next = outline[(i + 1) % outline.size()];
    if (side.curve.type != mil_curve_type::line) return false;
    if (((side.End() - side.Start()) * (next.End() - next.Start())) % normal < -FR_RESABS) return false;
  }
  return true;
}

/// Leaves the part of `piece` that lies on the other sheet. False when there is none.
bool Intersect(MOD_BODY& piece, const MOD_BODY& sheet) {
  MOD_BODY beside = piece.copy(), tool = sheet.copy();
  bool isDone = beside.subtract(tool);
  if (!isDone) tool.delete_body();
  if (isDone && beside.num_faces() > 0) isDone = piece.subtract(beside);
  beside.delete_body();
  return isDone && piece.num_faces() > 0;
}

Polygon WithoutRepeats(Polygon polygon) {
  polygon.erase(std::unique(polygon.begin(), polygon.end()), polygon.end());
  while (polygon.size() > 1 && polygon.front() == polygon.back()) polygon.pop_back();
  return polygon;
}

}  // namespace

int MIL_MODELER::CreateSheetFromSurface(const MOD_SURFACE& s, const FRParBox& range, MOD_BODY& out) {
  out = MOD_BODY();
  const MDLSurface* surface = s.data();
  if (!surface || surface->geom.IsNull() || range.u_range().length() <= 0 || range.v_range().length() <= 0) return 0;
  return Guarded([&] {
    out = SheetOn(*surface, Border(surface->geom, range.u_range(), range.v_range()));
    return 1;
  });
}

int MIL_MODELER::CreateSheetFromSurface(const FRBox& box, const MOD_BODY& sheet, MOD_BODY& out) {
  out = MOD_BODY();
  const MOD_FACE face = sheet.face();
  FRPosition root;
  FRUnitVector surfaceNormal;
  if (box.is_empty() || !face.geometry().get_plane_params(root, surfaceNormal)) return 0;
  return Guarded([&] {
    const FRUnitVector normal = face.planar_normal();
    Polygon polygon = SectionOfBox(box, root, normal);
    const ProfileLoop outline = LoopOf(face.loop().data());
    const bool isConvex = IsConvexPolygon(sheet, outline, normal);
    if (isConvex)
      for (const ProfileSide& side : outline)
        polygon = Clip(polygon, side.Start(), normal * normalise(side.End() - side.Start()));
    polygon = WithoutRepeats(polygon);
    if (polygon.size() < 3) return 0;
    out = CreateSheetBody(static_cast<int>(polygon.size()), polygon.data(), normal, nullptr, nullptr, nullptr);
    if (!out.isNULL() && !isConvex && !Intersect(out, sheet)) {
      out.delete_body();
      out = MOD_BODY();
    }
    return out.isNULL() ? 0 : 1;
  });
}

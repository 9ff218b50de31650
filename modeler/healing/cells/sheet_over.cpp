#include "modeler/healing/cells/sheet_over.h"

#include <BRepBuilderAPI_MakeFace.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_ElementarySurface.hxx>
#include <Geom_SphericalSurface.hxx>
#include <cmath>

#include "modeler/geometry/geometry.h"
#include "modeler/records/occt_values.h"

namespace {

/// Endless directions go as far as needed, others all the way.
FRInterval Within(const FRInterval& natural, double low, double high) {
  constexpr double kEndless = 1e4;
  return {natural.low() < -kEndless ? low : natural.low(), natural.high() > kEndless ? high : natural.high()};
}

/// The same surface with its seam on the far side, where it is in nobody's way: beside the gap, which runs along x, if
/// that is on the axis. A ball's poles go aside.
Handle(Geom_Surface) TurnedAwayFrom(const gp_Pnt& gap, const Handle(Geom_Surface) & geom) {
  const auto round = Handle(Geom_ElementarySurface)::DownCast(geom);
  if (round.IsNull() || !PeriodU(geom)) return geom;
  const gp_Ax3 frame = round->Position();
  const gp_Vec towards(frame.Location(), gap), axis(frame.Direction());
  const bool isBall = geom->IsKind(STANDARD_TYPE(Geom_SphericalSurface));
  gp_Vec away = isBall ? -towards : axis * towards.Dot(axis) - towards;
  if (!isBall && away.Magnitude() < FR_SPLINE_POS_TOL) away = gp_Vec(gp::DY()) - axis * axis.Dot(gp::DY());
  if (away.Magnitude() < FR_KERN_RESABS) return geom;
  const auto turned = Handle(Geom_ElementarySurface)::DownCast(geom->Copy());
  gp_Ax3 better(frame.Location(), isBall ? gp_Ax2(gp::Origin(), away).XDirection() : frame.Direction(), away);
  if (!frame.Direct()) better.YReverse();
  turned->SetPosition(better);
  return Handle(Geom_Surface)(turned);
}

}  // namespace

TopoDS_Shape SheetOver(MDLFace* face, const gp_Trsf& toFrame, const FRBox& region) {
  SurfaceState own = *face->surface;
  own.geom = Handle(Geom_Surface)::DownCast(own.geom->Transformed(toFrame));
  own.samples.reset();
  MOD_SURFACE grown;
  if (!mil_modeler->CreateExtendedSurface(MOD_BODY(face->body), FreeSurface(own), region, grown)) return {};
  MDLSurface surface;
  static_cast<SurfaceState&>(surface) = NaturalSurface(TurnedAwayFrom(gp::Origin(), grown.data()->geom));
  double low[] = {HUGE_VAL, HUGE_VAL}, high[] = {-HUGE_VAL, -HUGE_VAL};
  for (int corner = 0; corner < 8; ++corner) {
    const FRPosition p((corner & 1 ? region.high() : region.low()).x(), (corner & 2 ? region.high() : region.low()).y(),
                       (corner & 4 ? region.high() : region.low()).z());
    double uv[2];
    if (!NearestParameters(surface, p, uv[0], uv[1])) return {};
    // The foot may lie beyond the apex, where nothing of the face is.
    if (const auto cone = Handle(Geom_ConicalSurface)::DownCast(surface.geom)) {
      const gp_Ax1& axis = cone->Axis();
      uv[1] = gp_Vec(axis.Location(), ToPnt(p)).Dot(axis.Direction()) / std::cos(cone->SemiAngle());
    }
    for (int d : {0, 1}) low[d] = std::min(low[d], uv[d]), high[d] = std::max(high[d], uv[d]);
  }
  const FRInterval u = Within(surface.window.u_range(), low[0], high[0]),
                   v = Within(surface.window.v_range(), low[1], high[1]);
  return BRepBuilderAPI_MakeFace(surface.geom, u.low(), u.high(), v.low(), v.high(), FR_KERN_RESABS).Shape();
}

#include "modeler/geometry/within_reach.h"

#include <Geom_BSplineCurve.hxx>
#include <Geom_BSplineSurface.hxx>
#include <Geom_BezierCurve.hxx>
#include <Geom_BezierSurface.hxx>
#include <Geom_OffsetCurve.hxx>
#include <Geom_OffsetSurface.hxx>
#include <Geom_RectangularTrimmedSurface.hxx>
#include <Geom_SweptSurface.hxx>
#include <Geom_TrimmedCurve.hxx>
#include <algorithm>

namespace {

bool IsNear(const gp_Pnt& pole) {
  constexpr double kFar = 1e12;  // no part reaches there
  return std::max({std::fabs(pole.X()), std::fabs(pole.Y()), std::fabs(pole.Z())}) < kFar &&
         std::isfinite(pole.X() + pole.Y() + pole.Z());
}

bool AreNear(const TColgp_Array1OfPnt& poles) {
  return std::all_of(poles.begin(), poles.end(), IsNear);
}
bool AreNear(const TColgp_Array2OfPnt& poles) {
  const gp_Pnt* first = &poles(poles.LowerRow(), poles.LowerCol());
  return std::all_of(first, first + poles.Length(), IsNear);
}

template <class Geometry, class General>
opencascade::handle<Geometry> As(const General& geometry) {
  return opencascade::handle<Geometry>::DownCast(geometry);
}

}  // namespace

bool IsWithinReach(const Handle(Geom_Surface) & surface) {
  if (const auto trimmed = As<Geom_RectangularTrimmedSurface>(surface)) return IsWithinReach(trimmed->BasisSurface());
  if (const auto offset = As<Geom_OffsetSurface>(surface)) return IsWithinReach(offset->BasisSurface());
  if (const auto swept = As<Geom_SweptSurface>(surface)) return IsWithinReach(swept->BasisCurve());
  if (const auto spline = As<Geom_BSplineSurface>(surface)) return AreNear(spline->Poles());
  if (const auto patch = As<Geom_BezierSurface>(surface)) return AreNear(patch->Poles());
  return true;
}

bool IsWithinReach(const Handle(Geom_Curve) & curve) {
  if (const auto trimmed = As<Geom_TrimmedCurve>(curve)) return IsWithinReach(trimmed->BasisCurve());
  if (const auto offset = As<Geom_OffsetCurve>(curve)) return IsWithinReach(offset->BasisCurve());
  if (const auto spline = As<Geom_BSplineCurve>(curve)) return AreNear(spline->Poles());
  if (const auto arc = As<Geom_BezierCurve>(curve)) return AreNear(arc->Poles());
  return true;
}

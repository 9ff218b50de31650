#include "modeler/geometry/slivers.h"

#include <Geom_BSplineCurve.hxx>
#include <Geom_BSplineSurface.hxx>

#include "fr/values.h"

namespace {

/// The knots between which a spline has no sliver at its ends.
FRInterval SoundRange(const TColStd_Array1OfReal& knots) {
  constexpr double kSliver = 1e-7;  // of the whole range
  const int first = knots.Lower(), last = knots.Upper();
  const double least = kSliver * (knots(last) - knots(first));
  const bool startsSo = knots(first + 1) - knots(first) < least, endsSo = knots(last) - knots(last - 1) < least;
  return {knots(startsSo ? first + 1 : first), knots(endsSo ? last - 1 : last)};
}

bool IsWhole(const FRInterval& range, const TColStd_Array1OfReal& knots) {
  return range.low() == knots.First() && range.high() == knots.Last();
}

}  // namespace

Handle(Geom_Curve) WithoutSlivers(const Handle(Geom_Curve) & geom) {
  const auto spline = Handle(Geom_BSplineCurve)::DownCast(geom);
  if (spline.IsNull() || spline->IsPeriodic()) return geom;
  const FRInterval range = SoundRange(spline->Knots());
  if (IsWhole(range, spline->Knots())) return geom;
  const auto sound = Handle(Geom_BSplineCurve)::DownCast(spline->Copy());
  sound->Segment(range.low(), range.high());
  sound->SetKnot(1, spline->FirstParameter());
  sound->SetKnot(sound->NbKnots(), spline->LastParameter());
  return Handle(Geom_Curve)(sound);
}

Handle(Geom_Surface) WithoutSlivers(const Handle(Geom_Surface) & geom) {
  const auto spline = Handle(Geom_BSplineSurface)::DownCast(geom);
  if (spline.IsNull() || spline->IsUPeriodic() || spline->IsVPeriodic()) return geom;
  const FRInterval u = SoundRange(spline->UKnots()), v = SoundRange(spline->VKnots());
  if (IsWhole(u, spline->UKnots()) && IsWhole(v, spline->VKnots())) return geom;
  const auto sound = Handle(Geom_BSplineSurface)::DownCast(spline->Copy());
  sound->Segment(u.low(), u.high(), v.low(), v.high());
  sound->SetUKnot(1, spline->UKnot(1));
  sound->SetUKnot(sound->NbUKnots(), spline->UKnot(spline->NbUKnots()));
  sound->SetVKnot(1, spline->VKnot(1));
  sound->SetVKnot(sound->NbVKnots(), spline->VKnot(spline->NbVKnots()));
  return Handle(Geom_Surface)(sound);
}

#include "modeler/geometry/strip_area.h"

#include <Geom_BSplineCurve.hxx>
#include <Geom_BSplineSurface.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Plane.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_SweptSurface.hxx>
#include <Geom_ToroidalSurface.hxx>

#include "modeler/geometry/geometry.h"

namespace {

std::optional<AreaElement> ElementOf(const Handle(Geom_Surface) & geom) {
  if (geom->IsKind(STANDARD_TYPE(Geom_Plane))) return AreaElement{1, 0, 0};
  if (const auto cylinder = Handle(Geom_CylindricalSurface)::DownCast(geom))
    return AreaElement{cylinder->Radius(), 0, 0};
  if (const auto cone = Handle(Geom_ConicalSurface)::DownCast(geom)) {
    return AreaElement{cone->RefRadius(), std::sin(cone->SemiAngle()), 0};
  }
  if (const auto sphere = Handle(Geom_SphericalSurface)::DownCast(geom)) {
    return AreaElement{0, 0, sphere->Radius() * sphere->Radius()};
  }
  if (const auto torus = Handle(Geom_ToroidalSurface)::DownCast(geom)) {
    return AreaElement{torus->MajorRadius() * torus->MinorRadius(), 0, torus->MinorRadius() * torus->MinorRadius()};
  }
  return {};
}

std::vector<double> Knots(const Handle(Geom_Surface) & geom, int direction) {
  if (const auto spline = Handle(Geom_BSplineSurface)::DownCast(geom)) {
    const TColStd_Array1OfReal& knots = direction == 0 ? spline->UKnots() : spline->VKnots();
    return {knots.begin(), knots.end()};
  }
  const auto swept = Handle(Geom_SweptSurface)::DownCast(geom);
  const auto moved = swept ? Handle(Geom_BSplineCurve)::DownCast(swept->BasisCurve()) : nullptr;
  if (!moved) return {};
  return {moved->Knots().begin(), moved->Knots().end()};
}

}  // namespace

std::vector<double> PiecesOf(const Handle(Geom_Surface) & geom, int direction, double low, double high) {
  constexpr int kLeast = 4;  // so that one piece bends little
  const double period = direction == 0 ? PeriodU(geom) : PeriodV(geom);
  std::vector<double> stops{low, high};
  for (int i = 1; i < kLeast; ++i) stops.push_back(low + (high - low) * i / kLeast);
  for (const double knot : Knots(geom, direction)) {
    double at = period ? IntoPeriod(knot, low, period) : knot;
    do {
      if (at > low && at < high) stops.push_back(at);
      at += period;
    } while (period && at < high);
  }
  std::sort(stops.begin(), stops.end());
  return stops;
}

StripArea::StripArea(const Handle(Geom_Surface) & geom, int across, const FRInterval& range)
    : m_geom(geom), m_across(across), m_from(range.low()), m_element(ElementOf(geom)) {
  if (!m_element) m_pieces = PiecesOf(geom, across, range.low(), range.high());
}

double StripArea::To(const double uv[2]) const {
  const double to = uv[m_across];
  if (m_element)
    return m_across == 1 ? m_element->UpTo(to) - m_element->UpTo(m_from) : (to - m_from) * m_element->At(uv[1]);
  if (to < m_from) return -Sum(uv, PiecesOf(m_geom, m_across, to, m_from), m_from);
  const double end = m_pieces.back();
  return Sum(uv, m_pieces, to) + (to > end ? Sum(uv, PiecesOf(m_geom, m_across, end, to), to) : 0);
}

/// The strip over the pieces, as far as `to`.
double StripArea::Sum(const double uv[2], const std::vector<double>& pieces, double to) const {
  double area = 0;
  for (std::size_t i = 1; i < pieces.size() && pieces[i - 1] < to; ++i) {
    const double width = std::min(pieces[i], to) - pieces[i - 1];
    ForGaussPoints([&](double part, double weight) {
      double at[] = {uv[0], uv[1]};
      at[m_across] = pieces[i - 1] + part * width;
      gp_Pnt point;
      gp_Vec du, dv;
      m_geom->D1(at[0], at[1], point, du, dv);
      area += weight * width * du.Crossed(dv).Magnitude();
    });
  }
  return area;
}

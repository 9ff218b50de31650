#include <Geom_ConicalSurface.hxx>
#include <Geom_CylindricalSurface.hxx>

#include "modeler/boundary/face_region.h"
#include "modeler/edits/edit.h"
#include "modeler/geometry/geometry.h"
#include "modeler/records/facts.h"
#include "modeler/records/guarded.h"

namespace {

/// A full circle on a cylinder or cone goes round it: as common as it is quick to see.
bool HasRoundRim(const MDLFace* face) {
  const Handle(Geom_Surface)& geom = face->surface->geom;
  if (!geom->IsKind(STANDARD_TYPE(Geom_CylindricalSurface)) && !geom->IsKind(STANDARD_TYPE(Geom_ConicalSurface)))
    return false;
  const MDLCoEdge* start = face->loops ? face->loops->start : nullptr;
  return start && start->next == start && start->edge->curve && start->edge->curve->type == mil_curve_type::circle;
}

}  // namespace

// A face that goes all the way round keeps the natural start of the surface's parameters;
// any other lies in the middle of its window, so that no seam runs through it or close by.
void ChooseWindow(MDLFace* face) {
  if (!face->surface) return;
  MDLSurface* surface = face->surface.get();
  const double periods[] = {PeriodU(surface->geom), PeriodV(surface->geom)};
  if (!periods[0] && !periods[1]) return;
  const FRParBox whole = NaturalSurface(surface->geom).window;
  if (HasRoundRim(face) && surface->window.u_range().low() == whole.u_range().low()) return;
  const auto region = Guarded([&] {
    RegionOf(face);
    return face->facts->region;
  });
  if (!region) return;

  const FRInterval natural[] = {whole.u_range(), whole.v_range()};
  FRInterval window[] = {surface->window.u_range(), surface->window.v_range()};
  for (int d : {0, 1}) {
    if (!periods[d]) continue;
    const double middle = IntoPeriod(region->Extent(d).mid_pt(), natural[d].low(), periods[d]);
    const double start = region->IsWhole(d) ? natural[d].low() : middle - periods[d] / 2;
    window[d] = {start, start + periods[d]};
  }
  if (window[0].low() == surface->window.u_range().low() && window[1].low() == surface->window.v_range().low()) return;
  Touch(surface);
  surface->window = {window[0], window[1]};
  FactsOf(face).region = region;  // unwrapped, so it holds in any window
}

void MOD_SURFACE::SetUVRange(const FRParBox& range) {
  if (!data() || data()->geom.IsNull()) return;
  Touch(data());
  data()->window = range;
}

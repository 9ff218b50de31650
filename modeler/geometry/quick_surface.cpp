#include "modeler/geometry/quick_surface.h"

#include "modeler/geometry/quick_revolution.h"
#include "modeler/geometry/quick_spline.h"

namespace {

/// Null unless the surface is of that kind, and the usual form of it.
template <class QuickForm, class Usual>
Handle(Geom_Surface) QuickFormOf(const Handle(Geom_Surface) & geom) {
  const auto usual = Handle(Usual)::DownCast(geom);
  if (usual.IsNull() || dynamic_cast<const QuickForm*>(usual.get())) return {};
  return new QuickForm(*usual);
}

}  // namespace

Handle(Geom_Surface) Quick(const Handle(Geom_Surface) & geom) {
  const Handle(Geom_Surface) spline = QuickFormOf<QuickSpline, Geom_BSplineSurface>(geom);
  if (!spline.IsNull()) return spline;
  const Handle(Geom_Surface) revolution = QuickFormOf<QuickRevolution, Geom_SurfaceOfRevolution>(geom);
  return revolution.IsNull() ? geom : revolution;
}

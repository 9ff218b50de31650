#include "modeler/geometry.h"

SurfaceState ExactSurface(const Handle(Geom_Surface) & geom, const double[4], bool& changed) {
  changed = false;
  return NaturalSurface(geom);
}

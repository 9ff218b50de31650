#pragma once

#include <Geom_ElementarySurface.hxx>
#include <vector>

struct SurfaceSample {
  gp_Pnt point;
  gp_Vec normal;  // unit
};

/// What rounding leaves between a surface and the samples of a spline that is exactly this surface.
constexpr double kExactFit = 1e-9;

/// The plane, sphere, cylinder, cone or torus that passes all samples within `tolerance`: the first in this order, as
/// a small piece of a later one passes for it, unless that fits far better. Null when there is none. Its normals are
/// the samples', and its seam lies opposite to their middle.
Handle(Geom_ElementarySurface) FitElementarySurface(const std::vector<SurfaceSample>& samples, double tolerance);

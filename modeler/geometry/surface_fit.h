#pragma once

#include <Geom_ElementarySurface.hxx>
#include <vector>

struct SurfaceSample {
  gp_Pnt point;
  gp_Vec normal;  // unit
};

/// The plane, sphere, cylinder, cone or torus that passes all samples within `tolerance`,
/// tried in this order; null when there is none. Its normals are the samples', and its
/// seam lies opposite to their middle.
Handle(Geom_ElementarySurface) FitElementarySurface(const std::vector<SurfaceSample>& samples, double tolerance);

#pragma once

#include <gp_Pnt.hxx>
#include <gp_Vec.hxx>

#include "modeler/records/records.h"

/// Derivatives at a surface point where both tangents exist.
struct SurfaceJet {
  gp_Pnt point;
  gp_Vec u, v, uu, vv, uv;
  gp_Vec normal;  // unit, u x v
};

/// Where an iso line shrinks to a point (pole, apex, collapsed side of a patch), the
/// tangents and derivatives are those slightly inside the surface; `point` stays exact.
SurfaceJet FirstOrder(const SurfaceState& surface, double u, double v);
SurfaceJet SecondOrder(const SurfaceState& surface, double u, double v);

struct PrincipalCurvatures {
  FRUnitVector direction[2];
  double curvature[2];  // positive where the surface bends away from its normal
};
PrincipalCurvatures CurvaturesOf(const SurfaceJet& jet);

/// True of an offset surface whose basis shrinks to a curve somewhere: it stands on the normals of that one, and each
/// evaluation looks for one long and in vain.
bool LacksNormals(const Handle(Geom_Surface) & surface);

#pragma once

#include "fr/interactive/utils.h"
#include "fr/topology.h"
#include "interactive/revolution/axis.h"

/// The face with the others into which the modeler split it.
AFREntList<FRFACE> PiecesOf(const MOD_FACE& face);

/// Whatever its surface is written as.
inline bool IsFlat(const MOD_FACE& face) {
  return face.is_planar();
}
/// By the class of the surface.
inline bool IsPlane(const MOD_FACE& face) {
  return GetFaceSurfaceClass(face) == static_cast<int>(MILSurfaceType::plane);
}

/// Where a face of revolution ends along its axis.
struct AxialExtents {
  FRPosition end1, end2;  // on the axis
  double radius1 = 0, radius2 = 0;
};
/// False for other faces. Spheres end where the given axis pierces them.
bool GetAxialExtents(const MOD_FACE& face, const FRUnitVector& axis, AxialExtents& extents);
/// The same of the face with all its pieces; all zero for other faces.
AxialExtents WholeAxialExtents(const MOD_FACE& face, const FRUnitVector& axis);

/// The point of the face farthest from the axis.
struct RadialExtent {
  FRPosition point;
  double radius = 0;
  MOD_FACE face;
};
bool GetOuterExtent(const MOD_FACE& face, const FRUnitVector& axis, RadialExtent& extent);

/// Coedges of the loops around faces, each once.
AFREntList<FRCOEDGE> BoundaryCoedges(const AFRList<FRBoundary*>& loops);

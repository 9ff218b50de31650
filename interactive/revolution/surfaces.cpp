/*
 * Answers geometric questions about faces of revolution: their axis, their ends along it, their
 * farthest point from it and the pieces they were split into. The queries branch on the simplified
 * surface type, so a surface counts as what it amounts to, however it is written. Extents come
 * first for a single face; GetAxialExtentsOfSplitHoleFaces then widens them over the pieces, and
 * WholeAxialExtents wraps that result in a struct.
 */
#include "interactive/revolution/surfaces.h"

namespace {

/// How fine the modeler looks for the farthest point of a tube.
constexpr int kSamples = 5;

MILSurfaceType SimplifiedType(const MOD_FACE& face) {
  MILSurfaceType type = MILSurfaceType::unknown;
  int simplified = 0;
  // A failed query reads as unknown, which the switches below answer with false.
  return face.GetSimplifiedSurfaceType(type, simplified) ? type : MILSurfaceType::unknown;
}

}  // namespace

AFREntList<FRFACE> PiecesOf(const MOD_FACE& face) {
  AFREntList<FRFACE> pieces;
  // Flat faces and faces of revolution have separate collectors, so the class has to be known
  // first.
  GetFaceSurfaceClass(face) == 0 ? CollectSplitPlanarFaces(face, pieces) : CollectSplitHolesFaces(face, pieces);
  return pieces;
}

int GetFaceSurfaceClass(const FRFACE& face) {
  return static_cast<int>(SimplifiedType(face));
}

bool GetFaceRevolveAxis(const FRFACE& face, FRUnitVector& axis, FRPosition* onAxis) {
  MILSurfaceType type = MILSurfaceType::unknown;
  int simplified = 0;
  FRPosition point;
  FRUnitVector direction;
  double a = 0, b = 0;
  if (!MOD_FACE(face).GetSimplifiedSurfParams(type, simplified, point, direction, a, b)) return false;
  // Spheres pass here although their direction is arbitrary; a caller that needs a meaningful axis
  // must rule them out itself.
  if (type != MILSurfaceType::cone && type != MILSurfaceType::sphere && type != MILSurfaceType::torus &&
      type != MILSurfaceType::revolution)
    return false;
  // Both outputs are written only after the type has passed, so a false return leaves the caller's
  // values alone. The point is optional.
  axis = direction;
  if (onAxis) *onAxis = point;
  return true;
}

bool GetAxialExtents(const MOD_FACE& face, const FRUnitVector& axis, AxialExtents& e) {
  // Only a sphere uses the given axis. The other kinds report ends along their own, so end1 to
  // end2 may run against the direction passed in.
  switch (SimplifiedType(face)) {
    case MILSurfaceType::cone:
      return face.getConeParamsAxialExtents(e.end1, e.end2, e.radius1, e.radius2);
    case MILSurfaceType::sphere:
      return face.getSphereParamsAxialExtents(axis, e.end1, e.end2, e.radius1, e.radius2);
    case MILSurfaceType::torus:
      return face.getTorusParamsAxialExtents(e.end1, e.end2, e.radius1, e.radius2);
    case MILSurfaceType::revolution:
      return face.GetRevolveParamsAxialExtents(e.end1, e.end2, e.radius1, e.radius2);
    default:
      return false;
  }
}

AxialExtents WholeAxialExtents(const MOD_FACE& face, const FRUnitVector& axis) {
  AxialExtents extents;
  // The result can be ignored because the outputs are written on success only: for other faces the
  // radii keep their initial 0.
  InterAFRUtils::GetAxialExtentsOfSplitHoleFaces(face, axis, extents.end1, extents.end2, extents.radius1,
                                                 extents.radius2);
  return extents;
}

bool GetOuterExtent(const MOD_FACE& face, const FRUnitVector& axis, RadialExtent& extent) {
  FRPosition inner;
  double innerRadius = 0;
  // Set before the type is known, so the face is filled in even when the result is false. The
  // inner extent is computed along with the outer one and dropped.
  extent.face = face;
  switch (SimplifiedType(face)) {
    case MILSurfaceType::cone:
      return face.GetRadialExtentsOfConicalFace(inner, innerRadius, extent.point, extent.radius);
    case MILSurfaceType::sphere:
      return face.GetRadialExtentsOfSphericalFace(axis, inner, innerRadius, extent.point, extent.radius);
    case MILSurfaceType::torus:
      return face.GetRadialExtentsOfToroidalFace(inner, innerRadius, extent.point, extent.radius, kSamples, kSamples);
    case MILSurfaceType::revolution:
      return face.GetRadialExtentsOfRevolveFace(inner, innerRadius, extent.point, extent.radius, kSamples, kSamples);
    default:
      return false;
  }
}

/// The two ends that are farthest apart: all pieces share one axis.
int InterAFRUtils::GetAxialExtentsOfSplitHoleFaces(const MOD_FACE& face, const FRUnitVector& axis, FRPosition& end1,
                                                   FRPosition& end2, double& radius1, double& radius2) {
  AxialExtents whole;
  if (!GetAxialExtents(face, axis, whole)) return 0;
  // The line stays fixed while the ends move, so all stations are measured from the same origin
  // and in the direction from the face's first end to its second.
  const RevolveAxis line{whole.end1, normalise(whole.end2 - whole.end1)};
  AFREntList<FRFACE> pieces;
  CollectSplitHolesFaces(face, pieces);
  for (const MOD_FACE piece : pieces) {
    AxialExtents own;
    if (!GetAxialExtents(piece, axis, own)) continue;
    // Both ends of a piece are tested against both limits, since a piece may run the other way.
    // With the face from 0 to 10 and a piece from 12 to -2, the 12 replaces the second end and the
    // -2 the first. Each radius moves with its end.
    for (const auto& [end, radius] : {std::pair(own.end1, own.radius1), std::pair(own.end2, own.radius2)}) {
      if (line.Station(end) < line.Station(whole.end1)) whole.end1 = end, whole.radius1 = radius;
      if (line.Station(end) > line.Station(whole.end2)) whole.end2 = end, whole.radius2 = radius;
    }
  }
  // Written last, so the caller's values survive when the face has no axial extents.
  end1 = whole.end1, end2 = whole.end2;
  radius1 = whole.radius1, radius2 = whole.radius2;
  return 1;
}

AFREntList<FRCOEDGE> BoundaryCoedges(const AFRList<FRBoundary*>& loops) {
  AFREntList<FRCOEDGE> coedges;
  for (const FRBoundary* loop : loops) loop->GetBoundaryCoedges(coedges);
  return coedges;
}

/*
 * Builds a hole candidate from a spherical wall. A sphere has a centre but no axis of its own, so
 * the faces across its edges, or failing those the shape of a rim, have to supply one. The wrap
 * angles of the boundaries are then measured about that axis. The candidate stands when at least
 * one boundary goes all the way round and the faces across concave edges agree with the axis.
 */
#include "holes/recognizer/spherical_walls.h"

#include <cmath>

#include "holes/recognizer/wall_faces.h"
#include "holes/recognizer/wall_geometry.h"
#include "holes/recognizer/wrap_angle.h"

namespace {

AFREntList<FRFACE> FacesAcross(const AFRList<FRBoundary*>& boundaries) {
  AFREntList<FRFACE> faces;
  for (const FRBoundary* boundary : boundaries)
    for (const FRCOEDGE& coedge : CoedgesOf(*boundary)) faces.AddUnique(MOD_COEDGE(coedge).owner_face_partner());
  return faces;
}

/// The axis of the circle that a rim describes on the sphere.
FRUnitVector AxisOfRim(const FRBoundary& rim) {
  FRVector sum;
  for (const FRCOEDGE& entity : CoedgesOf(rim)) {
    const MOD_COEDGE coedge(entity);
    // Each product is square to the rim and touches the sphere. Round a full circle the parts
    // across the axis cancel and those along it add up. If everything cancels, the result is null
    // and the caller finds no axis.
    const FRUnitVector atStart = normalise(coedge.start_dir() * coedge.start_norm());
    const FRUnitVector atMiddle = normalise(coedge.mid_tangent() * coedge.mid_norm());
    sum += normalise(atStart + atMiddle);
  }
  return -normalise(sum);
}

/// A coaxial neighbour gives the axis, else a plane around the opening, else the rim.
bool FindSphericalHoleAxis(FRHoleRecogInfo& info) {
  double radius = 0;
  MOD_FACE(info.ShellFaces[0]).GetSimplifiedSphereParams(info.AxisPosition, radius);
  MOD_FACE plane;
  for (const FRFACE& entity : FacesAcross(info.Boundaries)) {
    const MOD_FACE face(entity);
    const FRHoleFeatureType type = GetFaceHoleType(face);
    if (!IsConical(type) && !IsToroidal(type)) {
      // Only the first plane is remembered, and a coaxial neighbour that turns up later still
      // takes precedence over it.
      if (face.is_planar() && !plane.data()) plane = face;
      continue;
    }
    HoleSurfaceParams surface;
    GetFaceSurfaceParams(face, type, surface);
    if (!info.AxisPosition.is_on_line(surface.axis, surface.position)) continue;
    info.Axis = surface.axis;
    return true;
  }
  info.Axis = plane.data() ? -plane.planar_normal() : AxisOfRim(*info.Boundaries[0]);
  return info.Axis.len() != 0;
}

/// Every face met across a concave rim edge shares the candidate's axis.
bool AreRimFacesCoaxial(const FRHoleRecogInfo& info) {
  for (const FRBoundary* boundary : info.Boundaries)
    for (const FRCOEDGE& entity : CoedgesOf(*boundary)) {
      const MOD_COEDGE coedge(entity);
      if (!IsConcaveRim(coedge)) continue;
      const MOD_FACE face = coedge.owner_face_partner();
      MILSurfaceType kind = MILSurfaceType::unknown;
      int simplified = 0;
      FRPosition point;
      FRUnitVector direction;
      double a = 0, b = 0;
      face.GetSimplifiedSurfParams(kind, simplified, point, direction, a, b);
      // A plane has a direction but no axis position, so the sphere's centre stands in for it and
      // only the direction is really compared.
      if (kind == MILSurfaceType::plane) point = info.AxisPosition;
      const double tolerance = simplified ? FR_SPLINE_POS_TOL : FR_RESABS;
      if (!IdenticalAxis(point, direction, info.AxisPosition, info.Axis, tolerance)) return false;
    }
  return true;
}

}  // namespace

bool BuildSphericalCandidate(const MOD_FACE& face, const FRHoleRecognizerControls& controls,
                             AFREntList<FRFACE>& remaining, FRHoleRecogInfo& info) {
  info.ShellFaces.Append(face);
  if (controls.GetSplitHoleFlag() == 1) CollectSplitHoleFaces(face, info.ShellFaces);
  const FRRegion region(info.ShellFaces);
  if (!controls.GetNonManifoldRecognitionFlag() && region.IsNonManifold()) return false;
  info.Boundaries = region.GetOuterLoops();
  info.Boundaries.AddUniqueList(region.GetInnerLoops());
  // The count is tested first because the search for an axis may read the first boundary.
  if (info.Boundaries.Count() == 0 || !FindSphericalHoleAxis(info)) return false;

  std::vector<const FRBoundary*> rims;
  for (const FRBoundary* boundary : info.Boundaries)
    if (std::abs(ComputeWrapAngle(*boundary, info) - kFullTurn) < controls.GetAngleTolerance())
      rims.push_back(boundary);
  if (rims.empty() || !AreRimFacesCoaxial(info)) return false;
  EndAtRims(rims, info);
  // The boundaries belong to the local region, so the candidate must not go on listing them once
  // it is gone.
  info.Boundaries.Clear();
  remaining.RemoveList(info.ShellFaces);
  return true;
}

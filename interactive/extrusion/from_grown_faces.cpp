#include <cmath>

#include "foundation/entity_lists.h"
#include "fr/interactive/utils.h"
#include "fr/topology.h"
#include "interactive/extrusion/extrusion.h"
#include "interactive/extrusion/grown_faces.h"
#include "interactive/face_roles.h"
#include "interactive/suppression_steps.h"
#include "suppression/undo_mark.h"

// On real parts holes, blends and other features cut into the walls, and an outline with one height
// doesn't tell the feature any more. Its faces still do: what their removal changes is its volume.

namespace {

using Faces = AFREntList<FRFACE>;

/// What the removal of a cut fills, or that of a boss takes away; null when the faces are neither. The part
/// stays as it is.
MOD_BODY VolumeBehind(const Faces& faces, VOLUME_TYPE type) {
  MOD_BODY body = MOD_FACE(faces[0]).body(), solid;
  FRVolumeFeature volume(faces, {}, VolumeTypeOf(type));
  const FRUndoMark justToLook(body);
  if (faces.Count() < body.num_faces()) SuppressionSteps().SuppressVolumeFeature(body, volume, solid, 1, 1);
  return solid;
}

/// Up to the draft of cast parts.
bool RunsAlong(const MOD_FACE& face, const FRUnitVector& direction) {
  constexpr double kDraft = 0.2;
  if (face.is_planar()) return std::fabs(face.planar_normal() % direction) < kDraft;
  FRUnitVector axis;
  return GetFaceRevolveAxis(face, axis, nullptr) && parallel(axis, direction) != 0;
}

/// The direction along which most of the faces run.
FRUnitVector SweepOf(const Faces& faces) {
  std::vector<FRUnitVector> tried;
  FRUnitVector sweep;
  int most = 0;
  for (const MOD_FACE face : faces) {
    FRUnitVector direction = face.planar_normal();
    if (!face.is_planar() && !GetFaceRevolveAxis(face, direction, nullptr)) continue;
    if (std::any_of(tried.begin(), tried.end(), [&](const FRUnitVector& d) { return parallel(d, direction) != 0; }))
      continue;
    tried.push_back(direction);
    const auto along =
        std::count_if(faces.begin(), faces.end(), [&](const MOD_FACE& other) { return RunsAlong(other, direction); });
    if (along <= most) continue;
    most = static_cast<int>(along);
    sweep = direction;
  }
  return sweep;
}

/// The largest flat face across the direction; null without one.
MOD_FACE LargestAcross(const FRUnitVector& direction, const Faces& faces) {
  constexpr double kAreaTolerance = 0.01;
  MOD_FACE largest;
  double area = 0;
  for (const MOD_FACE face : faces) {
    if (!face.is_planar() || !parallel(face.planar_normal(), direction) || face.area(kAreaTolerance) <= area) continue;
    largest = face;
    area = face.area(kAreaTolerance);
  }
  return largest;
}

double LengthAlong(const FRUnitVector& direction, const MOD_BODY& solid) {
  MODENT_LIST edges;
  solid.all_edges(edges);
  double low = 0, high = 0;
  bool isFirst = true;
  for (const MOD_EDGE edge : edges) {
    FRPosition farthest, nearest;
    edge.coedge().get_maxmin_points(direction, farthest, nearest);
    const double from = (nearest - FRPosition()) % direction, to = (farthest - FRPosition()) % direction;
    low = isFirst ? from : std::min(low, from);
    high = isFirst ? to : std::max(high, to);
    isFirst = false;
  }
  return high - low;
}

FaceRoles RolesOf(const Faces& faces, const FRUnitVector& sweep) {
  FaceRoles roles;
  for (const MOD_FACE face : faces) (RunsAlong(face, sweep) ? roles.created_shell : roles.created_end).Append(face);
  Faces around;
  FRFaceUtil::GetAdjacentFaces(faces, around);
  for (const MOD_FACE face : around) {
    if (!faces.Contains(face)) (RunsAlong(face, sweep) ? roles.support_shell : roles.support_end).AddUnique(face);
  }
  roles.created = faces;
  return roles;
}

}  // namespace

bool ExtrudeFeatureFromGrownFaces(ExtrusionWork& work, const Faces& faces) {
  const MOD_BODY solid = VolumeBehind(faces, work.type);
  if (solid.isNULL()) return false;
  IfrExtrusionFeature feature;
  feature.SetSolid(solid);
  FRUnitVector sweep = SweepOf(faces);
  const MOD_FACE end = LargestAcross(sweep, faces), section = LargestAcross(sweep, FacesOf(solid));
  if (!end.isNULL()) sweep = work.type == FEA_PROTRUSION ? -end.planar_normal() : end.planar_normal();
  double vector[3];
  (sweep * LengthAlong(sweep, solid)).get(vector);
  feature.SetSweepDir(vector);
  if (!section.isNULL()) feature.SetSheetBody(section.make_sheet());
  RolesOf(faces, sweep).StoreIn(feature);
  work.StartAfresh();
  work.feature = feature;
  return true;
}

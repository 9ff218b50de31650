#include "foundation/entity_lists.h"
#include "fr/interactive/utils.h"
#include "fr/topology.h"
#include "interactive/extrusion/extrusion.h"
#include "interactive/extrusion/feature_sweep.h"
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

bool ExtrudeFeatureFromGrownFaces(ExtrusionWork& work, const GrownFeature& grown) {
  const MOD_BODY solid = VolumeBehind(grown.all, work.type);
  if (solid.isNULL()) return false;
  IfrExtrusionFeature feature;
  feature.SetSolid(solid);
  const FeatureSweep sweep = SweepBehind(grown, solid, work.type);
  const FRUnitVector direction = normalise(sweep.along);
  double vector[3];
  sweep.along.get(vector);
  feature.SetSweepDir(vector);
  feature.SetDraftAngle(sweep.draft);
  const MOD_FACE section = LargestAcross(direction, FacesOf(solid));
  if (!section.isNULL()) feature.SetSheetBody(section.make_sheet());
  RolesOf(grown.all, direction).StoreIn(feature);
  work.StartAfresh();
  work.feature = feature;
  return true;
}

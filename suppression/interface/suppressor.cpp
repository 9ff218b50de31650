#include "fr/suppression/suppressor.h"

#include <vector>

#include "foundation/entity_lists.h"
#include "fr/suppression/smart_suppressor.h"
#include "modeler/bodies/volume_checks.h"
#include "modeler/bodies/volume_gain.h"
#include "modeler/edits/trial_edit.h"
#include "modeler/healing/changes/removal_volume.h"
#include "suppression/interface/feature_of_body.h"
#include "suppression/undo_mark.h"
#include "topology/body_change.h"
#include "topology/body_volume.h"

namespace {

FRSmartSuppressorControls SmartControls(const FRDeleteFacesControls& controls, bool wantsSolid) {
  FRSmartSuppressorControls smart;
  smart.CreateFeatureSolidFlag = wantsSolid;
  smart.BaseFaceCheckFlag = controls.BaseFaceCheckFlag;
  smart.CreatedFaceCheckFlag = controls.CreatedFaceCheckFlag;
  smart.VolumeCheckFlag = controls.VolumeCheckFlag;
  smart.SingleShellCheckFlag = controls.SingleShellCheckFlag;
  return smart;
}

enum class Route { Smart, Modeler };

/// The routes to try, in order. `modelerOnly` is the process-wide wish for the modeler's.
std::vector<Route> RoutesFor(eFRDeleteFaceOption order, bool modelerOnly) {
  switch (order) {
    case eFRDeleteFaceOption::smartFirst:
      if (modelerOnly) return {Route::Modeler};
      return {Route::Smart, Route::Modeler};
    case eFRDeleteFaceOption::smartOnly:
      return {Route::Smart};
    case eFRDeleteFaceOption::modelerOnly:
      return {Route::Modeler};
    case eFRDeleteFaceOption::smartThenModeler:
      return {Route::Smart, Route::Modeler};
    case eFRDeleteFaceOption::modelerThenSmart:
      return {Route::Modeler, Route::Smart};
  }
  return {};
}

int KernelDeleteFaces(MOD_BODY& body, const FRVolumeFeature& feature, const FRDeleteFacesControls& controls) {
  const MODENT_LIST faces = EntitiesOf(feature.GetFeatureFaces());
  return controls.LoopIndependentHealingFlag ? body.delete_faces_heal_loop_independent(faces)
                                             : body.delete_faces_heal(faces);
}

void Drop(MOD_BODY& solid) {
  solid.delete_body();
  solid = MOD_BODY();
}

/// A pocket that goes leaves more material, a boss less.
bool HasChangedAs(FRVolumeType type, const MOD_BODY& body) {
  if (type == FRVolumeType::neither) return true;
  const double gained = VolumeGained(body);
  return type == FRVolumeType::depression ? gained > 0 : gained < 0;
}

/// Lets the routes try until one removes the faces. The solid of a smart run that failed
/// later on is as good as any, as long as it is all that the body gained or lost.
template <class Try>
int RunRoutes(const std::vector<Route>& routes, MOD_BODY body, FRVolumeType type, MOD_BODY& solid, const Try& removes) {
  solid = MOD_BODY();
  for (const Route route : routes) {
    FRUndoMark undo(body);
    if (!removes(route) || !body.Stamp(nullptr) || !HasChangedAs(type, body)) continue;
    if (!solid.isNULL() && !IsWholeChange(solid, 0, VolumeGained(body))) Drop(solid);
    return undo.Keep();
  }
  Drop(solid);
  return 0;
}

}  // namespace

int FRSuppressor::DeleteFaces(MOD_BODY body, FRVolumeFeature* feature, const FRDeleteFacesControls& controls,
                              MOD_BODY* solid) {
  if (!IsFeatureOf(body, feature)) return 0;
  MOD_BODY unwanted, &made = solid ? *solid : unwanted;
  const FRSmartSuppressorControls smart = SmartControls(controls, solid != nullptr);
  const std::vector<Route> routes = RoutesFor(body.GetSuppressionOrderType(), chamferSupressionThruSM != 0);
  return RunRoutes(routes, body, feature->GetVolumeType(), made, [&](Route route) {
    return route == Route::Smart ? FRSmartSuppressor().SuppressFeature(body, feature, smart, made)
                                 : KernelDeleteFaces(body, *feature, controls);
  });
}

namespace {

/// Where the borders around the gap don't tell it.
MOD_BODY VolumeOfRemoval(const MOD_BODY& body, TrialEdit& removal, const FRBox& room) {
  removal.TakeBack();
  MOD_BODY former = body.copy();
  const MOD_BODY solid = removal.Repeat() ? VolumeOfChange(former, body, room) : MOD_BODY();
  former.delete_body();
  return solid;
}

}  // namespace

int FRSuppressor::DeleteFacesAndCreateSolid(MOD_BODY body, FRVolumeFeature* feature,
                                            const FRDeleteFacesControls& controls, MOD_BODY& solid,
                                            eFRDeleteFaceOption) {
  if (!IsFeatureOf(body, feature)) return 0;
  const FRSmartSuppressorControls smart = SmartControls(controls, true);
  const std::vector<Route> routes = RoutesFor(body.GetSuppressionOrderType(), false);
  const MODENT_LIST faces = EntitiesOf(feature->GetFeatureFaces());
  const RemovalVolume removal(faces);
  TrialEdit change(body);
  const int went = RunRoutes(routes, body, feature->GetVolumeType(), solid, [&](Route route) {
    if (route == Route::Smart) return FRSmartSuppressor().SuppressFeature(body, feature, smart, solid);
    return body.GetRemoveFaceFlag() ? KernelDeleteFaces(body, *feature, controls) : 0;
  });
  if (went && solid.isNULL()) solid = removal.Make();
  if (went && solid.isNULL()) solid = VolumeOfRemoval(body, change, removal.Room());
  change.Keep();
  return went;
}

int FRSuppressor::CreateSolidFromFaces(MOD_BODY body, FRVolumeFeature* feature, MOD_BODY& solid, int mode) {
  if (!IsFeatureOf(body, feature)) return 0;
  FRSmartSuppressorControls controls;
  controls.CreatedFaceCheckFlag = 1;
  controls.VolumeCheckFlag = 0;
  if (FRSmartSuppressor().CreateSolidFromFaces(body, feature, controls, solid) && solid.check()) return 1;
  Drop(solid);
  const MODENT_LIST faces = EntitiesOf(feature->GetFeatureFaces());
  solid = body.create_solid(faces, mode);
  if (!solid.check()) Drop(solid);
  return !solid.isNULL();
}

namespace {

/// The body's face below a point of a face of the feature's volume.
MOD_FACE FaceBelow(const MOD_FACE& featureFace, const FRPosition& point, const MODENT_LIST& candidates) {
  for (int i = 0; i < candidates.num_ents(); ++i) {
    const MOD_FACE face(candidates[i]);
    if (featureFace.geometry_is_same(face) && face.isOnFace(point)) return face;
  }
  return {};
}

}  // namespace

int FRSuppressor::iValidateFeature(FRVolumeFeature* feature, const MOD_BODY& body) {
  MODENT_LIST left;
  if (!feature || feature->GetFeatureFaces().Count() == 0 || !body.all_faces(left)) return 0;
  const int wantedSense = feature->GetVolumeType() == FRVolumeType::depression   ? -1
                          : feature->GetVolumeType() == FRVolumeType::protrusion ? 1
                                                                                 : 0;
  for (const MOD_FACE face : feature->GetFeatureFaces()) {
    const FRPosition point = face.get_point_on_face();
    const MOD_FACE below = FaceBelow(face, point, left);
    if (below.isNULL()) return 0;
    left.remove(below);
    const int sense = parallel(face.normal(point), below.normal(point));
    if (sense == 0 || sense != wantedSense) return 0;
    if (IsLarger(face.area(0.01), below.area(0.01))) return 0;
  }
  return 1;
}

#pragma once

#include "fr/suppression/controls.h"
#include "fr/topology/volume_feature.h"

/// Removes the faces of a feature from a solid and closes the shell, in place. Which of the
/// two routes runs first is the body's own setting: the smart one, which extends the
/// surfaces around the feature itself, or the modeler's deletion of faces. Operations answer
/// 1 on success; on 0 the body is what it was.
class FR_API FRSuppressor {
 public:
  /// With `solid`, the volume that the removal filled or took away; null when the smart
  /// route didn't make one, and on 0.
  int DeleteFaces(MOD_BODY body, FRVolumeFeature* feature, const FRDeleteFacesControls& controls,
                  MOD_BODY* solid = nullptr);
  int DeleteFacesAndCreateSolid(MOD_BODY body, FRVolumeFeature* feature, const FRDeleteFacesControls& controls,
                                MOD_BODY& solid, eFRDeleteFaceOption unused = eFRDeleteFaceOption::smartFirst);
  /// Makes the volume of the feature and leaves the body as it is.
  int CreateSolidFromFaces(MOD_BODY body, FRVolumeFeature* feature, MOD_BODY& solid, int mode);
  /// 1 when every face of a feature's volume lies on a face of the body, no two on one, and
  /// looks the way that the feature's type asks for.
  int iValidateFeature(FRVolumeFeature* feature, const MOD_BODY& body);
};

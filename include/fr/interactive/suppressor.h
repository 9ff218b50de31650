#pragma once

#include "fr/interactive/records.h"
#include "fr/topology/volume_feature.h"

/// Removes picked features from their body. Bodies change in place; records are only read.
class FR_API IfrSuppressor {
 public:
  virtual ~IfrSuppressor() = default;

  /// Checks the removal when AnalyzeFeature finds the feature less than simple.
  FROutcome SuppressExtrusionFeature(MOD_BODY& body, IfrExtrusionFeature& feature, VOLUME_TYPE type) const;
  /// Always checks it.
  FROutcome SuppressRevolveFeature(MOD_BODY& body, IfrRevolveFeature& feature, VOLUME_TYPE type) const;
  /// With a check, a removal that took other material than the feature's is taken back.
  FROutcome SuppressFeature(MOD_BODY& body, IfrFeature& feature, VOLUME_TYPE type, int check, int unused) const;

  /// `needs_check` becomes 0 when every face of the feature's solid is known, or when its sides are and it
  /// stands on one plane or cylinder, or opens through one; else 1. The answer is always 1.
  int AnalyzeFeature(const IfrFeature& feature, VOLUME_TYPE type, const FRUnitVector& direction, int& needsCheck) const;
  /// 1 when each side of the solid lies on a face in the record's lists.
  int TagShellFaces(const IfrFeature& feature, const FRUnitVector& direction) const;
  /// 1 when each of its ends does.
  int TagEndFaces(const IfrFeature& feature, const FRUnitVector& direction) const;

 protected:
  // The steps of a removal. Those that answer with an int answer 1 on success.

  FRVolumeFeature CreateVolumeFeature(const IfrFeature& feature, VOLUME_TYPE type, int unused) const;
  /// `solid` becomes what the body gained or lost, when it is wanted and one piece of work. A removal that isn't the
  /// first attempt is only tried again for features with several mouths.
  int SuppressVolumeFeature(MOD_BODY& body, FRVolumeFeature& volume, MOD_BODY& solid, int wantsSolid,
                            int isFirst) const;
  /// Sheets of the feature's own faces, to be compared when these have gone.
  void CreateFaceSheets(const AFREntList<FRFACE>& faces, MODENT_LIST& sheets) const;
  void DeleteSheetBodies(MODENT_LIST& sheets) const;
  /// 1 when the change lies within the feature.
  int PerformVolumeCheck(const MOD_BODY& feature, const MOD_BODY& change) const;
  /// 1 when each sheet bounds the change, seen from the right side.
  int PerformCreatedFaceCheck(const MOD_BODY& change, const MODENT_LIST& sheets, VOLUME_TYPE type) const;

  // For hosts that check a removal of their own, of which nothing but the body before is left.

  /// Both checks. A change that fails them is taken back. A null change is worked out from the two bodies.
  int ValidateSuppressionResult(MOD_BODY& body, const MOD_BODY& before, const MOD_BODY& feature, MOD_BODY& change,
                                const MODENT_LIST& sheets, VOLUME_TYPE type) const;
  /// Takes out what the removal of a cut filled, or gives back what that of a boss took away.
  int PutBackSolid(MOD_BODY& body, const MOD_BODY& solid, VOLUME_TYPE type) const;
  void PutBackSolidBodies(MOD_BODY& body, MODENT_LIST& solids, VOLUME_TYPE type) const;
  /// For hosts that make solids in their own way; 0 here.
  int CreateSolid(const MOD_BODY& body, FRVolumeFeature& volume, MOD_BODY& solid) const;

  // What AnalyzeFeature asks of each mouth of the feature.

  int IsLoopPlanar(const AFREntList<FRCOEDGE>& loop) const;
  /// How many coedges bend otherwise than the first.
  int GetNumConcavityTransitions(const AFREntList<FRCOEDGE>& loop) const;
  /// 1 when the loop bends the feature's way and lies on one surface of the part. `needsCheck` becomes 0 when that is a
  /// plane or a cylinder.
  int CheckPlanarBoundary(const AFREntList<FRCOEDGE>& loop, const IfrFeature& feature, VOLUME_TYPE type,
                          int& needsCheck) const;
};

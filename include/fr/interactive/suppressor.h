#pragma once

#include "fr/interactive/records.h"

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
};

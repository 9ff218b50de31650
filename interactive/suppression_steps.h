#pragma once

#include "fr/interactive/suppressor.h"

/// For recognition, which tries removals to learn what they change.
class SuppressionSteps : public IfrSuppressor {
 public:
  using IfrSuppressor::CreateVolumeFeature;
  using IfrSuppressor::SuppressVolumeFeature;
};

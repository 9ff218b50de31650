#pragma once

#include "fr/cfl.h"

/// Fillets and chamfers of a body, marked for one test.
class MarkedBlends {
 public:
  explicit MarkedBlends(const MOD_BODY& body) {
    CflFilletControls controls;
    controls.SetMaxAngleIsolated(FR_PI + 0.1);
    CflRecognizeFilletsAndChamfers(body, blends_, &controls);
    CflAddFeatureFaceAttribs(blends_);
  }
  ~MarkedBlends() {
    CflRemoveFeatureFaceAttribs(blends_);
    CflDeleteFeatures(blends_);
  }
  MarkedBlends(const MarkedBlends&) = delete;
  MarkedBlends& operator=(const MarkedBlends&) = delete;

 private:
  AFRList<CflFeature*> blends_;
};

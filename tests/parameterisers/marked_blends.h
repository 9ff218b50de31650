#pragma once

#include "fr/cfl.h"

/// Fillets and chamfers of a body, marked for one test.
class MarkedBlends {
 public:
  explicit MarkedBlends(const MOD_BODY& body) {
    CflFilletControls controls;
    controls.SetMaxAngleIsolated(FR_PI + 0.1);
    CflRecognizeFilletsAndChamfers(body, m_blends, &controls);
    CflAddFeatureFaceAttribs(m_blends);
  }
  ~MarkedBlends() {
    CflRemoveFeatureFaceAttribs(m_blends);
    CflDeleteFeatures(m_blends);
  }
  MarkedBlends(const MarkedBlends&) = delete;
  MarkedBlends& operator=(const MarkedBlends&) = delete;

 private:
  AFRList<CflFeature*> m_blends;
};

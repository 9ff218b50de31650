#pragma once

#include "fr/modeler.h"
#include "fr/pockets/options.h"

// What recognition changes around it, for as long as these live.

/// Where more than two faces meet at an edge, those around the same air count as neighbours.
class McPocketPartnersAcrossAir {
 public:
  explicit McPocketPartnersAcrossAir(const FRMcPocketRecognitionOptions& options)
      : m_isOn(options.GetNonManifoldFeatureRecognitionFlag() == 1) {
    if (m_isOn) m_former = MILControls::setPartnerAcrossAirFlag(1);
  }
  ~McPocketPartnersAcrossAir() {
    if (m_isOn) MILControls::setPartnerAcrossAirFlag(m_former);
  }
  McPocketPartnersAcrossAir(const McPocketPartnersAcrossAir&) = delete;
  McPocketPartnersAcrossAir& operator=(const McPocketPartnersAcrossAir&) = delete;

 private:
  const bool m_isOn;
  int m_former = 0;
};

/// Shows the body as the options say that its faces look.
class McPocketBodySense {
 public:
  explicit McPocketBodySense(const FRMcPocketRecognitionOptions& options) {
    mil_set_control_state(MIL_CONTROL_TYPE::bodySense, options.GetBodySenseFlag());
  }
  ~McPocketBodySense() { mil_set_control_state(MIL_CONTROL_TYPE::bodySense, 1); }
  McPocketBodySense(const McPocketBodySense&) = delete;
  McPocketBodySense& operator=(const McPocketBodySense&) = delete;
};

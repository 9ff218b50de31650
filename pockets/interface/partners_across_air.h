#pragma once

#include "fr/modeler.h"
#include "fr/pockets/options.h"

/// Where more than two faces meet at an edge, those around the same air count as neighbours, for as long as this
/// lives.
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

#include "cfl/suppression/volume_change.h"

#include <cmath>

namespace {

/// None where the chains hold both kinds.
CflAngleType CommonAngle(const AFRList<CflChain*>& chains) {
  CflAngleType common = CflAngleType::None;
  for (const CflChain* chain : chains)
    for (const CflFeature* feature : chain->GetFeatures()) {
      const CflAngleType angle = feature && feature->GetGeom() ? feature->GetGeom()->GetAngleType() : common;
      if (angle == CflAngleType::None) continue;
      if (common != CflAngleType::None && angle != common) return CflAngleType::None;
      common = angle;
    }
  return common;
}

}  // namespace

VolumeChange::VolumeChange(const MOD_BODY& body) : m_body(body), m_isKnown(body.volume(m_before) != 0) {}

bool VolumeChange::Suits(const AFRList<CflChain*>& chains) const {
  constexpr double kNoise = 1e-6;  // of the volume
  const CflAngleType angle = CommonAngle(chains);
  double after = 0;
  if (angle == CflAngleType::None || !m_isKnown || !m_body.volume(after)) return true;
  const double change = angle == CflAngleType::Convex ? after - m_before : m_before - after;
  return change > -kNoise * std::abs(m_before);
}

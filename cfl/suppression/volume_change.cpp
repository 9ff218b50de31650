/*
 * Compares the volume bounded by the removed faces and their surroundings before and after a
 * removal. Both measurements go over the same list of faces from the same apex, so that they can
 * be subtracted, and the limits for the difference scale with the sizes of the parts.
 */
#include "cfl/suppression/volume_change.h"

#include <cmath>

#include "modeler/faces/cone_volume.h"

namespace {

/// None where the chains hold both kinds.
CflAngleType CommonAngle(const AFRList<CflChain*>& chains) {
  CflAngleType common = CflAngleType::None;
  for (const CflChain* chain : chains)
    for (const CflFeature* feature : chain->GetFeatures()) {
      // A feature without geometry takes on the angle found so far and so decides nothing.
      const CflAngleType angle = feature && feature->GetGeom() ? feature->GetGeom()->GetAngleType() : common;
      if (angle == CflAngleType::None) continue;
      if (common != CflAngleType::None && angle != common) return CflAngleType::None;
      common = angle;
    }
  return common;
}

}  // namespace

VolumeChange::VolumeChange(const AFREntList<FRFACE>& gone) {
  for (const MOD_FACE face : gone) {
    MODENT_LIST around, corners;
    m_faces.add(face);
    face.get_adjacent_faces(around);
    m_faces.add(around);
    face.all_vertices(corners);
    for (const MOD_VERTEX corner : corners) {
      MODENT_LIST atCorner;
      corner.all_faces(atCorner);
      m_faces.add(atCorner);
    }
  }
  if (gone.Count() > 0) m_apex = MOD_FACE(gone[0]).get_point_on_face();
  double sizes = 0;
  m_before = Volume(&sizes);
  m_noise = 1e-5 * sizes;
  // Parts of 6 and -2 give a volume of 4 but sizes of 8, and so a noise of 0.00008 and a limit of
  // 8000.
  m_most = 1e3 * sizes;
}

double VolumeChange::Volume(double* sizes) const {
  double volume = 0;
  for (const MOD_FACE face : m_faces) {
    const double part = ConeVolume(face, m_apex);
    volume += part;
    if (sizes) *sizes += std::abs(part);
  }
  return volume;
}

bool VolumeChange::IsInProportion() const {
  return std::abs(Volume() - m_before) <= m_most;
}

bool VolumeChange::Suits(const AFRList<CflChain*>& chains) const {
  const double change = Volume() - m_before;
  // In this negated form the test also refuses a change that is not a number.
  if (!(std::abs(change) <= m_most)) return false;
  const CflAngleType angle = CommonAngle(chains);
  if (angle == CflAngleType::None) return true;
  return (angle == CflAngleType::Convex ? change : -change) > -m_noise;
}

#include "parameterisers/rib_faces.h"

#include <cmath>

#include "fr/parameterisers/param_utils.h"
#include "fr/topology.h"

namespace {

using Faces = AFREntList<FRFACE>;

Faces OnSurfaceOf(const MOD_FACE& face, const Faces& among) {
  Faces found;
  found.Append(face);
  for (const MOD_FACE other : among)
    if (other.geometry_is_same(face)) found.AddUnique(other);
  return found;
}

/// The first side may have several at different heights opposite to it, on a stepped rib.
Faces FindSecondSide(const MOD_FACE& first, const Faces& others) {
  Faces side;
  for (const MOD_FACE face : others)
    if (AreOpposite(first, face)) side.AddUnique(face);
  return side;
}

/// Marked blends between the faces lie on the rib as well.
void AddBlendsWithin(Faces& faces) {
  const TXPParamUtils utils;
  Faces around;
  FRFaceUtil::GetAdjacentFaces(faces, around);
  for (const FRFACE& face : around) {
    const CflFeature* blend = QueryCflFeatureFaceAttrib(face);
    if (utils.IsSpring1Found(faces, blend) && utils.IsSpring2Found(faces, blend)) faces.AddUnique(face);
  }
}

}  // namespace

bool AreOpposite(const MOD_FACE& a, const MOD_FACE& b) {
  constexpr double kMostDraft = 0.2;  // radians, of each side
  return a.is_planar() && b.is_planar() && a.planar_normal() % b.planar_normal() < -std::cos(2 * kMostDraft);
}

void SortRibFaces(TXPRibFeature& feature) {
  const MOD_FACE first(feature.m_FeatureFaces[0]);
  if (!first.is_planar()) return;
  feature.m_EndFaces1 = OnSurfaceOf(first, feature.m_FeatureFaces);
  feature.m_ShellFaces = feature.m_FeatureFaces;
  feature.m_ShellFaces.RemoveList(feature.m_EndFaces1);
  feature.m_EndFaces2 = FindSecondSide(first, feature.m_ShellFaces);
  feature.m_ShellFaces.RemoveList(feature.m_EndFaces2);
  AddBlendsWithin(feature.m_ShellFaces);
}

/*
 * Decides the kind of a leaf chain from its features' geometry: fillets are looked for first, and
 * chamfers count only when there are none. Chamfers are compared with the first one's pair of
 * angles until a common angle emerges, and a last pass puts that angle on the primary side. So
 * asking for the type can also change the primary support in the features and their edge records.
 */
#include <cmath>
#include <optional>

#include "fr/cfl/chains.h"
#include "fr/cfl/controls.h"

// The kind of a leaf chain. Chamfers of one chain agree when they all have the same pair
// of angles, in either order, or at least one angle in common.

namespace {

bool Match(double a, double b) {
  return std::abs(a - b) <= 10 * CflGlobals::GetZeroTol();
}

struct Angles {
  // The cast is unchecked, so IsEdgeChamfer must have accepted the feature first.
  explicit Angles(const CflFeature* feature) {
    const auto* chamfer = static_cast<const CflEdgeChamfer*>(feature->GetGeom());
    first = chamfer->GetAngle1();
    second = chamfer->GetAngle2();
  }
  double first, second;
};

bool IsEdgeChamfer(const CflFeature* feature) {
  return feature && feature->GetType() == CflFeatureType::Chamfer && feature->GetTopolType() != CflTopolType::Vertex &&
         feature->GetGeom();
}

bool HasVanished(const CflFeature* feature) {
  return feature->IsSuppressed() && feature->GetTreeData()->GetEdgeFeatures().Count() == 0;
}

CflLeafChainType FilletType(const AFRList<CflFeature*>& features) {
  CflLeafChainType type = CflLeafChainType::None;
  for (const CflFeature* feature : features) {
    const CflGeomType geometry = feature && feature->GetGeom() ? feature->GetGeom()->GetType() : CflGeomType::None;
    // One variable fillet settles the kind; a constant one is only remembered, since a variable
    // one may still follow.
    if (geometry == CflGeomType::VariableEdgeFillet) return CflLeafChainType::VariableFillet;
    if (geometry == CflGeomType::ConstEdgeFillet) type = CflLeafChainType::ConstFillet;
  }
  return type;
}

void SetPrimarySupport(CflFeature* feature, int side) {
  feature->GetFeatureData()->SetPrimarySupport(side);
  for (CflEdgeFeature* record : feature->GetTreeData()->GetEdgeFeatures())
    if (record) record->SetPrimarySupport(side);
}

/// Puts the primary support of every chamfer on the side of the common angle. False at the
/// first one that doesn't have it.
bool OrientTo(double common, const AFRList<CflFeature*>& features) {
  for (CflFeature* feature : features) {
    if (!IsEdgeChamfer(feature)) continue;
    const Angles angles(feature);
    const bool first = Match(common, angles.first), second = Match(common, angles.second);
    if (!first && !second) return false;
    // Zero stands in when there is no feature data, so neither switch below runs and
    // SetPrimarySupport isn't called without it.
    const int primary = feature->GetFeatureData() ? feature->GetFeatureData()->GetPrimarySupport() : 0;
    // With a common angle of 30, a chamfer of 45 and 30 whose primary side is 1 goes over to side
    // 2. If both its angles match, it stays as it is.
    if (primary == 1 && !first) SetPrimarySupport(feature, 2);
    if (primary == 2 && !second) SetPrimarySupport(feature, 1);
  }
  return true;
}

CflLeafChainType ChamferType(const AFRList<CflFeature*>& features) {
  CflLeafChainType type = CflLeafChainType::None;
  std::optional<Angles> pair;
  std::optional<double> common;
  for (const CflFeature* feature : features) {
    if (!feature || HasVanished(feature) || feature->GetType() != CflFeatureType::Chamfer) continue;
    type = CflLeafChainType::Chamfer;
    if (!IsEdgeChamfer(feature)) continue;
    const Angles angles(feature);
    if (!pair) {
      pair = angles;
      continue;
    }
    const bool m11 = Match(angles.first, pair->first), m22 = Match(angles.second, pair->second);
    const bool m12 = Match(angles.second, pair->first), m21 = Match(angles.first, pair->second);
    if (!m11 && !m22 && !m12 && !m21) return CflLeafChainType::MixedChamfer;
    if ((m11 && m22) || (m21 && m12)) continue;
    // Against a first pair of 30 and 60, a chamfer of 45 and 30 shares 30. A later one of 60 and
    // 20 shares 60, so no single angle runs through the chain and it is mixed.
    const double shared = m11 || m21 ? angles.first : angles.second;
    if (common && !Match(shared, *common)) return CflLeafChainType::MixedChamfer;
    common = shared;
  }
  if (common && !OrientTo(*common, features)) return CflLeafChainType::MixedChamfer;
  return type;
}

}  // namespace

CflLeafChainType CflLeafChain::GetLeafType() const {
  const CflLeafChainType fillets = FilletType(GetFeatures());
  return fillets != CflLeafChainType::None ? fillets : ChamferType(GetFeatures());
}

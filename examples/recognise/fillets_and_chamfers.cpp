#include "fr/cfl.h"

#include <algorithm>
#include <cmath>
#include <iostream>

#include "print.h"

namespace {

/// Rounds between faces that meet at a sharp angle wrap farther than counts by default.
FROutcome Recognise(const FRBODY& body, AFRList<CflFeature*>& features) {
  CflFilletControls fillets;
  fillets.SetMaxAngleIsolated(2.4);
  CflChamferControls chamfers;
  chamfers.SetMaxAngle(2);
  return CflRecognizeFilletsAndChamfers(body, features, &fillets, &chamfers);
}

void PrintFillet(const CflGeom* geometry) {
  if (const auto* constant = dynamic_cast<const CflConstEdgeFillet*>(geometry))
    std::cout << " radius=" << std::abs(constant->GetRadius()) << " type=constant";
  if (const auto* variable = dynamic_cast<const CflVariableEdgeFillet*>(geometry)) {
    const double *radii = variable->GetRadiusSamples(), *last = radii + variable->GetNumSamples() - 1;
    const auto [small, large] = std::minmax({std::abs(*radii), std::abs(*last)});
    std::cout << " radius=" << (small > 0 ? small : large) << " type=variable";
  }
  if (const auto* vertex = dynamic_cast<const CflVertexFillet*>(geometry))
    std::cout << " radius=" << std::abs(vertex->GetRadius()) << " type=vertex";
}

/// A drawing gives the width on a support, not across the chamfer: the smaller one, and the angle there.
void PrintChamfer(const CflGeom* geometry) {
  const auto* chamfer = dynamic_cast<const CflEdgeChamfer*>(geometry);
  if (!chamfer) {
    std::cout << " type=vertex";
    return;
  }
  const double angle1 = std::abs(chamfer->GetAngle1()), angle2 = std::abs(chamfer->GetAngle2());
  const double steep = std::max(angle1, angle2), flat = std::min(angle1, angle2);
  if (flat != 0)  // a piece with one support doesn't tell
    std::cout << " width=" << chamfer->GetWidth() * std::sin(flat) / std::sin(angle1 + angle2);
  std::cout << " angle=" << steep * 180 / FR_PI << " type=edge";
}

}  // namespace

FROutcome PrintBlends(const FRBODY& body, const Numbering& number) {
  AFRList<CflFeature*> features;
  const FROutcome outcome = Recognise(body, features);
  for (const CflFeature* feature : features) {
    const bool fillet = feature->GetType() == CflFeatureType::Fillet;
    std::cout << (fillet ? "fillet" : "chamfer") << " faces=" << number(feature->GetFeatureData()->GetFaceList());
    fillet ? PrintFillet(feature->GetGeom()) : PrintChamfer(feature->GetGeom());
    std::cout << std::endl;
  }
  CflDeleteFeatures(features);
  return outcome;
}

void Blends::Add(const AFREntList<FRFACE>& faces, const AFREntList<FRFACE>& supports, bool isChamfer) {
  for (const FRFACE& support : supports) m_bySupport[MOD_ENT(support).data()].push_back(m_blends.size());
  m_blends.push_back({faces, supports, isChamfer});
  m_faces.AddUniqueList(faces);
}

void Blends::AddThoseBetween(AFREntList<FRFACE>& faces, bool withChamfers) const {
  const auto isIn = [&](const FRFACE& face) { return faces.Contains(face); };
  for (int i = 0; i < faces.Count(); ++i) {
    const auto leaning = m_bySupport.find(MOD_ENT(faces[i]).data());
    if (leaning == m_bySupport.end()) continue;
    for (const std::size_t j : leaning->second) {
      const Blend& blend = m_blends[j];
      if (blend.isChamfer && !withChamfers) continue;
      if (std::all_of(blend.supports.begin(), blend.supports.end(), isIn)) faces.AddUniqueList(blend.faces);
    }
  }
}

Blends RemoveBlends(const FRBODY& body) {
  AFRList<CflFeature*> features;
  AFRList<CflChain*> chains;
  Blends blends;
  Recognise(body, features);
  for (const CflFeature* feature : features) {
    const CflFeatureData& blend = *feature->GetFeatureData();
    AFREntList<FRFACE> supports = blend.GetSpringFaces1();
    supports.AddUniqueList(blend.GetSpringFaces2());
    if (supports.Count() == 0) supports = blend.GetCrossFaces();  // in a corner
    blends.Add(blend.GetFaceList(), supports, feature->GetType() != CflFeatureType::Fillet);
  }
  CflChainChamfils(features, chains);
  CflSuppressChamfils(body, chains);
  CflDeleteChains(chains);
  CflDeleteFeatures(features);
  return blends;
}

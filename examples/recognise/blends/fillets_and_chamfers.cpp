#include "fr/cfl.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <unordered_map>

#include "../faces_by_surface.h"
#include "../print.h"
#include "blend_rules.h"
#include "blend_sizes.h"
#include "chamfer_pieces.h"

namespace {

/// Of any size: the rules tell those that are too wide for their part.
CflChamferControls BevelControls() {
  CflChamferControls controls;
  controls.SetMinAngle(0.45);  // the halves of a mould meet at less
  controls.SetMaxWidth(std::numeric_limits<double>::max());
  controls.SetParrallelSpringsCheck(0);  // drafted walls make them taper
  return controls;
}

/// Blends between faces that meet at a sharp angle turn farther than counts by default, around a thin tip nearly half a
/// turn.
FROutcome Recognise(const FRBODY& body, AFRList<CflFeature*>& features) {
  CflFilletControls fillets;
  fillets.SetMaxAngleIsolated(3.12);
  CflChamferControls chamfers = BevelControls();
  chamfers.SetMaxAngle(2.6);
  const FROutcome outcome = CflRecognizeFilletsAndChamfers(body, features, &fillets, &chamfers);
  DropFalseBlends(body, features);
  return outcome;
}

std::string SizesOfFillet(const CflFeature& feature) {
  const CflGeom* geometry = feature.GetGeom();
  if (const double radius = RadiusOfBall(feature)) return Word("radius", radius) + " type=constant";
  if (const auto* constant = dynamic_cast<const CflConstEdgeFillet*>(geometry))
    return Word("radius", std::abs(constant->GetRadius())) + " type=constant";
  if (const auto* variable = dynamic_cast<const CflVariableEdgeFillet*>(geometry)) {
    const double *radii = variable->GetRadiusSamples(), *last = radii + variable->GetNumSamples() - 1;
    const auto [small, large] = std::minmax({std::abs(*radii), std::abs(*last)});
    return Word("radius", small > 0 ? small : large) + " type=variable";
  }
  if (const auto* vertex = dynamic_cast<const CflVertexFillet*>(geometry))
    return Word("radius", std::abs(vertex->GetRadius())) + " type=vertex";
  return "";
}

using Chamfers = std::unordered_map<const MDLEntity*, const CflFeature*>;  // by their faces

/// A later chamfer on one of its edges takes some of a chamfer away. Without it both sides were alike, as those of the
/// later one are.
ChamferSize SizeBeforeNext(const CflFeature& feature, const Chamfers& chamfers) {
  const CflFeatureData& place = *feature.GetFeatureData();
  const ChamferSize size = SizeOf(feature);
  for (const bool isFirst : {true, false}) {
    const FRFACE support = (isFirst ? place.GetSpringFaces1() : place.GetSpringFaces2())[0];
    const auto next = chamfers.find(MOD_ENT(support).data());
    if (next == chamfers.end()) continue;
    const ChamferSize later = SizeOf(*next->second);
    const bool leansBack = next->second->GetFeatureData()->GetSpringFaces1().Contains(place.GetFace());
    const double beyond = leansBack ? later.angle2 : later.angle1;
    const double near = isFirst ? size.angle1 : size.angle2, far = isFirst ? size.angle2 : size.angle1;
    const bool isEven = std::abs(later.angle1 - later.angle2) < FR_RESANG;
    if (later.width > 0 && isEven && std::abs(near + beyond - far) < FR_RESANG)
      return {size.width + later.width * std::sin(beyond) / std::sin(far), far, far};
  }
  return size;
}

/// A drawing gives the width on a support, not across the chamfer: the smaller one, and the angle there.
std::string SizesOfChamfer(const CflFeature& feature, const Chamfers& chamfers) {
  if (feature.GetTopolType() == CflTopolType::Vertex) return " type=vertex";
  const ChamferSize size = SizeBeforeNext(feature, chamfers);
  const double steep = std::max(size.angle1, size.angle2), flat = std::min(size.angle1, size.angle2);
  const std::string width =  // a piece with one support doesn't tell
      flat == 0 ? "" : Word("width", WidthOnSupport(feature, size));
  return width + Word("angle", steep * 180 / FR_PI) + " type=edge";
}

void Print(const AFRList<CflFeature*>& features, const Part& part) {
  Chamfers chamfers;
  for (const CflFeature* feature : features)
    if (feature->GetType() == CflFeatureType::Chamfer)
      chamfers.emplace(MOD_ENT(feature->GetFeatureData()->GetFace()).data(), feature);
  for (const CflFeature* feature : features) {
    const bool fillet = feature->GetType() == CflFeatureType::Fillet;
    part.Print(fillet ? "fillet" : "chamfer", feature->GetFeatureData()->GetFaceList(),
               fillet ? SizesOfFillet(*feature) : SizesOfChamfer(*feature, chamfers));
  }
}

/// At any other angle it may as well be a slope.
bool IsEven(const CflFeature& chamfer) {
  const ChamferSize size = SizeOf(chamfer);
  return chamfer.GetGeom()->GetAngleType() == CflAngleType::Convex && std::abs(size.angle1 - size.angle2) < FR_RESANG &&
         std::abs(size.angle1 - FR_PI / 4) < FR_RESANG;
}

}  // namespace

FROutcome PrintBlends(Part& part) {
  AFRList<CflFeature*> features;
  const FROutcome outcome = Recognise(part.body, features);
  Print(features, part);
  for (const CflFeature* feature : features) part.blends.Add(*feature);
  for (const auto& [piece, chamfer] : OtherPieces(part.body, features, part.blends)) {
    Faces faces;
    faces.Append(piece);
    part.Print("chamfer", faces, SizesOfChamfer(*chamfer, {}));
  }
  CflDeleteFeatures(features);
  return outcome;
}

void PrintRoundedChamfers(Part& part) {
  constexpr double kFarNarrower = 3;  // than what it leans on: many wider slopes have rounded edges
  CflChamferControls controls = BevelControls();
  controls.SetWidthRatio(kFarNarrower);
  AFRList<CflFeature*> chamfers, rounded;
  CflRecognizeChamfers(part.body, chamfers, &controls);
  DropFalseBlends(part.body, chamfers);
  for (CflFeature* chamfer : chamfers) {
    const bool isConvex = chamfer->GetGeom()->GetAngleType() == CflAngleType::Convex;
    const FRFACE face = chamfer->GetFeatureData()->GetFace();
    if (isConvex && !part.blends.Contain(face) && part.blends.Round(face)) rounded.Append(chamfer);
  }
  Print(rounded, part);
  for (const CflFeature* chamfer : rounded) part.blends.Add(*chamfer);
  CflDeleteFeatures(chamfers);
}

Faces PrintChamfersBesideSlots(const Part& part, const FRBODY& rest) {
  AFRList<CflFeature*> chamfers;
  Faces faces;
  const CflChamferControls controls = BevelControls();
  if (!MOD_BODY(rest).isNULL()) CflRecognizeChamfers(rest, chamfers, &controls);
  DropFalseBlends(rest, chamfers);
  const FacesBySurface all(part.body, part.blends);
  for (const CflFeature* chamfer : chamfers) {
    if (!IsEven(*chamfer)) continue;
    const Faces pieces = all.On(chamfer->GetFeatureData()->GetFace());
    if (pieces.Count() == 0) continue;
    part.Print("chamfer", pieces, SizesOfChamfer(*chamfer, {}));
    faces.AddUniqueList(pieces);
  }
  CflDeleteFeatures(chamfers);
  return faces;
}

namespace {

/// The chains that are still there and touch this one.
AFRList<CflChain*> ChainsAround(const CflChain& chain) {
  AFRList<CflChain*> around;
  for (const CflFeature* feature : chain.GetFeatures())
    for (const auto& others : {feature->GetParentFeatures(), feature->GetChildFeatures(), feature->GetCrossFeatures(),
                               feature->GetMitterFeatures()})
      for (const CflFeature* other : others)
        if (CflChain* next = other->GetChain()->GetRootChain(); !next->IsSuppressed()) around.AddUnique(next);
  return around;
}

int CountFaces(const AFRList<CflChain*>& chains) {
  int count = 0;
  for (const CflChain* chain : chains) count += chain->GetFeatureFaces().Count();
  return count;
}

/// The fillets at the foot of an arm may only go with those along its edges.
void RemoveTogether(const FRBODY& body, const AFRList<CflChain*>& chains, const CflSuppressionControls& controls) {
  constexpr int kFewest = 6;  // faces that round something
  AFRList<CflCluster*> clusters;
  AFRList<CflChain*> known;
  for (CflChain* chain : chains) {
    if (chain->IsSuppressed() || known.Contains(chain)) continue;
    AFRList<CflChain*> touching;
    touching.Append(chain);
    for (int i = 0; i < touching.Count(); ++i) touching.AddUniqueList(ChainsAround(*touching[i]));
    known.AddUniqueList(touching);
    if (touching.Count() < 2 || CountFaces(touching) < kFewest) continue;
    clusters.Append(new CflCluster);
    for (CflChain* member : touching) clusters[clusters.Count() - 1]->AddChain(member);
  }
  CflSuppressClusters(body, clusters, &controls);
  CflDeleteClusters(clusters);
}

}  // namespace

Blends RemoveBlends(const FRBODY& body) {
  AFRList<CflFeature*> features;
  AFRList<CflChain*> chains;
  Blends blends;
  Recognise(body, features);
  for (const CflFeature* feature : features) blends.Add(*feature);
  for (const auto& [piece, chamfer] : OtherPieces(body, features, blends)) blends.AddPiece(piece, *chamfer);
  CflChainChamfils(features, chains);
  CflSuppressionControls controls;
  controls.SetDeleteFacesOption(0);  // blends that don't go as such hardly go as other faces, which takes far longer
  MOD_BODY order(body);
  const eFRDeleteFaceOption usual = order.GetSuppressionOrderType();
  order.SetSuppressionOrderType(eFRDeleteFaceOption::modelerOnly);  // the other way asks for the same chains once more
  CflSuppressChamfils(body, chains, &controls);
  RemoveTogether(body, chains, controls);
  order.SetSuppressionOrderType(usual);
  CflDeleteChains(chains);
  CflDeleteFeatures(features);
  return blends;
}

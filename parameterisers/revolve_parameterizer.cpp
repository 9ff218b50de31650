#include <algorithm>
#include <memory>

#include "fr/interactive.h"
#include "fr/parameterisers/param_utils.h"
#include "fr/parameterisers/revolve.h"
#include "fr/topology.h"
#include "parameterisers/edge_blends.h"
#include "parameterisers/local_blends.h"
#include "parameterisers/plain_faces.h"
#include "parameterisers/revolved_outline.h"

// Revolutions are found as interactive recognition finds them. Marked blends would shorten the outline, or leave gaps
// in it: it is drawn without them and prolonged to the sharp edges that they replaced.

namespace {

using Faces = AFREntList<FRFACE>;

VOLUME_TYPE VolumeTypeOf(TXPRevolveType type) {
  return type == TXP_REVOLVE_BOSS ? FEA_PROTRUSION : FEA_DEPRESSION;
}

Faces ChainFaces(const AFRRevFaceChain& chain) {
  Faces faces = chain.GetRevFaceList();
  return faces.AddUniqueList(chain.GetIntmPlanarFaceList()).AddUniqueList(chain.GetCappingFaceList());
}

/// The faces on which the revolution stands or ends.
Faces SupportsOf(const AFRRevFaceChain& chain, const Faces& faces, TXPRevolveType type) {
  double axis[3], onAxis[3];
  chain.GetAxis().get(axis);
  chain.GetRefPos().get(onAxis);
  IfrRevolveFeature revolution;
  revolution.SetRevolveAngle(2 * FR_PI);
  revolution.SetRevolveAxis(axis);
  revolution.SetRefPosOnAxis(onAxis);
  InterAFRUtils::ClassifyRevolveFetureFaces(revolution, faces, VolumeTypeOf(type));
  Faces supports = revolution.GetSupportShellFaces();
  return supports.AddUniqueList(revolution.GetSupportEndFaces());
}

/// The supports themselves in place of marked blends that lead there from the chain. Other blends are none.
Faces BeyondBlends(const Faces& chain, const Faces& supports) {
  const TXPParamUtils utils;
  Faces beyond;
  for (const FRFACE& face : supports) {
    const CflFeature* blend = QueryCflFeatureFaceAttrib(face);
    const CflFeatureData* data = blend ? blend->GetFeatureData() : nullptr;
    if (!blend)
      beyond.AddUnique(face);
    else if (!data || data->IsCliff())
      continue;
    else if (utils.IsSpring1Found(chain, blend))
      beyond.AddUniqueList(data->GetSpringFaces2());
    else if (utils.IsSpring2Found(chain, blend))
      beyond.AddUniqueList(data->GetSpringFaces1());
  }
  return beyond;
}

using Revolution = std::unique_ptr<IfrRevolveFeature>;

/// A cut lies within its faces, or outside them as a groove does: the solid that fills it tells which.
Revolution Revolve(const Faces& faces, TXPRevolveType type) {
  const TXPParamUtils utils;
  const bool isBoss = type == TXP_REVOLVE_BOSS;
  auto revolution = std::make_unique<IfrRevolveFeature>();
  if (RevolveFromFaces(faces, VolumeTypeOf(type), *revolution).ok() &&
      utils.ValidateFeature(revolution->GetSolid(), faces, !isBoss))
    return revolution;
  if (isBoss) return nullptr;
  revolution = std::make_unique<IfrRevolveFeature>();
  const bool isGroove =
      IfrRecognizeGrooveFromFaces(faces, *revolution).ok() && utils.ValidateFeature(revolution->GetSolid(), faces, 1);
  return isGroove ? std::move(revolution) : nullptr;
}

/// Blends at the ends only shorten the outline. Between two faces of the feature they leave a gap.
Revolution RevolveWithoutBlends(const Faces& faces, const AFRList<CflFeature*>& blends, TXPRevolveType type) {
  Faces own = faces, blended;
  GetCflFeatureFaces(blends, blended);
  own.RemoveList(blended);
  const TXPParamUtils utils;
  const bool hasGaps = std::any_of(blends.begin(), blends.end(), [&](const CflFeature* blend) {
    return utils.IsSpring1Found(own, blend) && utils.IsSpring2Found(own, blend);
  });
  return hasGaps ? Revolve(PlainFaces(faces).Get(), type) : Revolve(own, type);
}

}  // namespace

int TXPRevolveParameterizer::BuildChain(const MOD_FACE& picked, const TXPRevolveType& type, MODENT_LIST& chain,
                                        MODENT_LIST& others) const {
  if (picked.isNULL() || type == TXP_REVOLVE_NONE) return 0;
  std::unique_ptr<LocalBlends> blends;
  if (m_recogniseBlends == 1) {
    Faces start;
    start.Append(picked);
    blends = std::make_unique<LocalBlends>(start);
  }
  AFRRevFaceChain grown(type != TXP_REVOLVE_BOSS);
  if (!grown.BuildChain2(picked)) return 0;
  const Faces faces = ChainFaces(grown);
  for (const FRFACE& face : faces) chain.push(face);
  for (const FRFACE& face : BeyondBlends(faces, SupportsOf(grown, faces, type))) others.push(face);
  return 1;
}

int TXPRevolveParameterizer::ParameterizeFeature(TXPRevolveFeature* feature) const {
  if (!feature || feature->m_FeatureFaces.Count() == 0) return 0;
  const AFRList<CflFeature*> blends = BlendsBeside(feature->m_FeatureFaces);
  const Revolution revolution = RevolveWithoutBlends(feature->m_FeatureFaces, blends, feature->m_RevolveType);
  if (!revolution) return 0;
  const RevolveAxis axis{FRPosition(revolution->GetRefPosOnAxis()), FRUnitVector(revolution->GetRevolveAxis())};
  const double angle = revolution->GetRevolveAngle();
  MOD_BODY outline = ProlongToSharpEdges(revolution->GetSheetBody(), axis, blends);
  const MOD_BODY solid = outline.face().loop().revolvePlanarLoop(axis.point, axis.direction, angle);
  if (solid.isNULL()) {
    outline.delete_body();
    return 0;
  }
  for (TXPRecordBody* former : {&feature->m_ProfileSheetBody, &feature->m_FeatureSolid}) *former = TXPRecordBody();
  feature->m_ProfileSheetBody = outline;
  feature->m_FeatureSolid = solid;
  feature->m_RevolveAxis = axis.direction;
  feature->m_RefPosOnAxis = axis.point;
  feature->m_RevolveAngle = angle;
  feature->m_Chamfils = blends;
  TXPParamUtils().ParameterizeChamfils(feature->m_Chamfils);
  return 1;
}

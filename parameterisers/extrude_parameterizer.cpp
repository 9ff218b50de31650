#include <memory>

#include "fr/interactive.h"
#include "fr/parameterisers/param_utils.h"
#include "fr/topology.h"
#include "parameterisers/extrude_recognizer.h"
#include "parameterisers/local_blends.h"
#include "parameterisers/plain_copy.h"

namespace {

using Faces = AFREntList<FRFACE>;

/// The edges in which the walls meet the first face around them that they pass through.
AFREntList<FREDGE> FindRim(const Faces& walls, const Faces& others) {
  AFREntList<FREDGE> rim;
  for (const MOD_FACE other : others) {
    MODENT_LIST coedges;
    other.GetAllCoedges(coedges);
    for (const MOD_COEDGE coedge : coedges) {
      if (walls.Contains(coedge.owner_face_partner())) rim.AddUnique(coedge.edge());
    }
    if (rim.Count() > 0) break;
  }
  return rim;
}

/// The feature is told from its end face or its rim, on a part without the blends in the way.
FROutcome Extrude(const TXPExtrudeFeature& feature, const PlainCopy& plain, IfrExtrusionFeature& extrusion) {
  const VOLUME_TYPE type = feature.ExtrudeType == TXP_BOSS ? FEA_PROTRUSION : FEA_DEPRESSION;
  if (feature.FeatType == TXP_BLIND) return ExtrudeFromFace(plain.Of(feature.FeatureFaces[0]), type, extrusion);
  return ExtrudeFromEdges(FindRim(plain.Of(feature.FeatureFaces), plain.Of(feature.OtherFaces)), type, extrusion);
}

/// The flat face of the solid at the far end of the sweep.
MOD_BODY FarProfile(const MOD_BODY& solid, const FRUnitVector& along) {
  MODENT_LIST faces;
  solid.all_faces(faces);
  for (const MOD_FACE face : faces) {
    if (parallel(face.planar_normal(), along) == 1) return face.make_sheet();
  }
  return {};
}

void StoreGeometry(const IfrExtrusionFeature& extrusion, TXPExtrudeFeature& feature) {
  double components[3];
  extrusion.GetSweepDir(components);
  const FRVector sweep(components);
  const MOD_BODY near = MOD_BODY(extrusion.GetSheetBody()).copy(), solid = MOD_BODY(extrusion.GetSolid()).copy();
  const MOD_BODY far = FarProfile(solid, normalise(sweep));
  const FRPosition start = near.face().get_point_on_face();
  const bool starts_at_bottom = feature.FeatType == TXP_BLIND;
  feature.Axis = normalise(starts_at_bottom ? -sweep : sweep);
  feature.Depth = sweep.len();
  feature.BottomProfileSheet.Set(starts_at_bottom ? near : far);
  feature.TopProfileSheet.Set(starts_at_bottom ? far : near);
  feature.BottomPosition = starts_at_bottom ? start : start + sweep;
  feature.TopPosition = starts_at_bottom ? start + sweep : start;
  feature.FeatureSolid.Set(solid);
}

void StoreFaces(const IfrExtrusionFeature& extrusion, const PlainCopy& plain, TXPExtrudeFeature& feature) {
  Faces ends = extrusion.GetCreatedEndFaces(), walls = extrusion.GetCreatedShellFaces();
  feature.EndFaces = plain.Originals(ends.AddUniqueList(extrusion.GetSharedEndFaces()));
  feature.ShellFaces = plain.Originals(walls.AddUniqueList(extrusion.GetSharedShellFaces()));
  feature.SupportFaces = plain.Originals(extrusion.GetSupportEndFaces());
  feature.EndSupportFaces = plain.Originals(extrusion.GetSupportShellFaces());
}

void AddWithCrossing(CflFeature* blend, AFRList<CflFeature*>& blends) {
  blends.AddUnique(blend);
  blends.AddUniqueList(blend->GetCrossFeatures());
}

/// By the face on which they lean: an end face, a face of the part, or two walls.
void ClassifyBlends(TXPExtrudeFeature& feature) {
  const TXPParamUtils utils;
  Faces around;
  FRFaceUtil::GetAdjacentFaces(feature.FeatureFaces, around);
  around.AddUniqueList(feature.FeatureFaces).RemoveList(feature.ExcludedFaces);
  for (const FRFACE& face : around) {
    CflFeature* blend = QueryCflFeatureFaceAttrib(face);
    if (!blend || !utils.IsSpringFound(feature.FeatureFaces, blend)) continue;
    if (utils.IsSpringFound(feature.EndFaces, blend))
      AddWithCrossing(blend, feature.BottomFillets);
    else if (utils.IsSpringFound(feature.SupportFaces, blend))
      AddWithCrossing(blend, feature.TopFillets);
    else
      feature.ShellFillets.AddUnique(blend);
  }
  feature.BottomFillets.RemoveList(feature.ShellFillets);
  feature.TopFillets.RemoveList(feature.ShellFillets);
}

}  // namespace

int TXPExtrudeParameterizer::BuildChain(const MOD_FACE& picked, TXPExtrudeFeatType feat_type, TXPExtrudeType type,
                                        Faces& feature, Faces& others) const {
  if (picked.isNULL()) return 0;
  std::unique_ptr<LocalBlends> blends;
  if (m_recognise_blends == 1) {
    Faces start;
    start.Append(picked);
    blends = std::make_unique<LocalBlends>(start);
  }
  const TXPExtrudeRecognizer recognizer(type);
  if (feat_type == TXP_THROUGH) return recognizer.RecognizeThroughPocket(picked, feature, others);
  return feat_type == TXP_BLIND && recognizer.RecognizeBlindPocket(picked, feature, others);
}

int TXPExtrudeParameterizer::ParameterizeFeature(TXPExtrudeFeature* feature) const {
  if (!feature || feature->FeatureFaces.Count() == 0) return 0;
  ResetExtrudeFeatData(feature);
  const PlainCopy plain(feature->FeatureFaces);
  IfrExtrusionFeature extrusion;
  if (!Extrude(*feature, plain, extrusion).ok()) return 0;
  StoreGeometry(extrusion, *feature);
  StoreFaces(extrusion, plain, *feature);
  const TXPParamUtils utils;
  if (!utils.ValidateFeature(feature->FeatureSolid, feature->FeatureFaces, feature->ExtrudeType != TXP_BOSS)) {
    ResetExtrudeFeatData(feature);
    return 0;
  }
  ClassifyBlends(*feature);
  for (const auto* blends : {&feature->BottomFillets, &feature->TopFillets, &feature->ShellFillets})
    utils.ParameterizeChamfils(*blends);
  return 1;
}

void TXPExtrudeParameterizer::ResetExtrudeFeatData(TXPExtrudeFeature* feature) const {
  if (!feature) return;
  for (Faces* faces : {&feature->EndFaces, &feature->ShellFaces, &feature->SupportFaces, &feature->EndSupportFaces})
    faces->Clear();
  for (AFRList<CflFeature*>* blends : {&feature->TopFillets, &feature->BottomFillets, &feature->ShellFillets})
    blends->Clear();
  for (FROwnedBody* body : {&feature->TopProfileSheet, &feature->BottomProfileSheet, &feature->FeatureSolid})
    body->Delete();
  feature->Axis = FRUnitVector();
  feature->TopPosition = feature->BottomPosition = FRPosition();
  feature->Depth = 0.0;
}

int TXPExtrudeParameterizer::IsCliffPocket(const TXPExtrudeFeature* feature) const {
  AFRList<CflFeature*> blends = feature->BottomFillets;
  blends.AddUniqueList(feature->TopFillets);
  return std::any_of(blends.begin(), blends.end(), [](const CflFeature* blend) {
    return blend && blend->GetTopolType() != CflTopolType::Vertex && blend->GetFeatureData() &&
           blend->GetFeatureData()->IsCliff();
  });
}

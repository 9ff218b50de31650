#include <algorithm>
#include <memory>

#include "fr/interactive.h"
#include "fr/parameterisers/extrude_recognizer.h"
#include "fr/parameterisers/param_utils.h"
#include "fr/profiles.h"
#include "fr/topology.h"
#include "parameterisers/extrude_faces.h"
#include "parameterisers/feature_solid.h"
#include "parameterisers/local_blends.h"
#include "parameterisers/offset_outline.h"
#include "parameterisers/part_skin.h"
#include "parameterisers/rim_outline.h"
#include "parameterisers/slot_outline.h"

// The road of a measure: the faces are sorted into ends, walls and what lies around them, which gives the axis and the
// depth. The outline is looked for in several ways, as no single one does for divided floors, open sides, and roundings
// that left no wall; each is swept, and the first solid that agrees with the faces and the material is the feature's.

namespace {

using Faces = AFREntList<FRFACE>;

bool IsExtruded(const TXPExtrudeFeature& feature, const FRUtilPocketFeature& pocket) {
  const auto isAcross = [&](const MOD_FACE& end) { return parallel(end.planar_normal(), feature.Axis) != 0; };
  const FRPocketExtrusionType type = FRPocketParameterizer().CheckIsExtrude(feature.ShellFaces, &pocket, feature.Axis);
  return feature.Axis != FRNullUnitVector && std::all_of(feature.EndFaces.begin(), feature.EndFaces.end(), isAcross) &&
         (type == FRPocketExtrusionType::Planar || type == FRPocketExtrusionType::Swept);
}

/// The flat face of the solid at the far end of the sweep.
MOD_BODY FarProfile(const MOD_BODY& solid, const FRVector& along) {
  MODENT_LIST faces;
  solid.all_faces(faces);
  for (const MOD_FACE face : faces)
    if (parallel(face.planar_normal(), along) == 1) return face.make_sheet();
  return {};
}

void DeleteBodies(TXPExtrudeFeature& feature) {
  for (TXPRecordBody* body : {&feature.TopProfileSheet, &feature.BottomProfileSheet, &feature.FeatureSolid})
    *body = TXPRecordBody();
}

/// The outline at the bottom, swept up to the top.
void BuildSolid(const Outline& outline, TXPExtrudeFeature& feature) {
  if (outline.sheet.isNULL()) return;
  const FRVector upwards = -feature.Axis * feature.Depth;
  feature.BottomProfileSheet = outline.sheet;
  feature.FeatureSolid = SweepOutline(outline, upwards, feature);
  feature.TopProfileSheet = FarProfile(feature.FeatureSolid, upwards);
  if (!feature.FeatureSolid.isNULL()) TrimToSkin(feature);
}

/// By the first outline, from the most exact to the last resort, whose solid fits the feature's faces.
bool FindSolid(TXPExtrudeFeature& feature) {
  for (const auto& makeOutline : {OutlineOfEnd, OutlineBetweenTwoWalls, OutlineOfWalls, OutlineByOffsets, OutlineOfRim,
                                  OutlineBetweenLeaningWalls, OutlineAroundIslands}) {
    BuildSolid(makeOutline(feature), feature);
    if (IsMeasuredRight(feature)) return true;
    DeleteBodies(feature);
  }
  return false;
}

/// From the faces around its mouth to its end or, where those don't tell, as far as its walls reach. They may go on
/// past the end where an edge beside it is broken.
void MeasureDepth(const FRUtilPocketFeature& pocket, TXPExtrudeFeature& feature) {
  FRPocketParameterizer().GetPocketDepth(&pocket, feature.Axis, feature.Depth, &feature.TopPosition,
                                         &feature.BottomPosition);
  if (feature.Depth > FR_KERN_RESABS || feature.ShellFaces.Count() == 0 || feature.OtherFaces.Count() == 0) return;
  CoedgeReach reach = ReachOf(feature.ShellFaces, feature.Axis);
  for (const MOD_FACE support : feature.SupportFaces) {
    if (!parallel(support.planar_normal(), feature.Axis)) continue;
    const double level = (support.get_point_on_face() - FRPosition()) % feature.Axis;
    reach = {std::min(reach.low, level), std::max(reach.high, level)};
  }
  if (feature.EndFaces.Count() > 0) reach.high = ReachOf(feature.EndFaces, feature.Axis).high;
  const FRPosition onWall = MOD_FACE(feature.ShellFaces[0]).get_point_on_face();
  const double level = (onWall - FRPosition()) % feature.Axis;
  feature.TopPosition = onWall + feature.Axis * (reach.low - level);
  feature.BottomPosition = onWall + feature.Axis * (reach.high - level);
  feature.Depth = reach.high - reach.low;
}

bool Measure(TXPExtrudeFeature& feature) {
  ClassifyFaces(feature);
  ClassifyBlends(feature);
  const FRUtilPocketFeature pocket = AsPocket(feature);
  if (!IsExtruded(feature, pocket)) return false;
  MeasureDepth(pocket, feature);
  return feature.Depth > FR_KERN_RESABS && FindSolid(feature);
}

}  // namespace

int TXPExtrudeParameterizer::BuildChain(const MOD_FACE& picked, TXPExtrudeFeatType featType, TXPExtrudeType type,
                                        Faces& feature, Faces& others) const {
  if (picked.isNULL()) return 0;
  std::unique_ptr<LocalBlends> blends;
  if (m_recogniseBlends == 1) {
    Faces start;
    start.Append(picked);
    blends = std::make_unique<LocalBlends>(start);
  }
  const TXPExtrudeRecognizer recognizer;
  const int cut = type != TXP_BOSS;
  if (featType == TXP_THROUGH) return recognizer.RecognizeThroughPocket(picked, cut, feature, others);
  return featType == TXP_BLIND && recognizer.RecognizeBlindPocket(picked, cut, feature, others);
}

int TXPExtrudeParameterizer::ParameterizeFeature(TXPExtrudeFeature* feature) const {
  if (!feature) return 0;
  ResetExtrudeFeatData(feature);
  if (feature->FeatureFaces.Count() == 0 || !Measure(*feature)) {
    ResetExtrudeFeatData(feature);
    return 0;
  }
  for (const auto* blends : {&feature->BottomFillets, &feature->TopFillets, &feature->ShellFillets})
    TXPParamUtils().ParameterizeChamfils(*blends);
  RecordEdgesWithoutWall(*feature);
  return 1;
}

void TXPExtrudeParameterizer::ResetExtrudeFeatData(TXPExtrudeFeature* feature) const {
  if (!feature) return;
  for (Faces* faces : {&feature->EndFaces, &feature->ShellFaces, &feature->SupportFaces, &feature->EndSupportFaces})
    faces->Clear();
  for (AFRList<CflFeature*>* blends : {&feature->TopFillets, &feature->BottomFillets, &feature->ShellFillets})
    blends->Clear();
  DeleteBodies(*feature);
  feature->Axis = FRUnitVector();
  feature->TopPosition = feature->BottomPosition = FRPosition();
  feature->Depth = 0.0;
}

int TXPExtrudeParameterizer::IsCliffPocket(const TXPExtrudeFeature* feature) const {
  if (!feature) return 0;
  AFRList<CflFeature*> blends = feature->BottomFillets;
  blends.AddUniqueList(feature->TopFillets);
  return std::any_of(blends.begin(), blends.end(), [](const CflFeature* blend) {
    return blend && blend->GetTopolType() != CflTopolType::Vertex && blend->GetFeatureData() &&
           blend->GetFeatureData()->IsCliff();
  });
}

#include <cmath>

#include "holes/recognizer/recognizer.h"

namespace {

FRHoleFeatureType WithoutDraft(FRHoleFeatureType type, double draft) {
  if (std::abs(draft) >= FR_RESABS) return type;
  if (type == FRHoleFeatureType::Cone) return FRHoleFeatureType::Cylinder;
  return type == FRHoleFeatureType::ConeSimplified ? FRHoleFeatureType::CylinderSimplified : type;
}

FRHoleParam* ParamFor(const FRHoleRecogInfo& info) {
  if (IsConical(info.FeatureType)) {
    auto* cone = new FRHoleConeParam;
    cone->SetDraftAngle(info.DraftOrMinorRadius);
    cone->SetRadius(info.Radius);
    return cone;
  }
  if (IsToroidal(info.FeatureType) || IsSpherical(info.FeatureType)) {
    const bool sphere = IsSpherical(info.FeatureType);
    auto* torus = new FRHoleTorusParam;
    torus->SetMinorRadius(sphere ? info.Radius : info.DraftOrMinorRadius);
    torus->SetRadius(sphere ? 0 : info.Radius);
    return torus;
  }
  auto* param = new FRHoleParam;
  param->SetRadius(info.Radius);
  return param;
}

}  // namespace

FRHoleFeature* CreateHoleFeature(const FRHoleRecogInfo& info) {
  auto* feature = new FRHoleFeature;
  feature->SetShellFaces(info.ShellFaces);
  feature->SetEndCoedges1(info.EndCoedges1);
  feature->SetEndCoedges2(info.EndCoedges2);
  feature->SetEndFaces1(info.EndFaces1);
  feature->SetEndFaces2(info.EndFaces2);
  feature->SetVirtualEndFaces(info.VirtualEndFaces);
  feature->SetSupportEndFaces1(info.SupportEndFaces1);
  feature->SetSupportEndFaces2(info.SupportEndFaces2);
  feature->SetEndType1(info.EndType1);
  feature->SetEndType2(info.EndType2);
  feature->SetVolumeType(info.VolumeType);
  feature->SetPartial(info.Partial);
  feature->SetFeatureType(WithoutDraft(info.FeatureType, info.DraftOrMinorRadius));
  feature->SetInteractingProtrusion(info.InteractingProtrusion);
  feature->SetEnd1UptoFace(info.End1UptoFace);
  feature->SetEnd2UptoFace(info.End2UptoFace);

  FRHoleParam* param = ParamFor(info);
  feature->SetParam(param);
  param->SetAxis(FRVector(info.Axis));
  param->SetAxisPostion(info.AxisPosition);
  param->SetFirstEndMaxExtent(info.FirstEndMaxExtent);
  param->SetFirstEndMinExtent(info.FirstEndMinExtent);
  param->SetSecondEndMaxExtent(info.SecondEndMaxExtent);
  param->SetSecondEndMinExtent(info.SecondEndMinExtent);
  param->SetFeatureUpperMaxExtent(info.FeatureUpperMaxExtent);
  param->SetFeatureLowerMaxExtent(info.FeatureLowerMaxExtent);
  param->SetDepth(info.FeatureUpperMaxExtent.distance(info.FeatureLowerMaxExtent));
  param->SetRadiusAtExtent1(info.RadiusAtExtent1);
  param->SetRadiusAtExtent2(info.RadiusAtExtent2);
  param->SetVolumeType(info.VolumeType);
  param->SetWrapAngle(info.WrapAngle);
  return feature;
}

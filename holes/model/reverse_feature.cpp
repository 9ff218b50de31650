/*
 * Swaps what belongs to the two ends of a feature, in its parameters and in its lists, and turns
 * the axis round, while the point on the axis stays.
 */
#include "holes/model/reverse_feature.h"

int ReverseFRHoleFeature(FRHoleFeature* feature) {
  FRHoleParam* param = feature ? feature->GetParam() : nullptr;
  if (!param) return 0;
  // A copy, because the setters overwrite values still to be read: radii 5 and 3 become 3 and 5,
  // not 3 and 3.
  const FRHoleParam old = *param;
  param->SetAxis(-FRVector(old.Axis()));
  param->SetFeatureUpperMaxExtent(old.FeatureLowerMaxExtent());
  param->SetFeatureLowerMaxExtent(old.FeatureUpperMaxExtent());
  param->SetFirstEndMaxExtent(old.SecondEndMaxExtent());
  param->SetSecondEndMaxExtent(old.FirstEndMaxExtent());
  param->SetFirstEndMinExtent(old.SecondEndMinExtent());
  param->SetSecondEndMinExtent(old.FirstEndMinExtent());
  param->SetRadiusAtExtent1(old.GetRadiusAtExtent2());
  param->SetRadiusAtExtent2(old.GetRadiusAtExtent1());

  std::swap(feature->GetEndFaces1(), feature->GetEndFaces2());
  std::swap(feature->GetSupportEndFaces1(), feature->GetSupportEndFaces2());
  std::swap(feature->GetEndCoedges1(), feature->GetEndCoedges2());
  const FRHoleEndType endType1 = feature->GetEndType1();
  feature->SetEndType1(feature->GetEndType2());
  feature->SetEndType2(endType1);
  // An end without such a face leaves its variable null, and the other end is then set to null.
  FRFACE upto1, upto2;
  feature->GetEnd1UptoFace(upto1);
  feature->GetEnd2UptoFace(upto2);
  feature->SetEnd1UptoFace(upto2);
  feature->SetEnd2UptoFace(upto1);
  return 1;
}

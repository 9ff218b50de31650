/*
 * Parts the faces of blends from the others, and measures a pocket between its end faces to place
 * its bottom.
 */
#include "pockets/recognizers/passage.h"

#include "fr/profiles/pocket_parameterizer.h"

AFREntList<FRFACE> FacesOfFillets(const AFRList<CflFeature*>& fillets) {
  AFREntList<FRFACE> faces;
  for (const CflFeature* fillet : fillets)
    if (fillet && fillet->GetFeatureData()) faces.AddUnique(fillet->GetFeatureData()->GetFace());
  return faces;
}

AFREntList<FRFACE> WithoutBlends(const McPocketUtil& util, const AFREntList<FRFACE>& faces) {
  AFREntList<FRFACE> others;
  for (const FRFACE& face : faces) {
    CflFeature* blend = nullptr;
    if (!util.GetFilletFeature(face, blend)) others.Append(face);
  }
  return others.Count() > 0 ? others : faces;
}

FRUtilPocketFeature PassageOf(const McPocketFeatureData& record) {
  AFREntList<FRFACE> ends;
  record.GetSharedEndFaces(ends);
  FRUtilPocketFeature passage;
  passage.SetCreatedShellFaces(record.CreatedShellFaces);
  passage.SetSharedEndFaces(ends);
  return passage;
}

int FindBottomPoint(const FRUtilPocketFeature& passage, McPocketFeatureData& record) {
  double depth = 0;
  FRPosition top, bottom;  // somewhere on the end faces
  // The measured depth itself is not kept; on failure the record's BottomPoint stays as it was.
  if (!FRPocketParameterizer().GetPocketDepth(&passage, record.Direction, depth, &top, &bottom)) return 0;
  const FRBox walls = FRFaceUtil::GetUnionBox(record.CreatedShellFaces);
  const FRPosition middle = interpolate(walls.low(), walls.high(), 0.5);
  // Only the height along the direction is taken from bottom. With middle (5, 5, 10), bottom (0,
  // 0, 0) and direction (0, 0, -1), the product is 10 and the point (5, 5, 0).
  record.BottomPoint = middle + record.Direction * ((bottom - middle) % record.Direction);
  return 1;
}

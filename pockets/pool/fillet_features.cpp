/*
 * Finds the blend that a face belongs to, from one of two sources. If the fillets were recognised
 * beforehand, it asks their own attributes; otherwise it reads the marks on the faces, and the
 * first unmarked face has its whole body marked. The other methods serve that marking: they sort
 * out blends that touch marked faces and turn the sign of blend sizes.
 */
#include "pockets/pool/fillet_marking.h"
#include "pockets/pool/fillet_tags.h"
#include "pockets/pool/pocket_util.h"

namespace {

int FilletOfMark(const McPocketCflFaceAttrib& mark, CflFeature*& fillet) {
  fillet = mark.GetFeature();
  return fillet != nullptr;
}

int TouchesMarkedFace(const CflFeature& fillet) {
  for (const FRFACE& face : fillet.GetFeatureData()->GetFaceList()) {
    if (QueryMcPocketCflFaceAttrib(face)) return 1;
  }
  return 0;
}

}  // namespace

int McPocketUtil::GetFilletFeature(const FRFACE& face, CflFeature*& fillet) const {
  if (face.isNULL()) return 0;  // across the border of a sheet
  if (Options.GetFilletRecognizedFlag() == 1) {
    if (!QueryCflFeatureFaceAttrib2(face, fillet)) return 0;
    // The sign is turned on a kept copy, so the fillet found on the face stays unchanged.
    if (fillet && !Options.GetBodySenseFlag()) fillet = NegatedFillet(fillet);
    return 1;
  }
  // A mark without a blend is an answer too: the face was examined, and no new recognition starts.
  if (const McPocketCflFaceAttrib* mark = QueryMcPocketCflFaceAttrib(face)) return FilletOfMark(*mark, fillet);
  if (Options.GetAllowFilletsFlag() != 1) return 0;

  MarkFilletsOfBody(MOD_FACE(face).body(), Options);
  const McPocketCflFaceAttrib* mark = QueryMcPocketCflFaceAttrib(face);
  return mark && FilletOfMark(*mark, fillet);
}

void McPocketUtil::CollectFeaturesOnTaggedFaces(const AFRList<CflFeature*>& fillets,
                                                AFRList<CflFeature*>& tagged) const {
  for (CflFeature* fillet : fillets) {
    if (fillet && fillet->GetFeatureData() && TouchesMarkedFace(*fillet)) tagged.AddUnique(fillet);
  }
}

// Works in place, so a second call restores the old signs: samples 2 and 3 become -2 and -3, then
// 2 and 3 again. Shapes of other kinds stay as they are.
void McPocketUtil::NegateFilletRadii(const AFRList<CflFeature*>& fillets) const {
  for (const CflFeature* fillet : fillets) {
    CflGeom* const shape = fillet ? fillet->GetGeom() : nullptr;
    if (auto* constant = dynamic_cast<CflConstEdgeFillet*>(shape)) {
      constant->SetRadius(-constant->GetRadius());
    } else if (auto* variable = dynamic_cast<CflVariableEdgeFillet*>(shape)) {
      std::vector<double> radii(variable->GetRadiusSamples(), variable->GetRadiusSamples() + variable->GetNumSamples());
      for (double& radius : radii) radius = -radius;
      variable->SetRadiusSamples(radii.data());
    } else if (auto* corner = dynamic_cast<CflVertexFillet*>(shape)) {
      corner->SetRadius(-corner->GetRadius());
    } else if (auto* chamfer = dynamic_cast<CflEdgeChamfer*>(shape)) {
      chamfer->SetAngle1(-chamfer->GetAngle1());
      chamfer->SetAngle2(-chamfer->GetAngle2());
    }
  }
}

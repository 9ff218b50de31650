#include "foundation/entity_lists.h"
#include "pockets/pool/fillet_tags.h"

#include "pockets/pool/pocket_util.h"

namespace {

/// Blends are recognised on a body that faces outwards, whatever the sense of the options.
class OutwardBodySense {
 public:
  explicit OutwardBodySense(int after) : m_after(after) { mil_set_control_state(MIL_CONTROL_TYPE::bodySense, 1); }
  ~OutwardBodySense() { mil_set_control_state(MIL_CONTROL_TYPE::bodySense, m_after); }
  OutwardBodySense(const OutwardBodySense&) = delete;
  OutwardBodySense& operator=(const OutwardBodySense&) = delete;

 private:
  int m_after;
};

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

/// Recognises all blends of the body that holds the face, and leaves marks for them: one run for many
/// questions, as a run on a single face also goes over the whole body. A face that has its mark keeps
/// it: what was found there again is dropped.
void MarkFilletsOfBody(const MOD_FACE& face, const McPocketUtil& util) {
  const OutwardBodySense outward(util.Options.GetBodySenseFlag());
  AFRList<CflFeature*> fillets, known;
  const CflFilletControls controls = PocketFilletControls();
  CflRecognizeFilletsAndChamfers(face.body(), fillets, &controls);
  util.CollectFeaturesOnTaggedFaces(fillets, known);
  fillets.RemoveList(known);
  CflDeleteFeatures(known);

  TagFilletFaces(FacesOf(face.body()), fillets);
  if (!util.Options.GetBodySenseFlag()) util.NegateFilletRadii(fillets);
}

}  // namespace

int McPocketUtil::GetFilletFeature(const FRFACE& face, CflFeature*& fillet) const {
  if (face.isNULL()) return 0;  // across the border of a sheet
  if (Options.GetFilletRecognizedFlag() == 1) {
    if (!QueryCflFeatureFaceAttrib2(face, fillet)) return 0;
    if (fillet && !Options.GetBodySenseFlag()) fillet = NegatedFillet(fillet);
    return 1;
  }
  if (const McPocketCflFaceAttrib* mark = QueryMcPocketCflFaceAttrib(face)) return FilletOfMark(*mark, fillet);
  if (Options.GetAllowFilletsFlag() != 1) return 0;

  MarkFilletsOfBody(face, *this);
  const McPocketCflFaceAttrib* mark = QueryMcPocketCflFaceAttrib(face);
  return mark && FilletOfMark(*mark, fillet);
}

void McPocketUtil::CollectFeaturesOnTaggedFaces(const AFRList<CflFeature*>& fillets,
                                                AFRList<CflFeature*>& tagged) const {
  for (CflFeature* fillet : fillets) {
    if (fillet && fillet->GetFeatureData() && TouchesMarkedFace(*fillet)) tagged.AddUnique(fillet);
  }
}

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

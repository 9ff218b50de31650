#pragma once

#include <memory>

#include "fr/cfl.h"
#include "fr/modeler.h"
#include "fr/pockets/options.h"

/// Tells of a face that was examined whether it is a fillet or chamfer, and which: fillet
/// recognition then runs once a call instead of once a question.
class McPocketCflFaceAttrib : public MOD_ATTRIB {
 public:
  /// Takes the feature over; null for a face that is no blend.
  McPocketCflFaceAttrib(const MOD_ENT& face, const MOD_ATTRIB_DEF& type, CflFeature* feature);
  ~McPocketCflFaceAttrib() override;
  CflFeature* GetFeature() const { return m_feature.get(); }

 private:
  std::unique_ptr<CflFeature> m_feature;
};

/// Null for a face that was not examined, and outside a session.
McPocketCflFaceAttrib* QueryMcPocketCflFaceAttrib(const MOD_FACE& face);
/// Marks the faces of the features, which go over to the marks, and the other faces as no blends.
/// A face that carries a mark keeps it; the feature that came too late is deleted and leaves the
/// list, as does a bevel that is a floor in truth.
void TagFilletFaces(AFREntList<FRFACE> faces, AFRList<CflFeature*>& features);
/// 0 outside a session, where no mark stays.
int CanTagFilletFaces();
int AreFilletFacesTagged(const AFREntList<FRFACE>& faces);
/// Deletes the features as well.
void RemoveFilletFaceTags(const MOD_BODY& body);
/// The same on all bodies.
void ClearFilletFaceTags();
/// Begins a call: what earlier ones found out stays, as long as the body hasn't changed since and is
/// looked at the same way.
void KeepFilletFaceTags(const MOD_BODY& body, const FRMcPocketRecognitionOptions& options);

// The types of these marks live from the start of a session to its end.
void DefineFilletTagTypes(const MOD_ENT& anchor);
void RemoveFilletTagTypes();

/// A wall that leans inwards, as in a dovetail slot, meets the floor in a blend that turns by more than
/// fillet recognition looks for by itself.
inline CflFilletControls PocketFilletControls() {
  CflFilletControls controls;
  controls.SetMaxAngleIsolated(controls.GetMaxAngleChain());
  return controls;
}

/// The copy of a host's blend with negated radii that stands for it on a body whose faces point
/// inwards. Copies live until the session ends.
CflFeature* NegatedFillet(CflFeature* feature);
void ClearNegatedFillets();

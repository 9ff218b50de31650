/*
 * Stores what is known of one pocket and manages what it owns: the sheet feature, the fillets, a
 * share in the profile sheet body, and the marks on its faces. Copies get their own sheet feature
 * and fillets, but share the profile sheet. The marks are found through the face lists, so each
 * path that replaces a marked list or destroys the feature untags first.
 */
#include "fr/pockets/feature.h"

#include "pockets/model/attributes.h"

FRMcPocketFeature::FRMcPocketFeature(const FRMcPocketFeature& other) {
  *this = other;
}

FRMcPocketFeature& FRMcPocketFeature::operator=(const FRMcPocketFeature& other) {
  if (this == &other) return *this;
  m_FeatureID = other.m_FeatureID;
  m_axis = other.m_axis;
  m_bottom = other.m_bottom;

  m_createdShell = other.m_createdShell;
  m_virtualShell = other.m_virtualShell;
  m_sharedShell = other.m_sharedShell;
  m_createdEnd = other.m_createdEnd;
  m_sharedEnd1 = other.m_sharedEnd1;
  m_sharedEnd2 = other.m_sharedEnd2;
  m_virtualOpenShell = other.m_virtualOpenShell;
  m_orderedShell = other.m_orderedShell;
  m_shellEdges = other.m_shellEdges;
  m_parents = other.m_parents;
  m_children = other.m_children;
  m_profileSheet = other.m_profileSheet;
  // Copying the owner raises its count: with an original and one copy, the body is deleted when
  // the second of them lets go.
  m_profileSheetOwner = other.m_profileSheetOwner;

  m_Type = other.m_Type;
  m_BottomFilletFlag = other.m_BottomFilletFlag;
  m_FeatureExtendedFlag = other.m_FeatureExtendedFlag;
  m_CliffFeatureFlag = other.m_CliffFeatureFlag;
  m_OpenSlotWithIslandFlag = other.m_OpenSlotWithIslandFlag;
  m_GenericProtrusionFlag = other.m_GenericProtrusionFlag;
  m_MillTurnFlatFlag = other.m_MillTurnFlatFlag;
  m_DegenerateFlag = other.m_DegenerateFlag;
  m_multiThru = other.m_multiThru;
  m_ExtrusionFlag = other.m_ExtrusionFlag;

  m_sheetFeature.reset(other.m_sheetFeature ? new FRUtilSheetFeature(*other.m_sheetFeature) : nullptr);
  for (const CflFeature* fillet : other.m_fillets) {
    if (fillet) m_fillets.Append(fillet->Copy());
  }
  return *this;
}

FRMcPocketFeature::~FRMcPocketFeature() {
  Release();
}

/// Everything that a feature owns or has left on the body.
void FRMcPocketFeature::Release() {
  m_sheetFeature.reset();
  CflDeleteFeatures(m_fillets);
  // Works from the face lists, which is why Reset calls Release before it empties them.
  UntagPocketFeature(this);
  SetProfileSheetBody(FRBODY());
}

void FRMcPocketFeature::Reset() {
  Release();
  // Whatever isn't carried over here falls back to its default. The ID and the two flags survive.
  FRMcPocketFeature empty;
  empty.m_FeatureID = m_FeatureID;
  empty.m_OpenSlotWithIslandFlag = m_OpenSlotWithIslandFlag;
  empty.m_GenericProtrusionFlag = m_GenericProtrusionFlag;
  *this = empty;
}

void FRMcPocketFeature::GetAxis(double axis[3]) const {
  m_axis.get(axis);
}
void FRMcPocketFeature::SetAxis(const double axis[3]) {
  m_axis = FRVector(axis);
}
void FRMcPocketFeature::GetBottomAxialPoint(double point[3]) const {
  m_bottom.get(point);
}
void FRMcPocketFeature::SetBottomAxialPoint(const double point[3]) {
  m_bottom = FRPosition(point);
}

void FRMcPocketFeature::SetCreatedShellFaces(const Faces& faces) {
  // Takes the marks off the virtual and created end faces too, so the feature needs
  // TagFeatureFaces again afterwards.
  UntagFeatureFaces(this);
  m_createdShell = faces;
}
void FRMcPocketFeature::SetSharedEndFaces2(const Faces& faces) {
  UntagSupportFaces(this);
  m_sharedEnd2 = faces;
}

void FRMcPocketFeature::GetFeatureFaces(Faces& faces) const {
  faces.Clear();
  faces.AddUniqueList(m_createdShell).AddUniqueList(m_createdEnd);
}
void FRMcPocketFeature::GetShellFaces(Faces& faces) const {
  faces.Clear();
  faces.AddUniqueList(m_createdShell).AddUniqueList(m_sharedShell);
}
void FRMcPocketFeature::GetBaseFaces(Faces& faces) const {
  faces.Clear();
  faces.AddUniqueList(m_sharedShell);
  // Adds to the shared walls already in the list.
  GetSharedEndFaces(faces);
}
void FRMcPocketFeature::GetVirtualFaces(Faces& faces) const {
  faces.Clear();
  faces.AddUniqueList(m_virtualShell).AddUniqueList(m_virtualOpenShell);
}
void FRMcPocketFeature::GetSharedEndFaces(Faces& faces) const {
  // Doesn't clear the list first, unlike the getters above; GetBaseFaces relies on that.
  faces.AddUniqueList(m_sharedEnd1).AddUniqueList(m_sharedEnd2);
}

void FRMcPocketFeature::RemoveParentFeature(FRMcPocketFeature* feature) {
  m_parents.Remove(feature);
}
void FRMcPocketFeature::RemoveChildFeature(FRMcPocketFeature* feature) {
  m_children.Remove(feature);
}

/// The body goes with the last feature that names it.
void FRMcPocketFeature::SetProfileSheetBody(const FRBODY& body) {
  // Going on with the same body would delete it below if this feature were its last owner.
  if (body == m_profileSheet) return;
  m_profileSheet = body;
  m_profileSheetOwner.reset();
  if (body.isNULL()) return;
  // The pointer is null, but a shared pointer still counts its owners and calls the deleter when
  // the last one goes. Each call starts a count of its own, so features share a body by being
  // copied.
  m_profileSheetOwner =
      std::shared_ptr<void>(nullptr, [sheet = MOD_BODY(body)](void*) mutable { sheet.delete_body(); });
}

void FRMcPocketFeature::SetSheetFeature(FRUtilSheetFeature* feature) {
  // Takes ownership. Resetting to the pointer already held would delete the object and keep its
  // address.
  if (feature != m_sheetFeature.get()) m_sheetFeature.reset(feature);
}

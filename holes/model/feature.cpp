/*
 * Copies a feature and gives out its faces and ends. A feature owns its parameter object, which
 * points back to it, while related features and the chain are only pointed to. A copy therefore
 * gets parameters of its own but shares its relations and chain with the original.
 */
#include "fr/holes/feature.h"

#include "fr/holes/chain.h"

FRHoleParam::~FRHoleParam() = default;
FRHoleConeParam::~FRHoleConeParam() = default;
FRHoleTorusParam::~FRHoleTorusParam() = default;

namespace {

// The derived kinds are tried first, since a copy through the base would lose their own values.
// Null fails both casts and stays null. A new kind of parameters needs a line here.
FRHoleParam* CopyOf(const FRHoleParam* param) {
  if (const auto* cone = dynamic_cast<const FRHoleConeParam*>(param)) return new FRHoleConeParam(*cone);
  if (const auto* torus = dynamic_cast<const FRHoleTorusParam*>(param)) return new FRHoleTorusParam(*torus);
  return param ? new FRHoleParam(*param) : nullptr;
}

}  // namespace

FRHoleFeature::FRHoleFeature(const FRHoleFeature& other) : FRFeature(other) {
  *this = other;
}

FRHoleFeature& FRHoleFeature::operator=(const FRHoleFeature& other) {
  // Without this, the reset below would delete the parameters before they are copied.
  if (this == &other) return *this;
  m_shellFaces = other.m_shellFaces;
  m_endFaces1 = other.m_endFaces1;
  m_endFaces2 = other.m_endFaces2;
  m_virtualEndFaces = other.m_virtualEndFaces;
  m_sharedFaces = other.m_sharedFaces;
  m_supportEndFaces1 = other.m_supportEndFaces1;
  m_supportEndFaces2 = other.m_supportEndFaces2;
  m_endCoedges1 = other.m_endCoedges1;
  m_endCoedges2 = other.m_endCoedges2;
  m_cross = other.m_cross;
  m_children = other.m_children;
  m_parents = other.m_parents;
  m_intersecting = other.m_intersecting;
  m_chain = other.m_chain;
  // SetParam lets the old parameters go without deleting them, so they are deleted here.
  m_param.reset();
  SetParam(CopyOf(other.m_param.get()));
  m_id = other.m_id;
  m_volumeType = other.m_volumeType;
  m_type = other.m_type;
  m_endType1 = other.m_endType1;
  m_endType2 = other.m_endType2;
  m_partial = other.m_partial;
  m_interactingProtrusion = other.m_interactingProtrusion;
  m_combined = other.m_combined;
  m_suppressed = other.m_suppressed;
  m_uptoFace1 = other.m_uptoFace1;
  m_uptoFace2 = other.m_uptoFace2;
  return *this;
}

void FRHoleFeature::SetChain(FRHoleChain* chain) {
  m_chain = chain;
}

void FRHoleFeature::SetParam(FRHoleParam* param) {
  if (param) param->SetFeature(this);
  m_param.release();
  m_param.reset(param);
}

// Built anew from the support faces of both ends at each call, so changes made to the returned
// list last only until the next one.
AFREntList<FRFACE>& FRHoleFeature::GetSharedFaces() {
  m_sharedFaces = m_supportEndFaces1;
  return m_sharedFaces.AddUniqueList(m_supportEndFaces2);
}

namespace {

int GetUptoFace(const FRFACE& member, FRFACE& face) {
  // On 0 the caller's face is left as it was.
  if (member.isNULL()) return 0;
  face = member;
  return 1;
}

}  // namespace

int FRHoleFeature::GetEnd1UptoFace(FRFACE& face) const {
  return GetUptoFace(m_uptoFace1, face);
}
int FRHoleFeature::GetEnd2UptoFace(FRFACE& face) const {
  return GetUptoFace(m_uptoFace2, face);
}

int FRHoleFeature::GetFeatureFaces(AFREntList<FRFACE>& faces, int withoutVirtualEnds) const {
  // The caller may pass the shell list itself, which then takes in the end faces.
  if (&faces != &m_shellFaces) faces = m_shellFaces;
  faces.AddUniqueList(m_endFaces1);
  faces.AddUniqueList(m_endFaces2);
  // Comes last, because virtual faces may have come in with either end.
  if (withoutVirtualEnds) faces.RemoveList(m_virtualEndFaces);
  return 1;
}

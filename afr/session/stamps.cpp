#include "fr/afr/stamps.h"

#include "topology/attribute_type.h"

namespace {

AttributeType<AFR_STAMP_ATTRIB> g_stamps("AFR_STAMP_ATTRIB");

}  // namespace

AFR_STAMP::~AFR_STAMP() = default;

AFR_STAMP_ATTRIB::~AFR_STAMP_ATTRIB() {
  while (m_first) {
    AFR_STAMP* const previous = m_first->GetPrevStamp();
    delete m_first;
    m_first = previous;
  }
}

void AFR_STAMP_ATTRIB::AddStampToList(AFR_STAMP* stamp) {
  if (!stamp) return;
  stamp->SetPrevStamp(m_first);
  m_first = stamp;
}

void afr_define_stamp_attrib_type(const MOD_ENT& anchor) {
  g_stamps.Define(anchor);
}

void afr_remove_stamp_attrib_def() {
  g_stamps.Remove();
}

AFR_STAMP_ATTRIB* FindStampAttribOfEntity(const MOD_ENT& entity) {
  return g_stamps.Find(entity);
}

void AttachStampToEntity(MOD_ENT* entity, AFR_STAMP* stamp) {
  if (!entity) return;
  AFR_STAMP_ATTRIB* stamps = g_stamps.Find(*entity);
  if (!stamps) stamps = g_stamps.Attach(*entity);
  if (stamps) stamps->AddStampToList(stamp);
}

void CleanupStampAttribOfEntity(MOD_ENT& entity) {
  g_stamps.Detach(entity);
}

void CleanUpStampAttributesOnAllFaces(MOD_BODY& body) {
  MODENT_LIST faces;
  body.all_faces(faces);
  for (int i = 0; i < faces.num_ents(); ++i) g_stamps.Detach(faces[i]);
}

void CleanUpStampAttributesOnAllLoops(MOD_BODY& body) {
  MODENT_LIST faces;
  body.all_faces(faces);
  for (int i = 0; i < faces.num_ents(); ++i) {
    MODENT_LIST loops;
    MOD_FACE(faces[i]).all_loops(loops);
    for (int j = 0; j < loops.num_ents(); ++j) g_stamps.Detach(loops[j]);
  }
}

void DestructAllStampsInSession() {
  g_stamps.DeleteAttributes();
}

void CleanupStampAttribs() {
  DestructAllStampsInSession();
}

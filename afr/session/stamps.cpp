/*
 * Hangs a host's stamps on entities and frees them when the session is cleaned up. A stamped
 * entity has one attribute, which heads a chain of stamps with the newest first, and the
 * attributes are chained in turn from g_newest. A stamp doesn't end with its attribute: g_attached
 * remembers it until DestructAllStampsInSession deletes it.
 */
#include "fr/afr/stamps.h"

#include <set>

#include "topology/attribute_type.h"

namespace {

AttributeType<AFR_STAMP_ATTRIB> g_stamps("AFR_STAMP_ATTRIB");
AFR_STAMP_ATTRIB* g_newest = nullptr;  // of those that the session made
std::set<AFR_STAMP*> g_attached;       // they outlive the entity that they were on

}  // namespace

AFR_STAMP::~AFR_STAMP() = default;

AFR_STAMP_ATTRIB::AFR_STAMP_ATTRIB(const MOD_ENT& entity)
    : MOD_ATTRIB(entity, g_stamps.Defined(entity)), m_previous(g_newest) {}

/// The session forgets an attribute that ends before it, and keeps its stamps.
AFR_STAMP_ATTRIB::~AFR_STAMP_ATTRIB() {
  // Walks the links and not the attributes, so the head needs no special case. With C, B, A in the
  // chain and B ending, the link found is the one in C, and it is set to A.
  AFR_STAMP_ATTRIB** link = &g_newest;
  while (*link && *link != this) link = &(*link)->m_previous;
  if (*link) *link = m_previous;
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
  if (!entity->data()) return;
  AFR_STAMP_ATTRIB* stamps = g_stamps.Find(*entity);
  // The constructor takes the old g_newest as its predecessor before the assignment replaces it.
  if (!stamps) g_newest = stamps = new AFR_STAMP_ATTRIB(*entity);
  stamps->AddStampToList(stamp);
  if (stamp) g_attached.insert(stamp);
}

void CleanupStampAttribOfEntity(MOD_ENT& entity) {
  // Stamps attached through AttachStampToEntity remain known in g_attached, so they are still
  // deleted later.
  g_stamps.Detach(entity);
}

void CleanUpStampAttributesOnAllFaces(MOD_BODY& body) {
  MODENT_LIST faces;
  body.all_faces(faces);
  for (const MOD_FACE face : faces) g_stamps.Detach(face);
}

void CleanUpStampAttributesOnAllLoops(MOD_BODY& body) {
  MODENT_LIST faces;
  body.all_faces(faces);
  for (const MOD_FACE face : faces) {
    MODENT_LIST loops;
    face.all_loops(loops);
    for (const MOD_LOOP loop : loops) g_stamps.Detach(loop);
  }
}

/// Stamps may hang in several lists, and each goes once.
void DestructAllStampsInSession() {
  std::set<AFR_STAMP*> stamps = g_attached;
  g_attached.clear();
  for (const AFR_STAMP_ATTRIB* attrib = g_newest; attrib; attrib = attrib->GetPrevAttrib())
    for (AFR_STAMP* stamp = attrib->GetFirstStamp(); stamp; stamp = stamp->GetPrevStamp()) stamps.insert(stamp);
  // All are gathered before the first is deleted, because the chains run through the stamps
  // themselves. The loop after this ends because each destructor moves g_newest on.
  for (AFR_STAMP* stamp : stamps) delete stamp;
  while (g_newest) delete g_newest;
}

void CleanupStampAttribs() {
  DestructAllStampsInSession();
}

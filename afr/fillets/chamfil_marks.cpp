/*
 * Links records and flags to faces and edges of the modeler through named attributes. Each kind
 * has one AttributeType object, shared by the functions here, which define it, attach it, find it
 * or take it off. A chamfil attribute holds a plain pointer to its record: detaching it leaves the
 * record alive, and only the cleanup of a body deletes both.
 */
#include "fr/afr.h"
#include "topology/attribute_type.h"

namespace {

AttributeType<ATTRIB_FILLET> g_chamfils("KVR_AFR_CHAMFIL_ATTRIBUTE");
AttributeType<ATTRIB_OLDEDGE> g_old_edges("KVR_AFR_OLDEDGE_ATTRIBUTE");
AttributeType<MOD_ATTRIB> g_imprints("ATTRIB_KVRL_IMPRINT");

void Attach(const MOD_ENT& entity, AfrChamfil* chamfil) {
  // When no attribute can be attached, the record is linked to nothing.
  if (ATTRIB_FILLET* mark = g_chamfils.Attach(entity)) mark->chamfil = chamfil;
}

void DeleteRecordOn(const MOD_ENT& entity) {
  const ATTRIB_FILLET* mark = g_chamfils.Find(entity);
  if (!mark) return;
  // The record goes first, while the mark still gives its address. A record may be marked on one
  // entity only: the cleanup visits all faces and edges, and a second mark would delete it again.
  delete mark->chamfil;
  g_chamfils.Detach(entity);
}

}  // namespace

ATTRIB_FILLET::~ATTRIB_FILLET() = default;
ATTRIB_OLDEDGE::~ATTRIB_OLDEDGE() = default;

int afr_define_chamfil_attrib_types(const FRENTITY& anchor) {
  // Without a prefix for attribute names nothing is defined, and 0 tells the caller so.
  if (!MOD_ATTRIB_DEF::get_attrib_prefix()) return 0;
  // Old edges and imprints aren't included; they have define functions of their own.
  afr_define_fillet_attrib_type(anchor);
  afr_define_debug_attrib_type(anchor);
  return 1;
}

int afr_remove_chamfil_attrib_types() {
  g_chamfils.Remove();
  afr_remove_debug_attrib_def();
  return 1;
}

void afr_define_fillet_attrib_type(const MOD_ENT& anchor) {
  g_chamfils.Define(anchor);
}
void afr_define_oldedge_attrib_type(const MOD_ENT& anchor) {
  g_old_edges.Define(anchor);
}
void afr_define_imprint_attrib_type(const MOD_ENT& anchor) {
  g_imprints.Define(anchor);
}
void afr_remove_imprint_attrib_def() {
  g_imprints.Remove();
}

void attach_fillet_attrib(const MOD_FACE& face, AfrChamfil* chamfil) {
  Attach(face, chamfil);
}
void attach_fillet_attrib(const MOD_EDGE& edge, AfrChamfil* chamfil) {
  Attach(edge, chamfil);
}
ATTRIB_FILLET* FindFilletAttrib(const MOD_FACE& face) {
  return g_chamfils.Find(face);
}
ATTRIB_FILLET* FindFilletAttrib(const MOD_EDGE& edge) {
  return g_chamfils.Find(edge);
}
// The record lives on, so whoever detaches the mark has to keep hold of it or attach it elsewhere,
// as the move to an edge does.
void delink_fillet_attrib(const MOD_FACE& face) {
  g_chamfils.Detach(face);
}
void delink_fillet_attrib(const MOD_EDGE& edge) {
  g_chamfils.Detach(edge);
}

int attach_oldEdge_attrib(const MOD_EDGE& edge) {
  return g_old_edges.Attach(edge) != nullptr;
}
ATTRIB_OLDEDGE* FindOldEdgeAttrib(const MOD_EDGE& edge) {
  return g_old_edges.Find(edge);
}

void cleanup_fillet_attrib(const MOD_BODY& body) {
  MODENT_LIST faces, edges;
  body.all_faces(faces);
  body.all_edges(edges);
  for (const MOD_FACE face : faces) DeleteRecordOn(face);
  for (const MOD_EDGE edge : edges) DeleteRecordOn(edge);
}

int delete_all_fillet_attribs() {
  return g_chamfils.DeleteAttributes();
}

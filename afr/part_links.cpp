/*
 * Ties the faces of a copied body to the part's faces by means of attributes, which clone()
 * duplicates with their contents. The lookups give a default-constructed face or edge where there
 * is no link.
 */
#include "afr/part_links.h"

#include "topology/attribute_type.h"

namespace {

AttributeType<LNK_PARTLINK_ATTRIB> g_partlinks("LNK_PARTLINK_ATTRIB");

}  // namespace

MOD_ATTRIB* LNK_PARTLINK_ATTRIB::clone(bool) const {
  return new LNK_PARTLINK_ATTRIB(*this);
}

void lnk_define_partlink_attrib_type(const MOD_ENT& anchor) {
  g_partlinks.Define(anchor);
}

void lnk_remove_partlink_attrib_type() {
  g_partlinks.Remove();
}

void lnk_make_partlink(const MOD_FACE& face, const MOD_FACE& partFace) {
  if (LNK_PARTLINK_ATTRIB* link = g_partlinks.Attach(face)) link->partFace = partFace;
}

MOD_FACE lnk_get_partlink_face(const MOD_FACE& face) {
  const LNK_PARTLINK_ATTRIB* link = g_partlinks.Find(face);
  return link ? link->partFace : MOD_FACE();
}

MOD_EDGE lnk_get_partlink_edge(const MOD_EDGE& edge) {
  const LNK_PARTLINK_ATTRIB* link = g_partlinks.Find(edge);
  return link ? link->partEdge : MOD_EDGE();
}

MOD_BODY lnk_copy_body_with_partlinks(const MOD_BODY& part) {
  MODENT_LIST faces;
  part.all_faces(faces);
  // Each part face is linked to itself, so that the clone on its copy still names the part's face.
  for (const MOD_FACE face : faces) lnk_make_partlink(face, face);
  const MOD_BODY copy = part.copy();
  // Has to follow the copy, which would otherwise find no links to clone.
  lnk_cleanup_partlink_attribs(part);
  return copy;
}

void lnk_cleanup_face_partlink(const MOD_FACE& face) {
  g_partlinks.Detach(face);
}

void lnk_cleanup_partlink_attribs(const MOD_BODY& body) {
  MODENT_LIST faces;
  body.all_faces(faces);
  for (const MOD_FACE face : faces) lnk_cleanup_face_partlink(face);
}

int lnk_delete_all_partlinks() {
  return g_partlinks.DeleteAttributes();
}

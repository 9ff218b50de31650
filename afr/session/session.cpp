/*
 * Opens and closes a session for a host by registering the attribute prefix and the attribute
 * types, and removing them again. The types are defined through an entity, so opening needs a body
 * with something in it. Closing strips the attributes before their types go. Two body handles are
 * kept here as well, and they stay as last set, whatever happens to the session.
 */
#include "fr/afr/session.h"

#include "afr/part_links.h"
#include "afr/session/guarded.h"
#include "fr/afr/chamfil.h"
#include "topology/attribute_type.h"

namespace {

// Hosts may hang attributes of these types on their entities.
AttributeType<MOD_ATTRIB> g_inform("AFR_INFORM_ATTRIB");
AttributeType<MOD_ATTRIB> g_end_faces("AFR_FSC_ENDFACE_ATTRIB");

MOD_BODY g_part_body, g_feature_body;

}  // namespace

int FRInitialize(const char* prefix) {
  // Only one prefix at a time: a second call answers 0 and leaves the first in place.
  if (MOD_ATTRIB_DEF::get_attrib_prefix()) return 0;
  MOD_ATTRIB_DEF::define_attrib_prefix(prefix);
  return 1;
}

int FRUnInitialize() {
  if (!MOD_ATTRIB_DEF::get_attrib_prefix()) return 0;
  MOD_ATTRIB_DEF::remove_attrib_prefix();
  return 1;
}

int afr_initialize(const FRBODY& handle, const char* prefix) {
  const MOD_BODY body(handle);
  if (body.isNULL()) return 0;
  return AfrGuarded(0, [&] {
    // Drops a prefix that is still defined, since FRInitialize would otherwise refuse and the
    // whole call would fail.
    FRUnInitialize();
    if (!FRInitialize(prefix)) return 0;
    const MOD_FACE face = body.face();
    afr_define_attrib_type(face.entity(), prefix);
    afr_define_chamfil_attrib_types(face);
    mil_modeler->init(nullptr);
    return 1;
  });
}

int afr_terminate(const FRBODY& body) {
  FRUnInitialize();
  // Must run while the types are still defined, as the attributes are found by them.
  afr_remove_attributes(body);
  afr_remove_attrib_type();
  afr_remove_chamfil_attrib_types();
  return 1;
}

// Has its mirror in afr_remove_attrib_type: a type that is added here must be removed there.
void afr_define_attrib_type(const MOD_ENT& anchor, const char*) {
  lnk_define_partlink_attrib_type(anchor);
  g_inform.Define(anchor);
  afr_define_imprint_attrib_type(anchor);
  g_end_faces.Define(anchor);
  afr_define_delfas_attrib_type(anchor);
}

void afr_remove_attrib_type() {
  lnk_remove_partlink_attrib_type();
  g_inform.Remove();
  afr_remove_imprint_attrib_def();
  g_end_faces.Remove();
  afr_remove_delfas_attrib_def();
}

int afr_remove_assoc_attribs(const FRBODY& body) {
  lnk_cleanup_partlink_attribs(MOD_BODY(body));
  lnk_delete_all_partlinks();
  return 1;
}

int afr_remove_inform_attribs(const FRBODY&) {
  // Goes by type alone, so it isn't limited to the body that was passed.
  g_inform.DeleteAttributes();
  return 1;
}

int afr_remove_fillet_attribs(const FRBODY& body) {
  cleanup_fillet_attrib(MOD_BODY(body));
  delete_all_fillet_attribs();
  return 1;
}

int afr_remove_attributes(const FRBODY& body) {
  afr_remove_assoc_attribs(body);
  afr_remove_inform_attribs(body);
  afr_remove_fillet_attribs(body);
  return 1;
}

void AFRSetPrtModBody(const MOD_BODY& body) {
  g_part_body = body;
}
void AFRSetFeaModBody(const MOD_BODY& body) {
  g_feature_body = body;
}
const MOD_BODY& AFRGetPrtModBody() {
  return g_part_body;
}
const MOD_BODY& AFRGetFeaModBody() {
  return g_feature_body;
}

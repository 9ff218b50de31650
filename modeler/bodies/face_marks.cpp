#include "fr/modeler.h"

namespace {

MOD_ATTRIB_DEF* g_delete_face_type = nullptr;
MOD_ATTRIB_DEF* g_debug_type = nullptr;

/// Says by being there that the face is to be deleted. On a copy of the body it finds the
/// copies of chosen faces.
class DeleteFaceMark : public MOD_ATTRIB {
 public:
  using MOD_ATTRIB::MOD_ATTRIB;
  MOD_ATTRIB* clone(bool) const override { return new DeleteFaceMark(*this); }
};

void Define(MOD_ATTRIB_DEF*& type, const char* name, const MOD_ENT& anchor) {
  if (!type) type = MOD_ATTRIB_DEF::define_attrib_type(name, anchor);
}

}  // namespace

void afr_define_delfas_attrib_type(const MOD_ENT& anchor) {
  Define(g_delete_face_type, "AFR_DELFAS_ATTRIB", anchor);
}
void afr_remove_delfas_attrib_def() {
  MOD_ATTRIB_DEF::remove_attrib_type(g_delete_face_type);
}

void attach_delfas_attrib(const MOD_FACE& face) {
  if (face.data() && g_delete_face_type && !query_delfas_attrib(face)) new DeleteFaceMark(face, *g_delete_face_type);
}
int query_delfas_attrib(const MOD_FACE& face) {
  return MOD_ATTRIB::find_attrib(face, g_delete_face_type) != nullptr;
}
void remove_delfas_attrib(const MOD_FACE& face) {
  delete MOD_ATTRIB::find_attrib(face, g_delete_face_type);
}
void remove_delfas_attrib(const MOD_BODY& body) {
  MODENT_LIST faces;
  body.all_faces(faces);
  for (int i = 0; i < faces.num_ents(); ++i) remove_delfas_attrib(MOD_FACE(faces[i]));
}

void afr_define_debug_attrib_type(const MOD_ENT& anchor) {
  Define(g_debug_type, "AFR_DEBUG_ATTRIB", anchor);
}
void afr_remove_debug_attrib_def() {
  MOD_ATTRIB_DEF::remove_attrib_type(g_debug_type);
}

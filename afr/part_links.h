#pragma once

#include "fr/modeler.h"

// Recognition works on a copy of the part, from which it removes features. Each face of the
// copy is linked to the face of the part that it stands for, also after it was split.

class LNK_PARTLINK_ATTRIB : public MOD_ATTRIB {
 public:
  using MOD_ATTRIB::MOD_ATTRIB;
  MOD_ATTRIB* clone(bool split) const override;

  MOD_FACE part_face;
};

void lnk_define_partlink_attrib_type(const MOD_ENT& anchor);
/// Takes all links away.
void lnk_remove_partlink_attrib_type();

void lnk_make_partlink(const MOD_FACE& face, const MOD_FACE& part_face);
/// Null for a face without link.
MOD_FACE lnk_get_partlink_face(const MOD_FACE& face);
/// A linked copy; the part itself is left as it was.
MOD_BODY lnk_copy_body_with_partlinks(const MOD_BODY& part);

void lnk_cleanup_face_partlink(const MOD_FACE& face);
void lnk_cleanup_partlink_attribs(const MOD_BODY& body);
/// Deletes every link there is, on any body; how many there were.
int lnk_delete_all_partlinks();

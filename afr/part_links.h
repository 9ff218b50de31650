#pragma once

#include "fr/afr/session.h"

// Recognition works on a copy of the part, from which it removes features. Each face of the
// copy is linked to the face of the part that it stands for, also after it was split.

class LNK_PARTLINK_ATTRIB : public MOD_ATTRIB {
 public:
  using MOD_ATTRIB::MOD_ATTRIB;
  MOD_ATTRIB* clone(bool split) const override;

  MOD_FACE partFace;
  MOD_EDGE partEdge;  // for a host that links edges
};

void lnk_define_partlink_attrib_type(const MOD_ENT& anchor);
/// Takes all links away.
void lnk_remove_partlink_attrib_type();

/// A linked copy; the part itself is left as it was.
MOD_BODY lnk_copy_body_with_partlinks(const MOD_BODY& part);

void lnk_cleanup_face_partlink(const MOD_FACE& face);
void lnk_cleanup_partlink_attribs(const MOD_BODY& body);
/// Deletes every link there is, on any body; how many there were.
int lnk_delete_all_partlinks();

#include <cmath>

#include "modeler/edit.h"

// The volume of a feature, without taking the feature away for good.

namespace {

bool Bounds(const MOD_BODY& lump, const MODENT_LIST& faces) {
  MODENT_LIST own;
  lump.all_faces(own);
  for (int i = 0; i < faces.num_ents(); ++i) {
    const FRPosition point = MOD_FACE(faces[i]).get_point_on_face();
    for (int k = 0; k < own.num_ents(); ++k)
      if (MOD_FACE(own[k]).isOnFace(point)) return true;
  }
  return false;
}

/// What the larger body has beside the smaller one, as far as the faces bound it. Uses up
/// both.
MOD_BODY Difference(MOD_BODY larger, MOD_BODY smaller, const MODENT_LIST& faces) {
  MODENT_LIST lumps;
  larger.subtract(smaller, &lumps);
  smaller.delete_body();
  if (lumps.num_ents() == 0) larger.delete_body();
  MOD_BODY solid;
  for (int i = 0; i < lumps.num_ents(); ++i) {
    MOD_BODY lump = lumps[i];
    if (!Bounds(lump, faces))
      lump.delete_body();
    else if (solid.isNULL())
      solid = lump;
    else
      solid.unite(lump);
  }
  return solid;
}

}  // namespace

MOD_BODY MOD_BODY::create_solid(const MODENT_LIST& faces, int) {
  MDLBody* body = Live(*this);
  if (!body) return {};
  MOD_BODY healed;
  {
    EditScope untilCopied(body);
    if (delete_faces_heal(faces)) healed = copy();
  }
  if (healed.isNULL()) return {};
  const MOD_BODY whole = copy();
  double with = 0, without = 0;
  whole.volume(with);
  healed.volume(without);
  return without > with ? Difference(healed, whole, faces) : Difference(whole, healed, faces);
}

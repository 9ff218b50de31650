#include "interactive/extrusion/removed_volume.h"

#include <algorithm>

#include "modeler/intersections/winding.h"
#include "suppression/undo_mark.h"
#include "topology/body_change.h"

namespace {

/// Whether the solid runs nowhere through itself: there it would lie behind a face twice, or not at all.
bool IsSimple(const MOD_BODY& solid) {
  MODENT_LIST faces;
  solid.all_faces(faces);
  return solid.check() &&
         std::all_of(faces.begin(), faces.end(), [&](const MOD_FACE& face) { return IsBehind(solid, face); });
}

}  // namespace

/// Where a face's new border crosses its old one, the part gains on one side what it loses on the other, and the solid
/// between the borders runs through itself. Then the part is compared with what is left of it, which takes longer.
/// Null when no sound solid comes of that either.
MOD_BODY VolumeOfRemoval(const MOD_BODY& part, const std::function<MOD_BODY()>& remove) {
  MOD_BODY solid, rest;
  {
    const FRUndoMark justToLook(part);
    solid = remove();
    if (!solid.isNULL() && !IsSimple(solid)) rest = part.copy();
  }
  if (rest.isNULL()) return solid;
  const MOD_BODY exact = VolumeOfChange(part, rest, solid.get_box());
  rest.delete_body();
  solid.delete_body();
  return exact;
}

#include "interactive/extrusion/removed_volume.h"

#include "fr/interactive/utils.h"
#include "suppression/undo_mark.h"
#include "topology/air.h"
#include "topology/body_volume.h"

namespace {

/// What `rest` has and `part` hasn't, or the reverse, told by the air around the change. Null when it fails.
MOD_BODY Difference(const MOD_BODY& part, const MOD_BODY& rest, const FRBox& change) {
  const VOLUME_TYPE type = BodyVolume(rest) > BodyVolume(part) ? FEA_DEPRESSION : FEA_PROTRUSION;
  MOD_BODY before = AirAround(change, part), after = AirAround(change, rest), solid;
  InterAFRUtils::GetDelFaceFeatureSolid(after, before, type, solid);
  before.delete_body();
  after.delete_body();
  if (solid.isNULL() || solid.check()) return solid;
  solid.delete_body();
  return {};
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
    if (!solid.isNULL() && !solid.check()) rest = part.copy();
  }
  if (rest.isNULL()) return solid;
  const MOD_BODY exact = Difference(part, rest, solid.get_box());
  rest.delete_body();
  solid.delete_body();
  return exact;
}

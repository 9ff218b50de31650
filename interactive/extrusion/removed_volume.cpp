#include "interactive/extrusion/removed_volume.h"

#include "fr/interactive/utils.h"
#include "suppression/undo_mark.h"
#include "topology/body_volume.h"

namespace {

MOD_BODY AirIn(const FRBox& box, const MOD_BODY& part) {
  MOD_BODY air = mil_modeler->create_body_from_box(box, FRZAxis), solid = part.copy();
  if (air.subtract(solid)) return air;
  solid.delete_body();
  air.delete_body();
  return {};
}

/// What `rest` has and `part` hasn't, or the reverse, told by the air in the room of the change: comparing two whole
/// parts takes seconds, and fails where this does. Null when it fails.
MOD_BODY Difference(const MOD_BODY& part, const MOD_BODY& rest, const FRBox& change) {
  constexpr double kMargin = 0.0517;  // odd, so that the box has no plane in common with the part
  const VOLUME_TYPE type = BodyVolume(rest) > BodyVolume(part) ? FEA_DEPRESSION : FEA_PROTRUSION;
  FRBox room = change;
  room.expand(kMargin * (room.high() - room.low()).len());
  MOD_BODY before = AirIn(room, part), after = AirIn(room, rest), solid;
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

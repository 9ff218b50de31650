#include "interactive/extrusion/removed_volume.h"

#include "fr/interactive/utils.h"
#include "suppression/undo_mark.h"
#include "topology/body_volume.h"

/// Where a face's new border crosses its old one, the part gains on one side what it loses on the other, and the solid
/// between the borders runs through itself. Then the part is compared with what is left of it, which takes longer.
MOD_BODY VolumeOfRemoval(const MOD_BODY& part, const std::function<MOD_BODY()>& remove) {
  MOD_BODY solid, rest, exact;
  {
    const FRUndoMark justToLook(part);
    solid = remove();
    if (!solid.isNULL() && !solid.check()) rest = part.copy();
  }
  if (rest.isNULL()) return solid;
  const VOLUME_TYPE type = BodyVolume(rest) > BodyVolume(part) ? FEA_DEPRESSION : FEA_PROTRUSION;
  const int isTold = InterAFRUtils::GetDelFaceFeatureSolid(part, rest, type, exact);
  rest.delete_body();
  if (!isTold) return solid;
  solid.delete_body();
  return exact;
}

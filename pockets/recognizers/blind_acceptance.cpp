#include "pockets/model/attributes.h"
#include "pockets/model/axis.h"
#include "pockets/model/marks.h"
#include "pockets/recognizers/blind_steps.h"

// The verdict on a candidate that has gone through all steps.

namespace {

bool IsHole(const McPocketUtil& util, const McPocketFeatureData& record, const AFREntList<FRFACE>& virtualWalls) {
  AFREntList<FRFACE> walls = record.CreatedShellFaces;
  walls.AddUniqueList(virtualWalls);
  return util.RecognizeHolesInPocket(walls);
}

/// Whether a face that is marked with a pocket looks along its axis.
bool LooksAlongPocket(const MOD_FACE& floor, const McPocketAttrib* mark) {
  const auto* pocket = mark ? static_cast<const FRMcPocketFeature*>(mark->GetPayload()) : nullptr;
  return pocket && parallel(floor.planar_normal(), AxisOf(*pocket)) != 0;
}

/// A wall that leans back from the floor may run out to a sharp edge of the part.
bool LeansBack(const MOD_FACE& wall, const FRUnitVector& up) {
  return wall.external_loop().start().mid_norm() % up > FR_RESABS;
}

/// Upright walls that no face ends are those of a pocket that opens another way: its own floor will
/// have them.
bool OpensNowhere(const McPocketFeatureData& record) {
  const FRUnitVector up = PlaneOfFloor(record).up;
  const AFREntList<FRFACE>& walls = record.CreatedShellFaces;
  return record.SharedEndFaces2.Count() == 0 && !record.OpenSlotWithIslandFlag && !record.MillTurnFlatFlag &&
         std::any_of(walls.begin(), walls.end(), [&](const MOD_FACE& wall) { return !LeansBack(wall, up); });
}

void ReportInsufficientData() {
  FROutcome outcome(FRMsg::MCPOCKET_RECOGNITION_FAILED_insufficient_data);
  afr_notify_application(FRMsg::FR_FAILED, &outcome);
}

}  // namespace

int IsCandidateRejected(const McPocketUtil& util, const McPocketFeatureData& record) {
  if (record.Type == FRMcFeatureType::Island) return 0;
  if (record.CreatedEndFaces.Count() == 0 || OpensNowhere(record)) return 1;

  const MOD_FACE floor = FloorOf(record);
  AFREntList<FRFACE> virtualWalls;
  record.GetVirtualFaces(virtualWalls);
  // The face around a pocket may be the floor of a wider one. A bevel along its rim isn't.
  const bool carriesPocket = LooksAlongPocket(floor, QueryMcPocketSupportFaceAttrib(floor));
  if (record.CreatedShellFaces.Count() > 0 || virtualWalls.Count() == 0 || carriesPocket) {
    return IsHole(util, record, virtualWalls);
  }

  const bool allowed = util.Options.GetClosedLoopSpuriousFlag() == 1 &&
                       (LooksAlongPocket(floor, QueryMcPocketFeatureFaceAttrib(virtualWalls[0])) ||
                        HasClosedRingAcrossVirtualFace(util, record));
  if (!allowed) ReportInsufficientData();
  return !allowed;
}

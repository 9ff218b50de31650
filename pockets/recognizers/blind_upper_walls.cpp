#include "fr/topology.h"
#include "pockets/recognizers/blind_steps.h"

// Some pockets go up in storeys. A T-slot widens below its opening: its walls end under an overhang,
// and only the neck above that reaches the face in which the slot opens. A wide bevel around a floor
// carries the upright wall.

namespace {

constexpr int kMostStoreys = 4;

/// The neck above the overhang, and the coedge beyond its top.
bool FindNeck(const McPocketUtil& util, const MOD_COEDGE& overhang, UpperWalls& upper) {
  WallStep toNeck, toTop;
  const MOD_COEDGE rim = OppositeCoedge(util, overhang);
  if (rim.isNULL() || !toNeck.IsConvex(util, rim)) return false;
  const MOD_COEDGE topOfNeck = OppositeCoedge(util, toNeck.across);
  if (topOfNeck.isNULL() || !toTop.IsConvex(util, topOfNeck)) return false;
  upper.faces.Append(overhang.owner_face()).Append(toNeck.across.owner_face());
  upper.top = toTop.across;
  return true;
}

/// Whether one wall stands on another, and is the steeper one.
bool StandsOn(const MOD_FACE& wall, const MOD_FACE& below, const FRUnitVector& up) {
  const double lean = wall.planar_normal() % up;
  return wall.is_planar() && lean > -FR_RESABS && lean < below.planar_normal() % up - FR_RESABS;
}

}  // namespace

bool FindUpperWalls(const McPocketUtil& util, const MOD_COEDGE& topOfWall, const FRUnitVector& up, UpperWalls& upper) {
  upper = {};
  MOD_COEDGE end = topOfWall;
  for (int i = 0; i < kMostStoreys; ++i) {
    WallStep toNext, toTop;
    if (end.isNULL() || !toNext.IsConcave(util, end)) return false;
    const MOD_FACE next = toNext.across.owner_face();
    if (i == 0 && next.planar_normal() % up < -FR_RESABS) return FindNeck(util, toNext.across, upper);
    if (!StandsOn(next, end.owner_face(), up)) return false;
    upper.faces.Append(next);
    end = OppositeCoedge(util, toNext.across);
    if (end.isNULL() || !toTop.IsConvex(util, end)) continue;
    upper.top = toTop.across;
    return true;
  }
  return false;
}

bool AddUpperWalls(const McPocketUtil& util, McPocketFeatureData& record, const MODENT_LIST& loop) {
  const FRUnitVector up = PlaneOfFloor(record).up;
  AFREntList<FRFACE>& walls = record.CreatedShellFaces;
  const int before = walls.Count();
  for (const MOD_COEDGE coedge : loop) {
    WallStep step;
    if (!step.IsConcave(util, coedge) || !walls.Contains(step.across.owner_face())) continue;
    UpperWalls upper;
    if (!FindUpperWalls(util, OppositeCoedge(util, step.across), up, upper)) continue;
    const MOD_FACE last = upper.faces[upper.faces.Count() - 1];
    if (!record.SharedShellFaces.Contains(last)) walls.AddUniqueList(upper.faces);  // else the side of the part
  }
  return walls.Count() > before;
}

#include "fr/topology.h"
#include "pockets/recognizers/blind_steps.h"

// A T-slot widens below its opening: its walls end under an overhang, and only the neck above that
// reaches the face in which the slot opens.

bool FindUndercut(const McPocketUtil& util, const MOD_COEDGE& topOfWall, const FRUnitVector& up, Undercut& undercut) {
  WallStep toOverhang, toNeck, toTop;
  if (topOfWall.isNULL() || !toOverhang.IsConcave(util, topOfWall)) return false;
  undercut.overhang = toOverhang.across.owner_face();
  if (undercut.overhang.planar_normal() % up >= -FR_RESABS) return false;

  const MOD_COEDGE rim = OppositeCoedge(util, toOverhang.across);
  if (rim.isNULL() || !toNeck.IsConvex(util, rim)) return false;
  undercut.neck = toNeck.across.owner_face();
  const MOD_COEDGE topOfNeck = OppositeCoedge(util, toNeck.across);
  if (topOfNeck.isNULL() || !toTop.IsConvex(util, topOfNeck)) return false;
  undercut.top = toTop.across;
  return true;
}

bool AddUndercutWalls(const McPocketUtil& util, McPocketFeatureData& record, const MODENT_LIST& loop) {
  const FRUnitVector up = PlaneOfFloor(record).up;
  AFREntList<FRFACE>& walls = record.CreatedShellFaces;
  const int before = walls.Count();
  for (const MOD_COEDGE coedge : loop) {
    WallStep step;
    if (!step.IsConcave(util, coedge) || !walls.Contains(step.across.owner_face())) continue;
    Undercut undercut;
    if (!FindUndercut(util, OppositeCoedge(util, step.across), up, undercut)) continue;
    if (record.SharedShellFaces.Contains(undercut.neck)) continue;  // the side of the part
    walls.AddUnique(undercut.overhang);
    walls.AddUnique(undercut.neck);
  }
  return walls.Count() > before;
}

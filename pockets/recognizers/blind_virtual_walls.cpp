#include "fr/topology.h"
#include "pockets/recognizers/blind_steps.h"

// A wall that rises from the floor needn't belong to the pocket alone: the side of a step may run
// on past it. Its corners tell: where the wall's outline turns inwards, the wall reaches further.

namespace {

bool IsReflex(const MOD_COEDGE& coedge, const MOD_COEDGE& next) {
  return FRVertexUtil::GetVertexConvexity(coedge, next) == FRConvexity::concave;
}

struct VirtualWalls {
  AFREntList<FRFACE> closed, open;
};

/// A reflex corner beside an edge between two walls: the wall reaches past its neighbour, or below
/// the floor.
void CheckShellCorner(const McPocketUtil& util, const McPocketFeatureData& record, const Plane& floor,
                      const MOD_FACE& wall, const MOD_COEDGE& shellCoedge, VirtualWalls& walls) {
  CflFeature* blend = nullptr;
  int cliff = 0;
  const MOD_FACE beyond = util.GetCoedgeAcrossFillets(shellCoedge, blend, cliff).owner_face();
  if (record.CreatedShellFaces.Contains(beyond)) {
    walls.closed.AddUnique(wall);
  } else if (normalise(shellCoedge.mid_pos() - floor.root) % floor.up < FR_RESABS) {
    walls.open.AddUnique(wall);
  }
}

/// The blend of the next wall's rim bites into this wall's outline without making it any longer.
bool IsRimOfNextWall(const McPocketUtil& util, const McPocketFeatureData& record, const MOD_COEDGE& beside) {
  const CflFeature* blend = BlendOf(util, beside.owner_face_partner());
  return StandsFor(blend, CflAngleType::Convex) && LeansOn(*blend, record.CreatedShellFaces);
}

void CheckShellCorners(const McPocketUtil& util, const McPocketFeatureData& record, const Plane& floor,
                       const MOD_FACE& wall, VirtualWalls& walls) {
  MODENT_LIST outer;
  FRFaceUtil::GetAllCoedges(wall, &outer, nullptr);
  for (const MOD_COEDGE coedge : outer) {
    const MOD_COEDGE next = coedge.next();
    const bool nextIsShell = record.ShellEdges.Contains(next.edge());
    if (!nextIsShell && !record.ShellEdges.Contains(coedge.edge())) continue;
    if (!IsReflex(coedge, next) || IsRimOfNextWall(util, record, nextIsShell ? coedge : next)) continue;
    CheckShellCorner(util, record, floor, wall, nextIsShell ? next : coedge, walls);
  }
}

/// A reflex corner at the end of the wall's edge on the floor is harmless when only the blend of
/// the next wall's foot causes it: the wall then rises straight on behind it. So is one where the
/// floor's own free edge is broken.
bool IsFootOfBlend(const McPocketUtil& util, const AFREntList<FRFACE>& floor, const MOD_COEDGE& side,
                   const FRUnitVector& directionBehind, const FRUnitVector& upright) {
  CflFeature* blend = nullptr;
  if (!util.GetFilletFeature(side.owner_face_partner(), blend)) return false;
  if (blend && !LeansOn(*blend, floor)) return false;
  return StandsFor(blend, CflAngleType::Convex) || directionBehind == upright;
}

/// Whether the wall goes on past either end of the edge on which it meets the floor.
bool ReachesPastFloor(const McPocketUtil& util, const AFREntList<FRFACE>& floor, const FRUnitVector& up,
                      const MOD_COEDGE& foot) {
  const MOD_COEDGE next = foot.next(), previous = foot.previous();
  return (IsReflex(foot, next) && !IsFootOfBlend(util, floor, next, next.next().mid_tangent(), up)) ||
         (IsReflex(previous, foot) && !IsFootOfBlend(util, floor, previous, previous.previous().mid_tangent(), -up));
}

}  // namespace

void FindVirtualWalls(const McPocketUtil& util, McPocketFeatureData& record) {
  if (record.CreatedEndFaces.Count() == 0) return;
  const AFREntList<FRFACE>& floor = record.CreatedEndFaces;
  const Plane plane = PlaneOfFloor(record);

  VirtualWalls walls;
  for (const MOD_FACE wall : record.CreatedShellFaces) CheckShellCorners(util, record, plane, wall, walls);
  for (const MOD_FACE wall : record.CreatedShellFaces) {
    for (const MOD_FACE piece : floor) {
      const MOD_COEDGE foot = wall.find_common_coedge(piece);
      if (foot.isNULL()) continue;
      const bool reachesOn = !walls.open.Contains(wall) && ReachesPastFloor(util, floor, plane.up, foot);
      if (reachesOn || !foot.loop().external()) walls.closed.AddUnique(wall);
    }
  }
  record.CreatedShellFaces.RemoveList(walls.closed);
  record.CreatedShellFaces.RemoveList(walls.open);
  record.VirtualShellFaces = walls.closed;
  record.VirtualOpenShellFaces = walls.open;
}

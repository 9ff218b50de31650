#include "fr/topology.h"
#include "pockets/recognizers/blind_steps.h"

// A pocket may have no wall of its own, since all of them reach further. It is one all the same when
// the walls close around its floor: a walk from edge to edge across them, always abreast of one
// point, comes back to where it began.

namespace {

MODENT_LIST FacingCoedges(const MOD_COEDGE& coedge, const FRPosition& abreast) {
  MODENT_LIST facing;
  FRCoedgeUtil::GetOppositeFacingCoedgesAtPos(coedge, &facing, abreast, 0);
  return facing;
}

/// The edges of the walk, none when it leaves the walls.
std::vector<MOD_EDGE> WalkAround(const MOD_EDGE& start, const FRUnitVector& up) {
  MOD_COEDGE at = start.coedge();
  if (at.mid_tangent() == -up) at = at.partner();
  const FRPosition abreast = at.mid_pos();
  std::vector<MOD_EDGE> walked{start};
  MODENT_LIST seen;
  seen.add(start);
  for (;;) {
    const MODENT_LIST facing = FacingCoedges(at, abreast);
    if (facing.num_ents() == 0) return {};
    const MOD_COEDGE opposite =
        facing.num_ents() == 1 ? MOD_COEDGE(facing[0]) : FRCoedgeUtil::GetFarthestCoedgeIn3D(at, facing);
    if (opposite.mid_tangent() != -up) return {};
    at = opposite.partner();
    const MOD_EDGE edge = at.edge();
    if (edge.isNULL()) return {};
    if (seen.find(edge)) return walked;
    seen.add(edge);
    walked.push_back(edge);
  }
}

/// An edge across the virtual wall from its foot, half-way up.
MOD_EDGE EdgeBesideWall(const McPocketUtil& util, const MOD_FACE& floor, const MOD_FACE& wall) {
  const MOD_COEDGE foot = wall.find_common_coedge(floor);
  if (foot.isNULL()) return {};
  const MOD_COEDGE top = OppositeCoedge(util, foot, Across::Face);
  if (top.isNULL()) return {};

  const FRPosition middle = foot.mid_pos();
  FRPosition above = middle;
  top.edge().getClosestPointOn(middle, above);
  MODENT_LIST beside;
  FRCoedgeUtil::GetOppositeFacingCoedgesAtPos(wall, &beside, interpolate(middle, above, 0.5), normalise(above - middle),
                                              0);
  if (beside.num_ents() == 0) return {};
  const MOD_COEDGE side = beside[0];
  return side.loop().external() && side.partner().loop().external() ? side.edge() : MOD_EDGE();
}

}  // namespace

double AreaAroundEdges(const std::vector<MOD_EDGE>& edges, const FRUnitVector& axis) {
  std::vector<FRPosition> corners;
  for (const MOD_EDGE& edge : edges) corners.push_back(edge.mid_pos().project_on_plane(FRPosition(), axis));
  return GetSignedAreaOfPolygon(static_cast<int>(corners.size()), corners.data(), axis);
}

int HasClosedRingAcrossVirtualFace(const McPocketUtil& util, const McPocketFeatureData& record) {
  AFREntList<FRFACE> walls;
  record.GetVirtualFaces(walls);
  if (walls.Count() == 0) return 0;
  const MOD_EDGE start = EdgeBesideWall(util, FloorOf(record), walls[0]);
  if (start.isNULL()) return 0;
  const FRUnitVector up = PlaneOfFloor(record).up;
  const std::vector<MOD_EDGE> walked = WalkAround(start, up);
  return walked.size() > 2 && AreaAroundEdges(walked, up) > 0;
}

#include "parameterisers/wall_rings.h"

#include <cmath>

#include "fr/cfl.h"
#include "fr/topology.h"

// Walls that close by themselves are read off a border that runs past each of them once. The others are closed
// by what the host may have left out: rounded corners, and faces of the part where the feature is open.

namespace {

using Faces = AFREntList<FRFACE>;

/// The faces that a walk meets, each stretch once; none when it comes back to one later.
WallRing RingOf(const std::vector<MOD_FACE>& met) {
  WallRing ring;
  for (std::size_t i = 0; i < met.size(); ++i) {
    if ((i > 0 && met[i] == met[i - 1]) || ring.AddUnique(met[i])) continue;
    const bool isBackAtStart = met[i] == met.front() && std::all_of(met.begin() + i, met.end(), [&](const MOD_FACE& f) {
                                 return f == met.front();
                               });
    if (!isBackAtStart) return {};
  }
  return ring;
}

bool IsClosed(const WallRing& ring) {
  if (ring.Count() == 1) return MOD_FACE(ring[0]).num_external_loops() == 2;
  return ring.Count() > 2 || (ring.Count() == 2 && MOD_FACE(ring[0]).find_common_coedge_list(ring[1]).num_ents() > 1);
}

WallRing RingAlong(const FRRegion& walls) {
  for (const FRBoundary* border : walls.GetOuterLoops()) {
    AFREntList<FRCOEDGE> coedges;
    border->GetBoundaryCoedges(coedges);
    std::vector<MOD_FACE> met;
    for (const MOD_COEDGE coedge : coedges) met.push_back(coedge.owner_face());
    const WallRing ring = RingOf(met);
    if (ring.Count() == walls.GetFaces().Count() && IsClosed(ring)) return ring;
  }
  return {};
}

/// Takes the walls that close by themselves out of the list.
std::vector<WallRing> TakeRings(Faces& walls) {
  AFRList<FRRegion*> regions;
  CreateRegions(walls, regions);
  std::vector<WallRing> rings;
  for (const FRRegion* region : regions) {
    const WallRing ring = RingAlong(*region);
    if (ring.Count() == 0) continue;
    rings.push_back(ring);
    walls.RemoveList(ring);
  }
  DeleteRegions(regions);
  return rings;
}

/// Neighbours across edges that run up and down, not across the axis.
Faces NeighboursBeside(const MOD_FACE& face, const FRUnitVector& axis, bool smoothOnly) {
  Faces beside;
  MODENT_LIST coedges;
  face.GetAllCoedges(coedges);
  for (const MOD_COEDGE coedge : coedges) {
    const double rise = normalise(coedge.end_pos() - coedge.start_pos()) % axis;
    if (std::abs(rise) > 0.5 && (!smoothOnly || IsSmooth(coedge.edge_mid_convexity())))
      beside.AddUnique(coedge.owner_face_partner());
  }
  return beside;
}

/// Roundings between two of the walls.
Faces CornersOf(const Faces& walls, const FRUnitVector& axis) {
  Faces met, corners;
  for (const FRFACE& wall : walls)
    for (const FRFACE& beside : NeighboursBeside(wall, axis, true))
      if (!walls.Contains(beside) && !met.AddUnique(beside)) corners.AddUnique(beside);
  return corners;
}

/// From face to face, each having two neighbours among the others.
WallRing RingByNeighbours(const Faces& faces, const FRUnitVector& axis) {
  WallRing ring;
  for (MOD_FACE at = faces[0]; !at.isNULL();) {
    ring.Append(at);
    Faces next = NeighboursBeside(at, axis, false);
    at = MOD_FACE();
    for (const FRFACE& face : next)
      if (at.isNULL() && faces.Contains(face) && !ring.Contains(face)) at = face;
  }
  const bool isBack = NeighboursBeside(ring[ring.Count() - 1], axis, false).Contains(ring[0]);
  return ring.Count() == faces.Count() && ring.Count() > 2 && isBack ? ring : WallRing();
}

/// The wall across an edge of the end face, or beyond a blend there.
MOD_FACE WallBeyond(const MOD_COEDGE& edgeOfEnd, const Faces& walls) {
  const MOD_FACE across = edgeOfEnd.owner_face_partner();
  if (walls.Contains(across)) return across;
  MODENT_LIST facing;
  FRCoedgeUtil::GetOppositeFacingCoedges(edgeOfEnd.partner(), &facing, 1);
  for (const MOD_COEDGE coedge : facing)
    if (walls.Contains(coedge.owner_face_partner())) return coedge.owner_face_partner();
  return {};
}

/// In the order in which the border of the end face passes the walls.
WallRing RingAlongEnd(const Faces& ends, const Faces& walls) {
  const FRRegion end(ends);
  for (const FRBoundary* border : end.GetOuterLoops()) {
    AFREntList<FRCOEDGE> coedges;
    border->GetBoundaryCoedges(coedges);
    std::vector<MOD_FACE> met;
    for (const MOD_COEDGE coedge : coedges) {
      const MOD_FACE wall = WallBeyond(coedge, walls);
      if (!wall.isNULL()) met.push_back(wall);
    }
    const WallRing ring = RingOf(met);
    if (ring.Count() > 1) return ring;
  }
  return {};
}

}  // namespace

std::vector<WallRing> FindWallRings(const TXPExtrudeFeature& feature) {
  Faces walls = feature.ShellFaces;
  std::vector<WallRing> rings = TakeRings(walls);
  if (walls.Count() == 0) return rings;

  walls.AddUniqueList(CornersOf(walls, feature.Axis));
  const std::vector<WallRing> rounded = TakeRings(walls);
  rings.insert(rings.end(), rounded.begin(), rounded.end());
  if (walls.Count() == 0) return rings;

  walls.AddUniqueList(feature.EndSupportFaces);
  WallRing open = RingByNeighbours(walls, feature.Axis);
  if (open.Count() == 0) open = RingAlongEnd(feature.EndFaces, walls);
  if (open.Count() == 0) return {};
  rings.push_back(open);
  return rings;
}

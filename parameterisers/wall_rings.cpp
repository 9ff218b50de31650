#include "parameterisers/wall_rings.h"

#include <cmath>

#include "fr/cfl.h"
#include "fr/topology.h"
#include "parameterisers/extrude_faces.h"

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

/// Walls, and faces of the part beside them. A feature that runs out of the part divides the face that it opens:
/// one piece stands for all.
class OpenWalls {
 public:
  OpenWalls(const Faces& walls, const TXPExtrudeFeature& feature) : m_faces(walls), m_axis(feature.Axis) {
    for (const FRFACE& beside : feature.EndSupportFaces) {
      if (!IsUpright(beside, m_axis) || HasPieceOf(m_faces, beside)) continue;
      m_faces.AddUnique(beside);
      m_beside.AddUnique(beside);
    }
  }

  const Faces& All() const { return m_faces; }
  /// From face to face, each having two neighbours among the others. One more may close the ring, beyond bevels.
  WallRing Ring() const;

 private:
  static bool HasPieceOf(const Faces& faces, const MOD_FACE& face) {
    return std::any_of(faces.begin(), faces.end(), [&](const MOD_FACE& other) { return other.geometry_is_same(face); });
  }
  bool LeadsTo(const MOD_FACE& from, const MOD_FACE& to) const {
    const Faces next = NeighboursBeside(from, m_axis, false);
    return next.Contains(to) || (m_beside.Contains(to) && HasPieceOf(next, to));
  }
  bool AreNeighbours(const MOD_FACE& a, const MOD_FACE& b) const { return LeadsTo(a, b) || LeadsTo(b, a); }
  MOD_FACE NextAfter(const MOD_FACE& face, const WallRing& passed) const;
  /// Where an open row begins.
  MOD_FACE Start() const;
  MOD_FACE FaceBetween(const MOD_FACE& last, const MOD_FACE& first) const;

  Faces m_faces, m_beside;
  FRUnitVector m_axis;
};

MOD_FACE OpenWalls::NextAfter(const MOD_FACE& face, const WallRing& passed) const {
  for (const MOD_FACE next : m_faces)
    if (!passed.Contains(next) && AreNeighbours(face, next)) return next;
  return {};
}

MOD_FACE OpenWalls::Start() const {
  for (const MOD_FACE face : m_faces) {
    const auto isNext = [&](const MOD_FACE& other) { return other != face && AreNeighbours(face, other); };
    if (std::count_if(m_faces.begin(), m_faces.end(), isNext) == 1) return face;
  }
  return m_faces[0];
}

MOD_FACE OpenWalls::FaceBetween(const MOD_FACE& last, const MOD_FACE& first) const {
  const Faces beforeFirst = NeighboursBeside(first, m_axis, false);
  for (const MOD_FACE face : NeighboursBeside(last, m_axis, false))
    if (!m_faces.Contains(face) && IsUpright(face, m_axis) && HasPieceOf(beforeFirst, face)) return face;
  return {};
}

WallRing OpenWalls::Ring() const {
  WallRing ring;
  for (MOD_FACE at = Start(); !at.isNULL(); at = NextAfter(at, ring)) ring.Append(at);
  if (ring.Count() != m_faces.Count() || ring.Count() < 2) return {};
  const MOD_FACE first(ring[0]), last(ring[ring.Count() - 1]);
  if (ring.Count() > 2 && AreNeighbours(last, first)) return ring;
  const MOD_FACE closing = FaceBetween(last, first);
  if (closing.isNULL()) return {};
  ring.Append(closing);
  return ring;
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

  const OpenWalls open(walls, feature);
  WallRing ring = open.Ring();
  if (ring.Count() == 0) ring = RingAlongEnd(feature.EndFaces, open.All());
  if (ring.Count() == 0) return {};
  rings.push_back(ring);
  return rings;
}

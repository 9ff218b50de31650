#include "parameterisers/wall_rings.h"

#include <cmath>

#include "fr/cfl.h"
#include "fr/topology.h"
#include "parameterisers/edge_blends.h"
#include "parameterisers/extrude_faces.h"
#include "topology/coedges.h"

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

/// Neighbours across edges that run up and down, not across the axis; past marked blends, too.
Faces NeighboursBeside(const MOD_FACE& face, const FRUnitVector& axis, bool smoothOnly) {
  Faces beside;
  for (const MOD_COEDGE& coedge : CoedgesOf(face)) {
    const double rise = normalise(coedge.end_pos() - coedge.start_pos()) % axis;
    if (std::abs(rise) <= 0.5 || (smoothOnly && !IsSmooth(coedge.edge_mid_convexity()))) continue;
    const FRFACE across = coedge.owner_face_partner();
    beside.AddUnique(across);
    const CflFeature* const blend = QueryCflFeatureFaceAttrib(across);
    if (!smoothOnly && IsEdgeBlend(blend)) beside.AddUniqueList(SupportsOf(*blend));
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

/// Walls, and faces of the part beside them, some of which close the ring. A feature that runs out of the part
/// divides the face that it opens: one piece stands for all.
class OpenWalls {
 public:
  OpenWalls(const Faces& walls, const TXPExtrudeFeature& feature);

  const Faces& All() const { return m_faces; }
  /// Past all walls, from neighbour to neighbour. One more face may close the ring, beyond bevels.
  WallRing Ring() const;

 private:
  static bool HasPieceOf(const Faces& faces, const MOD_FACE& face) {
    return std::any_of(faces.begin(), faces.end(), [&](const MOD_FACE& other) { return other.geometry_is_same(face); });
  }
  bool LeadsTo(int from, int to) const {
    return m_beside[from].Contains(m_faces[to]) || (to >= m_wallCount && HasPieceOf(m_beside[from], m_faces[to]));
  }
  bool AreNeighbours(int a, int b) const { return LeadsTo(a, b) || LeadsTo(b, a); }
  bool PassesAllWalls(const std::vector<int>& row) const {
    return std::count_if(row.begin(), row.end(), [&](int i) { return i < m_wallCount; }) == m_wallCount;
  }
  bool IsClosed(const std::vector<int>& row, bool oneIsMissing) const;
  bool Close(std::vector<int>& row, bool oneIsMissing, int& triesLeft) const;
  MOD_FACE FaceBetween(int last, int first) const;

  Faces m_faces;  // the walls in front
  int m_wallCount;
  std::vector<Faces> m_beside;  // of each face
  FRUnitVector m_axis;
};

OpenWalls::OpenWalls(const Faces& walls, const TXPExtrudeFeature& feature)
    : m_faces(walls), m_wallCount(walls.Count()), m_axis(feature.Axis) {
  for (const FRFACE& beside : feature.EndSupportFaces) {
    const bool isOpenSide = !LeadsInwards(beside, feature.EndFaces, feature);  // else it is another wall
    if (isOpenSide && IsUpright(beside, m_axis) && !HasPieceOf(m_faces, beside)) m_faces.AddUnique(beside);
  }
  for (const FRFACE& face : m_faces) m_beside.push_back(NeighboursBeside(face, m_axis, false));
}

bool OpenWalls::IsClosed(const std::vector<int>& row, bool oneIsMissing) const {
  if (!PassesAllWalls(row) || row.size() < 2) return false;
  if (oneIsMissing) return !FaceBetween(row.back(), row.front()).isNULL();
  return row.size() > 2 && AreNeighbours(row.back(), row.front());
}

/// Goes on with each neighbour in turn.
bool OpenWalls::Close(std::vector<int>& row, bool oneIsMissing, int& triesLeft) const {
  if (IsClosed(row, oneIsMissing)) return true;
  for (int next = 0; next < m_faces.Count() && triesLeft > 0; ++next) {
    if (std::find(row.begin(), row.end(), next) != row.end() || !AreNeighbours(row.back(), next)) continue;
    --triesLeft;
    row.push_back(next);
    if (Close(row, oneIsMissing, triesLeft)) return true;
    row.pop_back();
  }
  return false;
}

MOD_FACE OpenWalls::FaceBetween(int last, int first) const {
  for (const FRFACE& face : m_beside[last])
    if (!m_faces.Contains(face) && IsUpright(face, m_axis) && HasPieceOf(m_beside[first], face)) return face;
  return {};
}

WallRing OpenWalls::Ring() const {
  int triesLeft = 1000;
  for (const bool oneIsMissing : {false, true})
    for (int start = 0; start < (oneIsMissing ? m_faces.Count() : 1); ++start) {
      std::vector<int> row{start};
      if (!Close(row, oneIsMissing, triesLeft)) continue;
      WallRing ring;
      for (const int i : row) ring.Append(m_faces[i]);
      if (oneIsMissing) ring.Append(FaceBetween(row.back(), row.front()));
      return ring;
    }
  return {};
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

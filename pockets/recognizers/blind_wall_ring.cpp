#include "fr/topology.h"
#include "pockets/recognizers/blind_steps.h"

// Closes the ring of walls where two neighbours don't touch: a blend between them, or further
// walls along a blend of the floor, stand in the gap.

namespace {

bool HasCrowdedVertex(const MODENT_LIST& loop) {
  for (const MOD_COEDGE coedge : loop) {
    MODENT_LIST edges;
    if (coedge.GetStartVertex().all_edges(edges) > 3) return true;
  }
  return false;
}

/// Blends that join two walls and reach the floor only in a point. A floor without a vertex of more
/// than three edges has none.
void InsertWallFilletFaces(const McPocketUtil& util, McPocketFeatureData& record, const MODENT_LIST& loop) {
  if (!HasCrowdedVertex(loop)) return;
  AFREntList<FRFACE>&created = record.CreatedShellFaces, &shared = record.SharedShellFaces;
  AFREntList<FRFACE>& ring = record.OrderedShellFaces;
  AFREntList<FRFACE> adjacent;
  FRFaceUtil::GetAdjacentFaces(ring, adjacent);
  for (const FRFACE& face : adjacent) {
    if (ring.Contains(face)) continue;
    const CflFeature* blend = BlendOf(util, face);
    const CflFeatureData* where = blend ? blend->GetFeatureData() : nullptr;
    if (!where || where->IsCliff()) continue;
    if (where->GetSpringFaces1().Count() == 0 || where->GetSpringFaces2().Count() == 0) continue;

    const FRFACE wall1 = where->GetSpringFaces1()[0], wall2 = where->GetSpringFaces2()[0];
    const bool created1 = created.Contains(wall1), created2 = created.Contains(wall2);
    const bool shared1 = shared.Contains(wall1), shared2 = shared.Contains(wall2);
    if (created1 && created2) {
      created.AddUnique(face);
      InsertBetween(ring, face, wall1, wall2);
    } else if ((created1 && shared2) || (shared1 && created2)) {
      InsertBetween(ring, face, wall1, wall2);
    } else if (shared1 && shared2 && InsertBetween(ring, face, wall1, wall2)) {
      shared.AddUnique(face);
    }
  }
}

/// One place where a blend leads from the floor to a wall.
struct FloorBlend {
  MOD_FACE face, wall;
  const CflFeature* blend;
  bool crossed;
};

std::vector<FloorBlend> BlendsAlong(const McPocketUtil& util, const MODENT_LIST& coedges) {
  std::vector<FloorBlend> blends;
  for (const MOD_COEDGE coedge : coedges) {
    CflFeature* blend = nullptr;
    int cliff = 0;
    const MOD_COEDGE across = util.GetCoedgeAcrossFillets(coedge, blend, cliff);
    if (blend) blends.push_back({coedge.owner_face_partner(), across.owner_face(), blend, across != coedge.partner()});
  }
  return blends;
}

/// The walls that one blend of the floor runs along, known by each of them.
struct WallsAlongBlend {
  int place = 0;  // of the blend along the floor
  AFREntList<FRFACE> faces;
};
using BlendNeighbours = FRMap<FRFACE, WallsAlongBlend>;

BlendNeighbours NeighboursAlong(const std::vector<FloorBlend>& blends) {
  BlendNeighbours neighbours;
  int place = 0;
  for (const FloorBlend& at : blends) {
    ++place;
    if (neighbours.Find(at.wall)) continue;
    const CflFeatureData* where = at.blend->GetFeatureData();
    for (const AFREntList<FRFACE>* side : {&where->GetSpringFaces1(), &where->GetSpringFaces2()}) {
      if (side->Count() < 2 || !side->Contains(at.wall)) continue;
      neighbours[at.wall] = {place, *side};
      break;
    }
  }
  return neighbours;
}

/// The walls by which one may go from one wall to the next along a blend: each touches the one
/// before, or continues it.
AFREntList<FRFACE> BridgeBetween(const MOD_FACE& from, const MOD_FACE& to, const AFREntList<FRFACE>& along) {
  const auto joins = [](const MOD_FACE& a, const MOD_FACE& b) { return Touch(a, b) || a.geometry_is_same(b); };
  AFREntList<FRFACE> bridge;
  MOD_FACE at = from;
  for (const MOD_FACE face : along) {
    if (!joins(at, face)) continue;
    at = face;
    bridge.AddUnique(face);
    if (joins(to, face)) break;
  }
  return bridge;
}

void InsertFacesAlongBottomFillets(McPocketFeatureData& record, const std::vector<FloorBlend>& blends) {
  const BlendNeighbours neighbours = NeighboursAlong(blends);
  AFREntList<FRFACE>& ring = record.OrderedShellFaces;
  for (int i = 0; i < ring.Count(); ++i) {
    const bool closing = i + 1 == ring.Count();
    const FRFACE wall = ring[i], next = ring[closing ? 0 : i + 1];
    if (wall == next || Touch(wall, next)) continue;

    const WallsAlongBlend *ofWall = neighbours.Find(wall), *ofNext = neighbours.Find(next);
    if (!ofWall && !ofNext) continue;
    const bool fromWall = ofWall && (!ofNext || ofWall->place <= ofNext->place);
    const FRFACE owner = fromWall ? wall : next;
    AFREntList<FRFACE> along = (fromWall ? ofWall : ofNext)->faces;
    along.Remove(owner);

    int place = closing ? ring.Count() : i + 1;
    for (const FRFACE& face : BridgeBetween(wall, next, along)) {
      if (!ring.Contains(face)) ring.Insert(face, place++);
      if (record.CreatedShellFaces.Contains(owner)) {
        record.CreatedShellFaces.AddUnique(face);
      } else if (record.SharedShellFaces.Contains(owner)) {
        record.SharedShellFaces.AddUnique(face);
      }
    }
  }
}

}  // namespace

bool InsertBetween(AFREntList<FRFACE>& ring, const FRFACE& face, const FRFACE& wall1, const FRFACE& wall2) {
  int i = 0, j = 0;
  if (!ring.Find(wall1, &i) || !ring.Find(wall2, &j)) return false;
  const int last = ring.Count() - 1;
  const int low = std::min(i, j), high = std::max(i, j);
  if (low == 0 && high == last) {
    ring.Append(face);
  } else if (high - low == 1) {
    ring.Insert(face, high);
  } else {
    return false;
  }
  return true;
}

void CompleteOrderedShellFaces(const McPocketUtil& util, McPocketFeatureData& record, const MODENT_LIST& loop) {
  if (record.CliffFeatureFlag) return;
  InsertWallFilletFaces(util, record, loop);
  if (!record.BottomFilletFlag) return;

  const std::vector<FloorBlend> blends = BlendsAlong(util, loop);
  InsertFacesAlongBottomFillets(record, blends);
  if (record.Type == FRMcFeatureType::Island) return;

  BlendFaceOfWall faces;
  for (const FloorBlend& at : blends) {
    if (at.crossed) faces[at.wall] = at.face;
  }
  const AFREntList<FRFACE> ring = record.OrderedShellFaces;
  for (int i = 0; i < ring.Count(); ++i) {
    InsertCornerFaces(util, record, faces, ring[i], ring[(i + 1) % ring.Count()]);
  }
}

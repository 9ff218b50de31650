/*
 * Gathers blends in widening steps: from the partners of the floor loop to the blends at their
 * ends, then around the walls and the concave blends found so far, and at last from bevel to
 * bevel. Each step starts from what earlier ones found, so their order matters. A blend that is
 * reached in several ways is listed once.
 */
#include "fr/topology.h"
#include "pockets/pool/blends.h"

// Which fillets and chamfers belong to a candidate: those between its floor and walls, those that
// end at them, and those that run into its walls.

namespace {

using Fillets = AFRList<CflFeature*>;

bool IsConcave(const CflFeature& blend) {
  return blend.GetGeom()->GetAngleType() == CflAngleType::Concave;
}

/// Convex blends belong to the top of an island.
bool IsTopOfIsland(const CflFeature& blend, const McPocketFeatureData& record) {
  return record.Type == FRMcFeatureType::Island && blend.GetGeom()->GetAngleType() == CflAngleType::Convex;
}

Fillets FloorBlends(const McPocketUtil& util, const McPocketFeatureData& record, const MODENT_LIST& loop) {
  Fillets blends;
  for (const MOD_COEDGE coedge : loop) {
    CflFeature* const blend = BlendOf(util, coedge.owner_face_partner());
    if (blend && LeansOn(*blend, record.CreatedEndFaces) && !IsTopOfIsland(*blend, record)) blends.AddUnique(blend);
  }
  return blends;
}

// Goes one step only: the ends of the blends found here are not followed further.
Fillets BlendsAtEndsOf(const Fillets& blends, const McPocketUtil& util, const McPocketFeatureData& record) {
  Fillets crossing;
  for (const CflFeature* blend : blends) {
    for (const MOD_FACE face : blend->GetFeatureData()->GetCrossFaces()) {
      CflFeature* const other = BlendOf(util, face);
      if (other && !blends.Contains(other) && !IsTopOfIsland(*other, record)) crossing.AddUnique(other);
    }
  }
  return crossing;
}

/// The blends that a face runs into smoothly, and the chamfers beside it.
void AddBlendsBeside(const MOD_FACE& face, const McPocketUtil& util, Fillets& blends) {
  MODENT_LIST outer;
  FRFaceUtil::GetAllCoedges(face, &outer, nullptr);
  for (const MOD_COEDGE coedge : outer) {
    CflFeature* const blend = BlendOf(util, coedge.owner_face_partner());
    if (!blend) continue;
    // A chamfer usually meets its neighbour at a sharp edge, so the smoothness test alone would
    // miss it; a fillet counts only where the face runs into it smoothly.
    if (blend->GetType() == CflFeatureType::Chamfer || FREdgeUtil::IsSmooth(coedge.edge())) blends.AddUnique(blend);
  }
}

/// A rim may have several bevels, one behind the other.
void AddBevelsBehind(const McPocketUtil& util, Fillets& blends) {
  // The list grows while it is walked, and the count is read anew each round. If A leans on B and
  // B on C, starting with A alone adds B, then C; the loop ends because no blend is added twice.
  for (int i = 0; i < blends.Count(); ++i) {
    if (blends[i]->GetType() != CflFeatureType::Chamfer) continue;
    const CflFeatureData& where = *blends[i]->GetFeatureData();
    AFREntList<FRFACE> supports = where.GetSpringFaces1();
    for (const MOD_FACE face : supports.AddList(where.GetSpringFaces2())) {
      CflFeature* const next = BlendOf(util, face);
      if (next && next->GetType() == CflFeatureType::Chamfer) blends.AddUnique(next);
    }
  }
}

}  // namespace

void McPocketUtil::CollectPocketFillets(McPocketFeatureData* record, const MODENT_LIST& loop) const {
  if (!record || record->MillTurnFlatFlag) return;
  const Fillets floorBlends = FloorBlends(*this, *record, loop);
  const Fillets crossing = BlendsAtEndsOf(floorBlends, *this, *record);
  record->Fillets.AddUniqueList(floorBlends);
  record->Fillets.AddUniqueList(crossing);

  // A working copy: the blend faces appended below widen the search but don't become walls of the
  // record.
  Faces faces = record->CreatedShellFaces;
  for (const CflFeature* blend : floorBlends) {
    if (IsConcave(*blend)) faces.Append(blend->GetFeatureData()->GetFace());
  }
  for (const CflFeature* blend : crossing) {
    // Of the crossing blends only concave corners lead the search on; the others are listed, but
    // nothing is looked for beside them.
    const bool isCorner = blend->GetTopolType() == CflTopolType::Vertex;
    if (isCorner && IsConcave(*blend)) faces.Append(blend->GetFeatureData()->GetFace());
  }
  for (const MOD_FACE face : faces) AddBlendsBeside(face, *this, record->Fillets);
  AddBevelsBehind(*this, record->Fillets);
}

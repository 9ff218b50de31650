#include "fr/suppression/sheet_suppressor.h"
#include "fr/topology/region.h"

namespace {

bool EndsBetweenTwoEdges(const MOD_COEDGE& coedge) {
  return coedge.partner().previous() == coedge.next().partner();
}

}  // namespace

/// Lets the face across take in the coedge's own, and keeps the lists in step. Levels are
/// equal on both sides.
int FRSheetSuppressor::MergeAcross(const MOD_COEDGE& coedge) {
  const MOD_FACE gone = coedge.owner_face(), kept = coedge.owner_face_partner();
  if (gone == kept) {
    MOD_LOOP split;
    return MilEulerOperators::DeleteEdgeSplitLoop(coedge.edge(), split);
  }
  const bool isRing = coedge.next() == coedge || coedge.next() == coedge.previous();
  const int merged = isRing ? MilEulerOperators::DeleteRingEdgeMergeFaces(coedge.edge(), gone)
                            : MilEulerOperators::DeleteEdgeMergeFaces(coedge.edge(), gone);
  if (!merged) return 0;
  ForgetLevel(gone);
  m_mergedFaces.Remove(gone);
  if (!m_createdFaces.Remove(gone) && m_baseFaces.Remove(gone)) m_deletedFaces.Append(gone);
  m_mergedFaces.AddUnique(kept);
  return 1;
}

/// Two faces that both took in the feature are one now; what is left of the edge between them
/// leads nowhere.
void FRSheetSuppressor::RemoveSlits() {
  for (const MOD_EDGE edge : m_sideEdges) {
    MOD_LOOP split;
    if (edge.is_live() && edge.coedge().owner_face() == edge.coedge().owner_face_partner())
      MilEulerOperators::DeleteEdgeSplitLoop(edge, split);
  }
}

int FRSheetSuppressor::MergeCreatedFaces() {
  if (!m_model) return 0;
  const auto separatesEqual = [&](const MOD_COEDGE& coedge) {
    const MOD_FACE across = coedge.owner_face_partner();
    return !across.isNULL() && m_model->GetFaceLevel(coedge.owner_face()) == m_model->GetFaceLevel(across);
  };
  const FRRegion region(m_createdFaces);
  int merged = 0;
  for (const FRBoundary* boundary : region.GetOuterLoops()) {
    AFREntList<FRCOEDGE> border;
    boundary->GetBoundaryCoedges(border);
    for (const MOD_COEDGE coedge : border)
      if (coedge.is_live() && EndsBetweenTwoEdges(coedge) && coedge.next() != coedge.previous() &&
          separatesEqual(coedge))
        MilEulerOperators::DeleteVertexMergeEdges(coedge.GetEndVertex(), coedge.next().edge());
    for (const MOD_COEDGE coedge : border) {
      if (!coedge.is_live() || !separatesEqual(coedge)) continue;
      if (!MergeAcross(coedge)) return 0;
      merged = 1;
    }
  }
  RemoveSlits();
  return merged;
}

#include "fr/suppression/sheet_suppressor.h"

#include "fr/topology/region.h"
#include "suppression/reset_geometry.h"
#include "suppression/undo_mark.h"

int FRSheetSuppressionModel::GetFaceLevel(const MOD_FACE& face) const {
  const int* const level = m_levels.Find(face);
  return level ? *level : -1;
}
void FRSheetSuppressionModel::SetFaceLevel(const MOD_FACE& face, int level) {
  m_levels[face] = level;
}
void FRSheetSuppressionModel::RemoveFaceLevel(const MOD_FACE& face) {
  m_levels.Remove(face);
}

FRSheetSuppressionModel* FRSheetSuppressor::InitializeSheetSuppressionModel(
    const MOD_BODY& sheet, const AFRList<FRUtilSheetFeature*>& features) {
  FRSheetSuppressionModel::Levels levels;
  for (const FRUtilSheetFeature* feature : features) {
    if (!feature) continue;
    for (const FRFACE& face : feature->GetFeatureFaces()) levels[face] = feature->GetFeatureLevel();
  }
  m_model = std::make_unique<FRSheetSuppressionModel>(sheet, levels);
  return m_model.get();
}

namespace {

int AreSound(const AFREntList<FRFACE>& faces) {
  for (const FRFACE& face : faces) {
    int errors = 0;
    if (!MDLCheckTopology(face, errors) || errors > 0) return 0;
  }
  return 1;
}

}  // namespace

int FRSheetSuppressor::SuppressFeature(FRSheetSuppressionModel* model, FRUtilSheetFeature* feature,
                                       const FRSheetSuppressorControls* controls) {
  if (!feature || !model || model != m_model.get()) return 0;
  if (controls) m_controls = *controls;
  if (m_controls.GetSuppressionType() == FRSheetSuppressionType::None) return 0;
  for (auto* list : {&m_createdFaces, &m_baseFaces, &m_mergedFaces}) list->Clear();
  m_sideEdges.Clear();
  m_deletedFaces = feature->GetFeatureFaces();

  FRUndoMark undo(m_model->GetBody());
  const int done = Guarded([&]() -> int {
    const int lifted = DeleteFaces(*feature);
    feature->SetSuppressed(1);
    if (!lifted) return 0;
    if (m_controls.GetMergeCreatedFacesFlag() != 1) return 1;
    return MergeCreatedFaces() && SetGeometryAfterMerging() && AreSound(m_mergedFaces);
  });
  return done && undo.Keep();
}

// One face stands for the feature before it is lifted.
int FRSheetSuppressor::DeleteFaces(const FRUtilSheetFeature& feature) {
  const AFREntList<FRFACE>& faces = feature.GetFeatureFaces();
  if (faces.Count() == 1) {
    m_createdFaces = faces;
  } else {
    std::vector<MODENT_LIST> loops;
    const FRRegion region(faces);
    for (const FRBoundary* boundary : region.GetOuterLoops()) {
      AFREntList<FREDGE> edges;
      boundary->GetBoundaryEdges(edges);
      EdgeListToModentList(edges, loops.emplace_back());
    }
    MODENT_LIST replaced, covers;
    FaceListToModentList(faces, replaced);
    if (!MilEulerOperators::CoverBoundaryLoops(replaced, {}, 1, static_cast<int>(loops.size()), loops.data(), covers))
      return 0;
    for (const FRFACE& face : faces) m_model->RemoveFaceLevel(face);
    for (int i = 0; i < covers.num_ents(); ++i) m_createdFaces.Append(covers[i]);
  }
  for (const FRFACE& face : m_createdFaces) m_model->SetFaceLevel(face, feature.GetFeatureLevel());
  for (const FRFACE& face : m_createdFaces) {
    if (!CollectNeighbours(face)) return 0;
    RaiseLevel(face);
  }
  return 1;
}

/// Notes the faces around a cover and the edges between them. Where more than two of them
/// meet, lifting the cover has no one answer.
int FRSheetSuppressor::CollectNeighbours(const MOD_FACE& cover) {
  MODENT_LIST rim;
  cover.GetAllCoedges(rim);
  for (int i = 0; i < rim.num_ents(); ++i) {
    const MOD_COEDGE coedge(rim[i]), next = coedge.next();
    const MOD_FACE across = coedge.owner_face_partner();
    if (!across.isNULL()) m_baseFaces.AddUnique(across);
    const MOD_COEDGE side = coedge.partner().previous();
    if (side == next.partner() || side.isNULL()) continue;
    m_sideEdges.Append(side.edge());
    if (side.partner().previous().partner() != next) return 0;
  }
  return 1;
}

void FRSheetSuppressor::RaiseLevel(const MOD_FACE& face) {
  const int own = m_model->GetFaceLevel(face);
  const FRSheetSuppressionType type = m_controls.GetSuppressionType();
  if (type == FRSheetSuppressionType::GivenLevel) return m_model->SetFaceLevel(face, m_controls.GetSuppressionLevel());
  int raised = own;
  MODENT_LIST around;
  face.get_adjacent_faces(around);
  for (int i = 0; i < around.num_ents(); ++i) {
    const int level = m_model->GetFaceLevel(around[i]);
    if (level <= own) continue;
    const bool lowest = type == FRSheetSuppressionType::LowestAbove;
    if (raised == own || (lowest ? level < raised : level > raised)) raised = level;
  }
  m_model->SetFaceLevel(face, raised);
}

int FRSheetSuppressor::SetGeometryAfterMerging() {
  if (m_sideEdges.Count() == 0) return 1;
  MODENT_LIST edges, vertices;
  for (const MOD_FACE face : m_mergedFaces) AddBorder(face, edges, vertices);
  for (const MOD_EDGE edge : m_sideEdges) AddWithEnds(edge, edges, vertices);
  return ResetGeometry(edges, vertices);
}

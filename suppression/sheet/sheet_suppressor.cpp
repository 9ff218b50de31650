#include "fr/suppression/sheet_suppressor.h"

#include <algorithm>
#include <unordered_map>

#include "foundation/entity_lists.h"
#include "fr/topology/region.h"
#include "suppression/undo_mark.h"
#include "topology/coedges.h"
#include "topology/reset_geometry.h"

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
  m_model = std::make_shared<FRSheetSuppressionModel>(sheet, levels);
  return m_model.get();
}

namespace {

/// What a face that is to go lies on.
struct Ground {
  MOD_SURFACE surface;
  int sense;
};

/// Puts covers in the place of the faces. They continue those, so that the sheet stays whole when nothing
/// takes them in.
int CoverFeature(const AFREntList<FRFACE>& faces, AFREntList<FRFACE>& covers) {
  std::vector<MODENT_LIST> loops;
  std::unordered_map<const MDLCoEdge*, Ground> grounds;
  const FRRegion region(faces);
  for (const FRBoundary* boundary : region.GetOuterLoops()) {
    AFREntList<FREDGE> edges;
    boundary->GetBoundaryEdges(edges);
    loops.push_back(EntitiesOf(edges));
    AFREntList<FRCOEDGE> border;
    boundary->GetBoundaryCoedges(border);
    for (const MOD_COEDGE coedge : border) {
      const MOD_FACE face = coedge.owner_face();
      grounds[coedge.data()] = {face.geometry(), face.sense()};
    }
  }
  MODENT_LIST made;
  if (!MilEulerOperators::CoverBoundaryLoops(EntitiesOf(faces), {}, 1, static_cast<int>(loops.size()), loops.data(),
                                             made))
    return 0;
  for (const MOD_FACE cover : made) {
    const Ground& ground = grounds[cover.loop().start().data()];
    if (!MilSetGeometry::SetFaceGeometry(cover, ground.surface, ground.sense)) return 0;
    covers.Append(cover);
  }
  return 1;
}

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
  m_formerLevels.clear();
  m_deletedFaces = feature->GetFeatureFaces();
  const int done = Attempt(*feature);
  feature->SetSuppressed(1);
  if (!done) RestoreLevels();
  return done;
}

int FRSheetSuppressor::Attempt(const FRUtilSheetFeature& feature) {
  FRUndoMark undo(m_model->GetBody());
  const int done = Guarded([&]() -> int {
    if (!DeleteFaces(feature)) return 0;
    if (m_controls.GetMergeCreatedFacesFlag() != 1) return AreSound(m_createdFaces);
    return MergeCreatedFaces() && m_createdFaces.Count() == 0 && SetGeometryAfterMerging() && AreSound(m_mergedFaces);
  });
  return done && undo.Keep();
}

void FRSheetSuppressor::ForgetLevel(const MOD_FACE& face) {
  m_formerLevels.emplace_back(face, m_model->GetFaceLevel(face));
  m_model->RemoveFaceLevel(face);
}

/// Faces that a rollback brought back get the levels with which they went first.
void FRSheetSuppressor::RestoreLevels() {
  for (const FRFACE& face : m_createdFaces) m_model->RemoveFaceLevel(face);
  for (auto former = m_formerLevels.rbegin(); former != m_formerLevels.rend(); ++former)
    if (former->first.is_live()) m_model->SetFaceLevel(former->first, former->second);
}

// One face stands for the feature before it is lifted.
int FRSheetSuppressor::DeleteFaces(const FRUtilSheetFeature& feature) {
  const AFREntList<FRFACE>& faces = feature.GetFeatureFaces();
  if (faces.Count() == 1) {
    m_createdFaces = faces;
  } else if (!CoverFeature(faces, m_createdFaces)) {
    return 0;
  }
  for (const FRFACE& face : faces) ForgetLevel(face);
  for (const FRFACE& face : m_createdFaces) m_model->SetFaceLevel(face, feature.GetFeatureLevel());
  for (const FRFACE& face : m_createdFaces) {
    if (!CollectNeighbours(face)) return 0;
    RaiseLevel(face);
  }
  return 1;
}

/// Notes the faces around a cover and the edges between them. Where more than two of them
/// meet, lifting the cover has no one answer. The sheet may end beside the cover.
int FRSheetSuppressor::CollectNeighbours(const MOD_FACE& cover) {
  for (const MOD_COEDGE& coedge : CoedgesOf(cover)) {
    const MOD_COEDGE across = coedge.partner(), acrossNext = coedge.next().partner();
    if (!across.isNULL()) m_baseFaces.AddUnique(across.owner_face());
    const MOD_COEDGE side = across.isNULL() ? acrossNext.next() : across.previous();
    if (side.isNULL() || side == acrossNext) continue;
    m_sideEdges.Append(side.edge());
    const bool endsSheet = across.isNULL() || acrossNext.isNULL();
    if (side.partner() != (endsSheet ? MOD_COEDGE() : acrossNext.next())) return 0;
  }
  return 1;
}

void FRSheetSuppressor::RaiseLevel(const MOD_FACE& face) {
  const int own = m_model->GetFaceLevel(face);
  std::vector<int> above;
  for (const MOD_FACE neighbour : FacesAround(face))
    if (m_model->GetFaceLevel(neighbour) > own) above.push_back(m_model->GetFaceLevel(neighbour));
  int raised = own;
  switch (m_controls.GetSuppressionType()) {
    case FRSheetSuppressionType::None:
      break;
    case FRSheetSuppressionType::LowestAbove:
      if (!above.empty()) raised = *std::min_element(above.begin(), above.end());
      break;
    case FRSheetSuppressionType::HighestAbove:
      if (!above.empty()) raised = *std::max_element(above.begin(), above.end());
      break;
    case FRSheetSuppressionType::GivenLevel:
      raised = m_controls.GetSuppressionLevel();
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

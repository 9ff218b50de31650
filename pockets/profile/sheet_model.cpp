/*
 * Merges sheet features into their surroundings and keeps track of which feature owns which face.
 * A suppression first asks GetMergeTargets for the features that can take the faces in; its answer
 * stays in m_targets, which the later steps read and the next call overwrites. On paper, levels,
 * owners and face lists are then changed by hand, while on the sheet the suppressor does the work
 * and is only told the level. InitializeSheetSuppressionModel has to come first, with the levels
 * of the features already set.
 */
#include "pockets/profile/sheet_model.h"

#include "pockets/pool/pocket_util.h"
#include "pockets/pool/region_boundaries.h"

FRSheetSuppressionModel* McPocketSheetModel::InitializeSheetSuppressionModel(const MOD_BODY& sheet,
                                                                             const SheetFeatures& features) {
  FRSheetSuppressionModel::Levels levels;
  for (FRUtilSheetFeature* feature : features) {
    if (!feature) continue;
    // Filed under its present level. SuppressFeature removes it by its level too, so that must not
    // change in between.
    m_standing[feature->GetFeatureLevel()].insert(feature);
    for (const FRFACE& face : feature->GetFeatureFaces()) {
      levels[face] = feature->GetFeatureLevel();
      m_owners[face] = feature;
    }
  }
  if (m_simulated) {
    m_paperModel = std::make_unique<FRSheetSuppressionModel>(sheet, levels);
    m_model = m_paperModel.get();
  } else {
    m_model = m_suppressor.InitializeSheetSuppressionModel(sheet, features);
  }
  return m_model;
}

FRUtilSheetFeature* McPocketSheetModel::OwnerOf(const FRFACE& face) const {
  FRUtilSheetFeature* const* const owner = m_owners.Find(face);
  return owner ? *owner : nullptr;
}

/// The faces of other features across the feature's outer boundary.
AFREntList<FRFACE> McPocketSheetModel::NeighbourFaces(const FRUtilSheetFeature& feature) const {
  AFREntList<FRCOEDGE> boundary;
  CheckFaceRegions(feature.GetFeatureFaces(), boundary);
  Faces neighbours;
  for (const FRCOEDGE& coedge : boundary) {
    const FRFACE across = MOD_COEDGE(coedge).owner_face_partner();
    // There is no face across at the rim of the sheet, and one that nobody owns can't take
    // anything in.
    if (!across.isNULL() && OwnerOf(across)) neighbours.AddUnique(across);
  }
  return neighbours;
}

/// Adds what hangs together with a face at its level, depth first.
void McPocketSheetModel::CollectConnectedFacesAtLevel(const FRFACE& seed, Faces& region) const {
  const int level = m_model->GetFaceLevel(seed);
  struct Visit {
    MODENT_LIST neighbours;
    int next = 0;
  };
  // An explicit stack, because the walk can get as deep as the region has faces.
  std::vector<Visit> path;
  const auto enter = [&path](const MOD_FACE& face) {
    path.emplace_back();
    face.get_adjacent_faces(path.back().neighbours);
  };
  enter(seed);
  while (!path.empty()) {
    Visit& visit = path.back();
    if (visit.next == visit.neighbours.num_ents()) {
      path.pop_back();
      continue;
    }
    // The position moves on before the next face is entered: entering may reallocate the path, and
    // then this reference is dead.
    const FRFACE face = MOD_FACE(visit.neighbours[visit.next++]);
    // The region also serves as the list of visited faces, which is what ends the walk.
    if (m_model->GetFaceLevel(face) == level && region.AddUnique(face)) enter(face);
  }
}

int McPocketSheetModel::CountStanding(int level) const {
  const auto features = m_standing.find(level);
  return features == m_standing.end() ? 0 : static_cast<int>(features->second.size());
}

void McPocketSheetModel::CollectFeaturesOfFaces(const Faces& faces, SheetFeatures& features) const {
  for (const FRFACE& face : faces) {
    FRUtilSheetFeature* const owner = OwnerOf(face);
    if (owner && !owner->IsSuppressed()) features.AddUnique(owner);
  }
}

const McPocketSheetModel::SheetFeatures& McPocketSheetModel::GetMergeTargets(const FRUtilSheetFeature* feature) {
  m_targets.Clear();
  if (!feature || !m_model) return m_targets;

  const int own = feature->GetFeatureLevel();
  const Faces neighbours = NeighbourFaces(*feature);
  int target = own;
  for (const FRFACE& face : neighbours) {
    const int level = m_model->GetFaceLevel(face);
    // The lowest level above its own wins: at level 1 beside 3, 2 and 0, the target goes from 1 to
    // 3 to 2, and 0 is ignored. With nothing higher it stays at 1.
    if (level > own) target = target == own ? level : std::min(target, level);
  }

  Faces region;
  for (const FRFACE& face : neighbours) {
    if (m_model->GetFaceLevel(face) == target) region.Append(face);
  }
  CollectFeaturesOfFaces(region, m_targets);
  // A shortcut past the walk when every standing feature of that level is already found. The
  // counts are kept up to date on paper only.
  if (m_simulated && m_targets.Count() == CountStanding(target)) return m_targets;  // there are no others to find

  // A copy, since the region grows during the walks.
  const Faces seeds = region;
  for (const FRFACE& seed : seeds) CollectConnectedFacesAtLevel(seed, region);
  // Adds to the list, so the first target is still one that touches the feature directly.
  CollectFeaturesOfFaces(region, m_targets);
  return m_targets;
}

/// Two faces of a feature that both take in another one become one.
void McPocketSheetModel::DropJoinedFaces() {
  for (const FRFACE& gone : m_suppressor.GetDeletedFaces()) {
    FRUtilSheetFeature* const owner = OwnerOf(gone);
    if (!owner || owner->IsSuppressed() || owner->GetFeatureFaces().Count() < 2) continue;
    Faces left = owner->GetFeatureFaces();
    left.Remove(gone);
    owner->SetFeatureFaces(left);
  }
}

/// The suppressor by itself would also look at what stands inside the feature.
int McPocketSheetModel::SuppressOnSheet(FRSheetSuppressionModel* model, FRUtilSheetFeature* feature,
                                        const FRSheetSuppressorControls* controls) {
  // Works on a copy, so the caller's controls stay as they are. Without targets they are passed on
  // unchanged.
  FRSheetSuppressorControls outwards = controls ? *controls : FRSheetSuppressorControls();
  if (GetMergeTargets(feature).Count() != 0) {
    outwards.SetSuppressionType(FRSheetSuppressionType::GivenLevel);
    outwards.SetSuppressionLevel(m_targets[0]->GetFeatureLevel());
    controls = &outwards;
  }
  if (!m_suppressor.SuppressFeature(model, feature, controls)) return 0;
  DropJoinedFaces();
  return 1;
}

int McPocketSheetModel::SuppressFeature(FRSheetSuppressionModel* model, FRUtilSheetFeature* feature,
                                        const FRSheetSuppressorControls* controls) {
  if (!feature) return 0;
  if (!m_simulated) return SuppressOnSheet(model, feature, controls);

  m_deleted.Clear();
  m_merged.Clear();
  // Nothing has been changed yet but the result lists, which are now empty.
  if (GetMergeTargets(feature).Count() == 0) return 0;
  ReassignSuppressedFaces(*feature);
  MergeTargetFaces(*feature);
  RecordDeletedFeatures(feature);
  for (const FRUtilSheetFeature* gone : m_deleted) m_standing[gone->GetFeatureLevel()].erase(gone);
  feature->SetSuppressed(1);
  return 1;
}

// Changes the owners only; levels and the features' own face lists stay as they are.
void McPocketSheetModel::PassFaces(const Faces& faces, FRUtilSheetFeature* owner) {
  for (const FRFACE& face : faces) m_owners[face] = owner;
}

void McPocketSheetModel::ReassignSuppressedFaces(const FRUtilSheetFeature& feature) {
  for (const FRFACE& face : feature.GetFeatureFaces()) {
    // The faces must get the level of their new surroundings, or later walks would stop at them.
    m_model->SetFaceLevel(face, m_targets[0]->GetFeatureLevel());
    m_owners[face] = m_targets[0];
  }
}

/// The first target covers the whole merged region from now on. It may have taken in thousands already.
void McPocketSheetModel::MergeTargetFaces(const FRUtilSheetFeature& feature) {
  FRUtilSheetFeature* const first = m_targets[0];
  if (first != &feature) first->PutFeatureFacesFirst(feature.GetFeatureFaces());
  // The other targets keep their face lists, which RecordDeletedFeatures still needs to pass on
  // the owners.
  for (const FRUtilSheetFeature* target : m_targets) {
    if (target == first) continue;
    for (const FRFACE& face : target->GetFeatureFaces()) first->AddFeatureFace(face);
  }
  m_merged.Append(first);
}

void McPocketSheetModel::RecordDeletedFeatures(FRUtilSheetFeature* feature) {
  m_deleted.Append(feature);
  for (FRUtilSheetFeature* target : m_targets) {
    if (target == m_targets[0]) continue;
    // In a merge at its own level the walk can come back to the suppressed feature, which is
    // listed already.
    m_deleted.AddUnique(target);
    for (const FRFACE& face : target->GetFeatureFaces()) m_owners[face] = m_targets[0];
  }
}

// On the sheet the list is worked out anew at each call from the present owners, so passing faces
// on beforehand changes the answer. On paper it was fixed by the suppression.
McPocketSheetModel::SheetFeatures& McPocketSheetModel::GetMergedFeatures() {
  if (!m_simulated) {
    m_merged.Clear();
    CollectFeaturesOfFaces(m_suppressor.GetMergedFaces(), m_merged);
  }
  return m_merged;
}

McPocketSheetModel::SheetFeatures& McPocketSheetModel::GetDeletedFeatures() {
  if (!m_simulated) {
    m_deleted.Clear();
    CollectFeaturesOfFaces(m_suppressor.GetDeletedFaces(), m_deleted);
  }
  return m_deleted;
}

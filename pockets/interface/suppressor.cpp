#include "pockets/interface/suppressor.h"

#include "fr/topology.h"
#include "modeler/bodies/volume_gain.h"
#include "pockets/model/attributes.h"
#include "pockets/model/clustering.h"
#include "pockets/pool/fillet_tags.h"
#include "pockets/pool/pocket_volume.h"
#include "pockets/recognizers/blind_recognizer.h"
#include "suppression/undo_mark.h"

namespace {

using Clusters = AFRList<FRMcPocketCluster*>;

FRMcPocketFeature::Features FeaturesOf(const Clusters& clusters) {
  FRMcPocketFeature::Features features;
  for (FRMcPocketCluster* cluster : clusters) {
    if (!cluster) continue;
    for (FRMcPocketFeature* feature : cluster->GetFeatures()) {
      if (feature) features.Append(feature);
    }
  }
  return features;
}

void RemoveFromClusters(FRMcPocketFeature* feature, Clusters& clusters) {
  for (FRMcPocketCluster* cluster : clusters) {
    if (!cluster || !cluster->GetFeatures().Contains(feature)) continue;
    cluster->RemoveFeature(feature);
    if (cluster->GetFeatures().Count() > 0) return;
    clusters.Remove(cluster);
    delete cluster;
    return;
  }
}

}  // namespace

/// Children stand before their parents, so that a pocket is plain when its turn comes.
void McPocketSuppressor::SuppressPocketFeatures(Clusters& clusters) {
  Features pockets, others, lost;
  for (FRMcPocketFeature* feature : FeaturesOf(clusters)) {
    UntagPocketFeature(feature);
    Register(feature);
    (feature->GetType() == FRMcFeatureType::Floor ? pockets : others).Append(feature);
  }
  for (FRMcPocketFeature* pocket : pockets) {
    if (!Process(pocket)) lost.Append(pocket);
  }
  for (FRMcPocketFeature* feature : others) {
    if (IsGone(*feature)) lost.Append(feature);
  }
  for (FRMcPocketFeature* feature : lost) RemoveFromClusters(feature, clusters);
}

void McPocketSuppressor::Register(FRMcPocketFeature* feature) {
  m_parents[feature] = feature->GetParentFeatures();
  for (const FRFACE& wall : feature->GetCreatedShellFaces()) m_owners[wall] = feature;
  if (feature->GetType() == FRMcFeatureType::Island)
    for (const FRFACE& top : feature->GetCreatedEndFaces()) m_owners[top] = feature;
  if (feature->GetType() != FRMcFeatureType::Floor) return;
  Faces faces, base, virtualFaces;
  feature->GetFeatureFaces(faces);
  feature->GetBaseFaces(base);
  feature->GetVirtualFaces(virtualFaces);
  faces.AddUniqueList(base).AddUniqueList(virtualFaces);
  for (const FRFACE& face : faces) m_featuresOfFace[face].AddUnique(feature);
}

/// Whether the face belongs to a feature that stands outside the pocket.
bool McPocketSuppressor::BelongsToAnother(const FRFACE& face, FRMcPocketFeature* pocket) const {
  FRMcPocketFeature* const* const owner = m_owners.Find(face);
  if (!owner) return false;
  Features around;
  around.Append(*owner);
  for (FRMcPocketFeature* feature : around) {
    around.AddUniqueList(*m_parents.Find(feature));
    if (feature->GetType() == FRMcFeatureType::Through) around.AddUniqueList(OwnersOfEnds(*feature));
  }
  return !around.Contains(pocket);
}

/// A pocket that was cut into this one, and couldn't be filled, keeps it open.
bool McPocketSuppressor::BordersOnChild(const Faces& volume, FRMcPocketFeature* pocket) const {
  const Faces neighbours = FRRegion(volume).GetNeighbourFaces();
  return std::any_of(neighbours.begin(), neighbours.end(), [&](const FRFACE& face) {
    FRMcPocketFeature* const* const owner = m_owners.Find(face);
    return owner && *owner != pocket && !BelongsToAnother(face, pocket);
  });
}

/// A window in the wall of a pocket is machined from the side, and so in another cluster. One through an island
/// ends on its top.
McPocketSuppressor::Features McPocketSuppressor::OwnersOfEnds(const FRMcPocketFeature& window) const {
  Faces ends;
  window.GetSharedEndFaces(ends);
  Features owners;
  for (const FRFACE& end : ends)
    if (FRMcPocketFeature* const* owner = m_owners.Find(end)) owners.AddUnique(*owner);
  return owners;
}

/// 0 when the pocket is still there but nothing is known of it any more.
int McPocketSuppressor::Process(FRMcPocketFeature* feature) {
  if (m_changed.Contains(feature)) return RecognizeAgain(feature);
  return afr_notify_application(FRMsg::FRMCPOCKET_PRE_FEAT_SUPPRESS, feature) && Suppress(feature);
}

int McPocketSuppressor::Suppress(FRMcPocketFeature* feature) {
  if (feature->GetCreatedShellFaces().Count() == 0) return 0;
  const auto isForeign = [&](const FRFACE& face) {
    return feature->GetSharedEndFaces2().Contains(face) || BelongsToAnother(face, feature);
  };
  const Faces volume = FacesOfPocketVolume(*feature), passages = PassagesFrom(volume, isForeign);
  Faces all = volume;
  all.AddList(passages);
  const Features neighbours = NeighboursOf(all);
  const bool canClose = !BordersOnChild(all, feature);
  LeaveRelatives(feature);
  feature->Reset();
  if (!canClose) return 0;

  // Holes from the floor go as well, or at least run on through the filled pocket. Other pockets can't.
  const auto isOfPocket = [&](const FRFACE& face) { return m_featuresOfFace.Find(face) != nullptr; };
  const bool canRunOn = passages.Count() > 0 && std::none_of(passages.begin(), passages.end(), isOfPocket);
  MOD_BODY solid;
  if (!Fill(all, solid) && !(canRunOn && Fill(volume, solid))) return 0;
  ClearFilletFaceTags();  // they tell of the body as it was
  m_changed.AddUniqueList(neighbours);
  afr_notify_application(FRMsg::FRMCPOCKET_POST_FEAT_SUPPRESS, &solid);
  solid.delete_body();
  return 1;
}

/// A gap may also close from below, by taking away what stands between the parts of a floor. That is
/// taken back.
int McPocketSuppressor::Fill(const Faces& faces, MOD_BODY& solid) const {
  FRVolumeFeature pocket(faces, Faces(), FRVolumeType::depression);
  const FRDeleteFacesControls controls;
  const bool hasHoles = FRRegion(faces).GetOuterLoops().Count() > 1;
  {
    FRUndoMark attempt(m_body);
    const int isFilled = FRSuppressor().DeleteFacesAndCreateSolid(m_body, &pocket, controls, solid) &&
                         (!hasHoles || m_body.check()) &&  // borders far from each other may have run together
                         VolumeGained(m_body) > 0;
    if (isFilled && !solid.isNULL()) return attempt.Keep();
    solid.delete_body();
    if (!isFilled) return 0;
  }
  // Neither do holes that run on through the filled pocket: the solid is made beforehand then.
  return FRSuppressor().CreateSolidFromFaces(m_body, &pocket, solid, 0) &&
         FRSuppressor().DeleteFaces(m_body, &pocket, controls);
}

McPocketSuppressor::Features McPocketSuppressor::NeighboursOf(const Faces& faces) const {
  Features neighbours;
  for (const FRFACE& face : FRRegion(faces).GetNeighbourFaces()) {
    if (const Features* features = m_featuresOfFace.Find(face)) neighbours.AddUniqueList(*features);
  }
  return neighbours;
}

/// The pocket is what its floor shows now. It keeps its place among the others.
int McPocketSuppressor::RecognizeAgain(FRMcPocketFeature* feature) const {
  const Faces walls = Surviving(feature->GetCreatedShellFaces());
  if (walls.Count() == 0) return 0;
  const Faces ends = Surviving(feature->GetCreatedEndFaces());
  const Features parents = feature->GetParentFeatures(), children = feature->GetChildFeatures();
  feature->Reset();
  for (FRMcPocketFeature* parent : parents) feature->AddParentFeature(parent);
  for (FRMcPocketFeature* child : children) feature->AddChildFeature(child);
  feature->SetCreatedShellFaces(walls);
  feature->SetCreatedEndFaces(ends);

  return McPocketBlindRecognizer(FRMcPocketRecognitionOptions()).RecognizeFromEndFace(feature);
}

McPocketSuppressor::Faces McPocketSuppressor::Surviving(const Faces& faces) const {
  Faces surviving;
  for (const MOD_FACE face : faces) {
    if (face.is_live() && face.body() == m_body) surviving.Append(face);
  }
  return surviving;
}

/// Islands go with the pocket in which they stand.
int McPocketSuppressor::IsGone(const FRMcPocketFeature& feature) const {
  const Faces& walls = feature.GetCreatedShellFaces();
  return walls.Count() > 0 && Surviving(walls).Count() == 0;
}

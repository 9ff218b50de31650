/*
 * Cuts floor pockets out of a body one after another and keeps the clusters in step with what is
 * left. A first pass untags the features and records which faces belong to which floor pocket.
 * Each pocket is then either cut out, which marks the pockets on adjoining faces as changed, or,
 * if an earlier cut changed it, recognised anew from its surviving faces. Pockets for which this
 * fails leave their clusters after the loop.
 */
#include "pockets/model/suppressor.h"

#include "fr/topology.h"
#include "pockets/model/attributes.h"
#include "pockets/model/fillet_tags.h"
#include "pockets/recognizers/blind_recognizer.h"

namespace {

void RemoveFromClusters(FRMcPocketFeature* feature, AFRList<FRMcPocketCluster*>& clusters) {
  for (FRMcPocketCluster* cluster : clusters) {
    if (!cluster || !cluster->GetFeatures().Contains(feature)) continue;
    cluster->RemoveFeature(feature);
    if (cluster->GetFeatures().Count() > 0) return;
    // The loop runs over this very list, so it has to end once an entry is taken out.
    clusters.Remove(cluster);
    delete cluster;
    return;
  }
}

}  // namespace

/// Children stand before their parents, so that each pocket is whole again when its turn comes.
void McPocketSuppressor::SuppressPocketFeatures(AFRList<FRMcPocketCluster*>& clusters) {
  Features pockets, lost;
  for (FRMcPocketCluster* cluster : clusters) {
    if (!cluster) continue;
    for (FRMcPocketFeature* feature : cluster->GetFeatures()) {
      if (!feature) continue;
      UntagPocketFeature(feature);
      if (feature->GetType() != FRMcFeatureType::Floor) continue;
      pockets.Append(feature);
      Register(feature);
    }
  }
  // All pockets must be registered by now, since each cut looks up those still waiting for their
  // turn.
  for (FRMcPocketFeature* pocket : pockets) {
    if (!Process(*pocket)) lost.Append(pocket);
  }
  for (FRMcPocketFeature* pocket : lost) RemoveFromClusters(pocket, clusters);
}

void McPocketSuppressor::Register(FRMcPocketFeature* feature) {
  Faces faces, base, virtualFaces;
  feature->GetFeatureFaces(faces);
  feature->GetBaseFaces(base);
  feature->GetVirtualFaces(virtualFaces);
  faces.AddUniqueList(base).AddUniqueList(virtualFaces);
  for (const FRFACE& face : faces) m_featuresOfFace[face].AddUnique(feature);
}

/// 0 when the pocket is still there but nothing is known of it any more.
int McPocketSuppressor::Process(FRMcPocketFeature& feature) {
  // If A is cut out and a registered face of B borders on it, B is recognised again here and stays
  // in the body.
  if (m_changed.Contains(&feature)) return RecognizeAgain(feature);
  return afr_notify_application(FRMsg::FRMCPOCKET_PRE_FEAT_SUPPRESS, &feature) && Suppress(feature);
}

int McPocketSuppressor::Suppress(FRMcPocketFeature& feature) {
  if (feature.GetCreatedShellFaces().Count() == 0) return 0;
  // Faces and neighbours are collected before the feature is reset and the faces are deleted.
  Faces faces = feature.GetCreatedEndFaces();
  faces.AddUniqueList(feature.GetCreatedShellFaces());
  FindNeighbours(faces);
  feature.Reset();

  FRVolumeFeature volume(faces, Faces(), FRVolumeType::depression);
  MOD_BODY solid;
  if (!FRSuppressor().DeleteFacesAndCreateSolid(m_body, &volume, FRDeleteFacesControls(), solid)) return 0;
  // The solid lives only for this call; the application has to take what it needs from it now.
  afr_notify_application(FRMsg::FRMCPOCKET_POST_FEAT_SUPPRESS, &solid);
  solid.delete_body();
  return 1;
}

void McPocketSuppressor::FindNeighbours(const Faces& removed) {
  for (const FRFACE& face : FRRegion(removed).GetNeighbourFaces()) {
    if (const Features* features = m_featuresOfFace.Find(face)) m_changed.AddUniqueList(*features);
  }
}

/// The pocket is what its floor shows now.
int McPocketSuppressor::RecognizeAgain(FRMcPocketFeature& feature) const {
  const Faces walls = Surviving(feature.GetCreatedShellFaces());
  if (walls.Count() == 0) return 0;
  const Faces ends = Surviving(feature.GetCreatedEndFaces());
  feature.Reset();
  feature.SetCreatedShellFaces(walls);
  feature.SetCreatedEndFaces(ends);
  ClearFilletFaceTags();  // they tell of the body as it was
  const int found = McPocketBlindRecognizer(FRMcPocketRecognitionOptions()).RecognizeFromEndFace(&feature);
  // Marks left by this run would be out of date after the next cut.
  ClearFilletFaceTags();
  return found;
}

McPocketSuppressor::Faces McPocketSuppressor::Surviving(const Faces& faces) const {
  Faces surviving;
  for (const MOD_FACE face : faces) {
    if (face.is_live() && face.body() == m_body) surviving.Append(face);
  }
  return surviving;
}

/*
 * Turns the faces of a body, or a picked set of them, into clusters of features. The entry points
 * empty the caller's list and set up fillet tags and neighbourhood before any recognizer runs. Two
 * of them share RecognizePockets, which also builds outlines and tags faces; the third stops once
 * the clusters are made. In between, FoundFeatures owns the features.
 */
#include "foundation/entity_lists.h"
#include "foundation/guarded_call.h"

#include "fr/pockets.h"
#include "fr/topology.h"
#include "pockets/interface/partners_across_air.h"
#include "pockets/model/attributes.h"
#include "pockets/model/clustering.h"
#include "pockets/pool/body_sense.h"
#include "pockets/pool/fillet_marking.h"
#include "pockets/pool/fillet_tags.h"
#include "pockets/profile/profile_builder.h"
#include "pockets/recognizers/blind_recognizer.h"
#include "pockets/recognizers/corner_through_recognizer.h"
#include "pockets/recognizers/through_recognizer.h"

// The road of a request: fillets and chamfers are marked, the recognizers turn faces into features
// one after another, the features are put into clusters, and each gets its outline.

namespace {

using Options = FRMcPocketRecognitionOptions;
using Faces = AFREntList<FRFACE>;
using Clusters = AFRList<FRMcPocketCluster*>;

/// Features between their recognizer and their cluster: an exception there takes them along.
class FoundFeatures {
 public:
  FoundFeatures() = default;
  ~FoundFeatures() {
    for (FRMcPocketFeature* feature : m_features) delete feature;
  }
  FoundFeatures(const FoundFeatures&) = delete;
  FoundFeatures& operator=(const FoundFeatures&) = delete;

  // Takes the recognizer as a temporary. All of them append to the same list, so a later one is
  // handed the finds of those before it.
  void Add(McPocketRecognizer&& recognizer, const FRBODY& body, const Faces& faces) {
    recognizer.RecognizeOnFaces(body, faces, m_features);
  }
  // The exchange empties m_features before CreateClusters runs, so the destructor has nothing left
  // to delete and can't free a feature that a cluster holds.
  void PutInto(Clusters& clusters) { CreateClusters(std::exchange(m_features, {}), clusters); }

 private:
  FRMcPocketCluster::Features m_features;
};

// Marks the faces that CollectLocalFaces picks out of the whole body for the picked ones, not just
// the picked faces themselves.
void MarkFilletsAround(const MOD_BODY& body, const Faces& picked, const Options& options) {
  MODENT_LIST all;
  body.all_faces(all);
  Faces near;
  McPocketUtil().CollectLocalFaces(all, picked, near);
  MarkFilletsOnFaces(near, options);
}

/// They were needed for the outlines only.
void DropBareFloors(const Clusters& clusters) {
  for (FRMcPocketCluster* cluster : clusters) {
    // Loops over a copy, since RemoveFeature changes the cluster's own list. A bare floor that
    // stands alone stays.
    const FRMcPocketCluster::Features features = cluster->GetFeatures();
    for (FRMcPocketFeature* feature : features)
      if (IsBareFloor(*feature) && !StandsAlone(*feature)) cluster->RemoveFeature(feature);
  }
}

/// Outlines move walls and floors from pocket to pocket: the faces learn whom they belong to now.
void MarkFaces(const Clusters& clusters) {
  for (FRMcPocketCluster* cluster : clusters) {
    for (FRMcPocketFeature* feature : cluster->GetFeatures()) {
      TagFeatureFaces(feature);
      if (feature->GetType() == FRMcFeatureType::Floor) TagSupportFaces(feature);
    }
  }
}

void RecognizePockets(const FRBODY& body, const Faces& faces, const Options& options, Clusters& clusters) {
  // Both objects live to the end of the function, so they span recognition, outlines and tagging
  // alike.
  const FRUtilAttribRun memory(body);
  const McPocketBodySense sense(options.GetBodySenseFlag());
  FoundFeatures found;
  if (options.GetRecognizeThroughFeaturesFlag()) found.Add(McPocketThroughRecognizer(options), body, faces);
  if (options.GetRecognizeBlindFeaturesFlag()) found.Add(McPocketBlindRecognizer(options), body, faces);
  if (options.GetCornerThroughRecognitionFlag()) found.Add(McPocketCornerThroughRecognizer(options), body, faces);
  found.PutInto(clusters);
  McPocketProfileBuilder(options).BuildProfiles(body, clusters);
  // Has its place between the two: BuildProfiles still needs the bare floors, and MarkFaces must
  // not tag faces for a floor that has left its cluster.
  DropBareFloors(clusters);
  MarkFaces(clusters);
}

}  // namespace

FROutcome FRMcPocketRecognizeFeatures(FRBODY body, Clusters& clusters, const Options& options) {
  return FRGuardedCall(FRMsg::MCPOCKET_ERROR_exception, [&, mine = options] {
    clusters.Clear();
    // Stands before the marking of fillets, so that the same faces count as neighbours there and
    // in the recognizers. Its destructor puts the former setting back.
    const McPocketPartnersAcrossAir partners(mine);
    KeepFilletFaceTags(body, mine);
    if (mine.GetAllowFilletsFlag()) MarkFilletsOfBody(body, mine);
    RecognizePockets(body, FacesOf(body), mine, clusters);
  });
}

// Only the picked faces reach the recognizers, but the outlines are built with the whole body at
// hand.
FROutcome FRMcPocketRecognizeLocalFeatures(FRBODY body, Faces& faces, Clusters& clusters, const Options& options) {
  return FRGuardedCall(FRMsg::MCPOCKET_ERROR_exception, [&, mine = options] {
    clusters.Clear();
    const McPocketPartnersAcrossAir partners(mine);
    KeepFilletFaceTags(body, mine);
    if (mine.GetAllowFilletsFlag()) MarkFilletsAround(body, faces, mine);
    RecognizePockets(body, faces, mine, clusters);
  });
}

FROutcome FRMcPocketRecognizeExtrudes(const FRBODY& body, Clusters& clusters, const Options& options) {
  return FRGuardedCall(FRMsg::MCPOCKET_ERROR_exception, [&] {
    clusters.Clear();
    // Comes after Clear, so with either option set the caller gets an empty list, not the former
    // clusters.
    if (options.GetAllowFilletsFlag() || options.GetRecognizeThroughFeaturesFlag()) return;
    const Options mine = options;
    KeepFilletFaceTags(body, mine);
    const McPocketPartnersAcrossAir partners(mine);
    FoundFeatures found;
    if (mine.GetRecognizeBlindFeaturesFlag()) found.Add(McPocketBlindRecognizer(mine), body, FacesOf(body));
    // No outlines, dropped floors or feature tags follow here: the clusters leave as
    // CreateClusters made them.
    found.PutInto(clusters);
  });
}

/*
 * Recognises the pockets of a part on construction and keeps the session, body, clusters and
 * outcome together while a test looks at them.
 */
#pragma once

#include "tests/pockets/parts.h"

/// The pockets of a part, recognised in a session that ends after them.
struct RecognisedPockets {
  explicit RecognisedPockets(const MOD_BODY& part, const FRMcPocketRecognitionOptions& options = {}) : body(part) {
    outcome = FRMcPocketRecognizeFeatures(body, clusters, options);
  }
  ~RecognisedPockets() { FRMcPocketDeleteClusters(clusters); }
  RecognisedPockets(const RecognisedPockets&) = delete;
  RecognisedPockets& operator=(const RecognisedPockets&) = delete;

  int Count() const {
    int count = 0;
    for (FRMcPocketCluster* cluster : clusters) count += cluster->GetFeatures().Count();
    return count;
  }

  // Declared first, so that it opens before the recognition and ends after the destructor has
  // deleted the clusters.
  const PocketSession session;
  MOD_BODY body;
  AFRList<FRMcPocketCluster*> clusters;
  FROutcome outcome;
};

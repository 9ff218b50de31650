#pragma once

#include "fr/pockets/cluster.h"

/// Removes blind pockets from a body, one by one, and measures those again that bordered on a
/// removed one. What is left in the clusters then tells of the body as it is.
class McPocketSuppressor {
 public:
  explicit McPocketSuppressor(const MOD_BODY& body) : m_body(body) {}
  void SuppressPocketFeatures(AFRList<FRMcPocketCluster*>& clusters);

 private:
  using Faces = FRMcPocketFeature::Faces;
  using Features = FRMcPocketFeature::Features;

  void Register(FRMcPocketFeature* feature);
  bool BelongsToAnother(const FRFACE& face, FRMcPocketFeature* pocket) const;
  bool BordersOnChild(const Faces& volume, FRMcPocketFeature* pocket) const;
  Features OwnersOfEnds(const FRMcPocketFeature& window) const;
  int Process(FRMcPocketFeature* feature);
  int Suppress(FRMcPocketFeature* feature);
  int Fill(const Faces& faces, MOD_BODY& solid) const;
  int RecognizeAgain(FRMcPocketFeature* feature) const;
  Features NeighboursOf(const Faces& faces) const;
  Faces Surviving(const Faces& faces) const;
  int IsGone(const FRMcPocketFeature& feature) const;

  MOD_BODY m_body;
  FRMap<FRFACE, FRMcPocketFeature*> m_owners;     // of walls, and of the tops of islands
  FRMap<FRMcPocketFeature*, Features> m_parents;  // as they were at first
  FRMap<FRFACE, Features> m_featuresOfFace;       // of pockets, also those that only border on it
  Features m_changed;                             // pockets that bordered on a removed one
};

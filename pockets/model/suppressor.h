#pragma once

#include "fr/pockets/cluster.h"

/// Removes pockets from a body, one by one, and finds those again that bordered on a removed one.
class McPocketSuppressor {
 public:
  explicit McPocketSuppressor(const MOD_BODY& body) : m_body(body) {}
  void SuppressPocketFeatures(AFRList<FRMcPocketCluster*>& clusters);

 private:
  using Faces = FRMcPocketFeature::Faces;
  using Features = FRMcPocketFeature::Features;

  void Register(FRMcPocketFeature* feature);
  int Process(FRMcPocketFeature& feature);
  int Suppress(FRMcPocketFeature& feature);
  int RecognizeAgain(FRMcPocketFeature& feature) const;
  void FindNeighbours(const Faces& removed);
  Faces Surviving(const Faces& faces) const;

  MOD_BODY m_body;
  FRMap<FRFACE, Features> m_featuresOfFace;
  Features m_changed;  // pockets that bordered on a removed one
};

#pragma once

#include <vector>

#include "cfl/interface/attribute_types.h"
#include "fr/cfl.h"
#include "tests/solids.h"

struct Rounding {
  FRPosition edge;
  std::vector<double> radii;  // one, or evenly spaced along the edge
};
/// Rounds all edges at once, so that the rounds meet in common corners.
Part Rounded(const Part& part, const std::vector<Rounding>& rounds);

/// Puts vertices on the edges at these points, as systems do that write no closed edges.
Part Cut(const Part& part, const std::vector<FRPosition>& edges);

/// The fillets and chamfers of a part, recognised, and chained when asked to.
class Blends {
 public:
  explicit Blends(const MOD_BODY& part) : body(part) { outcome = CflRecognizeFilletsAndChamfers(body, features); }
  ~Blends() {
    CflDeleteClusters(clusters);
    CflDeleteChains(chains);
    CflDeleteFeatures(features);
  }
  Blends(const Blends&) = delete;
  Blends& operator=(const Blends&) = delete;

  void Chain() { CflChainChamfils(features, chains); }

  /// The feature of the face at the point, null where there is none.
  CflFeature* At(const FRPosition& point) const {
    const FRFACE face = FaceAt(body, point);
    for (CflFeature* feature : features)
      if (feature->GetFeatureData()->GetFace() == face) return feature;
    return nullptr;
  }
  CflChain* ChainAt(const FRPosition& point) const { return At(point)->GetChain()->GetRootChain(); }
  int Count(CflGeomType type) const {
    int count = 0;
    for (const CflFeature* feature : features) count += feature->GetGeom()->GetType() == type;
    return count;
  }

  MOD_BODY body;
  FROutcome outcome;
  AFRList<CflFeature*> features;
  AFRList<CflChain*> chains;
  AFRList<CflCluster*> clusters;
};

template <class T>
std::vector<T> Elements(const AFRList<T>& list) {
  return {list.begin(), list.end()};
}

/// No face or edge keeps a record of the module.
bool IsClean(const MOD_BODY& body);

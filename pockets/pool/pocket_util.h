#pragma once

#include <array>

#include "fr/pockets/cluster.h"
#include "fr/pockets/options.h"
#include "pockets/model/feature_data.h"

/// Codes of the modeler for the convexity of an edge at its middle: three that count as convex,
/// then three that count as concave. Each second one is smooth.
struct McPocketConvexityTable {
  std::array<int, 6> Codes = {0, 2, 5, 1, 3, 6};

  // Edges that a pocket can have: neither counts a knife edge, of material or of air.
  int IsConvex(mil_ed_convexity code) const { return IsEither(code, 0, 1); }
  int IsConcave(mil_ed_convexity code) const { return IsEither(code, 3, 4); }

 private:
  int IsEither(mil_ed_convexity code, std::size_t a, std::size_t b) const {
    return static_cast<int>(code) == Codes[a] || static_cast<int>(code) == Codes[b];
  }
};

/// The face's normal nearest to a point. A plane looks the same everywhere, and may have the rims of thousands of
/// pockets to search.
inline FRUnitVector NormalNear(const MOD_FACE& face, const FRPosition& p) {
  return face.is_planar() ? face.planar_normal() : face.normal(face.get_closest_point(p));
}

/// The questions that all pocket recognition asks, answered as the options have it: above all, what
/// lies across an edge when fillets and chamfers may stand between two faces.
///
/// Outputs named `across`, `fillet` and `opposite` start as null and are written only when there
/// is something to tell; blends handed out belong to the faces' marks.
class McPocketUtil {
 public:
  using Faces = AFREntList<FRFACE>;
  using Edges = AFREntList<FREDGE>;
  using Coedges = AFREntList<FRCOEDGE>;
  using DirectionMap = FRMap<int, FRUnitVector>;

  McPocketUtil() = default;
  explicit McPocketUtil(const FRMcPocketRecognitionOptions& options) : Options(options) {}

  FRMcPocketRecognitionOptions Options;
  McPocketConvexityTable Convexity;

  /// The preferred directions of the options by number, from 1.
  DirectionMap BuildDirectionMap() const;

  // ---- features
  /// Fills the feature, a new one when it is null, marks its faces and numbers it. The record gives
  /// its fillets up. Always 1.
  int CreatePocketFeature(McPocketFeatureData& record, FRMcPocketFeature*& feature) const;
  void CollectPocketFillets(McPocketFeatureData* record, const MODENT_LIST& loop) const;
  void OrientTwoWallShell(McPocketFeatureData* record, const MODENT_LIST& loop) const;
  /// Passes over the faces that are known to be manifold, and adds to them: large faces border many pockets.
  int HasNonManifoldFaces(const McPocketFeatureData& record, Faces& manifold) const;
  /// The picked faces and those of the body near them.
  void CollectLocalFaces(const MODENT_LIST& bodyFaces, const Faces& picked, Faces& faces) const;
  /// Whether the faces are exactly one hole.
  int RecognizeHolesInPocket(const Faces& faces) const;
  /// Drops features that turned out not to be pockets. Clusters stay, even when empty.
  void PruneClusters(const AFRList<FRMcPocketCluster*>& clusters) const;
  /// Finds the edges of a moved outline again: matched edges leave `target` and get the face that
  /// their source has.
  void MatchProfileEdges(const MODENT_LIST& source, MODENT_LIST& target, const FRMap<FREDGE, FRFACE>& sourceFaces,
                         FRMap<FREDGE, FRFACE>& targetFaces, const FRUnitVector& direction) const;

  // ---- fillets and chamfers
  /// Whether the face is one. The pointer stays as it is when nothing is known of the blend.
  int GetFilletFeature(const FRFACE& face, CflFeature*& fillet) const;
  void NegateFilletRadii(const AFRList<CflFeature*>& fillets) const;
  void CollectFeaturesOnTaggedFaces(const AFRList<CflFeature*>& fillets, AFRList<CflFeature*>& tagged) const;

  // ---- edges and walls, seen through blends
  MOD_COEDGE GetCoedgeAcrossFillets(const MOD_COEDGE& coedge, CflFeature*& fillet, int& flag) const;
  int GetCoedgeAcrossCliffFillets(const MOD_COEDGE& coedge, CflFeature*& fillet, MOD_COEDGE& exit, int& flag) const;
  int IsConvexAcrossFillets(const MOD_COEDGE& coedge, MOD_COEDGE& across, CflFeature*& fillet, int& flag) const;
  int IsConcaveAcrossFillets(const MOD_COEDGE& coedge, MOD_COEDGE& across, CflFeature*& fillet, int& flag) const;
  int HasConcaveCoedge(const MODENT_LIST& coedges) const;
  /// The coedge's own edge, blends or not.
  int IsConcaveCoedge(const MOD_COEDGE& coedge, MOD_COEDGE& partner) const;
  void GetConvexCoedges(const MOD_FACE& face, MODENT_LIST& coedges) const;
  /// The farthest coedge that faces this one across its face. `check`: goes on over edges that
  /// only cut one surface in two.
  void GetOppositeCoedge(const MOD_COEDGE& coedge, MOD_COEDGE& opposite, int check) const;
};

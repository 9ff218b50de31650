/*
 * Finds the sharp edges that appear between a feature's supports once its blend is gone, and adds
 * them to the feature's tree. StartFrom has to run before the removal, to note the edges where
 * supports meet already. Record runs after it, searches the same supports again and keeps what is
 * neither noted nor recorded. Forget takes an edge off both lists, so that it can count as new
 * later. Until a chain has been recorded, recording a single feature does nothing.
 */
#include "cfl/suppression/created_edges.h"

#include <cmath>

#include "cfl/suppression/edge_trees.h"
#include "fr/topology.h"

namespace {

// One planar face among several is enough.
bool HasPlane(const AFREntList<FRFACE>& faces) {
  for (const MOD_FACE face : faces)
    if (face.is_planar()) return true;
  return false;
}

const CflEdgeChamfer* PlanarChamfer(const CflFeature& feature) {
  const CflFeatureData& data = *feature.GetFeatureData();
  // The angle test makes sense only for an edge chamfer with a plane on both sides. For anything
  // else the result is null, and Find then leaves the test out.
  const bool isOne = feature.GetType() == CflFeatureType::Chamfer && feature.GetTopolType() == CflTopolType::Edge &&
                     HasPlane(data.GetSpringFaces1()) && HasPlane(data.GetSpringFaces2());
  return isOne ? dynamic_cast<const CflEdgeChamfer*>(feature.GetGeom()) : nullptr;
}

/// Whether the faces turn by the chamfer's two angles together.
bool IsChamferAngleEdge(const CflEdgeChamfer& chamfer, const MOD_COEDGE& coedge) {
  // With chamfer angles of 45 and 45 degrees, an edge passes where the normals on its two sides
  // differ by 90 degrees, and fails where they differ by 60.
  double angle = 0;
  coedge.mid_norm().angle(coedge.partner().mid_norm(), angle);
  return std::abs(angle - std::abs(chamfer.GetAngle1()) - std::abs(chamfer.GetAngle2())) < FR_KERN_RESABS;
}

/// Of several edges between the same supports, the one that stands for the feature.
FREDGE NearestEdgeToSprings(const AFREntList<FREDGE>& edges, const CflFeature& feature) {
  double middles[2][3];
  feature.GetFeatureData()->GetMidPtsOfSpringCoedges(middles[0], middles[1]);
  FREDGE nearest;
  double least = HUGE_VAL;
  for (const MOD_EDGE edge : edges) {
    const FRPosition middle = edge.mid_pos();
    // The distances to the middles of both springs are added up, so an edge at 1 and 1.5 (2.5)
    // beats one at 3 and 2 (5). On a tie the earlier edge stays, and an empty list gives a null
    // edge.
    const double distance = middle.distance(FRPosition(middles[0])) + middle.distance(FRPosition(middles[1]));
    if (distance >= least) continue;
    least = distance;
    nearest = edge;
  }
  return nearest;
}

/// A variable fillet keeps its samples on the edge that is left.
void ProjectPositionSamples(const CflFeature& feature, const MOD_EDGE& edge) {
  auto* const fillet = dynamic_cast<CflVariableEdgeFillet*>(feature.GetGeom());
  if (!fillet || !fillet->GetPositionSamples()) return;
  const MOD_CURVE curve = edge.geometry();
  for (int i = 0; i < fillet->GetNumSamples(); ++i) {
    double* const sample = fillet->GetPositionSamples()[i];
    FRPosition closest;
    // The sample is overwritten in place. Where no closest point is found, it keeps its old
    // position.
    if (curve.GetClosestPoint(FRPosition(sample), closest)) closest.get(sample);
  }
}

/// Where they meet, as seen from those of the first side.
std::vector<MOD_COEDGE> BetweenSupports(const CflFeatureData& data) {
  // An edge can turn up more than once if a face is listed more than once, so the callers collect
  // with AddUnique.
  std::vector<MOD_COEDGE> coedges;
  for (const MOD_FACE face : data.GetSpringFaces1())
    for (const MOD_FACE other : data.GetSpringFaces2())
      for (const MOD_COEDGE coedge : face.find_common_coedge_list(other)) coedges.push_back(coedge);
  return coedges;
}

/// The features between the first supports of this one, itself included.
AFRList<CflFeature*> FeaturesOnSameSupports(CflFeature* feature, const AFRList<CflFeature*>& features) {
  // Only the first face of each side stands for the feature. A feature that lacks a side gives two
  // null faces.
  const auto supports = [](const CflFeature* f) -> std::pair<FRFACE, FRFACE> {
    const CflFeatureData* data = f ? f->GetFeatureData() : nullptr;
    if (!data || !data->GetSpringFaces1().Count() || !data->GetSpringFaces2().Count()) return {};
    return {data->GetSpringFaces1()[0], data->GetSpringFaces2()[0]};
  };
  const auto [first, second] = supports(feature);
  AFRList<CflFeature*> found;
  // Without this return, all features that lack supports would match each other, null against
  // null.
  if (MOD_FACE(first).isNULL()) return found;
  for (CflFeature* other : features) {
    const auto [a, b] = supports(other);
    // Two features may number the same supports the other way round, so both orders count.
    if ((a == first && b == second) || (a == second && b == first)) found.AddUnique(other);
  }
  return found;
}

}  // namespace

MODENT_LIST EdgesOf(const AFREntList<FRFACE>& faces) {
  MODENT_LIST edges;
  for (const MOD_FACE face : faces) {
    MODENT_LIST own;
    face.all_edges(own);
    edges.add(own);
  }
  return edges;
}

void CreatedEdges::StartFrom(const AFRList<CflChain*>& chains) {
  // Only the former edges are reset. Those already in a tree stay excluded from later searches.
  m_former.Clear();
  for (const CflChain* chain : chains) {
    if (!chain) continue;
    for (const CflFeature* feature : chain->GetFeatures())
      if (feature && feature->GetFeatureData())
        for (const MOD_COEDGE& coedge : BetweenSupports(*feature->GetFeatureData())) m_former.AddUnique(coedge.edge());
  }
}

void CreatedEdges::Forget(const FREDGE& edge) {
  m_former.Remove(edge);
  m_created.Remove(edge);
}

void CreatedEdges::Record(const CflChain& chain) {
  m_hasDeleted = true;
  const AFRList<CflFeature*> features = chain.GetFeatures();
  for (CflFeature* feature : features) {
    if (!feature || !feature->GetFeatureData()) continue;
    // The search below reads the feature's support faces, so they are updated before it.
    feature->GetFeatureData()->UpdateSupportFaces();
    Record(*feature, FeaturesOnSameSupports(feature, features));
  }
}

/// The edges between the supports that weren't there before.
AFREntList<FREDGE> CreatedEdges::Find(const CflFeature& feature) const {
  const CflFeatureData& data = *feature.GetFeatureData();
  const CflEdgeChamfer* chamfer = PlanarChamfer(feature);
  AFREntList<FREDGE> found;
  for (const MOD_COEDGE& coedge : BetweenSupports(data)) {
    const MOD_EDGE edge = coedge.edge();
    // Smooth edges are left out, since only a sharp one can stand for a blend.
    if (m_former.Contains(edge) || m_created.Contains(edge) || FREdgeUtil::IsSmooth(edge)) continue;
    if (!chamfer || IsChamferAngleEdge(*chamfer, coedge)) found.AddUnique(edge);
  }
  return found;
}

void CreatedEdges::Record(CflFeature& feature, const AFRList<CflFeature*>& onSameSupports) {
  const CflFeatureData* data = feature.GetFeatureData();
  if (!m_hasDeleted || !data) return;
  // A Support2 side rules the feature out unless its chain is a cliff. A feature without a chain
  // goes on.
  const bool hasOddSupport = data->GetSupportCoedgeType1() == CflCoedgeType::Support2 ||
                             data->GetSupportCoedgeType2() == CflCoedgeType::Support2;
  if (hasOddSupport && feature.GetChain() && !feature.GetChain()->IsCliff()) return;
  AFREntList<FREDGE> edges = Find(feature);
  // Each feature that shares its supports takes one edge and leaves the rest to the others. If two
  // fillets leave edges e and f, the first takes the nearer, say e. That is then in m_created, so
  // the search for the second finds only f. A feature alone on its supports keeps all its edges.
  if (onSameSupports.Count() > 1 && edges.Count() > 1) {
    const FREDGE nearest = NearestEdgeToSprings(edges, feature);
    edges.Clear();
    edges.Append(nearest);
  }
  const AFRList<CflEdgeFeature*> former = feature.GetTreeData()->GetEdgeFeatures();
  // A record that has lost its edge still has its point. If that lies on the new edge, the edge is
  // taken as the recorded one come back, and gets no second record.
  const auto stoodBefore = [&](const MOD_EDGE& edge) {
    for (const CflEdgeFeature* record : former) {
      double point[3];
      record->GetPoint(point);
      if (MOD_EDGE(record->GetEdge()).isNULL() && edge.is_on_edge(FRPosition(point))) return true;
    }
    return false;
  };
  for (const MOD_EDGE edge : edges) {
    if (stoodBefore(edge)) continue;
    AddTreeEdge(feature, edge);
    m_created.Append(edge);
    ProjectPositionSamples(feature, edge);
  }
}

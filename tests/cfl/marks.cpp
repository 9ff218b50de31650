/*
 * Checks the marks that lead from a face or an edge of a body back to the feature or leaf chain it
 * belongs to. The first three tests add marks, query them on marked and unmarked entities, remove
 * them and then expect a clean body. The last one attaches a created-edge mark by hand and asks it
 * about the two sides of its edge.
 */
#include <gtest/gtest.h>

#include "tests/cfl/blends.h"

namespace {

// The fillets lie on opposite edges of the top and do not touch, so a mark on one must not show on
// the other.
const Part kTwoFillets = Fillet(Block(40, 30, 20), 2, {{0, -15, 0}, {0, 15, 0}});

FRFACE FaceOf(const CflFeature* feature) {
  return feature->GetFeatureData()->GetFace();
}

}  // namespace

TEST(Marks, FindTheFeatureBehindAFace) {
  Blends found(kTwoFillets);
  CflFeature *first = found.features[0], *second = found.features[1];
  AFRList<CflFeature*> one;
  one.Append(first);
  AFREntList<FRFACE> top;
  // The flat top face belongs to no feature, while the second face in the list is that of the
  // first fillet.
  top.Append(FaceAt(found.body, {0, 0, 0}));
  top.Append(FaceOf(first));

  CflAddFeatureFaceAttribs2(top, one);
  // Starts as a real feature, so that the nullptr expected below must have been written by the
  // query.
  CflFeature* feature = first;
  EXPECT_EQ(QueryCflFeatureFaceAttrib2(top[0], feature), 1) << "marked";
  EXPECT_EQ(feature, nullptr) << "as no feature's";
  EXPECT_EQ(QueryCflFeatureFaceAttrib(FaceOf(first)), first);
  EXPECT_EQ(QueryCflFeatureFaceAttrib2(FaceOf(second), feature), 0);

  // The copy stands for the same face as the first feature and comes last in the list, so it would
  // take over the mark if adding replaced one.
  const std::unique_ptr<CflFeature> again(first->Copy());
  one.Append(second);
  one.Append(again.get());
  CflAddFeatureFaceAttribs(one);
  EXPECT_EQ(QueryCflFeatureFaceAttrib(FaceOf(first)), first) << "a mark that is there stays";
  EXPECT_EQ(QueryCflFeatureFaceAttrib(FaceOf(second)), second);

  CflRemoveFeatureFaceAttribs(one);
  // Needed as well, because the top face is in no feature of the list removed above.
  CflRemoveFeatureFaceAttribs2(top);
  EXPECT_TRUE(IsClean(found.body));
}

TEST(Marks, FindTheFeatureBehindASharpEdgeUpToTheFirstThatIsGone) {
  Blends found(kTwoFillets);
  CflFeature* feature = found.features[0];
  const std::vector<MOD_EDGE> edges = {EdgeAt(found.body, {20, 0, 0}), EdgeAt(found.body, {-20, 0, 0}),
                                       EdgeAt(found.body, {20, 0, -20})};
  for (const MOD_EDGE& edge : edges) feature->GetTreeData()->AddEdgeFeature(new CflEdgeFeature(edge, 1));
  // Takes out the middle one of three edges. Marking stops there, so edges[2] gets no mark
  // although it still exists.
  feature->GetTreeData()->RemoveEdge(edges[1]);

  CflAddFeatureEdgeAttribs(found.features);
  ASSERT_NE(QueryCflFeatureEdgeAttrib(edges[0]), nullptr);
  EXPECT_EQ(QueryCflFeatureEdgeAttrib(edges[0])->GetFeature(), feature);
  for (const int other : {1, 2}) EXPECT_EQ(QueryCflFeatureEdgeAttrib(edges[std::size_t(other)]), nullptr) << other;
  CflRemoveFeatureEdgeAttribs(found.features);
  EXPECT_TRUE(IsClean(found.body));
}

TEST(Marks, FindTheLeafChainOfAFace) {
  Blends found(kTwoFillets);
  found.Chain();
  CflLeafChain* leaf = found.features[0]->GetChain();
  // Adding twice puts two marks on the face, and a single removal must take both.
  for (int time = 0; time < 2; ++time) CflAddChainAttribs(leaf);
  ASSERT_NE(QueryCflChainAttrib(FaceOf(found.features[0])), nullptr);
  EXPECT_EQ(QueryCflChainAttrib(FaceOf(found.features[0]))->GetChain(), leaf);
  EXPECT_EQ(QueryCflChainAttrib(FaceOf(found.features[1])), nullptr);
  CflRemoveChainAttribs(leaf);
  EXPECT_TRUE(IsClean(found.body)) << "both marks are gone";
}

TEST(Marks, OfACreatedEdgeTellItsSides) {
  const MOD_BODY body = kTwoFillets;
  const MOD_EDGE edge = EdgeAt(body, {20, 0, 0});
  MOD_ATTRIB_DEF* type = MOD_ATTRIB_DEF::define_attrib_type("created", edge);
  auto* mark = new CflCreatedEdgeAttrib(edge, *type);
  const MOD_COEDGE own = edge.coedge(), partner = own.partner();
  // A new mark calls neither side spring nor cross, so the three answers add up to 0.
  EXPECT_EQ(mark->IsSpringCoedge(own) + mark->IsSpringCoedge(partner) + mark->IsCrossCoedge(own), 0);
  // Both settings name the partner, but spring holds for that side alone while cross is answered
  // for either side.
  mark->SetSpringCoedge(partner);
  mark->SetCrossCoedge(partner);
  EXPECT_EQ(mark->IsSpringCoedge(own), 0);
  EXPECT_EQ(mark->IsSpringCoedge(partner), 1);
  EXPECT_EQ(mark->IsCrossCoedge(own), 1) << "the edge as a whole";
  MOD_ATTRIB_DEF::remove_attrib_type(type);
}

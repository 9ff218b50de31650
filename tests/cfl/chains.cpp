#include <gtest/gtest.h>

#include <memory>

#include "fr/cfl.h"

namespace {

std::unique_ptr<CflFeature> EdgeBlend() {
  return std::make_unique<CflFeature>(CflFeatureType::Fillet, CflTopolType::Edge, nullptr, nullptr, nullptr);
}

template <class T>
std::vector<T> Elements(const AFRList<T>& list) {
  return {list.begin(), list.end()};
}

}  // namespace

TEST(Chains, FlattenLeavesOneLevelOfLeaves) {
  auto* root = new CflChain;
  auto *inner1 = new CflChain, *inner2 = new CflChain;
  auto *a = new CflLeafChain, *b = new CflLeafChain, *c = new CflLeafChain;
  inner1->AddChain(a);
  inner2->AddChain(b);
  inner2->AddChain(c);
  root->AddChain(inner1);
  root->AddChain(inner2);
  auto* empty = new CflChain;

  AFRList<CflChain*> chains;
  for (CflChain* chain : {root, inner1, empty}) chains.Append(chain);
  FlattenChainList(chains);

  EXPECT_EQ(Elements(chains), std::vector<CflChain*>{root});
  EXPECT_EQ(Elements(root->GetSubChains()), (std::vector<CflChain*>{a, b, c}));
  EXPECT_EQ(c->GetGroupChain(), root);
  CflDeleteChains(chains);
  EXPECT_EQ(chains.Count(), 0);
}

TEST(Chains, RelateByTheirFeatures) {
  const auto f = EdgeBlend(), g = EdgeBlend(), h = EdgeBlend();
  CflChain first, second;
  auto *leaf1 = new CflLeafChain, *leaf2 = new CflLeafChain;
  first.AddChain(leaf1);
  second.AddChain(leaf2);
  leaf1->AddFeature(f.get());
  leaf1->AddFeature(g.get());
  leaf2->AddFeature(h.get());
  f->AddCrossFeature(g.get());
  f->AddChildFeature(h.get());
  h->AddChildFeature(g.get());

  EXPECT_EQ(first.GetCrossChains().Count(), 0) << "relations within the tree relate it to nothing";
  EXPECT_EQ(Elements(leaf1->GetCrossLeaves()), std::vector<CflLeafChain*>{leaf1});
  EXPECT_EQ(Elements(first.GetChildChains()), std::vector<CflChain*>{&second});
  EXPECT_EQ(Elements(first.GetChildChainsRecursive()), (std::vector<CflChain*>{&second, &first})) << "a cycle";

  EXPECT_FALSE(first.AreChildFeaturesSuppressed());
  second.SetSuppressed(1);
  EXPECT_TRUE(h->IsSuppressed());
  EXPECT_TRUE(first.AreChildFeaturesSuppressed());
}

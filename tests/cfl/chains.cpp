/*
 * Checks how recognised fillets and chamfers are joined into chains, and how chains are related,
 * merged and clustered. The first tests build trees of chains by hand and look only at relations.
 * The later ones recognise the blends of real parts through the Blends fixture, chain them and
 * find the results again by points on their faces. Features carry the relations of parent, child
 * and cross, and chains derive theirs from the features in their leaves. Features come first, then
 * chains, then clusters.
 */
#include <gtest/gtest.h>

#include <memory>

#include "tests/cfl/blends.h"

namespace {

// The feature has neither face data nor geometry. That is enough for tests of relations, and it
// also stands for a blend that lies on no body.
std::unique_ptr<CflFeature> EdgeBlend() {
  return std::make_unique<CflFeature>(CflFeatureType::Fillet, CflTopolType::Edge, nullptr, nullptr, nullptr);
}

}  // namespace

// Three leaves sit two levels deep, under two inner chains. The list names the root, one inner
// chain that is also nested in it, and a chain with no leaves. Flattening must leave the root
// alone in the list, hang the leaves directly under it in their old order and point them back to
// it.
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

// The leaf of the first chain holds f and g, that of the second holds h. The cross relation f-g
// stays inside one leaf: the leaf reports itself, but the chain above it reports nothing. The
// child relations f to h and h to g make the two chains children of each other.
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
  // The walk reaches second through f and h, then comes back to first through h and g. It must
  // stop there, and the chain it started from is part of the answer.
  EXPECT_EQ(Elements(first.GetChildChainsRecursive()), (std::vector<CflChain*>{&second, &first})) << "a cycle";

  EXPECT_FALSE(first.AreChildFeaturesSuppressed());
  // Suppressing a chain marks its features. Here that is h, the one child that the first chain has
  // outside itself.
  second.SetSuppressed(1);
  EXPECT_TRUE(h->IsSuppressed());
  EXPECT_TRUE(first.AreChildFeaturesSuppressed());
}

namespace {

// The top face lies at z = 0 and the bottom at -20, with x from -20 to 20 and y from -15 to 15.
// The points in the tests below rely on this.
const Part kBlock = Block(40, 30, 20);

/// Four upright fillets of radius 5, and a smaller one around the top that runs over them.
Part RunOver() {
  const Part uprights = Fillet(kBlock, 5, {{20, 15, -10}, {20, -15, -10}, {-20, 15, -10}, {-20, -15, -10}});
  // One point is enough to round the whole top: the upright fillets have made its outline smooth,
  // so the new fillet runs on along the tangent edges.
  return Fillet(uprights, 2, {{0, -15, 0}});
}

}  // namespace

TEST(ChainedBlends, SmallerFilletsThatRunOverLargerOnesAreTheirChildren) {
  Blends found(RunOver());
  found.Chain();
  // The middle of a fillet lies r(1 - 1/√2) inside each face. For radius 2 that is about 0.6,
  // hence -14.4 and -0.6. For radius 5 it is about 1.5, hence 18.5 and -13.5.
  CflChain* rim = found.ChainAt({0, -14.4, -0.6});
  CflChain* upright = found.ChainAt({18.5, -13.5, -10});
  // One rim and four uprights.
  ASSERT_EQ(found.chains.Count(), 5);
  EXPECT_EQ(found.chains[0], rim) << "children first";
  EXPECT_EQ(rim->GetLeafChains().Count(), 1);
  EXPECT_EQ(rim->GetFeatures().Count(), 8) << "four sides and the arcs between them";
  EXPECT_EQ(rim->GetParentChains().Count(), 4);
  EXPECT_EQ(rim->GetChildChains().Count(), 0);
  EXPECT_EQ(Elements(upright->GetChildChains()), std::vector<CflChain*>{rim});
  EXPECT_EQ(upright->GetParentChains().Count(), 0);
  EXPECT_TRUE(IsClean(found.body));
}

TEST(ChainedBlends, ChainsThatMeetInACornerAreOneGroup) {
  // A block has 12 edges and 8 corners, so rounding or bevelling all of it gives 20 features. Each
  // edge is a leaf of its own, and the corner patches tie all leaves into one chain. The two
  // opposite edges of the last case share no corner and stay two chains.
  const struct {
    const char* what;
    Part part;
    int chains, leaves, features;
  } cases[] = {
      {"equal radii", Fillet(kBlock, 2), 1, 12, 20},
      {"different radii", Rounded(kBlock, {{{20, -15, -10}, {2}}, {{20, 0, 0}, {1.5}}, {{0, -15, 0}, {1}}}), 2, 2, 4},
      {"chamfers", Chamfer(kBlock, 2), 1, 12, 20},
      {"apart", Fillet(kBlock, 2, {{0, -15, 0}, {0, 15, 0}}), 2, 2, 2},
  };
  for (const auto& c : cases) {
    Blends found(c.part);
    found.Chain();
    int leaves = 0, features = 0;
    for (const CflChain* chain : found.chains) {
      leaves += chain->GetLeafChains().Count();
      features += chain->GetFeatures().Count();
    }
    EXPECT_EQ(found.chains.Count(), c.chains) << c.what;
    EXPECT_EQ(leaves, c.leaves) << c.what;
    EXPECT_EQ(features, c.features) << c.what;
  }
}

// The first chamfer runs from y = -11 on the top to z = -4 on the front. The second bevels the
// edge that the first one left at y = -11, so it depends on the first and not the other way round.
TEST(ChainedBlends, OfTwoChamfersInARowTheLaterIsTheChild) {
  Blends found(Chamfer(Chamfer(kBlock, 4, {{0, -15, 0}}), 1, {{0, -11, 0}}));
  found.Chain();
  CflChain *earlier = found.ChainAt({0, -13.5, -2.5}), *later = found.ChainAt({0, -11, -0.3});
  // The order matters as well as the content: a child precedes its parent in the list.
  EXPECT_EQ(Elements(found.chains), (std::vector<CflChain*>{later, earlier}));
  EXPECT_EQ(Elements(earlier->GetChildChainsRecursive()), std::vector<CflChain*>{later}) << "no cycle";
  EXPECT_EQ(later->GetChildChains().Count(), 0);
}

TEST(ChainedBlends, AFilletSplitLengthwiseIsOneChain) {
  const Part whole = Fillet(kBlock, 5, {{0, -15, 0}});
  // The fillet's axis is at y = -10, z = -5, so a slanted plane through it halves the round face
  // along its length. Fusing the two halves again leaves that seam, and recognition finds two
  // faces where there was one.
  const Part half = Block(100, 100, 100).At(0, -10, -5);  // through the fillet's axis
  const Part split = (whole - half.Facing(0, 1, 1)) + (whole - half.Facing(0, -1, -1));
  Blends found(split);
  found.Chain();
  EXPECT_EQ(found.features.Count(), 2);
  EXPECT_EQ(found.chains.Count(), 1);
}

TEST(ChainedBlends, SuppressableWhenNothingIsInTheWay) {
  const Part rounded = Fillet(kBlock, 5, {{0, -15, 0}});
  const struct {
    const char* what;
    Part part;
    int suppressable;
  } cases[] = {
      {"a plain fillet", rounded, 1},
      {"one with a hole in it", rounded - Drill(2, 30).Facing(0, -1, 1).At(0, -15, 0), 0},
      {"one that goes on as a chamfer", Chamfer(Fillet(kBlock, 4, {{20, -15, -10}}), 1, {{0, -15, 0}}), 1},
  };
  for (const auto& c : cases) {
    Blends found(c.part);
    found.Chain();
    // Each chain of the part must give the same answer. In the last case both the upright fillet
    // and the chamfer that runs around it have to be suppressable.
    for (const CflChain* chain : found.chains) EXPECT_EQ(chain->IsSuppressable(), c.suppressable) << c.what;
  }
}

// Marks that another list left on the faces name features that this one doesn't hold.
TEST(ChainedBlends, KeepToTheirOwnList) {
  Blends found(Fillet(kBlock, 2));
  // All 20 features mark their faces, but only one goes into the list to be chained. Its
  // neighbours can be reached through the marks, yet they must not be pulled into its chain or
  // related to it.
  CflAddFeatureFaceAttribs(found.features);
  AFRList<CflFeature*> one;
  one.Append(found.At({0, -14.4, -0.6}));
  AFRList<CflChain*> chains;
  EXPECT_TRUE(CflChainChamfils(one, chains).ok());
  ASSERT_EQ(chains.Count(), 1);
  EXPECT_EQ(Elements(chains[0]->GetFeatures()), Elements(one));
  EXPECT_EQ(one[0]->GetCrossFeatures().Count(), 0);
  for (CflFeature* feature : found.features)
    EXPECT_EQ(QueryCflFeatureFaceAttrib(feature->GetFeatureData()->GetFace()), feature) << "marks of others stay";
  // The marks go while the features they name still exist, since the fixture deletes those when
  // the test ends.
  CflRemoveFeatureFaceAttribs(found.features);
  CflDeleteChains(chains);
}

namespace {

/// What lies beyond the plane is cut off.
Part CutAt(const Part& part, const FRPosition& onPlane, const FRVector& normal) {
  // A block lies below its top face. Turned against the normal, with that face moved onto the
  // plane, it fills the side the normal points to. It reaches 50 sideways and 100 deep, which
  // covers the part.
  const Part beyond = Block(100, 100, 100).Facing(-normal.x(), -normal.y(), -normal.z());
  return part - beyond.At(onPlane.x(), onPlane.y(), onPlane.z());
}

/// An edge bevelled by two equal facets: neither was made on the other.
const Part kTwoFacets = CutAt(CutAt(kBlock, {15.902, 0, 0}, {0.5, 0, 0.866}), {20, 0, -4.098}, {0.866, 0, 0.5});

}  // namespace

// A host tries other controls on the same features.
TEST(ChainedBlends, CanBeChainedAgain) {
  // The two facets meet at x = 18.5, z = -1.5, and each is 3 wide. Nothing in their size tells
  // which came first, so repeated chaining must not add up contradictory relations.
  const struct {
    const char* what;
    Part part, sharp;
  } cases[] = {{"a rim over fillets", RunOver(), kBlock}, {"two facets", kTwoFacets, kBlock}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    Blends found(c.part);
    // The first run only relates the features to each other. The full run after it starts from
    // relations that already exist.
    CflChainControls relationsOnly;
    relationsOnly.SetChainType(CflChainingType::None);
    CflChainChamfils(found.features, found.chains, &relationsOnly);
    found.Chain();
    const int count = found.chains.Count();
    CflDeleteChains(found.chains);
    // Deleting the chains must also clear the features' way back to them, or the next run would
    // meet dangling pointers.
    EXPECT_EQ(found.features[0]->GetChain(), nullptr);
    found.Chain();
    EXPECT_EQ(found.chains.Count(), count);
    CflSuppressChamfils(found.body, found.chains);
    // The volume shows that the chains of the repeated run are still good for suppression: the
    // body is as sharp as before any blend was made.
    EXPECT_NEAR(VolumeOf(found.body), VolumeOf(c.sharp), 0.1);
  }
}

// A host keeps one side of a rim and deletes the rest.
TEST(ChainedBlends, ForgetWhatIsDeleted) {
  Blends found(RunOver());
  found.Chain();
  CflClusterChains(found.chains, found.clusters);
  CflDeleteClusters(found.clusters);
  CflFeature* const side = found.At({0, -14.4, -0.6});
  CflChain* const rim = found.ChainAt({0, -14.4, -0.6});
  EXPECT_EQ(rim->GetCluster(), nullptr);
  // Taken out of the list first, the side survives the deletion of the others. It is appended
  // again afterwards, so that the fixture deletes it in the end.
  found.features.Remove(side);
  CflDeleteFeatures(found.features);
  found.features.Append(side);
  // The rim held eight features and now holds the one that is left. Its four parents are gone with
  // the upright fillets.
  EXPECT_EQ(Elements(rim->GetFeatures()), Elements(found.features));
  EXPECT_EQ(rim->GetParentChains().Count(), 0);
  CflDeleteChains(found.chains);
  found.Chain();
  ASSERT_EQ(found.chains.Count(), 1);
  EXPECT_EQ(Elements(found.chains[0]->GetFeatures()), Elements(found.features));
}

TEST(ChainedBlends, LeaveOutWhatLiesOnNoBody) {
  Blends found(Fillet(kBlock, 2, {{0, -15, 0}}));
  // Releasing the pointer hands the feature to the list, whose contents the fixture deletes.
  found.features.Append(EdgeBlend().release());
  found.Chain();
  ASSERT_EQ(found.chains.Count(), 1);
  EXPECT_EQ(found.chains[0]->GetFeatures().Count(), 1);

  CflLeafChain leaf;  // as hosts may make it
  for (CflFeature* feature : found.features) leaf.AddFeature(feature);
  EXPECT_TRUE(leaf.IsSuppressable());
  EXPECT_FALSE(leaf.IsIntruding());
  // Two features are in the leaf, but only one of them has a face to give.
  EXPECT_EQ(leaf.GetFeatureFaces().Count(), 1);
}

// The rims lie at z = 0 and z = -20, and the wall between them is picked at half height. It
// borders the chamfer from below in one case and from above in the other, and must be taken both
// times.
TEST(ChainedBlends, TakeOtherFacesAtEitherRim) {
  for (const double z : {0.0, -20.0}) {
    Blends found(Chamfer(Cylinder(20, 20), 1, {{0, 10, z}}));
    found.Chain();
    AFREntList<FRFACE> wall;
    wall.Append(FaceAt(found.body, {0, 10, -10}));
    EXPECT_TRUE(CflAddOtherFacesToChains(wall, found.chains).ok());
    EXPECT_TRUE(found.chains[0]->GetOtherFaces().Contains(wall[0])) << z;
    EXPECT_TRUE(IsClean(found.body));
  }
}

// The part has two convex fillets of radius 2, one of radius 3, and a concave one of radius 2 at
// the foot of a boss. Unmerged they are four groups. Merging by radius joins just the first two,
// which leaves three.
TEST(ChainedBlends, AreMergedByRadiusForRecreation) {
  Part part = Fillet(Fillet(kBlock, 2, {{0, -15, 0}, {0, 15, -20}}), 3, {{0, 15, 0}});
  part = Fillet(part + Block(10, 10, 10).At(0, 0, 10), 2, {{5, 0, 0}});
  const struct { int sameRadius, groups; } cases[] = {{0, 4}, {1, 3}};
  for (const auto& c : cases) {
    Blends found(part);
    found.Chain();
    CflMergeChainControls controls;
    controls.SetMergeSameRadius(c.sameRadius);
    EXPECT_TRUE(CflMergeChainsForRecreation(found.chains, &controls).ok());
    EXPECT_EQ(found.chains.Count(), c.groups) << "a concave fillet never merges with a convex one";
  }
}

TEST(LeafChains, ChamfersAgreeInOneAngleAtLeast) {
  // The leaf is a plain chamfer if one angle occurs in each of its pairs. In the third case 0.5 is
  // common to the first two and 0.8 to the first and last, but no angle is in all three.
  const struct {
    const char* what;
    std::vector<std::pair<double, double>> angles;
    CflLeafChainType type;
  } cases[] = {
      {"one pair in either order", {{0.5, 0.8}, {0.8, 0.5}, {0.5, 0.8005}}, CflLeafChainType::Chamfer},
      {"one common angle", {{0.5, 0.8}, {0.5, 0.9}, {0.7, 0.5}}, CflLeafChainType::Chamfer},
      {"the third shares another", {{0.5, 0.8}, {0.5, 0.9}, {0.8, 0.7}}, CflLeafChainType::MixedChamfer},
      {"none in common", {{0.5, 0.8}, {0.6, 0.9}}, CflLeafChainType::MixedChamfer},
      {"no chamfer", {}, CflLeafChainType::None},
  };
  for (const auto& c : cases) {
    CflLeafChain leaf;
    std::vector<std::unique_ptr<CflFeature>> features;
    for (const auto& [first, second] : c.angles) {
      auto* chamfer = new CflEdgeChamfer;
      chamfer->SetAngle1(first);
      chamfer->SetAngle2(second);
      features.push_back(std::make_unique<CflFeature>(CflFeatureType::Chamfer, CflTopolType::Edge,
                                                      new CflFeatureData(nullptr), chamfer, nullptr));
      features.back()->GetFeatureData()->SetPrimarySupport(1);
      leaf.AddFeature(features.back().get());
    }
    EXPECT_EQ(leaf.GetLeafType(), c.type) << c.what;
    if (std::string(c.what) == "one common angle") {
      EXPECT_EQ(features[1]->GetFeatureData()->GetPrimarySupport(), 1);
      // Each feature started with support 1. The third has the common angle 0.5 as its second
      // angle, so its primary support moves to the other side.
      EXPECT_EQ(features[2]->GetFeatureData()->GetPrimarySupport(), 2) << "the side of the common angle";
    }
  }
}

// The springs of a constant fillet are exact curves, along which what runs over it can be made
// anew without it. Those of a varying one go when it goes.
TEST(ChainedBlends, ClusterWithWhatTheyCantBeMadeWithout) {
  const struct {
    const char* what;
    std::vector<double> radii;
    int skipAnalytic, clusters;
  } cases[] = {
      {"over a constant fillet", {3}, 1, 2}, {"over a varying one", {3, 2}, 1, 1}, {"not asked", {3, 2}, 0, 2}};
  for (const auto& c : cases) {
    // The chamfer crosses the upright fillet, so it is the child. Only the varying radius, 3 to 2,
    // puts both chains in one cluster, and only when the control asks for analytic connections to
    // be skipped.
    Blends found(Chamfer(Rounded(kBlock, {{{20, -15, -10}, c.radii}}), 0.5, {{0, -15, 0}}));
    CflChainChamfils(found.features, found.chains);
    CflClusterControls controls;
    controls.SetSkipAnalyticConnectionsFlag(c.skipAnalytic);
    EXPECT_TRUE(CflClusterChains(found.chains, found.clusters, &controls).ok());
    EXPECT_EQ(found.chains.Count(), 2) << c.what;
    EXPECT_EQ(found.clusters.Count(), c.clusters) << c.what;
    CflChain* chamfers = found.ChainAt({0, -14.75, -0.25});
    EXPECT_EQ(found.clusters[0]->GetChains()[0], chamfers) << "children first";
  }
}

/*
 * Runs whole recognition calls and checks what surrounds the outlines: the order and kinship of
 * pockets, the modeler's state afterwards, the blends remembered on faces and the effect of the
 * options. Helper functions hook into the notifications to throw or to count. Tests that call the
 * library directly open a PocketSession, which lets one call meet the blends found by the call
 * before; one test leaves the session out and expects that no search for blends is made.
 */
#include <gtest/gtest.h>

#include <stdexcept>

#include "pockets/model/attributes.h"
#include "pockets/pool/fillet_tags.h"
#include "tests/pockets/recognised.h"

namespace {

// Only z is of use: the parts have their tops at z = 0, so a pocket 8 deep answers -8.
double BottomOf(const FRMcPocketFeature* pocket) {
  double point[3];
  pocket->GetBottomAxialPoint(point);
  return point[2];
}

int ThrowOnCluster(int code, ...) {
  if (code == FRMessageCode(FRMsg::FRMCPOCKET_POST_CHAIN_CREATE)) throw std::runtime_error("the host's own trouble");
  return 1;
}

int blendSearches = 0;
// The hook is a plain function without state of its own, so the count is global and the test that
// reads it sets it to zero first.
int CountBlendSearches(int code, ...) {
  blendSearches += code == FRMessageCode(FRMsg::CHAMFER_REC_START);
  return 1;
}

/// Whether the modeler is as a host finds it at first.
void ExpectUntouched() {
  int sense = 0;
  mil_get_control_state(MIL_CONTROL_TYPE::bodySense, sense);
  EXPECT_EQ(sense, 1);
  // The setter's answer is taken for the value that it replaces, so reading the flag also writes
  // 0.
  EXPECT_EQ(MILControls::setPartnerAcrossAirFlag(0), 0);
}

}  // namespace

TEST(PocketPipeline, PocketsComeBeforeThoseTheyAreCutInto) {
  const Part block = Plate(40);
  // The order follows the openings, not the depth alone. Of the crossing slots the one 15 deep
  // cuts the one 10 deep in two; both pieces come first and name place 2 as their parent, although
  // it is the deeper.
  const struct {
    const char* what;
    Part part;
    std::vector<double> bottoms;
    std::vector<int> parents;  // by place; -1 for none
  } cases[] = {
      {"one in the other",
       block - Block(60, 40, 10) - Block(40, 20, 20) - Block(20, 10, 30),
       {-30, -20, -10},
       {1, 2, -1}},
      {"stairs",
       block - Block(60, 60, 10).At(20, 0) - Block(40, 60, 20).At(30, 0) - Block(20, 60, 30).At(40, 0),
       {-30, -20, -10},
       {1, 2, -1}},
      {"crossing slots", block - Block(100, 10, 10) - Block(10, 60, 15), {-10, -10, -15}, {2, 2, -1}},
      {"a slot in steps",
       Plate(20) - Block(100, 40, 4) - Block(100, 20, 8) - Block(100, 8, 12),
       {-12, -8, -4},
       {1, 2, -1}},
      {"a way through the floor", block - Block(40, 30, 10) - Block(10, 10, 40), {-40, -10}, {1, -1}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const RecognisedPockets found(c.part);
    ASSERT_EQ(found.clusters.Count(), 1);
    FRMcPocketCluster::Features& pockets = found.clusters[0]->GetFeatures();
    ASSERT_EQ(pockets.Count(), static_cast<int>(c.bottoms.size()));
    for (int i = 0; i < pockets.Count(); ++i) {
      const auto place = static_cast<std::size_t>(i);
      EXPECT_NEAR(BottomOf(pockets[i]), c.bottoms[place], 1e-9);
      // For a pocket without parents this compares place 0 of an empty list with place -1 of the
      // pockets, so lists have to answer both alike.
      EXPECT_EQ(pockets[i]->GetParentFeatures()[0], pockets[c.parents[place]]);
      for (FRMcPocketFeature* parent : pockets[i]->GetParentFeatures())
        EXPECT_TRUE(parent->GetChildFeatures().Contains(pockets[i]));
    }
  }
}

TEST(PocketPipeline, LeavesTheModelerAsItWasAlsoAfterAnException) {
  const Part part = Fillet(Plate(20) - Block(40, 30, 8), 3, {{20, 0, -8}});
  FRMcPocketRecognitionOptions options;
  options.SetNonManifoldFeatureRecognitionFlag(1);
  const RecognisedPockets whole(part, options);
  EXPECT_EQ(whole.Count(), 1);
  ExpectUntouched();

  // The same part has just gone through without trouble, so the error that follows comes from the
  // hook.
  afr_register_notifications(ThrowOnCluster, nullptr);
  const RecognisedPockets broken(part, options);
  afr_register_notifications(nullptr, nullptr);
  // An exception that got past the recognition call would leave the constructor and fail the test;
  // it has to end as an error code in the outcome.
  EXPECT_EQ(broken.outcome.GetErrorCode(), FRMessageCode(FRMsg::MCPOCKET_ERROR_exception));
  ExpectUntouched();
}

TEST(PocketPipeline, RemembersBlendsUntilTheBodyChanges) {
  const PocketSession session;
  MOD_BODY body = Fillet(Plate(20) - Block(40, 30, 8), 3, {{20, 0, -8}});
  // The pockets don't matter here and are deleted at once; the call is made for the marks that it
  // leaves on the faces. The body is captured by reference, so later changes to it are seen.
  const auto blendAt = [&](const FRPosition& point) {
    AFRList<FRMcPocketFeature*> pockets;
    FRMcPocketRecognizePocketsFromFace(FaceAt(body, {0, 0, -8}), pockets);
    for (FRMcPocketFeature* pocket : pockets) delete pocket;
    const McPocketCflFaceAttrib* const mark = QueryMcPocketCflFaceAttrib(FaceAt(body, point));
    return mark ? mark->GetFeature() : nullptr;
  };
  // The middle of the round: its axis runs at x = 17, z = -5, and 3 * cos 45° = 2.12 further out
  // and down lies 19.12, -7.12.
  const FRPosition round(19.12, 0, -7.12);
  const CflFeature* const first = blendAt(round);
  ASSERT_TRUE(first);
  EXPECT_EQ(blendAt(round), first) << "known from the call before";

  FRMcPocketRecognitionOptions extrudes;
  extrudes.SetAllowFilletsFlag(0);
  extrudes.SetRecognizeThroughFeaturesFlag(0);
  AFRList<FRMcPocketCluster*> clusters;
  FRMcPocketRecognizeExtrudes(body, clusters, extrudes);
  FRMcPocketDeleteClusters(clusters);
  EXPECT_FALSE(QueryMcPocketCflFaceAttrib(FaceAt(body, round))) << "a call without fillets sees none";
  // The mark has to be back before the face is removed, or the last check would pass without the
  // change of the body.
  ASSERT_TRUE(blendAt(round));

  MODENT_LIST blend;
  blend.push(FaceAt(body, round));
  ASSERT_TRUE(body.delete_faces_heal(blend));
  EXPECT_FALSE(blendAt({20, 0, -7}));
}

// A host that forgot to open a session would wait for a search of the whole part at each question.
TEST(PocketPipeline, LooksForNoBlendsThatItCantRemember) {
  const MOD_BODY body = Plate(20) - Block(40, 30, 8);
  AFRList<FRMcPocketCluster*> clusters;
  blendSearches = 0;
  afr_register_notifications(CountBlendSearches, nullptr);
  FRMcPocketRecognizeFeatures(body, clusters, {});
  afr_register_notifications(nullptr, nullptr);
  EXPECT_EQ(clusters.Count(), 1);
  EXPECT_EQ(blendSearches, 0);
  FRMcPocketDeleteClusters(clusters);
}

TEST(PocketPipeline, FindsTheSameOnABodyWhoseFacesPointInwards) {
  MOD_BODY body = Fillet(Plate(20) - Block(40, 30, 8), 3, {{20, 0, -8}, {0, 15, -8}}) - Block(5, 5, 20).At(35, 0);
  body.reverse();
  FRMcPocketRecognitionOptions options;
  options.SetBodySenseFlag(0);
  const RecognisedPockets found(body, options);
  ASSERT_EQ(found.Count(), 2);
  // The pocket and the square passage both have four walls, so one number serves for both
  // clusters.
  for (FRMcPocketCluster* cluster : found.clusters)
    EXPECT_EQ(cluster->GetFeatures()[0]->GetCreatedShellFaces().Count(), 4);
}

TEST(PocketPipeline, LooksAtPickedFacesOnly) {
  const PocketSession session;
  const MOD_BODY body = Plate(20) - Block(20, 30, 8).At(-30, 0) - Block(20, 20, 5).At(30, 0);
  AFREntList<FRFACE> none, floor = FacesAt(body, {{30, 0, -5}});
  AFRList<FRMcPocketCluster*> clusters;
  // An empty pick is no error and finds nothing; it doesn't stand for the whole body.
  EXPECT_TRUE(FRMcPocketRecognizeLocalFeatures(body, none, clusters, {}).ok());
  EXPECT_EQ(clusters.Count(), 0);
  EXPECT_TRUE(FRMcPocketRecognizeLocalFeatures(body, floor, clusters, {}).ok());
  ASSERT_EQ(clusters.Count(), 1);
  EXPECT_NEAR(BottomOf(clusters[0]->GetFeatures()[0]), -5, 1e-9);
  FRMcPocketDeleteClusters(clusters);
}

TEST(PocketPipeline, ExtrudesNeedFilletsAndThroughPocketsSwitchedOff) {
  const PocketSession session;
  const MOD_BODY body = Plate(20) - Block(20, 30, 8).At(-30, 0) - Block(5, 5, 20).At(30, 0);
  // One switch isn't enough: each of the first three rows leaves at least one on and gets an empty
  // list, with an outcome that is still ok.
  const struct { int fillets, through, clusters; } cases[] = {{1, 1, 0}, {0, 1, 0}, {1, 0, 0}, {0, 0, 1}};
  for (const auto& c : cases) {
    FRMcPocketRecognitionOptions options;
    options.SetAllowFilletsFlag(c.fillets);
    options.SetRecognizeThroughFeaturesFlag(c.through);
    AFRList<FRMcPocketCluster*> clusters;
    EXPECT_TRUE(FRMcPocketRecognizeExtrudes(body, clusters, options).ok());
    EXPECT_EQ(clusters.Count(), c.clusters);
    FRMcPocketDeleteClusters(clusters);
  }
}

#include <gtest/gtest.h>

#include <stdexcept>

#include "pockets/model/attributes.h"
#include "pockets/model/fillet_tags.h"
#include "tests/pockets/recognised.h"

namespace {

double BottomOf(const FRMcPocketFeature* pocket) {
  double point[3];
  pocket->GetBottomAxialPoint(point);
  return point[2];
}

int ThrowOnCluster(int code, ...) {
  if (code == FRMessageCode(FRMsg::FRMCPOCKET_POST_CHAIN_CREATE)) throw std::runtime_error("the host's own trouble");
  return 1;
}

/// Whether the modeler is as a host finds it at first, and the body without marks.
void ExpectUntouched(const MOD_BODY& body) {
  int sense = 0;
  mil_get_control_state(MIL_CONTROL_TYPE::bodySense, sense);
  EXPECT_EQ(sense, 1);
  EXPECT_EQ(MILControls::setPartnerAcrossAirFlag(0), 0);
  MODENT_LIST faces;
  body.all_faces(faces);
  for (const MOD_FACE face : faces) EXPECT_FALSE(QueryMcPocketCflFaceAttrib(face));
}

}  // namespace

TEST(PocketPipeline, InnerPocketsComeBeforeThoseTheyAreCutInto) {
  const RecognisedPockets stairs(Plate(40) - Block(60, 40, 10) - Block(40, 20, 20) - Block(20, 10, 30));
  ASSERT_EQ(stairs.clusters.Count(), 1);
  FRMcPocketCluster::Features& pockets = stairs.clusters[0]->GetFeatures();
  ASSERT_EQ(pockets.Count(), 3);
  for (int i = 0; i < 3; ++i) {
    EXPECT_NEAR(BottomOf(pockets[i]), -30 + 10 * i, 1e-9);
    EXPECT_EQ(pockets[i]->GetParentFeatures().Count(), i < 2);
    EXPECT_EQ(pockets[i]->GetParentFeatures()[0], pockets[i + 1]);
    EXPECT_EQ(pockets[i]->GetChildFeatures()[0], pockets[i - 1]);
  }
}

TEST(PocketPipeline, LeavesTheModelerAsItWasAlsoAfterAnException) {
  const Part part = Fillet(Plate(20) - Block(40, 30, 8), 3, {{20, 0, -8}});
  FRMcPocketRecognitionOptions options;
  options.SetNonManifoldFeatureRecognitionFlag(1);
  const RecognisedPockets whole(part, options);
  EXPECT_EQ(whole.Count(), 1);
  ExpectUntouched(whole.body);

  afr_register_notifications(ThrowOnCluster, nullptr);
  const RecognisedPockets broken(part, options);
  afr_register_notifications(nullptr, nullptr);
  EXPECT_EQ(broken.outcome.GetErrorCode(), FRMessageCode(FRMsg::MCPOCKET_ERROR_exception));
  ExpectUntouched(broken.body);
}

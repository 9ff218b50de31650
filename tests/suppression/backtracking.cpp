/*
 * Removes a cut from a body while a host judges the solutions, then checks how often the host was
 * asked and what became of the body. Host is registered for as long as it lives, so it has to be
 * made before Remove runs. Its count and its verdict both come from Run.
 */
#include <gtest/gtest.h>

#include <stdexcept>

#include "tests/modeler/snapshot.h"
#include "tests/suppression/removal.h"

namespace {

/// Judges solutions: takes the one of this number, throws at that one.
struct Host : CFRCallBackFunc {
  Host(int accepted, int thrown) : accepted(accepted), thrown(thrown) { afr_register_callback_object(this); }
  ~Host() override { afr_register_callback_object(nullptr); }
  int Run(const FRCallBack& notification) override {
    EXPECT_EQ(notification.GetCallBackCode(), FRMessageCode(FRMsg::FR_SUPPRESSION_POST_SUPPRESS));
    // Counting comes first, so solutions are numbered from 1, and 0 for accepted or thrown means
    // none.
    if (++asked == thrown) throw std::runtime_error("the host is gone");
    return asked == accepted;
  }
  const int accepted, thrown;
  int asked = 0;
};

int Remove(const MOD_BODY& body, const Part& without, int backtracks) {
  FRSmartSuppressorControls controls;
  controls.BacktrackFlag = backtracks;
  controls.CreateFeatureSolidFlag = 0;
  FRVolumeFeature feature = FeatureOf(body, without);
  MOD_BODY unused;
  return FRSmartSuppressor().SuppressFeature(body, &feature, controls, unused);
}

}  // namespace

TEST(Backtracking, TheHostJudgesEachSolution) {
  // The block is centred on the plate's corner, so only a quarter of it cuts: a step of 10 x 10 x
  // 4.
  const Part plate = Plate(10), stepped = plate - Block(20, 20, 4).At(50, 30);
  const struct {
    const char* what;
    int backtracks, accepted, thrown, asked, done;
  } cases[] = {
      {"the first will do", 1, 1, 0, 1, 1},
      {"the second will do", 1, 2, 0, 2, 1},
      {"nobody is asked", 0, 1, 0, 0, 1},
  };
  for (const auto& c : cases) {
    const MOD_BODY body = stepped;
    const Host host(c.accepted, c.thrown);
    EXPECT_EQ(Remove(body, plate, c.backtracks), c.done) << c.what;
    EXPECT_EQ(host.asked, c.asked) << c.what;
    EXPECT_NEAR(VolumeOf(body), VolumeOf(plate), 1e-6) << c.what;
    EXPECT_EQ(body.num_faces(), 6) << c.what;
    EXPECT_TRUE(body.check()) << c.what;
  }
}

TEST(Backtracking, ABodyWithoutSolutionStays) {
  const Part plate = Plate(10);
  for (const bool throws : {false, true}) {
    const MOD_BODY body = plate - Block(20, 20, 4).At(50, 30);
    const std::string before = Snapshot(body);
    // No solution is accepted. As a number, true is 1 and throws at the first solution, while
    // false is 0 and doesn't throw.
    const Host host(0, throws);
    EXPECT_FALSE(Remove(body, plate, 1)) << throws;
    EXPECT_GT(host.asked, 0);
    EXPECT_TRUE(Snapshot(body) == before) << throws;
  }
}

TEST(Backtracking, GoesOnFromASoundBody) {
  // The bore spans y = 27.75 to 35.25 and breaks out of the side at y = 30. The channel, from y =
  // 20.5 to 28.5, cuts into it over the upper 5 of its depth of 9.
  const Part block = Block(80, 60, 50) - Drill(7.5, 9).At(36.5, 31.5);
  const MOD_BODY body = block - Block(200, 8, 5).At(0, 24.5);
  ASSERT_TRUE(Remove(body, block, 1));
  EXPECT_NEAR(VolumeOf(body), VolumeOf(block), 1e-4);
  EXPECT_TRUE(body.check());
}

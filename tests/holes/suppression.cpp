/*
 * Takes recognised holes and bosses out of solids and judges the result by volume and by the
 * chains that remain, since a filled hole must give back just its own material. The same
 * suppression is driven with plain chains and with layers of chains. It edits both the body and
 * the list it gets, so the lists that own the chains are kept apart where they are needed for the
 * clean-up. A Host records notices in shared variables, and so has to exist before the call whose
 * notices are read.
 */
#include <gtest/gtest.h>

#include <cstdarg>

#include "tests/holes/found_holes.h"

namespace {

using Chains = AFRList<FRHoleChain*>;
using Layers = AFRList<FRHoleLayer*>;

struct Notice {
  int code;
  const void* data;
};
std::vector<Notice> heard;
int refusedCode = 0;

int Listen(int code, ...) {
  va_list arguments;
  va_start(arguments, code);
  // The abort notice isn't recorded and its arguments aren't read; for other codes the first
  // argument is taken as a pointer.
  if (code != FRMessageCode(FRMsg::ABORT_STATUS)) heard.push_back({code, va_arg(arguments, void*)});
  va_end(arguments);
  return code != refusedCode;
}

/// Hears what a suppression reports, and answers 0 to one of the notices.
class Host {
 public:
  // Both variables are set before the listener is registered, so nothing is left over from an
  // earlier test. Only one Host may live at a time, as the destructor takes the listener away for
  // all.
  explicit Host(int refused = 0) {
    heard.clear();
    refusedCode = refused;
    afr_register_notifications(Listen, nullptr);
  }
  ~Host() { afr_register_notifications(nullptr, nullptr); }
};

std::vector<const void*> Reported(int code) {
  std::vector<const void*> reported;
  for (const Notice& notice : heard)
    if (notice.code == code) reported.push_back(notice.data);
  return reported;
}

FRHoleRecognizerControls WithBosses() {
  FRHoleRecognizerControls controls;
  controls.SetRecognizeBossFlag(1);
  return controls;
}

/// The features of a part in layers, which live as long as this.
struct FoundLayers {
  explicit FoundLayers(const MOD_BODY& body, const FRHoleRecognizerControls& controls = WithBosses()) {
    FRHoleRecognizeFeatures(body, features, controls);
    FRHoleChainFeatures(features, layers, FRHoleChainerControls());
    // Suppression can drop layers from the list it gets, so a second list keeps all of them for
    // the destructor.
    all = layers;
  }
  ~FoundLayers() {
    for (FRHoleLayer* layer : all) FRHoleDeleteChains(layer->GetChains());
    FRHoleDeleteLayers(all);
    FRHoleDeleteFeatures(features);
  }
  AFRList<FRHoleFeature*> features;
  Layers layers, all;
};

// The 6 mm hole enters at x = 30 and is 30 long, so it ends inside the 12 mm bore and has no floor
// of its own.
Part Crossed() {
  return Block(60, 60, 60) - Drill(12, 80) - Drill(6, 30).Facing(1, 0, 0).At(30, 0, -20);
}

// Goes by the first diameter, so a counterbore would be found by its wide end. The exact
// comparison works because Diameters rounds to four decimals. Gives null when none fits.
FRHoleChain* ChainOf(const Chains& chains, double diameter) {
  for (FRHoleChain* chain : chains)
    if (Diameters(*chain)[0] == diameter) return chain;
  return nullptr;
}

}  // namespace

TEST(HoleSuppression, LeavesThePartWithoutItsHoles) {
  const Part plate = Plate(20), block = Block(60, 60, 60), shaft = Cylinder(40, 60);
  // The post's wall starts at x = 14.5 - 1.5 = 13, and its blend spreads the foot to 11.8. The
  // case below drills with a radius of 12, which cuts 0.2 into the blend but misses the post.
  const Part post = Fillet(plate + Cylinder(3, 8).At(14.5, 0, 8), 1.2, {{14.5, 1.5, 0}});
  const struct {
    const char* what;
    Part with, without;
  } cases[] = {
      {"through", plate - Drill(6, 30) - Drill(8, 30).At(30, 0), plate},
      {"drill point", plate - Drill(6, 9).Pointed(118), plate},
      {"counterbore", plate - Drill(6, 30) - Drill(10, 4), plate},
      {"countersink", Chamfer(plate - Drill(6, 30), 2, {{3, 0, 0}}), plate},
      {"countersink with a blend", Fillet(Chamfer(plate - Drill(4.2, 15), 1, {{0, 2.1, 0}}), 0.5, {{0, 2.1, -1}}),
       plate},
      {"ball end", plate - Drill(10, 8) - Sphere(10).At(0, 0, -8), plate},
      {"shallow ball end", plate - Drill(10, 2) - Sphere(10).At(0, 0, -2), plate},
      {"ball end in halves", InHalves(plate - Drill(10, 8) - Sphere(10).At(0, 0, -8)), plate},
      {"ball end with a hole into it",
       block - Drill(10, 20) - Sphere(10).At(0, 0, -20) - Drill(4, 30).Facing(1, 0, 0).At(30, 0, -23), block},
      {"crossing", Crossed(), block},
      {"crossing, both as wide", block - Drill(12, 80) - Drill(12, 80).Facing(1, 0, 0).At(40, 0, -30), block},
      {"side by side in a counterbore", plate - Drill(6, 30) - Drill(12, 4) - Drill(4, 12).At(4, 0), plate},
      {"across a shaft", shaft - Drill(8, 60).Facing(1, 0, 0).At(30, 0, -30), shaft},
      {"with broken mouths",
       Fillet(Chamfer(shaft - Drill(8, 60).Facing(1, 0, 0).At(30, 0, -30), 0.5, {{20, 0, -26}}), 0.5, {{-20, 0, -26}}),
       shaft},
      {"in the round foot of a post", post - Drill(24, 30).At(0, 0, 8), post},
      {"boss stays", plate + Cylinder(12, 8).At(0, 0, 8) - Drill(6, 30).At(30, 0), plate + Cylinder(12, 8).At(0, 0, 8)},
  };
  for (const auto& c : cases) {
    const double volume = VolumeOf(c.without);
    MOD_BODY chained = c.with;
    FoundHoles found(chained, WithBosses());
    // A copy, because chains leave the list once dealt with, while found still needs them for its
    // destructor. A boss that the default controls spare leaves it too, hence the count of 0 in
    // every case.
    Chains chains = found.chains;
    EXPECT_TRUE(FRHoleSuppressFeatures(chained, chains, FRHoleSuppressorControls()).ok()) << c.what;
    EXPECT_EQ(chains.Count(), 0) << c.what;
    EXPECT_NEAR(VolumeOf(chained), volume, 1e-6 * volume) << c.what << ", by chains";

    MOD_BODY layered = c.with;
    FoundLayers layers(layered);
    EXPECT_TRUE(FRHoleSuppressFeatures(layered, layers.layers, FRHoleSuppressorControls()).ok()) << c.what;
    EXPECT_NEAR(VolumeOf(layered), volume, 1e-6 * volume) << c.what << ", by layers";
  }
}

TEST(HoleSuppression, ControlsSpareAKind) {
  const Part plate = Plate(20), boss = Cylinder(12, 8).At(0, 0, 8);
  const Drill hole = Drill(6, 30).At(30, 0);
  const struct {
    int holes, bosses;
    Part left;
  } cases[] = {{1, 1, plate}, {0, 1, plate - hole}, {0, 0, plate + boss - hole}};
  for (const auto& c : cases) {
    FRHoleSuppressorControls controls;
    controls.SetSuppressHoleFlag(c.holes);
    controls.SetSuppressBossFlag(c.bosses);
    MOD_BODY body = plate + boss - hole;
    FoundLayers found(body);
    FRHoleSuppressFeatures(body, found.layers, controls);
    // Layers differ from chains here: a removed layer stays in the list, and a spared kind drops
    // out. With holes off and bosses on, 0 + 1 = 1 is left.
    EXPECT_EQ(found.layers.Count(), c.holes + c.bosses);
    EXPECT_NEAR(VolumeOf(body), VolumeOf(c.left), 1e-4);
  }
}

TEST(HoleSuppression, ChainsWaitForTheirChildren) {
  MOD_BODY body = Crossed();
  FoundHoles found(body);
  FRHoleChain *parent = ChainOf(found.chains, 12), *child = ChainOf(found.chains, 6);
  ASSERT_TRUE(parent && child);

  Chains alone;
  alone.Append(parent);
  FRHoleSuppressFeatures(body, alone, FRHoleSuppressorControls());
  EXPECT_EQ(alone.Count(), 1) << "its child is still there";
  EXPECT_EQ(parent->GetSuppressedFlag(), 0);

  Chains both;
  both.Append(parent).Append(child);
  const Host host;
  FRHoleSuppressFeatures(body, both, FRHoleSuppressorControls());
  EXPECT_EQ(Reported(1008).size(), 1u);
  EXPECT_EQ(Reported(1006), (std::vector<const void*>{child, parent}));
  EXPECT_EQ(parent->GetSuppressedFlag(), 1);
  for (const FRHoleFeature* feature : found.features) EXPECT_EQ(feature->IsSuppressed(), 1);

  both.Append(parent);
  FRHoleSuppressFeatures(body, both, FRHoleSuppressorControls());
  EXPECT_EQ(both.Count(), 0) << "gone already";
}

TEST(HoleSuppression, HolesThatStayKeepAnEndInAFilledOne) {
  MOD_BODY body = Crossed();
  FoundHoles found(body);
  Chains wanted, unwanted;
  wanted.Append(ChainOf(found.chains, 12));
  unwanted.Append(ChainOf(found.chains, 6));
  // Taken out of found's list before it is deleted, or the destructor would delete it a second
  // time. With its chain gone, the small hole no longer holds the bore back.
  found.chains.RemoveList(unwanted);
  FRHoleDeleteChains(unwanted);
  FRHoleSuppressFeatures(body, wanted, FRHoleSuppressorControls());
  EXPECT_EQ(wanted.Count(), 0);
  // The whole bore is filled, pi * 6 * 6 * 60 = 6785.8, and the small hole now ends where the
  // bore's wall was.
  const double left = VolumeOf(Crossed()) + FR_PI * 36 * 60;
  EXPECT_NEAR(VolumeOf(body), left, 1e-6 * left);
}

namespace {

/// Gives the chains that stay.
Chains SuppressBosses(const MOD_BODY& body, Chains chains) {
  // The list comes by value, so the caller's own stays complete for deletion. Holes are spared and
  // drop out of the copy; what returns is the bosses that couldn't go.
  FRHoleSuppressorControls controls;
  controls.SetSuppressHoleFlag(0);
  controls.SetSuppressBossFlag(1);
  FRHoleSuppressFeatures(body, chains, controls);
  return chains;
}

}  // namespace

/// The bevel around its mouth is the hole's, but stands in the boss only.
TEST(HoleSuppression, ABossLeavesTheHoleThroughIt) {
  const Part plate = Plate(20), hole = Drill(8, 40).At(0, 0, 10);
  MOD_BODY body = Chamfer(plate + Cylinder(20, 10).At(0, 0, 10) - hole, 1, {{0, 4, 10}});
  FoundHoles found(body, WithBosses());
  SuppressBosses(body, found.chains);
  EXPECT_NEAR(VolumeOf(body), VolumeOf(plate - hole), 1e-6);
}

// Without its rim and shank, the round head of a screw closes to a ball.
TEST(HoleSuppression, AScrewStaysWhatItIs) {
  const Part head = Sphere(20) - Block(40, 40, 40).At(0, 0, 2);
  // The head is cut at z = 2, where a ball of radius 10 has a radius of sqrt(100 - 4) = sqrt(96).
  // The rim continues that circle down to z = 1, and the shank starts there.
  MOD_BODY body = head + Cylinder(2 * std::sqrt(96), 1).At(0, 0, 2) + Cylinder(6, 15).At(0, 0, 1);
  const double before = VolumeOf(body);
  FoundHoles found(body, WithBosses());
  const int bosses = found.chains.Count();
  SuppressBosses(body, found.chains);
  EXPECT_GT(bosses, 0);
  EXPECT_EQ(found.chains.Count(), bosses);
  EXPECT_EQ(VolumeOf(body), before);
}

TEST(HoleSuppression, ARingKeepsItsOuterWall) {
  const Part groove = Cylinder(34, 3) - Cylinder(20, 3);
  // The ring widens the bore from radius 15 to 17. Holes are spared, so the outer wall of radius
  // 22 is the one boss to try.
  MOD_BODY body = Cylinder(44, 65) - Drill(30, 80) - groove.At(0, 0, -20);
  const double before = VolumeOf(body);
  FoundHoles found(body, WithBosses());
  const Chains chains = SuppressBosses(body, found.chains);
  EXPECT_EQ(chains.Count(), 1) << "without it nothing would be left";
  EXPECT_EQ(VolumeOf(body), before);
}

/// Without its bottom, the bevelled sides of a groove meet deeper in the part.
TEST(HoleSuppression, AHoleStaysWhenThePartWouldShrink) {
  // From the top: a bevel from radius 4 to 6, a wall 4 deep, and a bevel back to 4. Both bevels go
  // out 2 over a depth of 2, so without the wall they would meet 2 further out, at radius 8, and
  // cut away more.
  const Part groove = Cone(8, 12, 2).At(0, 0, -6) + Cylinder(12, 4).At(0, 0, -8) + Cone(12, 8, 2).At(0, 0, -12);
  MOD_BODY body = Plate(20) - Drill(8, 20) - groove;
  const double before = VolumeOf(body);
  FoundHoles found(body);
  AFRList<FRHoleFeature*> bottom;
  // The bevels are 2 deep and the bore on each side of the groove 6, so a depth of 4 picks the
  // wall alone.
  for (FRHoleFeature* feature : found.features)
    if (feature->GetParam()->GetDepth() == 4) bottom.Append(feature);
  ASSERT_EQ(bottom.Count(), 1);
  Chains chains;
  FRHoleChainFeatures(bottom, chains, FRHoleChainerControls());
  FRHoleSuppressFeatures(body, chains, FRHoleSuppressorControls());
  EXPECT_EQ(chains.Count(), 1);
  EXPECT_EQ(VolumeOf(body), before);
  // These chains aren't in found, and must go before found deletes the feature they hold.
  FRHoleDeleteChains(chains);
}

TEST(HoleSuppression, AShaftWithAKeywayStaysAsALayer) {
  MOD_BODY body = Cylinder(40, 30) - Block(10, 8, 30).At(20, 0);
  const double before = VolumeOf(body);
  FRHoleRecognizerControls recognizer = WithBosses();
  recognizer.SetRecognizePartialBossesFlag(1);
  FoundLayers found(body, recognizer);
  EXPECT_EQ(found.layers.Count(), 1);
  FRHoleSuppressorControls controls;
  controls.SetSuppressBossFlag(1);
  FRHoleSuppressFeatures(body, found.layers, controls);
  EXPECT_EQ(VolumeOf(body), before);
}

TEST(HoleSuppression, HostAndFlagsKeepHoles) {
  const Part plate = Plate(20) - Drill(6, 30) - Drill(6, 30).At(20, 0) - Drill(6, 30).At(40, 0);
  const struct {
    const char* what;
    // Chains left of three: a refusal at 1008 stops the work before it starts, one at 1006 comes
    // when a hole has already gone, and a hole flagged by the user stays while the other two go.
    int refused, kept, left;
  } cases[] = {
      {"before the first", 1008, 0, 3},
      {"after the first", 1006, 0, 2},
      {"the user keeps one", 0, 1, 1},
  };
  for (const auto& c : cases) {
    MOD_BODY body = plate;
    FoundHoles found(body);
    if (c.kept) found.chains[0]->SetSuppressFlag(0);
    Chains chains = found.chains;
    const Host host(c.refused);
    EXPECT_TRUE(FRHoleSuppressFeatures(body, chains, FRHoleSuppressorControls()).ok());
    EXPECT_EQ(chains.Count(), c.left) << c.what;
    EXPECT_EQ(FoundHoles(body).chains.Count(), c.left) << c.what;
  }
  MOD_BODY body = plate;
  FoundLayers found(body);
  const Host host(1009);
  FRHoleSuppressFeatures(body, found.layers, FRHoleSuppressorControls());
  EXPECT_EQ(FoundHoles(body).chains.Count(), 3) << "before the first layer";
}

TEST(HoleSuppression, LayersThatMustStayLoseTheirOtherChains) {
  MOD_BODY body = Crossed() - Drill(5, 10).At(25, 25);
  FoundLayers found(body);
  ASSERT_EQ(found.layers.Count(), 2);
  for (FRHoleLayer* layer : found.layers)
    if (FRHoleChain* main = ChainOf(layer->GetChains(), 12)) main->SetSuppressFlag(0);
  const Host host;
  FRHoleSuppressFeatures(body, found.layers, FRHoleSuppressorControls());
  EXPECT_EQ(Reported(1004).size(), 1u) << "the single hole";
  EXPECT_EQ(Reported(1006).size(), 1u) << "the cross hole alone";
  const double left = VolumeOf(Block(60, 60, 60) - Drill(12, 80));
  EXPECT_NEAR(VolumeOf(body), left, 1e-6 * left);
}

TEST(HoleSuppression, ThroughHolesThatComeOutInACornerStayAsLayers) {
  MOD_BODY body = Plate(20) - Drill(10, 5);
  FoundLayers found(body);
  ASSERT_EQ(found.layers.Count(), 1);
  FRHoleChain& hole = *found.layers[0]->GetChains()[0];
  hole.SetChainType(FRChainType::Through);  // as if the floor were a face that the hole runs into
  hole.GetFeatures()[0]->SetEndType1(FRHoleEndType::Convex);
  FRHoleSuppressFeatures(body, found.layers, FRHoleSuppressorControls());
  // The suppressor itself has cleared this flag, which the test doesn't touch.
  EXPECT_EQ(hole.GetSuppressFlag(), 0);
  EXPECT_EQ(FoundHoles(body).chains.Count(), 1);
}

#include <gtest/gtest.h>

#include <new>

#include "tests/holes/found_holes.h"

namespace {

int refusedCode = 0, refuseAfter = 0, heard = 0;
bool throwsInstead = false;
int Answer(int code, ...) {
  if (code != refusedCode || ++heard <= refuseAfter) return 1;
  if (throwsInstead) throw std::bad_alloc();
  return 0;
}

/// A host that answers 0 to a message, or throws, once it has heard it often enough.
class RefusingHost {
 public:
  RefusingHost(FRMsg message, int after, bool throws = false) {
    throwsInstead = throws;
    refusedCode = FRMessageCode(message);
    refuseAfter = after;
    heard = 0;
    afr_register_notifications(Answer, nullptr);
  }
  ~RefusingHost() { afr_register_notifications(nullptr, nullptr); }
};

Part FourHoles() {
  Part part = Plate(10);
  for (const double x : {-30, -10, 10, 30}) part = part - Drill(6, 20).At(x, 0);
  return part;
}

/// A deep hole into which two smaller ones run from the side, and one apart.
Part CrossedHoles() {
  return Block(60, 60, 60) - Drill(12, 80) - Drill(6, 30).Facing(1, 0, 0).At(30, 0, -20) -
         Drill(6, 30).Facing(1, 0, 0).At(30, 0, -40) - Drill(5, 10).At(25, 25);
}

/// Every other feature a little aside and too wide, as when its surface came as a spline.
void MeasureLikeFittedSurfaces(FRHoleChain& chain) {
  const FRVector aside(3e-6, 3e-6, 0);
  for (int i = 1; i < chain.GetFeatures().Count(); i += 2) {
    FRHoleParam& param = *chain.GetFeatures()[i]->GetParam();
    param.SetFeatureUpperMaxExtent(param.FeatureUpperMaxExtent() + aside);
    param.SetFeatureLowerMaxExtent(param.FeatureLowerMaxExtent() + aside);
    param.SetRadiusAtExtent2(param.GetRadiusAtExtent2() + 3e-6);
  }
}

}  // namespace

TEST(HoleChains, SolidsAreTheVolumeTaken) {
  const struct {
    const char* what;
    Part whole, with;
  } cases[] = {
      {"cylinder", Plate(10), Plate(10) - Drill(6, 20)},
      {"counterbore with a drill point", Plate(30), Plate(30) - Drill(6, 20).Pointed(118) - Drill(10, 4)},
      {"countersink", Plate(10), Chamfer(Plate(10) - Drill(6, 20), 2, {{3, 0, 0}})},
      {"rounded floor", Plate(20), Plate(20) - Fillet(Drill(8, 8), 1, {{4, 0, -8}})},
      {"three steps", Plate(20), Plate(20) - Drill(12, 4) - Drill(8, 9) - Drill(5, 15)},
  };
  for (const auto& c : cases) {
    const MOD_BODY whole = c.whole, with = c.with;
    FoundHoles found(with);
    ASSERT_EQ(found.chains.Count(), 1) << c.what;
    MeasureLikeFittedSurfaces(*found.chains[0]);
    EXPECT_TRUE(FRHoleChainGenerateProfiles(found.chains).ok());
    double before = 0, after = 0, taken = 0;
    whole.volume(before);
    with.volume(after);
    MOD_BODY(found.chains[0]->GetChainFeatureSolid()).volume(taken);
    EXPECT_NEAR(taken, before - after, 1e-5 * taken) << c.what;
  }
}

TEST(HoleChains, LayersPutChildrenFirst) {
  FoundHoles found(CrossedHoles());
  AFRList<FRHoleLayer*> layers;
  ASSERT_TRUE(FRHoleChainFeatures(found.features, layers, FRHoleChainerControls()).ok());
  ASSERT_EQ(layers.Count(), 2);
  FRHoleLayer* crossed = layers[0]->GetChains().Count() == 3 ? layers[0] : layers[1];
  ASSERT_EQ(crossed->GetChains().Count(), 3);
  EXPECT_EQ(Diameters(*crossed->GetChains()[2]), std::vector<double>{12}) << "the hole that the others end in";
  for (FRHoleLayer* layer : layers) FRHoleDeleteChains(layer->GetChains());
  FRHoleDeleteLayers(layers);
}

TEST(HoleChains, LeaveNoTraceOnceDeleted) {
  const MOD_BODY body = CrossedHoles() - Drill(20, 5);
  AFRList<FRHoleFeature*> features, deep, others;
  AFRList<FRHoleChain*> chains;
  AFRList<FRHoleLayer*> layers;
  FRHoleRecognizeFeatures(body, features, FRHoleRecognizerControls());
  FRHoleChainFeatures(features, chains, FRHoleChainerControls());
  FRHoleDeleteChains(chains);
  for (FRHoleFeature* feature : features) {
    EXPECT_EQ(feature->GetChain(), nullptr);
    (feature->GetParam()->GetRadius() == 6 ? deep : others).Append(feature);
  }
  FRHoleDeleteFeatures(others);
  FRHoleChainFeatures(deep, layers, FRHoleChainerControls());
  ASSERT_EQ(layers.Count(), 1);
  ASSERT_EQ(layers[0]->GetChains().Count(), 1) << "not those that run into it";
  EXPECT_EQ(layers[0]->GetChains()[0]->GetFeatures().Count(), 1) << "without its counterbore";
  FRHoleDeleteChains(layers[0]->GetChains());
  FRHoleDeleteLayers(layers);
  FRHoleDeleteFeatures(deep);
}

TEST(HoleFeatures, SwapTheirParameters) {
  FRHoleFeature narrow, wide;
  narrow.SetParam(new FRHoleParam);
  wide.SetParam(new FRHoleParam);
  FRHoleParam *const first = narrow.GetParam(), *const second = wide.GetParam();
  narrow.SetParam(second);
  wide.SetParam(first);
  EXPECT_EQ(narrow.GetParam(), second);
  EXPECT_EQ(wide.GetParam(), first);
  FRHoleFeature* owner = nullptr;
  second->GetFeature(owner);
  EXPECT_EQ(owner, &narrow);
}

TEST(HoleChains, SetupDirectionSelects) {
  const MOD_BODY body = CrossedHoles();
  const struct {
    double direction[3];
    int rejectOthers, chains;
  } cases[] = {{{0, 0, 0}, 1, 4}, {{0, 0, -1}, 1, 2}, {{0, 0, -1}, 0, 4}, {{0, 1, 0}, 1, 0}};
  for (const auto& c : cases) {
    FoundHoles found(body);
    FRHoleChainerControls controls;
    controls.SetSetup(c.direction, c.rejectOthers);
    AFRList<FRHoleLayer*> layers;
    ASSERT_TRUE(FRHoleChainFeatures(found.features, layers, controls).ok());
    int chains = 0;
    for (FRHoleLayer* layer : layers) chains += layer->GetChains().Count();
    EXPECT_EQ(chains, c.chains) << c.direction[1] << ' ' << c.direction[2] << ' ' << c.rejectOthers;
    for (FRHoleLayer* layer : layers) FRHoleDeleteChains(layer->GetChains());
    FRHoleDeleteLayers(layers);
  }
}

TEST(HoleChains, HoldHolesAndBossesTogetherOnRequest) {
  FRHoleRecognizerControls recognition;
  recognition.SetRecognizeBossFlag(1);
  FRHoleChainerControls chaining;
  chaining.SetAllowMixedChainsFlag(1);
  const Part bushing = Plate(10) + Cylinder(20, 8).At(0, 0, 8) - Drill(8, 40).At(0, 0, 8);
  const FoundHoles mixed(bushing, recognition, chaining), apart(bushing, recognition);
  EXPECT_EQ(apart.chains.Count(), 2);
  ASSERT_GE(mixed.chains.Count(), 1);
  for (const FRHoleChain* chain : mixed.chains)
    for (const FRHoleFeature* feature : chain->GetFeatures()) EXPECT_EQ(feature->GetChain(), chain);
}

TEST(HoleChains, HostCanStopEveryStep) {
  const MOD_BODY body = FourHoles();
  FoundHoles found(body);
  ASSERT_EQ(found.chains.Count(), 4);
  FRHoleDeleteChains(found.chains);
  const struct {
    FRMsg message;
    int after, chains;
    bool ok;
  } cases[] = {
      {FRMsg::ABORT_STATUS, 0, 0, false},
      {FRMsg::ABORT_STATUS, 1, 4, false},
      {FRMsg::FRHOLE_LAYER_CREATED, 0, 0, true},
      {FRMsg::FRHOLE_CHAIN_FEATURE_PROCESSED, 2, 2, true},
      {FRMsg::FRHOLE_POST_CHAIN_CREATE, 0, 1, true},
  };
  for (const auto& c : cases) {
    const RefusingHost host(c.message, c.after);
    const FROutcome outcome = FRHoleChainFeatures(found.features, found.chains, FRHoleChainerControls());
    EXPECT_EQ(outcome.ok(), c.ok) << FRMessageCode(c.message);
    EXPECT_EQ(found.chains.Count(), c.chains) << FRMessageCode(c.message);
    for (FRHoleChain* chain : found.chains) delete chain;
    found.chains.Clear();
  }
  const RefusingHost host(FRMsg::ABORT_STATUS, 0);
  AFRList<FRHoleFeature*> features;
  EXPECT_FALSE(FRHoleRecognizeFeatures(body, features, FRHoleRecognizerControls()).ok());
}

TEST(HoleChains, NoneIsLeftWithoutALayer) {
  FoundHoles found(FourHoles());
  FRHoleDeleteChains(found.chains);
  const FRMsg start = FRMsg::FRHOLE_LAYERS_TO_PROCESS, each = FRMsg::FRHOLE_LAYERS_TO_PROCESS_FOR_COAXIALITY;
  const struct {
    FRMsg message;
    int after, layers;
  } cases[] = {{start, 0, 0}, {each, 0, 1}, {each, 1, 2}};
  for (const auto& c : cases)
    for (const bool throws : {false, true}) {
      const RefusingHost host(c.message, c.after, throws);
      AFRList<FRHoleLayer*> layers;
      EXPECT_EQ(FRHoleChainFeatures(found.features, layers, FRHoleChainerControls()).ok(), !throws);
      EXPECT_EQ(layers.Count(), c.layers);
      int chained = 0;
      for (const FRHoleFeature* feature : found.features) chained += feature->GetChain() != nullptr;
      EXPECT_EQ(chained, c.layers) << "one chain each";
      for (FRHoleLayer* layer : layers) FRHoleDeleteChains(layer->GetChains());
      FRHoleDeleteLayers(layers);
    }
}

TEST(HoleChains, ParametersAreRounded) {
  FoundHoles found(Plate(10) - Drill(6.0004, 20).At(12.345, -7.0003));
  FRHoleParam& param = *found.features[0]->GetParam();
  EXPECT_TRUE(FRHoleRoundParameterValuesByTolerance(found.chains, 0.001).ok());
  EXPECT_EQ(param.GetRadius(), 3.0002 - 0.0002);
  EXPECT_EQ(param.AxisPostion().y(), -7);
  EXPECT_NEAR(param.AxisPostion().x(), 12.345, 1e-9) << "no whole number near";
  EXPECT_TRUE(FRHoleRoundParameterValuesByDigits(found.chains, 1).ok());
  EXPECT_NEAR(param.AxisPostion().x(), 12.3, 1e-12);
  EXPECT_TRUE(FRHoleRoundParameterValuesByDigits(found.chains, -1).ok());
  EXPECT_EQ(param.AxisPostion().x(), 10);
}

TEST(HoleChains, RoundedMouthsKeepTheirProfile) {
  FoundHoles found(Fillet(Plate(20) - Drill(10, 30), 2, {{5, 0, 0}}).Facing(1, 2, 2));
  EXPECT_TRUE(FRHoleRoundParameterValuesByDigits(found.chains, 3).ok());
  auto* mouth = dynamic_cast<FRHoleTorusParam*>(found.chains[0]->GetFeatures()[0]->GetParam());
  ASSERT_TRUE(mouth);
  double centre[3];
  mouth->GetTorusCenterPoint(centre);
  EXPECT_NEAR(centre[1], -2.267, 1e-9) << "of -2.26667, not of what the rounded axis gives";
}

/*
 * Builds small solids with known holes and checks what the recogniser makes of them: how many
 * chains or features, of which type, how wide and how deep. Most cases go through FoundHoles,
 * which recognises, chains and cleans up. The tests for a surface model and for a picked face call
 * the recogniser directly and delete the features themselves. Optional kinds such as bosses, ball
 * ends, split holes and grooves are switched on by a control in the test that needs them.
 */
#include <gtest/gtest.h>

#include "tests/holes/found_holes.h"

TEST(Holes, AreMeasured) {
  // Half the point's 118 degrees is 59, so a radius of 3 gives a tip of 3 / 1.664 = 1.803, and the
  // pointed case is 6.803 deep.
  const double tip = 3 / std::tan(59 * FR_PI / 180);  // of a 6 mm drill
  const struct {
    const char* what;
    Part part;
    FRChainType type;
    // In the order in which Diameters reads them. The countersink widens the 6 mm mouth by 2 on
    // each side, 6 + 2 * 2 = 10. The hole stepped from below also lists 10 first, although its
    // wide end faces down.
    std::vector<double> diameters;
    double depth;
  } cases[] = {
      {"through", Plate(10) - Drill(6, 20), FRChainType::Through, {6}, 10},
      {"flat floor", Plate(10) - Drill(6, 5), FRChainType::ConvexConcave, {6}, 5},
      {"drill point", Plate(20) - Drill(6, 5).Pointed(118), FRChainType::ConvexConcave, {6, 0}, 5 + tip},
      {"counterbore", Plate(10) - Drill(6, 20) - Drill(10, 4), FRChainType::Through, {10, 6}, 10},
      {"countersink", Chamfer(Plate(10) - Drill(6, 20), 2, {{3, 0, 0}}), FRChainType::Through, {10, 6}, 10},
      {"stepped from below",
       Plate(10) - Drill(6, 20) - Drill(10, 4).Facing(0, 0, -1).At(0, 0, -10),
       FRChainType::Through,
       {10, 6},
       10},
      {"tapered", Plate(10) - Cone(8, 6, 10), FRChainType::Through, {8, 6}, 10},
      {"square to an inclined top",
       Block(40, 40, 30).Facing(0, 1, 2) - Drill(6, 5).Facing(0, 1, 2),
       FRChainType::ConvexConcave,
       {6},
       5},
  };
  for (const auto& c : cases) {
    const FoundHoles found(c.part);
    ASSERT_TRUE(found.outcome.ok()) << c.what;
    ASSERT_EQ(found.chains.Count(), 1) << c.what;
    const FRHoleChain& hole = *found.chains[0];
    EXPECT_EQ(hole.GetChainType(), c.type) << c.what;
    EXPECT_EQ(Diameters(hole), c.diameters) << c.what;
    EXPECT_NEAR(Depth(hole), c.depth, 1e-6) << c.what;
  }
}

TEST(Holes, AreToldFromOtherRoundFaces) {
  const Part plate = Plate(10), slotted = Fillet(plate - Block(30, 20, 20), 4, {{15, 10, -5}, {-15, 10, -5}});
  const struct {
    const char* what;
    Part part;
    // The cut-open hole has its axis at x = 48 and a radius of 6, so it passes the plate's side at
    // x = 50. Its wall isn't closed, yet it counts as one hole.
    int holes;
  } cases[] = {
      {"boss", plate + Cylinder(12, 8).At(0, 0, 8), 0},
      {"rounded corners of a pocket", slotted, 0},
      {"and with a chamfered mouth", Chamfer(slotted, 1, {{0, -10, 0}}), 0},
      {"chamfered ring groove", Chamfer(plate - (Cylinder(30, 4) - Cylinder(20, 4)), 0.5, {{15, 0, 0}}), 0},
      {"rounded edge", Fillet(plate, 3, {{50, 0, 0}}), 0},
      {"hole cut open by the part's side", plate - Drill(12, 20).At(48, 0), 1},
      {"the same above a round lip of its size",
       Block(33, 40, 20).At(-13.5, 0, 10) - Cylinder(10, 10).At(0, 0, 10) + Cylinder(10, 10), 1},
      {"hole with an inclined flat floor", plate - (Cylinder(8, 9) - Block(40, 40, 9).Facing(0, 1, 8).At(0, 0, -7)), 1},
      {"hole into a cross hole", Block(40, 40, 40) - Drill(8, 60) - Drill(6, 20).Facing(1, 0, 0).At(20, 0, -20), 2},
  };
  for (const auto& c : cases) {
    const FoundHoles found(c.part);
    EXPECT_TRUE(found.outcome.ok()) << c.what;
    EXPECT_EQ(found.chains.Count(), c.holes) << c.what;
  }
}

TEST(Holes, ReachAsFarAsTheirWallBesideABrokenEdge) {
  // Lowers the top by 9 where x is above 0, so the step runs through the hole's axis: half the
  // mouth lies at z = 0 and half at z = -9. Only the lower half gets the bevel.
  const Part stepped = Plate(20) - Block(60, 70, 9).At(30, 0);
  const FRPosition lowerMouth(5, 0, -9);
  for (const double depth : {14., 30.}) {
    const FoundHoles found(Chamfer(stepped - Drill(10, depth), 0.5, {lowerMouth}));
    ASSERT_EQ(found.chains.Count(), 1);
    // Counted from the higher half of the mouth: the 14 deep hole gives 14, and the 30 deep one
    // stops at the plate's 20.
    EXPECT_NEAR(Depth(*found.chains[0]), std::min(depth, 20.), 1e-6);
    EXPECT_EQ(found.chains[0]->GetChainType(), depth < 20 ? FRChainType::ConvexConcave : FRChainType::Through);
  }
}

TEST(Holes, BossesAndBallEndsOnRequest) {
  FRHoleRecognizerControls controls;
  controls.SetRecognizeBossFlag(1);
  const FoundHoles bosses(Plate(10) + Cylinder(12, 8).At(0, 0, 8) - Drill(4, 30).At(20, 0), controls);
  ASSERT_EQ(bosses.chains.Count(), 2);
  int protrusions = 0;
  for (const FRHoleChain* chain : bosses.chains) protrusions += chain->GetVolumeType() == FRHoleVolumeType::Protrusion;
  EXPECT_EQ(protrusions, 1);

  FRHoleRecognizerControls spherical;
  spherical.SetRecognizeSphericalHolesFlag(1);
  // The ball is as wide as the hole and centred on its floor, so its lower half carries on the
  // wall without a step.
  for (const Part& ball : {Sphere(8), Sphere(8).Facing(1, 0, 0)}) {
    const FoundHoles found(Plate(20) - Drill(8, 10) - ball.At(0, 0, -10), spherical);
    ASSERT_EQ(found.chains.Count(), 1) << "however the sphere's axis lies";
    EXPECT_EQ(found.chains[0]->GetFeatures().Count(), 2);
  }
}

TEST(Holes, CutLengthwiseAreOneOnRequest) {
  FRHoleRecognizerControls combining;
  combining.SetCombineDisconnectedHolesFlag(1);
  const Part bore = Plate(20) - Drill(20, 30), keyed = bore - Block(40, 4, 30);
  // Half the 4 mm keyway over the radius of 10 is 0.2, so each gap is 0.4027 rad. Two gaps leave a
  // wrap angle of 5.478, and four leave 4.672.
  const double gap = 2 * std::asin(0.2);  // as seen from the axis
  const struct {
    const char* what;
    Part part;
    // Features found without and with combining. The lugs stay at 2, where each has a complete
    // hole of its own.
    int pieces, whole;
    double wrapAngle;
  } cases[] = {
      {"keyway on both sides", keyed, 2, 1, 2 * FR_PI - 2 * gap},
      {"crossed keyways", keyed - Block(4, 40, 30), 4, 1, 2 * FR_PI - 4 * gap},
      {"in two lugs", Block(60, 30, 30) - Block(20, 40, 20) - Drill(8, 80).Facing(1, 0, 0).At(40, 0, -10), 2, 2,
       2 * FR_PI},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(FoundHoles(c.part).features.Count(), c.pieces) << c.what;
    const FoundHoles found(c.part, combining);
    EXPECT_EQ(found.features.Count(), c.whole) << c.what;
    EXPECT_EQ(found.chains.Count(), c.whole) << c.what;
    for (const FRHoleFeature* hole : found.features)
      EXPECT_NEAR(hole->GetParam()->GetWrapAngle(), c.wrapAngle, 1e-6) << c.what;
  }
}

TEST(Holes, GroovesAreHoleAndBossOnRequest) {
  // The tube's centre lies 1 above the face and its radius is 3, so the groove is 3 - 1 = 2 deep,
  // seen from either of its walls.
  const Part groove = Plate(20) - Torus(15, 3).At(0, 0, 1);
  EXPECT_EQ(FoundHoles(groove).features.Count(), 0);
  FRHoleRecognizerControls mixed;
  mixed.SetRecognizeMixedTypeHoleFlag(1);
  const FoundHoles found(groove, mixed);
  ASSERT_EQ(found.features.Count(), 1);
  FRHoleFeature* feature = found.features[0];
  double depth1 = 0, depth2 = 0;
  FRHoleVolumeType type1 = FRHoleVolumeType::None, type2 = FRHoleVolumeType::None;
  GetMixedTypeFeatureParam(feature, depth1, depth2, type1, type2);
  EXPECT_NEAR(depth1, 2, 1e-9);
  EXPECT_NEAR(depth2, 2, 1e-9);
  EXPECT_TRUE((type1 == FRHoleVolumeType::Depression && type2 == FRHoleVolumeType::Protrusion) ||
              (type1 == FRHoleVolumeType::Protrusion && type2 == FRHoleVolumeType::Depression));
}

TEST(Holes, AreFoundOnSurfaceModelsOfEitherSense) {
  for (const bool reversed : {false, true}) {
    MOD_BODY body = Plate(10) - Drill(6, 20);
    if (reversed) body.reverse();
    AFRList<FRHoleFeature*> features;
    const MOD_FACE wall = FaceAt(body, {3, 0, -5});
    ASSERT_TRUE(FRHoleRecognizeFeaturesOnSurfaceModels(body, wall, features, FRHoleRecognizerControls()).ok());
    EXPECT_EQ(features.Count(), 1) << reversed;
    FRHoleDeleteFeatures(features);
    int sense = 0;
    mil_get_control_state(MIL_CONTROL_TYPE::bodySense, sense);
    EXPECT_EQ(sense, 1) << "the layer's control is put back";
  }
}

TEST(Holes, SpreadFromAPickedFace) {
  const MOD_BODY body = Plate(10) - Drill(6, 20) - Drill(10, 4) - Drill(5, 20).At(30, 0);
  const struct {
    QvbLocalPropagation spread;
    int features;
  } cases[] = {{QvbLocalPropagation::None, 1}, {QvbLocalPropagation::Coaxial, 2}};
  for (const auto& c : cases) {
    AFREntList<FRFACE> picked;
    // On the 6 mm wall, below the counterbore's floor at z = -4. Coaxial spread adds the
    // counterbore; the 5 mm hole at x = 30 has another axis and stays out.
    picked.Append(FaceAt(body, {3, 0, -7}));
    AFRList<FRHoleFeature*> features;
    FRHoleInteractiveControls spread;
    spread.SetLocalPropagation(c.spread);
    EXPECT_TRUE(FRHoleRecognizeLocalFeatures(picked, features, FRHoleRecognizerControls(), spread).ok());
    EXPECT_EQ(features.Count(), c.features);
    FRHoleDeleteFeatures(features);
  }
}

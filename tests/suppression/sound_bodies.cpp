/*
 * Gives FRSuppressor lists of faces that are incomplete, too wide or wrongly labelled. For the
 * first group either answer will do, but it has to be honest: a success must leave the volume of
 * the part without the feature, and a refusal the volume of the part as it was. The second group
 * must be refused, because the change of volume would contradict the type of the feature.
 */
#include <gtest/gtest.h>

#include "tests/suppression/removal.h"

// A host may be refused, but what it gets is a sound body, and the one that it asked for.
TEST(SoundBodies, AreAllThatARemovalLeaves) {
  const Part plate = Plate(4), shaft = Cylinder(20, 40);
  // The boss ends at z = 16 and is bored from below up to z = 8. When it goes, the bore must still
  // run through the plate, so `without` keeps a hole there.
  const Part boss = plate + Block(20, 20, 16).At(0, 0, 16), block = plate + Block(30, 20, 8).At(0, 0, 8);
  const Part step = Block(30, 20, 10) - Block(10, 30, 5).At(10, 0);
  const Part head = Cylinder(40, 5) + Cylinder(22, 3).At(0, 0, 3) + Cylinder(30, 10).At(0, 0, 13);
  const Part bored = head - Cylinder(10, 18).At(0, 0, 13);
  const std::vector<FRPosition> bossFaces{{0, 0, 16}, {10, 0, 14}, {-10, 0, 14}, {0, 10, 14}, {0, -10, 14}};
  // Halving the part splits the chamfer, and the table names one piece: at a depth of 0.8 the
  // chamfer of 1.6 has come to 5 + 0.8 = 5.8 from the axis.
  const Part chamfered = InHalves(Chamfer(plate - Drill(10, 4), 1.6, {{5, 0, 0}}));
  const struct {
    const char* what;
    Part part;
    std::vector<FRPosition> faces;
    Part without;
  } cases[] = {
      {"boss drilled from below", boss - Cylinder(8, 12).At(0, 0, 8), bossFaces, plate - Cylinder(8, 4)},
      {"the same with a square hole", boss - Block(10, 10, 12).At(0, 0, 8), bossFaces, plate - Block(10, 10, 4)},
      {"floor of a flat on a shaft", shaft - Block(20, 40, 15).At(18, 0, -10), {{8, 0, -17}}, shaft},
      {"top and two walls of a block", block, {{0, 0, 8}, {15, 0, 4}, {0, 10, 4}}, plate},
      {"front, top and back of a step", step, {{-5, -10, -5}, {-5, 0, 0}, {-5, 10, -5}}, step},
      {"neck round a bore", bored, {{11, 0, 1.5}}, bored},
      {"half of a hole's chamfer", chamfered, {{0, -5.8, -0.8}}, chamfered},
  };
  for (const auto& c : cases)
    for (const int loopIndependent : {0, 1}) {
      SCOPED_TRACE(testing::Message() << c.what << ", each loop by itself: " << loopIndependent);
      const MOD_BODY body = c.part;
      FRVolumeFeature feature(FacesAt(body, c.faces), {}, FRVolumeType::neither);
      FRDeleteFacesControls controls;
      controls.LoopIndependentHealingFlag = loopIndependent;
      const int isGone = FRSuppressor().DeleteFaces(body, &feature, controls);
      // Where the table gives the part itself as `without`, the volume may not change whatever the
      // answer is.
      EXPECT_NEAR(VolumeOf(body), VolumeOf(isGone ? c.without : c.part), 1e-6);
      EXPECT_TRUE(body.check());
    }
}

// As where a host picks the wrong faces.
TEST(SoundBodies, GainOrLoseWhatTheHostSaid) {
  const Part plate = Plate(10);
  // The labels are swapped: closing the hole adds material although it is called a protrusion, and
  // removing the boss takes some away although it is called a depression.
  for (const auto& [part, type] : {std::pair(plate - Drill(6, 5), FRVolumeType::protrusion),
                                   std::pair(plate + Block(8, 8, 5).At(0, 0, 5), FRVolumeType::depression)}) {
    const MOD_BODY body = part;
    FRVolumeFeature feature = FeatureOf(body, plate, type);
    EXPECT_FALSE(FRSuppressor().DeleteFaces(body, &feature, FRDeleteFacesControls()));
    EXPECT_NEAR(VolumeOf(body), VolumeOf(part), 1e-6);
  }
}

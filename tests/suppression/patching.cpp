/*
 * Runs FRSmartSuppressor::SuppressFeatureByPatching on parts that are built in place. Where a
 * patch is wanted, FeatureOf finds the feature's faces by comparing the body with the plain plate,
 * and the result must have the plate's volume and pass check(). Where a refusal is wanted, a
 * snapshot taken before the call must equal one taken after it.
 */
#include <gtest/gtest.h>

#include "tests/modeler/snapshot.h"
#include "tests/suppression/removal.h"

TEST(Patching, CoversTheMouth) {
  const Part plate = Plate(10) - Block(4, 4, 4).At(-40, 0, -3);  // a hollow that no face outside leads to
  const struct {
    const char* what;
    Part part;
  } cases[] = {
      {"one face round a hole", plate - Drill(6, 5)},
      {"one face round a pocket", plate - Block(20, 20, 5)},
      {"a boss", plate + Cylinder(8, 5).At(0, 0, 5)},
      {"top and both ends of a slot", plate - Block(8, 80, 4)},
      {"a hole across an edge", plate - Drill(8, 20).At(50, 10)},
  };
  for (const auto& c : cases) {
    MOD_BODY body = c.part;
    FRVolumeFeature feature = FeatureOf(body, plate);
    ASSERT_TRUE(FRSmartSuppressor().SuppressFeatureByPatching(body, &feature)) << c.what;
    // The hollow in the plate measures 4 x 4 x 4, so a patch that lost it would be off by 64 here.
    EXPECT_NEAR(VolumeOf(body), VolumeOf(plate), 1e-6) << c.what;
    EXPECT_TRUE(body.check()) << c.what;
  }
}

TEST(Patching, RefusalLeavesTheBody) {
  const Part plate = Plate(10);
  const struct {
    const char* what;
    Part part;
  } cases[] = {
      {"two mouths", plate - Drill(6, 20)},
      {"a mouth whose cover would cross itself", plate - Torus(12, 4).At(50, 0)},
  };
  for (const auto& c : cases) {
    MOD_BODY body = c.part;
    const std::string before = Snapshot(body);
    FRVolumeFeature feature = FeatureOf(body, plate);
    EXPECT_FALSE(FRSmartSuppressor().SuppressFeatureByPatching(body, &feature)) << c.what;
    EXPECT_FALSE(FRSmartSuppressor().SuppressFeatureByPatching(body, nullptr)) << c.what;
    EXPECT_TRUE(Snapshot(body) == before) << c.what;
  }
}

TEST(Patching, RefusesACoverThatNoFaceCanHave) {
  MOD_BODY body = Block(60, 40, 20) - Cylinder(16, 60).Facing(1, 0, 0).At(30, 0);
  AFREntList<FRFACE> faces;
  // The trough has a radius of 8, so its floor lies at z = -8, and y = 14 picks the top strip on
  // one side of it. A cover for the two would have to follow a half circle and then a straight
  // piece at either end.
  for (const FRPosition& point : {FRPosition(0, 0, -8), FRPosition(0, 14, 0)}) faces.Append(FaceAt(body, point));
  FRVolumeFeature trough(faces, {}, FRVolumeType::neither);
  const std::string before = Snapshot(body);
  EXPECT_FALSE(FRSmartSuppressor().SuppressFeatureByPatching(body, &trough));
  EXPECT_TRUE(Snapshot(body) == before);
}

/*
 * Compares the solid made from a feature's faces with the change in the body's volume when the
 * feature goes. CreateSolidFromFaces has to leave the body as it was, while
 * DeleteFacesAndCreateSolid changes it, so volumes and snapshots are taken before the calls. Other
 * tests cover features for which no solid may be made, and iValidateFeature, which tells whether
 * faces fit a body and a volume type.
 */
#include <gtest/gtest.h>

#include "tests/modeler/snapshot.h"
#include "tests/suppression/removal.h"

TEST(FeatureSolid, IsTheVolumeThatTheRemovalChanges) {
  // The channel leaves walls 6 thick above and below a gap of 8. A hole of depth 20 through both
  // removes 2 x 6 of its length, not 20.
  const Part plate = Plate(10), channel = Plate(20) - Block(80, 80, 8).At(0, 0, -6), shaft = Cylinder(40, 40);
  // Each cut leaves the shaft on one side of y = 0; joined again, its round wall consists of two
  // faces.
  const Part half = Block(80, 80, 80), inHalves = (shaft - half.At(0, 40, 20)) + (shaft - half.At(0, -40, 20));
  const struct {
    const char* what;
    Part part, plain;
    FRVolumeType type;
  } cases[] = {
      {"hole", plate - Drill(6, 5), plate, FRVolumeType::depression},
      {"hole through two walls", channel - Drill(6, 20), channel, FRVolumeType::depression},
      {"hole into a round side", shaft - Part(Drill(6, 10)).Facing(1, 0, 0).At(20, 0, -20), shaft,
       FRVolumeType::depression},
      {"slot", plate - Block(8, 80, 4), plate, FRVolumeType::depression},
      {"groove round a shaft in two halves", inHalves - (Cylinder(50, 6) - Cylinder(30, 6)).At(0, 0, -15), inHalves,
       FRVolumeType::depression},
      {"chamfer round a shaft's end", Chamfer(shaft, 2, {{0, 20, 0}}), shaft, FRVolumeType::depression},
      {"boss", plate + Block(8, 8, 5).At(0, 0, 5), plate, FRVolumeType::protrusion},
  };
  for (const auto route : {eFRDeleteFaceOption::smartOnly, eFRDeleteFaceOption::modelerOnly})
    for (const auto& c : cases) {
      SCOPED_TRACE(testing::Message() << c.what << ", order " << static_cast<int>(route));
      MOD_BODY body = c.part, alone, removed;
      body.SetSuppressionOrderType(route);
      // Removing the boss makes the body smaller, removing the others makes it larger; the solid's
      // volume is positive either way.
      const double taken = std::abs(VolumeOf(body) - VolumeOf(c.plain));
      FRVolumeFeature feature = FeatureOf(body, c.plain, c.type);
      const std::string before = Snapshot(body);
      EXPECT_TRUE(FRSuppressor().CreateSolidFromFaces(body, &feature, alone, 0));
      EXPECT_NEAR(VolumeOf(alone), taken, 1e-6);
      EXPECT_TRUE(Snapshot(body) == before);
      ASSERT_TRUE(FRSuppressor().DeleteFacesAndCreateSolid(body, &feature, FRDeleteFacesControls(), removed));
      EXPECT_NEAR(VolumeOf(removed), taken, 1e-6);
      EXPECT_TRUE(removed.check());
      // Both solids come from the suppressor and not from Part::Body, so the test has to delete
      // them itself.
      alone.delete_body();
      removed.delete_body();
    }
}

/// The borders around the pocket don't tell how the bore ends in what fills it.
TEST(FeatureSolid, IsMadeWhereABoreRunsIntoAPocket) {
  const Part box = Block(60, 40, 20), pocket = box - Block(40, 20, 15);
  // The bore runs from y = 20 to 5, and the pocket's wall stands at y = 10, so its last 5 lie in
  // the open pocket. That wall is picked at x = 18, clear of the bore's mouth.
  const MOD_BODY body = pocket - Part(Drill(4, 15)).Facing(0, 1, 0).At(0, 20, -8);
  const double before = VolumeOf(body);
  FRVolumeFeature feature(FacesAt(body, {{0, 0, -15}, {20, 0, -8}, {-20, 0, -8}, {18, 10, -8}, {0, -10, -8}}), {},
                          FRVolumeType::depression);
  MOD_BODY solid;
  ASSERT_TRUE(FRSuppressor().DeleteFacesAndCreateSolid(body, &feature, FRDeleteFacesControls(), solid));
  EXPECT_NEAR(VolumeOf(solid), VolumeOf(body) - before, 1e-3);
  EXPECT_TRUE(solid.check());
  solid.delete_body();
}

/// The corner gets sharp again, and takes a little beyond the hole along.
TEST(FeatureSolid, IsMadeForAHoleThroughARoundCorner) {
  const Part pocket = Fillet(Block(40, 30, 20), 4, {{20, 15, -10}, {-20, 15, -10}, {20, -15, -10}, {-20, -15, -10}});
  const MOD_BODY body = Block(80, 60, 20) - pocket.At(0, 0, 10) - Drill(8, 40).At(16.5, 11.5);
  FRVolumeFeature hole(FacesAt(body, {{16.5, 7.5, -15}}), {}, FRVolumeType::depression);
  MOD_BODY solid;
  ASSERT_TRUE(FRSuppressor().DeleteFacesAndCreateSolid(body, &hole, FRDeleteFacesControls(), solid));
  // Below the pocket's floor the hole has pi x 16 x 10 = 502.655. Above it, the hole reaches 0.5
  // past the walls at x = 20 and y = 15, which adds two slivers of 13.08 over the depth of 10.
  EXPECT_NEAR(VolumeOf(solid), 528.816, 1e-3);
  solid.delete_body();
}

/// Without the round bottom of a groove its sides would meet below it, and cross what is left out.
TEST(FeatureSolid, DoesNotRunThroughItself) {
  // The chamfers become slopes from y = 10, z = 1 to y = 4, z = -5, and likewise on the other
  // side. Extended, they meet at z = -9, while the round bottom ends at z = -8.
  const Part sides = Chamfer(Block(60, 20, 16), 6, {{0, 10, -16}, {0, -10, -16}}).At(0, 0, 11);
  const MOD_BODY body = Block(30, 40, 20) - sides - Cylinder(10, 60).Facing(1, 0, 0).At(30, 0, -3);
  FRVolumeFeature bottom(FacesAt(body, {{0, 1, -7.9}, {0, -1, -7.9}}), {}, FRVolumeType::neither);
  MOD_BODY solid;
  EXPECT_FALSE(FRSuppressor().CreateSolidFromFaces(body, &bottom, solid, 0));
  EXPECT_TRUE(solid.isNULL());
}

/// A hole and a boss that go together.
TEST(FeatureSolid, IsNotMadeWhenTheBodyAlsoLosesMaterial) {
  // Filling the hole adds about 503 and dropping the boss takes about 471, so no single solid
  // stands for the change. The faces can still be deleted, and the solid then stays null.
  const Part plate = Plate(20) - Drill(8, 10) + Cylinder(10, 6).At(30, 0, 6);
  for (const auto route : {eFRDeleteFaceOption::smartOnly, eFRDeleteFaceOption::modelerOnly}) {
    MOD_BODY body = plate, solid;
    body.SetSuppressionOrderType(route);
    const AFREntList<FRFACE> faces = FacesAt(body, {{4, 0, -5}, {0, 0, -10}, {35, 0, 3}, {30, 0, 6}});
    FRVolumeFeature feature(faces, {}, FRVolumeType::depression);
    EXPECT_FALSE(FRSuppressor().CreateSolidFromFaces(body, &feature, solid, 0));
    EXPECT_TRUE(solid.isNULL());
    EXPECT_TRUE(FRSuppressor().DeleteFacesAndCreateSolid(body, &feature, FRDeleteFacesControls(), solid));
    EXPECT_TRUE(solid.isNULL());
    EXPECT_EQ(body.num_faces(), 6);
  }
}

/// The sides of the bar and of the cap round its end lie in one plane each, with edges between them.
TEST(FeatureSolid, IsOnePieceWhereFacesOfOnePlaneMeet) {
  const Part bar = Block(40, 10, 6), layer = Block(28, 10, 2).At(0, 0, 2);
  const Part cap = Chamfer(Block(10, 10, 10), 2, {{5, 0, 0}}).At(-19, 0, 2);
  MOD_BODY body = bar + (cap - bar) + layer, solid;
  AFREntList<FRFACE> faces;
  for (const FRPosition& p : {FRPosition(-24, 0, -3), {-20, 0, 2}, {-15, 0, 1}, {-14, 0, -7}, FRPosition(-19, 0, -8)}) {
    faces.Append(FaceAt(body, p));
  }
  FRVolumeFeature feature(faces, {}, FRVolumeType::protrusion);
  body.SetSuppressionOrderType(eFRDeleteFaceOption::modelerOnly);
  ASSERT_TRUE(FRSuppressor().DeleteFacesAndCreateSolid(body, &feature, FRDeleteFacesControls(), solid));
  // This is the whole cap, 10 x 10 x 10 less 20 for its chamfer, including the stretch of the bar
  // inside it. The 8 faces are the five named, one on each side, and the cut at x = -14.
  EXPECT_NEAR(VolumeOf(solid), 980, 1e-6);
  EXPECT_EQ(solid.num_faces(), 8);
  EXPECT_TRUE(solid.check());
  solid.delete_body();
}

// The feature is a hole, so calling it a protrusion has to fail, while neither leaves the kind
// open and succeeds.
TEST(FeatureSolid, IsNotMadeInsideOut) {
  const Part plate = Plate(10);
  const struct {
    FRVolumeType type;
    int made;
  } cases[] = {{FRVolumeType::depression, 1}, {FRVolumeType::protrusion, 0}, {FRVolumeType::neither, 1}};
  for (const auto& c : cases) {
    const MOD_BODY body = plate - Drill(6, 5);
    MOD_BODY solid;
    FRVolumeFeature feature = FeatureOf(body, plate, c.type);
    EXPECT_EQ(FRSmartSuppressor().CreateSolidFromFaces(body, &feature, {}, solid), c.made) << int(c.type);
    EXPECT_EQ(!solid.isNULL(), c.made) << int(c.type);
    solid.delete_body();
  }
}

TEST(FeatureSolid, HasItsFacesOnTheBody) {
  // The twin's top coincides with the body's, which gives two faces on one. The larger block's top
  // reaches beyond the body, and its side at x = 10 lies off the body, whose side is at x = 5.
  const MOD_BODY body = Block(10, 10, 10), twin = Block(10, 10, 10), larger = Block(20, 20, 10);
  MOD_BODY turned = FaceAt(body, {0, 0, 0}).make_sheet();
  // Turned over, the sheet looks down into the body, as the faces of a depression have to; a
  // boss's look outward.
  turned.reverse();
  const MOD_FACE top = FaceAt(body, {0, 0, 0});
  const struct {
    const char* what;
    std::vector<MOD_FACE> faces;
    FRVolumeType type;
    int valid;
  } cases[] = {
      {"a boss's top", {top}, FRVolumeType::protrusion, 1},
      {"looking into the hole", {turned.face()}, FRVolumeType::depression, 1},
      {"the wrong way", {top}, FRVolumeType::depression, 0},
      {"neither way", {top}, FRVolumeType::neither, 0},
      {"two on one", {top, FaceAt(twin, {0, 0, 0})}, FRVolumeType::protrusion, 0},
      {"too large", {FaceAt(larger, {0, 0, 0})}, FRVolumeType::protrusion, 0},
      {"on no face", {FaceAt(larger, {10, 0, -5})}, FRVolumeType::protrusion, 0},
      {"nothing", {}, FRVolumeType::protrusion, 0},
  };
  for (const auto& c : cases) {
    AFREntList<FRFACE> faces;
    for (const MOD_FACE& face : c.faces) faces.Append(face);
    FRVolumeFeature feature(faces, {}, c.type);
    EXPECT_EQ(FRSuppressor().iValidateFeature(&feature, body), c.valid) << c.what;
  }
  turned.delete_body();
}

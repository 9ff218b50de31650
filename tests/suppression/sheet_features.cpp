/*
 * Suppresses features of a sheet by lifting them to the level of a neighbouring face, which then
 * takes them in. LevelledSheet does the setting up: it stitches the upward faces of a solid into
 * one sheet, makes a feature with a level for each point named, and has an FRSheetSuppressor build
 * a model from them. The tests then suppress the first feature and read number of faces, edges,
 * areas and levels to see who took it. Refusals must leave both the sheet and its levels alone.
 */
#include <gtest/gtest.h>

#include <memory>

#include "tests/modeler/snapshot.h"
#include "tests/suppression/removal.h"

namespace {

struct Level {
  FRPosition at;
  int level;
};

/// The top of a part as a sheet, with a level for each face named.
class LevelledSheet {
 public:
  LevelledSheet(const MOD_BODY& part, const std::vector<Level>& levels) {
    MODENT_LIST faces, tops;
    part.all_faces(faces);
    for (const MOD_FACE face : faces)
      if (face.is_planar() && face.planar_normal().z() > 0.5) tops.push(face.make_sheet());
    mil_modeler->StitchBodies(tops, sheet, 0);
    // The stitched sheet is a body of its own, so the single sheets have to be deleted here.
    for (MOD_BODY top : tops) top.delete_body();

    AFRList<FRUtilSheetFeature*> all;
    for (const Level& level : levels) {
      features.emplace_back(new FRUtilSheetFeature);
      // The face is looked up in the stitched sheet, not in the part, so the stitching must come
      // first.
      features.back()->AddFeatureFace(FaceAt(sheet, level.at));
      features.back()->SetFeatureLevel(level.level);
      all.Append(features.back().get());
    }
    // Features get their faces and levels before this call, which builds the model from them.
    model = suppressor.InitializeSheetSuppressionModel(sheet, all);
  }
  ~LevelledSheet() { sheet.delete_body(); }

  /// The feature of the first face named.
  int Suppress(FRSheetSuppressionType type, int level = -1, int merges = 1) {
    // The level counts for GivenLevel; its default of -1 is for the calls that choose by comparing
    // levels.
    FRSheetSuppressorControls controls;
    controls.SetSuppressionType(type);
    controls.SetSuppressionLevel(level);
    controls.SetMergeCreatedFacesFlag(merges);
    return suppressor.SuppressFeature(model, features[0].get(), &controls);
  }
  // Looks the face up anew by its position, because the face that lay there before may have been
  // merged into another.
  int LevelAt(const FRPosition& point) const { return model->GetFaceLevel(FaceAt(sheet, point)); }

  MOD_BODY sheet;
  // The suppressor is handed plain pointers to these. Members are destroyed in reverse order, so
  // the suppressor goes first and the features after it.
  std::vector<std::unique_ptr<FRUtilSheetFeature>> features;
  FRSheetSuppressor suppressor;
  FRSheetSuppressionModel* model = nullptr;
};

// One point on the tile in the middle and one on the face at either side of it, for most of the
// parts below.
const FRPosition kLeft(-45, 0, 0), kMiddle(0, 0, 0), kRight(45, 0, 0);

// The blocks touch at x = 0, and the top stays split there into two faces of 50 x 60.
Part Halves() {
  return Block(50, 60, 10).At(-25, 0) + Block(50, 60, 10).At(25, 0);
}
/// Fills what a tool cuts out, so that a face of its own remains.
Part Inlaid(const Part& part, const Part& tool) {
  return (part - tool) + tool;
}

}  // namespace

TEST(SheetFeatures, AreTakenInAtTheLevelToWhichTheyAreLifted) {
  using Type = FRSheetSuppressionType;
  // The tile of 400 lies half on each side of the seam, so each neighbour keeps 3000 - 200 = 2800.
  // If the left one takes the tile it has 3200, otherwise it stays at 2800.
  const Part across = Inlaid(Halves(), Block(20, 20, 5));
  const Part strips = Block(30, 60, 10).At(-35, 0) + Block(40, 60, 10) + Block(30, 60, 10).At(35, 0);
  const struct {
    const char* what;
    Part part;
    int left, right;
    Type type;
    int faces, edges;  // real corners stay
    double areaOnLeft;
  } cases[] = {
      {"inside one face", Inlaid(Plate(10), Block(20, 20, 5)), 2, 2, Type::LowestAbove, 1, 4, 6000},
      {"the lower of two neighbours", across, 2, 5, Type::LowestAbove, 2, 11, 3200},
      {"the higher", across, 2, 5, Type::HighestAbove, 2, 11, 2800},
      {"the one given", across, 2, 5, Type::GivenLevel, 2, 11, 2800},
      {"two neighbours at one level", across, 2, 2, Type::LowestAbove, 1, 6, 6000},
      {"only one is higher", across, 0, 5, Type::LowestAbove, 2, 11, 2800},
      {"from border to border", strips, 2, 5, Type::LowestAbove, 2, 9, 4200},
  };
  for (const auto& c : cases) {
    LevelledSheet model(c.part, {{kMiddle, 1}, {kLeft, c.left}, {kRight, c.right}});
    ASSERT_TRUE(model.Suppress(c.type, 5)) << c.what;
    MODENT_LIST edges;
    EXPECT_EQ(model.sheet.num_faces(), c.faces) << c.what;
    // Worked out for the tile in one of two halves: the border has 6 edges, as the seam splits
    // front and back, and the line between the halves has 5, two pieces of the seam and three
    // sides of the tile. If both halves lie at one level, just the 6 remain.
    EXPECT_EQ(model.sheet.all_edges(edges), c.edges) << c.what;
    EXPECT_NEAR(FaceAt(model.sheet, kLeft).area(1e-4), c.areaOnLeft, 1e-6) << c.what;
    EXPECT_EQ(model.LevelAt(kLeft), c.left) << c.what;
    EXPECT_TRUE(model.sheet.check()) << c.what;
  }
}

TEST(SheetFeatures, OfSeveralFacesLeaveIslandsAlone) {
  const Part tile = Block(20, 20, 5), island = Cylinder(8, 5);
  // The ring comes in two halves, each with its part of the island cut out, so the feature has two
  // faces round a third.
  const Part ring = Plate(10) - tile + (Block(10, 20, 5).At(-5, 0) - island) + (Block(10, 20, 5).At(5, 0) - island);
  LevelledSheet model(ring + island, {{{8, 0, 0}, 1}, {kMiddle, 1}, {kLeft, 2}});
  // Added after the model was built, so the suppression has to go by the faces that the feature
  // has when it is called.
  model.features[0]->AddFeatureFace(FaceAt(model.sheet, {-8, 0, 0}));
  ASSERT_TRUE(model.Suppress(FRSheetSuppressionType::LowestAbove));
  EXPECT_EQ(model.sheet.num_faces(), 2);
  // The island has a diameter of 8, hence 16 * pi. It keeps its own face although the ring around
  // it is gone.
  EXPECT_NEAR(FaceAt(model.sheet, kMiddle).area(1e-4), 16 * FR_PI, 1e-4);
  EXPECT_EQ(model.LevelAt({8, 0, 0}), 2);
}

TEST(SheetFeatures, AreOnlyLiftedWhenNothingIsToBeMerged) {
  const Part left = Block(10, 20, 5).At(-5, 0), right = Block(10, 20, 5).At(5, 0);
  LevelledSheet model(Inlaid(Inlaid(Plate(10), left), right), {{{-5, 0, 0}, 1}, {kLeft, 2}});
  model.features[0]->AddFeatureFace(FaceAt(model.sheet, {5, 0, 0}));
  EXPECT_EQ(model.sheet.num_faces(), 3);
  EXPECT_TRUE(model.Suppress(FRSheetSuppressionType::LowestAbove, -1, 0));
  EXPECT_EQ(model.sheet.num_faces(), 2);
  // The two halves of 200 become one face of 400 at the neighbour's level, while the plate around
  // them remains a face of its own.
  EXPECT_EQ(model.LevelAt(kMiddle), 2);
  EXPECT_NEAR(FaceAt(model.sheet, kMiddle).area(1e-4), 400, 1e-6);
  EXPECT_TRUE(model.sheet.check());
}

TEST(SheetFeatures, OfOneModelMayGoWithACopyOfItsSuppressor) {
  LevelledSheet model(Inlaid(Plate(10), Block(20, 20, 5)), {{kMiddle, 1}, {kLeft, 2}});
  FRSheetSuppressor copy = model.suppressor;
  // Replaces the suppressor that built the model. The model must outlive it as long as a copy is
  // there.
  model.suppressor = FRSheetSuppressor();
  EXPECT_TRUE(copy.SuppressFeature(model.model, model.features[0].get(), nullptr));
  EXPECT_EQ(model.sheet.num_faces(), 1);
}

TEST(SheetFeatures, StayWhenAPartOfThemFindsNoTaker) {
  const Part halves = Inlaid(Inlaid(Halves(), Block(20, 20, 5).At(-25, 0)), Block(20, 20, 5).At(25, 0));
  // The tile on the left, at level 2, has a neighbour at 3, but the one on the right has only one
  // at 1. Lifting the left tile alone would tear the feature apart, so the whole is refused.
  LevelledSheet model(halves, {{{-25, 0, 0}, 2}, {kLeft, 3}, {kRight, 1}});
  model.features[0]->AddFeatureFace(FaceAt(model.sheet, {25, 0, 0}));
  const std::string before = Snapshot(model.sheet);
  EXPECT_FALSE(model.Suppress(FRSheetSuppressionType::LowestAbove));
  EXPECT_TRUE(Snapshot(model.sheet) == before);
}

TEST(SheetFeatures, RefusalLeavesSheetAndLevels) {
  using Type = FRSheetSuppressionType;
  const Part inlaid = Inlaid(Plate(10), Block(20, 20, 5));
  Part tiles = Block(40, 40, 10);
  // Gives two rows of three tiles. The feature is the middle one of the front row, and at each of
  // its two back corners four tiles meet.
  for (const double x : {-40, 0, 40})
    for (const double y : {0, 40}) tiles = tiles + Block(40, 40, 10).At(x, y);
  const struct {
    const char* what;
    Part part;
    int around;
    Type type;
  } cases[] = {
      {"nothing beside it lies as high", inlaid, 0, Type::HighestAbove},
      {"nothing lies at the level given", inlaid, 2, Type::GivenLevel},
      {"other tiles meet at its corners", tiles, 2, Type::LowestAbove},
      {"not to be lifted", inlaid, 2, Type::None},
  };
  for (const auto& c : cases) {
    LevelledSheet model(c.part, {{kMiddle, 1}, {kLeft, c.around}});
    const std::string before = Snapshot(model.sheet);
    EXPECT_FALSE(model.Suppress(c.type, 7)) << c.what;
    EXPECT_TRUE(Snapshot(model.sheet) == before) << c.what;
    EXPECT_EQ(model.LevelAt(kMiddle), 1) << c.what;
    EXPECT_EQ(model.LevelAt(kLeft), c.around) << c.what;
  }
  LevelledSheet one(inlaid, {{kMiddle, 1}, {kLeft, 2}}), other(inlaid, {{kMiddle, 1}, {kLeft, 2}});
  // Both models are built alike, so the refusal can't come from the shape or the levels, only from
  // whose model it is.
  EXPECT_FALSE(one.suppressor.SuppressFeature(other.model, other.features[0].get(), nullptr)) << "another's model";
}

/*
 * Tries McPocketSheetModel on a flat sheet divided into regions, without any pockets. Drawing
 * imprints rectangles on the sheet and makes a feature with a level for each region that a test
 * names. A model is then initialised with the sheet and the features, told to suppress one, and
 * asked which features took it in and which went away. A feature merges only into a higher level.
 */
#include <gtest/gtest.h>

#include <memory>

#include "pockets/profile/sheet_model.h"
#include "tests/pockets/parts.h"

namespace {

// The largest int, so that the surroundings lie above the other levels and are the last choice to
// merge into.
constexpr int kBase = 2147483647;

/// A sheet of 100 x 60 with rectangles drawn on it, and a feature for the face at each of the
/// points. What the points name is given as they come: 0, 1 and so on.
class Drawing {
 public:
  struct Region {
    FRPosition at;
    int level;
  };

  Drawing(std::initializer_list<Part> outlines, std::initializer_list<Region> regions) {
    const MOD_BODY plate = Plate(10);
    m_sheet = FaceAt(plate, {0, 0, 0}).make_sheet();
    // Only the plan of each block counts, not its height, as its edges are imprinted along the
    // sheet's normal.
    for (const Part& outline : outlines) {
      const MOD_BODY block = outline;
      MODENT_LIST edges;
      block.all_edges(edges);
      mil_modeler->ImprintEdgesNormalToBody(edges, m_sheet);
    }
    // Faces are looked up after all outlines are drawn, since each outline divides the sheet
    // further.
    for (const Region& region : regions) {
      m_features.push_back(std::make_unique<FRUtilSheetFeature>());
      m_features.back()->AddFeatureFace(FaceAt(m_sheet, region.at));
      m_features.back()->SetFeatureLevel(region.level);
      // The list points to the features themselves, which stay where they are when the vector of
      // their owners grows.
      m_list.Append(m_features.back().get());
    }
  }
  ~Drawing() { m_sheet.delete_body(); }
  Drawing(const Drawing&) = delete;
  Drawing& operator=(const Drawing&) = delete;

  const MOD_BODY& Sheet() const { return m_sheet; }
  const McPocketSheetModel::SheetFeatures& Features() const { return m_list; }
  FRUtilSheetFeature& operator[](std::size_t i) const { return *m_features[i]; }

  // The text is a row of places, not a number: "12" means features 1 and 2. With more than ten
  // regions it would be ambiguous.
  std::string Names(const McPocketSheetModel::SheetFeatures& features) const {
    std::string names;
    for (const FRUtilSheetFeature* feature : features)
      for (int i = 0; i < m_list.Count(); ++i)
        if (m_list[i] == feature) names += std::to_string(i);
    return names;
  }

 private:
  MOD_BODY m_sheet;
  std::vector<std::unique_ptr<FRUtilSheetFeature>> m_features;
  McPocketSheetModel::SheetFeatures m_list;
};

double AreaOf(const FRUtilSheetFeature& feature) {
  double area = 0;
  for (const MOD_FACE face : feature.GetFeatureFaces()) area += face.area(1e-6);
  return area;
}

}  // namespace

TEST(PocketSheetModel, AFeatureMergesIntoTheLowestLevelAboveIt) {
  const Part left = Block(20, 20, 1).At(-20, 0), middle = Block(20, 20, 1), right = Block(20, 20, 1).At(20, 0);
  const FRPosition inLeft(-20, 0, 0), inMiddle(0, 0, 0), inRight(20, 0, 0), outside(45, 25, 0);
  // Each square has 400. The middle with its right neighbour makes 800, with both neighbours 1200.
  // In the last row the neighbours are lower, so the base, 6000 - 1200 = 4800 before, takes in the
  // middle and comes to 5200.
  const struct {
    const char* what;
    int left, right;  // levels beside the middle, which is at 1
    const char *merged, *deleted;
    double area;
  } cases[] = {
      {"the lower of two", 3, 2, "2", "1", 800},
      {"both at once", 2, 2, "0", "12", 1200},
      {"nothing higher but the base", 0, 0, "3", "1", 6000 - 800},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const Drawing drawing({left, middle, right},
                          {{inLeft, c.left}, {inMiddle, 1}, {inRight, c.right}, {outside, kBase}});
    McPocketSheetModel model(1);
    model.InitializeSheetSuppressionModel(drawing.Sheet(), drawing.Features());
    ASSERT_EQ(model.SuppressFeature(model.GetSuppressionModel(), &drawing[1], nullptr), 1);
    EXPECT_EQ(drawing.Names(model.GetMergedFeatures()), c.merged);
    EXPECT_EQ(drawing.Names(model.GetDeletedFeatures()), c.deleted);
    EXPECT_NEAR(AreaOf(*model.GetMergedFeatures()[0]), c.area, 1e-6);
    EXPECT_TRUE(drawing[1].IsSuppressed());
  }
}

TEST(PocketSheetModel, RefusesWhatNothingCanTakeIn) {
  const Drawing drawing({Block(20, 20, 1)}, {{{0, 0, 0}, 1}, {{45, 25, 0}, 0}});
  McPocketSheetModel model(1);
  // Asked before the model is initialised, when there is nothing to merge into.
  EXPECT_EQ(model.GetMergeTargets(&drawing[0]).Count(), 0);
  model.InitializeSheetSuppressionModel(drawing.Sheet(), drawing.Features());
  // The surroundings are at 0, below the feature's 1. A refusal must not leave the feature marked
  // as suppressed.
  EXPECT_EQ(model.SuppressFeature(model.GetSuppressionModel(), &drawing[0], nullptr), 0);
  EXPECT_FALSE(drawing[0].IsSuppressed());
  EXPECT_EQ(model.SuppressFeature(model.GetSuppressionModel(), nullptr, nullptr), 0);
}

TEST(PocketSheetModel, EmptiesNestedPocketsOnPaperAndOnTheSheet) {
  for (const int simulated : {1, 0}) {
    SCOPED_TRACE(simulated);
    const Drawing drawing({Block(40, 30, 1), Block(10, 10, 1)},
                          {{{0, 0, 0}, 0}, {{15, 10, 0}, 1}, {{45, 25, 0}, kBase}});
    McPocketSheetModel model(simulated);
    model.InitializeSheetSuppressionModel(drawing.Sheet(), drawing.Features());
    const FRSheetSuppressorControls controls;
    // From the inside out: the second round empties the pocket that has just taken in the first.
    for (const std::size_t inner : {0, 1}) {
      EXPECT_EQ(drawing.Names(model.GetMergeTargets(&drawing[inner])), std::to_string(inner + 1));
      ASSERT_EQ(model.SuppressFeature(model.GetSuppressionModel(), &drawing[inner], &controls), 1);
      EXPECT_EQ(drawing.Names(model.GetMergedFeatures()), std::to_string(inner + 1));
    }
    // On paper the inner square, the ring and the rest stay separate faces; on the sheet the
    // borders go and one face is left.
    EXPECT_EQ(drawing.Sheet().num_faces(), simulated ? 3 : 1);
  }
}

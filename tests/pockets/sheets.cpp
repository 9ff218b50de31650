/*
 * Checks how levels are put in order, made from regions and copied, with hand-made groups in place
 * of those of a view. Levels gives each sheet a floor group of its own and, through Open, the
 * floors that it opens onto. The tree reorders the list in place, and Order reads the ids back
 * from it.
 */
#include <gtest/gtest.h>

#include "pockets/pool/pocket_util.h"
#include "pockets/setup/sheet_tree.h"
#include "pockets/setup/view.h"

// The levels of a view, without a view.

namespace {

using Ids = std::vector<int>;

/// Levels whose floors are groups of their own; each may open onto the floors of others.
class Levels {
 public:
  // The lists point into both vectors, so these get their full size here and must not grow later.
  explicit Levels(const std::vector<double>& depths) : m_sheets(depths.size()), m_floors(depths.size()) {
    for (std::size_t i = 0; i < depths.size(); ++i) {
      m_sheets[i].Id = static_cast<int>(i) + 1;
      m_sheets[i].Depth = depths[i];
      m_sheets[i].Kind = depths[i] > 0 ? 1 : 2;
      m_sheets[i].FloorGroups.Append(&m_floors[i]);
      list.Append(&m_sheets[i]);
    }
  }
  // Takes ids, which count from 1, not places.
  void Open(int sheet, int onto) { m_sheets[sheet - 1].SupportGroups.Append(&m_floors[onto - 1]); }
  Ids Order() const {
    Ids ids;
    for (const McPocketSheetFeature* sheet : list) ids.push_back(sheet->Id);
    return ids;
  }

  AFRList<McPocketSheetFeature*> list;

 private:
  std::vector<McPocketSheetFeature> m_sheets;
  std::vector<McPocketVisibleFaceGroup> m_floors;
};

}  // namespace

TEST(PocketSheets, ChildrenComeFirst) {
  // Openings outweigh depth: with depths of 30, 10 and 20 and sheet 2 opening onto 1, the deepest
  // waits until the end and the order is 3, 2, 1. Equal depths go by id. Sheets that open onto
  // each other or onto themselves must still come out once each.
  const struct {
    const char* what;
    std::vector<double> depths;
    std::vector<std::pair<int, int>> openings;
    Ids order;
  } cases[] = {
      {"unrelated: none first, then the deepest, then the oldest", {5, 0, 2, 5}, {}, {2, 1, 4, 3}},
      {"stairs", {10, 20, 30}, {{3, 2}, {2, 1}}, {3, 2, 1}},
      {"a deep pocket that a shallow one is sunk into", {30, 10, 20}, {{2, 1}}, {3, 2, 1}},
      {"two that open onto each other", {10, 20}, {{1, 2}, {2, 1}}, {2, 1}},
      {"one that opens onto itself, and its parent", {30, 20, 10}, {{1, 1}, {1, 2}}, {3, 1, 2}},
      {"through a floor", {0, 10}, {{1, 2}}, {1, 2}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    Levels levels(c.depths);
    for (const auto& [sheet, onto] : c.openings) levels.Open(sheet, onto);
    McPocketSheetTree().Build(levels.list);
    EXPECT_EQ(levels.Order(), c.order);
  }
}

TEST(PocketSheets, WhatRisesFromALevelHasTheLevelAsSupport) {
  McPocketVisibleFaceGroup level, post;
  level.Depth = 20;
  post.Depth = 5;
  McPocketSheetRegion region;
  region.Group = &level;
  region.Kind = 4;
  region.FloorGroups.Append(&level);
  AFRList<McPocketSheetFeature*> sheets;
  EXPECT_EQ(CreateSheetFeature(&region, sheets), 0) << "nothing rises";
  // Now something rises: the post becomes the floor of the new sheet, at depth 5, and the region's
  // own floor turns into its support.
  region.SupportGroups.Append(&post);
  ASSERT_EQ(CreateSheetFeature(&region, sheets), 1);
  const std::unique_ptr<McPocketSheetFeature> sheet(sheets[0]);
  EXPECT_EQ(sheet->Depth, 5);
  EXPECT_EQ(sheet->FloorGroups[0], &post);
  EXPECT_EQ(sheet->SupportGroups[0], &level);
}

TEST(PocketSheets, CopiesOwnTheirLevelAndKeepTheirFillets) {
  McPocketVisibleFaceGroup fillet, other;
  McPocketSheetFeature source, copy;
  source.LevelRecord = std::make_unique<FRUtilSheetFeature>();
  source.LevelRecord->SetFeatureLevel(3);
  source.FloorFilletGroups.Append(&other);
  copy.FloorFilletGroups.Append(&fillet);
  // The copy has no level record yet, so the assignment has to make one.
  copy = source;
  EXPECT_EQ(copy.FloorFilletGroups[0], &fillet);
  ASSERT_NE(copy.LevelRecord.get(), source.LevelRecord.get());
  EXPECT_EQ(copy.LevelRecord->GetFeatureLevel(), 3);
}

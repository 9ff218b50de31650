#include "fr/parameterisers/param_utils.h"

#include <gtest/gtest.h>

#include "tests/solids.h"

TEST(ParamUtils, BoundsFacesWithoutTheirOpenings) {
  const Part opened = Plate(20) - Block(40, 30, 8) - Drill(6, 20).At(35, 0);
  const struct {
    const char* what;
    MOD_BODY body;
    std::vector<FRPosition> faces;
    int coedges;
  } cases[] = {
      {"around a pocket and a hole", opened, {{-45, 0, 0}}, 4},
      {"of several faces", Plate(20), {{0, 0, 0}, {50, 0, -10}}, 6},
  };
  for (const auto& c : cases) {
    AFREntList<FRCOEDGE> border;
    TXPParamUtils().GetBoundaryCoedges(FacesAt(c.body, c.faces), border);
    EXPECT_EQ(border.Count(), c.coedges) << c.what;
  }
}

TEST(ParamUtils, ListsWhatBelongsToTheGivenFirst) {
  const MOD_BODY row = Block(10, 20, 5) + Block(10, 20, 5).At(10, 0);
  const MOD_BODY rounded = Fillet(Block(30, 20, 5), 3, {{15, 10, -2}, {15, -10, -2}, {-15, 10, -2}, {-15, -10, -2}});
  const FRFACE top = FaceAt(row, {0, 0, 0});
  AFREntList<FRFACE> pieces;
  TXPParamUtils().CollectSplitFaces(top, pieces);
  EXPECT_EQ(pieces.Count(), 2);
  EXPECT_EQ(pieces[0], top);

  MODENT_LIST rim;
  FaceAt(rounded, {0, 0, 0}).external_loop().all_coedges(rim);
  ASSERT_EQ(rim.num_ents(), 8);
  for (const MOD_COEDGE picked : rim) {
    AFREntList<FRCOEDGE> run;
    TXPParamUtils().GetSmoothlyConnectedOrderedCoedges(picked, run);
    ASSERT_EQ(run.Count(), 8);
    EXPECT_EQ(run[0], picked);
    EXPECT_EQ(run[1], picked.next());
  }
}

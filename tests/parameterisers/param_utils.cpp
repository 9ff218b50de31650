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

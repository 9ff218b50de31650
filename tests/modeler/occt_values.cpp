#include "modeler/records/occt_values.h"

#include <gtest/gtest.h>

TEST(OpenCascadeValues, MotionsAndBoxesMeanTheSameOnBothSides) {
  const FRTransf motion = GetRotateTransf(0.7, {1, 2, 3}, {1, -1, 2}) * GetTranslateTransf({4, 0, -1});
  const FRPosition p(4, 5, 6), moved = p * motion;
  EXPECT_EQ(FromOcct(ToPnt(p).Transformed(ToTrsf(motion))), moved);
  EXPECT_EQ(p * FromOcct(ToTrsf(motion)), moved);
  EXPECT_EQ(FromOcct(ToVec({1, 0, 0}).Transformed(ToTrsf(motion))), FRVector(1, 0, 0) * motion);
  EXPECT_TRUE(FromOcct(ToBndBox({p, moved})) == FRBox(p, moved));
  EXPECT_TRUE(FromOcct(ToBndBox(FRBox())).is_empty());
}

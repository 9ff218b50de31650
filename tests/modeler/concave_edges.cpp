#include "modeler/faces/concave_edges.h"

#include <gtest/gtest.h>

#include "tests/solids.h"

TEST(ConcaveEdges, AreLookedForAgainAfterAnEdit) {
  MOD_BODY body = Plate(10) + Cylinder(12, 8).At(0, 0, 8);
  EXPECT_TRUE(HasConcaveEdge(FaceAt(body, {40, 0, 0})));
  EXPECT_FALSE(HasConcaveEdge(FaceAt(body, {40, 0, -10})));
  MODENT_LIST boss;
  boss.push(FaceAt(body, {6, 0, 4}));
  boss.push(FaceAt(body, {0, 0, 8}));
  ASSERT_TRUE(body.delete_faces_heal(boss));
  EXPECT_FALSE(HasConcaveEdge(FaceAt(body, {40, 0, 0})));
}

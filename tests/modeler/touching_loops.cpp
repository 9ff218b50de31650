#include <gtest/gtest.h>

#include "tests/modeler/euler_steps.h"
#include "tests/solids.h"

// A pit whose rim touches the outline of its face in one point. Region tracing and hole
// closing turn about that point and have to meet all that ends there.
TEST(TouchingLoops, TurningAboutTheVertexMeetsEveryEdge) {
  // A corner of a cube that points down, its rim passing the edge of the block at (10, 0, 0).
  const double h = 10 / std::sqrt(3);
  const Part block = Block(20, 20, 20), pit = Block(20, 20, 20).Facing(1, 1, 1).At(7 + h, -3 + h, -3 + 4 * h);
  MOD_BODY cut = block, tool = pit;
  ASSERT_EQ(cut.subtract(tool), 1);
  for (const MOD_BODY& body : {MOD_BODY(block - pit), cut}) {
    const MOD_VERTEX touch = VertexAt(body, {10, 0, 0});
    MODENT_LIST edges, met;
    ASSERT_EQ(touch.all_edges(edges), 5);
    MOD_COEDGE side = MOD_EDGE(edges[0]).coedge();
    if (side.GetEndVertex() != touch) side = side.partner();
    for (int i = 0; i < 5; ++i, side = side.partner().previous()) met.add(side.edge());
    EXPECT_EQ(met.num_ents(), 5);
    EXPECT_EQ(FaceAt(block - pit, {-5, 5, 0}).num_loops(), 1);
  }

  MODENT_LIST touched;
  MOD_BODY drill = Drill(4, 5).At(-5, 5);
  ASSERT_EQ(cut.subtract(drill, nullptr, &touched), 1);
  EXPECT_EQ(touched.num_ents(), 1) << "the face that was drilled";
  drill = Drill(4, 5).Facing(0, 0, -1).At(-5, 5, -20);
  touched.clear();
  ASSERT_EQ(cut.subtract(drill, nullptr, &touched), 1);
  EXPECT_EQ(touched.num_ents(), 1) << "the face with the pit is as it was";
}

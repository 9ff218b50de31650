#include <gtest/gtest.h>

#include "modeler/records.h"
#include "tests/modeler/shape_checks.h"
#include "tests/solids.h"

namespace {

int NumLoops(const MOD_BODY& body) {
  int count = 0;
  for (const MDLFace* face : InOrder(body.data()->faces))
    for (const MDLLoop* loop = face->loops; loop; loop = loop->next) ++count;
  return count;
}

}  // namespace

TEST(Boolean, KeepsOneFaceWhereTheToolContinuesIt) {
  const Part block = Block(40, 30, 20);
  const struct {
    const char* what;
    Part part, tool;
    bool unite;
    int faces, loops, edges;
  } cases[] = {
      {"pocket filled", block - Block(10, 8, 5), Block(10, 8, 5), true, 6, 6, 12},
      {"round pocket filled", block - Cylinder(10, 5), Cylinder(10, 5), true, 6, 6, 12},
      {"slot filled", block - Block(10, 30, 5), Block(10, 30, 5), true, 6, 6, 12},
      {"boss taken off", block + Block(10, 8, 5).At(0, 0, 5), Block(10, 8, 5).At(0, 0, 5), false, 6, 6, 12},
      {"step on the whole length filled", block - Block(10, 30, 5).At(15, 0), Block(10, 30, 5).At(15, 0), true, 6, 6,
       12},
      {"flat on a shaft filled", Cylinder(20, 30) - Block(30, 30, 40).At(23, 0), Cylinder(20, 30), true, 3, 4, 2},
      {"groove deepened", block - Block(10, 30, 5), Block(10, 30, 3).At(0, 0, -5), false, 10, 10, 24},
      {"hole drilled", block, Drill(6, 20), false, 7, 10, 14},
      {"contact in a face", block, Block(10, 8, 5).At(0, 0, 5), true, 11, 12, 24},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const MOD_BODY body = c.part.Body(), tool = c.tool.Body();
    const double expected = VolumeOf(c.unite ? (c.part + c.tool).Shape() : (c.part - c.tool).Shape());
    MOD_BODY changed = body;
    ASSERT_EQ(c.unite ? changed.unite(tool) : changed.subtract(tool), 1);
    MODENT_LIST edges;
    EXPECT_EQ(body.num_faces(), c.faces);
    EXPECT_EQ(NumLoops(body), c.loops);
    EXPECT_EQ(body.all_edges(edges), c.edges);
    EXPECT_NEAR(VolumeOf(body), expected, 1e-6 * expected);
    EXPECT_TRUE(IsValid(body));
    EXPECT_TRUE(tool.isNULL());
  }
}

#include <gtest/gtest.h>

#include "tests/solids.h"

namespace {

MOD_BODY SheetAt(const Part& part, const FRPosition& point) {
  return FaceAt(part.Body(), point).make_sheet();
}

}  // namespace

TEST(IntersectionEdges, AreOneForEachStretchOnAPairOfFaces) {
  const Part shaft = Cylinder(20, 30);
  const struct {
    const char* what;
    MOD_BODY first, second;
    std::vector<double> lengths;
  } cases[] = {
      {"half a plane through the axis",
       SheetAt(shaft, {10, 0, -15}),
       SheetAt(Block(40, 10, 60).At(20, 5, 10), {20, 0, -15}),
       {30}},
      {"the same, where a seam may lie",
       SheetAt(shaft, {10, 0, -15}),
       SheetAt(Block(40, 10, 60).At(-20, 5, 10), {-20, 0, -15}),
       {30}},
      {"half a plane across",
       SheetAt(shaft, {10, 0, -15}),
       SheetAt(Block(10, 40, 60).At(5, 20, 10), {0, 20, -15}),
       {30}},
      {"a plane all round",
       SheetAt(shaft, {10, 0, -15}),
       SheetAt(Block(40, 40, 60).At(0, 0, -10), {0, 0, -10}),
       {20 * FR_PI}},
      {"contact along a border", SheetAt(Block(10, 10, 10), {0, 0, 0}), SheetAt(Block(10, 10, 10), {5, 0, -5}), {10}},
      {"apart", SheetAt(Block(10, 10, 10), {0, 0, 0}), SheetAt(Block(10, 10, 10), {0, 0, -10}), {}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    MODENT_LIST edges;
    MOD_BODY wire;
    ASSERT_EQ(c.first.GetIntersectionEdges(c.second, edges, wire), 1);
    EXPECT_EQ(wire.isNULL(), c.lengths.empty());
    ASSERT_EQ(edges.num_ents(), static_cast<int>(c.lengths.size()));
    for (int i = 0; i < edges.num_ents(); ++i) {
      FRInterval limits;
      const MOD_EDGE edge = edges[i];
      EXPECT_NEAR(edge.length(), c.lengths[i], 1e-6);
      EXPECT_EQ(edge.geometry().getInterval(limits), 1);
      EXPECT_NEAR(edge.geometry().length(limits.low(), limits.high()), c.lengths[i], 1e-6);
    }
    wire.delete_body();
    for (MOD_BODY sheet : {c.first, c.second}) sheet.delete_body();
  }
}

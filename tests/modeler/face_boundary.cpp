#include <gtest/gtest.h>

#include <BRepPrimAPI_MakeWedge.hxx>

#include "modeler/records/controls.h"
#include "tests/solids.h"

namespace {

Part DrilledPlate() {
  return Plate(20) - Drill(10, 30) - Drill(6, 10).Pointed(118).At(20, 0);
}

}  // namespace

TEST(FaceBoundary, TellsOutlinesFromInnerLoops) {
  const struct {
    const char* what;
    Part part;
    FRPosition at;
    int external, inner;
  } cases[] = {
      {"plane with holes", DrilledPlate(), {-40, 0, 0}, 1, 2},
      {"bore", DrilledPlate(), {5, 0, -10}, 2, 0},
      {"drill point", DrilledPlate(), {20, 1, -11.2}, 1, 0},
      {"sphere", Sphere(10), {5, 0, 0}, 0, 0},
      {"wall with a cross hole", Cylinder(20, 30) - Cylinder(4, 15).Facing(0, 1, 0).At(0, 12, -15), {10, 0, -5}, 2, 1},
      {"part of a wall with a hole",
       Cylinder(20, 30) - Block(30, 30, 40).At(0, -15) - Cylinder(4, 30).Facing(0, 1, 0).At(0, 15, -15),
       {0, 10, -5},
       1,
       1},
      {"sphere drilled through beside its axis",
       Sphere(20) - Cylinder(4, 30).Facing(1, 2, 3).At(5, 10, 15),
       {-8, 6, 0},
       2,
       0},
      {"sphere with a flat and a dimple",
       Sphere(20) - Block(30, 30, 10).At(0, 0, 15) - Cylinder(2, 5).Facing(1, 0, 0).At(11, 0),
       {-10, 0, 0},
       1,
       1},
      {"torus with a dimple", Torus(10, 3) - Cylinder(2, 5).At(10, 0, 5), {-13, 0, 0}, 1, 0},
      {"torus with two dimples",
       Torus(10, 3) - Cylinder(2, 5).At(10, 0, 5) - Cylinder(3, 5).At(-10, 0, 5),
       {0, 13, 0},
       1,
       1},
  };
  for (const auto& c : cases) {
    const MOD_FACE face = FaceAt(c.part, c.at);
    EXPECT_EQ(face.num_external_loops(), c.external) << c.what;
    EXPECT_EQ(face.num_internal_loops(), c.inner) << c.what;
    EXPECT_EQ(face.external_loop(), face.loop()) << c.what;
  }
}

TEST(FaceBoundary, ListsEachEntityOnceOutlineFirst) {
  const MOD_BODY body = DrilledPlate();
  const MOD_FACE top = FaceAt(body, {-40, 0, 0});
  MODENT_LIST external, inner, coedges, vertices;
  EXPECT_EQ(top.all_coedges(&external, &inner), 6);
  EXPECT_EQ(external.num_ents(), 4);
  EXPECT_EQ(inner.num_ents(), 2);
  top.GetAllCoedges(coedges);
  for (int i = 0; i < 6; ++i) EXPECT_EQ(coedges[i], i < 4 ? external[i] : inner[i - 4]);
  EXPECT_EQ(top.all_vertices(vertices), 6);

  // Lists grow: what is there counts as found, but stays single.
  MODENT_LIST edges;
  EXPECT_EQ(top.all_edges(edges), 6);
  EXPECT_EQ(top.num_edges(), 6);
  EXPECT_EQ(FaceAt(body, {-50, 0, -10}).all_edges(edges), 4);
  EXPECT_EQ(edges.num_ents(), 9);
}

TEST(FaceBoundary, RunsTheOtherWayWhileBodiesAreReversed) {
  const MOD_FACE top = FaceAt(Plate(20), {0, 0, 0});
  MODENT_LIST shown, reversed;
  top.GetAllCoedges(shown);
  controls.bodySense = 0;
  top.GetAllCoedges(reversed);
  const FRUnitVector normal = top.planar_normal();
  controls.bodySense = 1;
  EXPECT_EQ(normal, -top.planar_normal());
  for (int i = 0; i < 4; ++i) EXPECT_EQ(reversed[i], shown[(4 - i) % 4]);
}

TEST(FaceNeighbours, AreFoundAcrossEdgesAndVertices) {
  const MOD_BODY body = DrilledPlate();
  const MOD_FACE top = FaceAt(body, {-40, 0, 0}), bottom = FaceAt(body, {-40, 0, -20});
  const MOD_FACE bore = FaceAt(body, {5, 0, -10}), left = FaceAt(body, {-50, 0, -10});
  MODENT_LIST all, outside, inside;
  EXPECT_EQ(top.get_adjacent_faces(all, &outside, &inside), 6);
  EXPECT_EQ(outside.num_ents(), 4);
  EXPECT_EQ(inside.num_ents(), 2);
  EXPECT_TRUE(inside.find(bore));

  EXPECT_TRUE(top.IsAdjoining(bore));
  EXPECT_TRUE(bottom.IsAdjoining(bore));
  EXPECT_FALSE(top.IsAdjoining(bottom));
  EXPECT_FALSE(top.IsAdjoining(top));

  MOD_LOOP loop;
  const MOD_COEDGE rim = top.find_common_coedge(bore, &loop);
  EXPECT_TRUE(inside.num_ents() && loop != top.loop());
  MODENT_LIST coedges;
  top.GetAllCoedges(coedges);
  EXPECT_TRUE(coedges.find(rim));
  MOD_LOOP outline = top.loop();
  EXPECT_TRUE(top.find_common_coedge(bore, &outline).isNULL());
  EXPECT_EQ(top.find_common_coedge(left, &outline),
            left.find_common_coedge_list(top).num_ents() ? top.find_common_coedge(left) : MOD_COEDGE());
  EXPECT_TRUE(top.find_common_coedge(top).isNULL());

  const MOD_BODY pyramid = Part(BRepPrimAPI_MakeWedge(10, 5, 10, 5, 5, 5, 5).Shape());
  const MOD_FACE west = FaceAt(pyramid, {2, 2, 5}), east = FaceAt(pyramid, {8, 2, 5});
  MODENT_LIST around;
  EXPECT_EQ(west.get_edge_and_vertex_adjacent_faces(around), 4);
  EXPECT_FALSE(west.AreConnected(east, 0));
  EXPECT_TRUE(west.AreConnected(east, 1));
}

#include <gtest/gtest.h>

#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakePolygon.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <BRepPrimAPI_MakeRevol.hxx>
#include <Geom_BezierCurve.hxx>
#include <TColgp_Array1OfPnt.hxx>
#include <gp.hxx>
#include <gp_Pln.hxx>

#include "tests/solids.h"

// Points on, in and near faces that are not simply connected, or closed.

namespace {

/// The area between a curve and the x axis.
TopoDS_Face Under(const TColgp_Array1OfPnt& poles) {
  const gp_Pnt first = poles.First(), last = poles.Last(), a(first.X(), 0, 0), b(last.X(), 0, 0);
  return BRepBuilderAPI_MakeFace(
      BRepBuilderAPI_MakeWire(BRepBuilderAPI_MakeEdge(new Geom_BezierCurve(poles)), BRepBuilderAPI_MakeEdge(last, b),
                              BRepBuilderAPI_MakeEdge(b, a), BRepBuilderAPI_MakeEdge(a, first)));
}
TopoDS_Face Wave() {
  TColgp_Array1OfPnt poles(1, 4);
  poles(1) = {0, 4, 0}, poles(2) = {3, 9, 0}, poles(3) = {6, -1, 0}, poles(4) = {10, 5, 0};
  return Under(poles);
}
Part WavyBar() {
  return Part(BRepPrimAPI_MakePrism(Wave(), gp_Vec(0, 0, 20)).Shape());
}
Part WavyVase() {
  return Part(BRepPrimAPI_MakeRevol(Wave(), gp::OX()).Shape());
}

/// A wall with two crests, towards x = 2 and x = 8, of which the first is cut away.
Part HalfOfTwoCrests() {
  TColgp_Array1OfPnt poles(1, 5);
  poles(1) = {0, 5, 0}, poles(2) = {2, 17, 0}, poles(3) = {5, -9, 0}, poles(4) = {8, 17, 0}, poles(5) = {10, 5, 0};
  const Part wall(BRepPrimAPI_MakePrism(Under(poles), gp_Vec(0, 0, 20)).Shape());
  return wall - Block(4.5, 60, 60).At(2.25, 0, 30);
}

/// A bar whose section is one closed curve with a corner at the origin.
Part Teardrop() {
  TColgp_Array1OfPnt poles(1, 4);
  poles(1) = {0, 0, 0}, poles(2) = {10, -8, 0}, poles(3) = {10, 8, 0}, poles(4) = {0, 0, 0};
  BRepBuilderAPI_MakeWire wire(BRepBuilderAPI_MakeEdge(new Geom_BezierCurve(poles)));
  return Part(BRepPrimAPI_MakePrism(BRepBuilderAPI_MakeFace(wire), gp_Vec(0, 0, 20)).Shape());
}

Part Clamp() {  // a C with its gap to the right
  return Plate(5, 40, 40) - Block(25, 30, 9).At(7.5, 0);
}

double Clearance(const MOD_FACE& face, const FRPosition& p) {
  double least = HUGE_VAL;
  MODENT_LIST edges;
  face.all_edges(edges);
  for (int i = 0; i < edges.num_ents(); ++i) {
    FRPosition foot;
    MOD_EDGE(edges[i]).getClosestPointOn(p, foot);
    least = std::min(least, p.distance(foot));
  }
  return least;
}

}  // namespace

TEST(FacePoints, InnerPointKeepsClearOfEveryLoopAlsoInACopy) {
  const struct {
    const char* what;
    Part part;
    FRPosition at;
    double clear;
  } cases[] = {
      {"thin ring", Cylinder(20, 5) - Drill(18, 9), {9.5, 0, 0}, 0.3},
      {"C", Clamp(), {-18, 0, 0}, 2},
      {"plate with a hole in its middle", Plate(5, 40, 40) - Drill(20, 9), {19, 0, 0}, 3},
      {"bore", Plate(5, 40, 40) - Drill(20, 9), {10, 0, -2}, 2},
      {"half a ring", Torus(10, 2) - Block(40, 20, 10).At(0, 10, 5), {0, -12, 0}, 10},
      {"ball with a flat", Sphere(20) - Block(40, 40, 20).Facing(1, 0, 0).At(26, 0), {-10, 0, 0}, 5},
      {"wavy wall", WavyBar(), {0, 4, 10}, 2},
      // An inner edge lies where the search looks first, or second, or last.
      {"angle", Plate(5, 100, 100) - Block(90, 90, 9).At(-5, -5), {0, 45, 0}, 1},
      {"angle, mirrored", Plate(5, 100, 100) - Block(90, 90, 9).At(5, 5), {0, -45, 0}, 1},
  };
  for (const auto& c : cases) {
    const MOD_BODY body = c.part;
    const MOD_FACE face = FaceAt(body, c.at);
    const FRPosition inner = face.get_point_on_face();
    EXPECT_TRUE(face.isOnFace(inner, 1)) << c.what;
    EXPECT_GT(Clearance(face, inner), c.clear) << c.what;

    MODENT_LIST faces, copies;
    MOD_BODY copy = body.copy();
    body.all_faces(faces), copy.all_faces(copies);
    int index;
    ASSERT_TRUE(faces.find(face, &index));
    EXPECT_EQ(MOD_FACE(copies[index]).get_point_on_face().distance(inner), 0) << c.what;
    copy.delete_body();
  }
}

TEST(FacePoints, InnerPointOfAFaceWithoutAreaLiesOnItsBorder) {
  BRepBuilderAPI_MakePolygon wire({20, 0, 0}, {25, 0, 0}, {30, 0, 0});
  wire.Close();
  const MOD_BODY sheet = Part(BRepBuilderAPI_MakeFace(gp_Pln(), wire.Wire()).Face());
  EXPECT_EQ(Clearance(sheet.face(), sheet.face().get_point_on_face()), 0);
}

TEST(FacePoints, TellInsideFromOutsideAndBoundary) {
  enum { off, on, edge };
  const Part plate = Plate(5, 40, 40) - Drill(20, 9),
             drilledShaft = Cylinder(20, 30) - Drill(4, 40).Facing(1, 0, 0).At(15, 0, -15);
  const struct {
    const char* what;
    Part part;
    FRPosition at, point;
    int place;
  } cases[] = {
      {"beside the hole", plate, {19, 0, 0}, {12, 0, 0}, on},
      {"in the hole", plate, {19, 0, 0}, {3, 0, 0}, off},
      {"on the rim", plate, {19, 0, 0}, {0, 10, 0}, edge},
      {"above the plate", plate, {19, 0, 0}, {12, 0, 1e-5}, off},
      {"beyond the plate", plate, {19, 0, 0}, {0, 21, 0}, off},
      {"at a corner", plate, {19, 0, 0}, {20, 20, 0}, edge},
      {"level with a corner of the C", Clamp(), {-18, 0, 0}, {0, 15, 0}, edge},
      {"in the gap of the C", Clamp(), {-18, 0, 0}, {15, 0, 0}, off},
      {"wall at its seam", drilledShaft, {0, 10, -5}, {10, 0, -5}, on},
      {"hole over the seam", drilledShaft, {0, 10, -5}, {10, 0, -15}, off},
      {"above the wall", drilledShaft, {0, 10, -5}, {10, 0, 1}, off},
      {"apex", Cone(0, 10, 5), {2, 0, -2}, {0, 0, 0}, on},
      {"beyond the apex", Cone(0, 10, 5), {2, 0, -2}, {0, 0, 0.1}, off},
      {"half a ring", Torus(10, 2) - Block(40, 20, 10).At(0, 10, 5), {0, -12, 0}, {0, -8, 0}, on},
      {"the other half", Torus(10, 2) - Block(40, 20, 10).At(0, 10, 5), {0, -12, 0}, {0, 8, 0}, off},
  };
  for (const auto& c : cases) {
    const MOD_FACE face = FaceAt(c.part, c.at);
    EXPECT_EQ(face.isOnFace(c.point, 0), c.place != off) << c.what;
    EXPECT_EQ(face.isOnFace(c.point, 1), c.place == on) << c.what;
  }
}

TEST(FacePoints, SidesEndAtTheirCorners) {
  constexpr double kLastDigits = 1.5e-10;  // by which corners of one side differ in files
  BRepBuilderAPI_MakePolygon outline;
  std::vector<gp_Pnt> beyond;
  for (int side = 0; side < 4; ++side) {
    const auto turned = [&](double x, double y) { return gp_Pnt(x, y, 0).Rotated(gp::OZ(), -side * FR_PI_by_2); };
    outline.Add(turned(-6, 10));
    outline.Add(turned(6, 10 + kLastDigits));
    beyond.push_back(turned(-9, 10 + 0.8 * kLastDigits));
  }
  outline.Close();
  const Part plate(BRepPrimAPI_MakePrism(BRepBuilderAPI_MakeFace(outline.Wire()), gp_Vec(0, 0, -5)));
  const MOD_FACE top = FaceAt(plate, {0, 0, 0});
  for (const gp_Pnt& p : beyond) EXPECT_FALSE(top.isOnFace({p.X(), p.Y(), 0})) << p.X() << ", " << p.Y();
}

TEST(FacePoints, NearestOnesStayOnTheFace) {
  const Part plate = Plate(5, 40, 40) - Drill(20, 9);
  const struct {
    const char* what;
    Part part;
    FRPosition at, from, nearest;
  } cases[] = {
      {"above the face", plate, {19, 0, 0}, {15, 3, 7}, {15, 3, 0}},
      {"above the hole", plate, {19, 0, 0}, {3, 4, 7}, {6, 8, 0}},
      {"beside the plate", plate, {19, 0, 0}, {25, 25, 0}, {20, 20, 0}},
      {"above a bore", plate, {10, 0, -2}, {4, 0, 3}, {10, 0, 0}},
      {"above an apex", Cone(0, 10, 5), {2, 0, -2}, {0, 0, 3}, {0, 0, 0}},
  };
  for (const auto& c : cases) EXPECT_EQ(FaceAt(c.part, c.at).get_closest_point(c.from), c.nearest) << c.what;
  EXPECT_GT(MOD_FACE().get_shortest_distance({0, 0, 0}), 1e50);

  // The nearer crest is cut away, and the next one lies inside what is left.
  const MOD_FACE crest = FaceAt(HalfOfTwoCrests(), {10, 5, 10});
  const FRPosition from(4.6, 20, 10), nearest = crest.get_closest_point(from);
  EXPECT_TRUE(crest.isOnFace(nearest, 1));
  EXPECT_EQ(std::fabs((from - nearest).normalize() % crest.normal(nearest)), 1);
}

TEST(FacePoints, GeneralSurfacesMeasureLikeOthers) {
  // The wave y(t) = 4 + 15t - 45t^2 + 31t^3 turns back at these heights.
  const auto wave = [](double t) { return 4 + t * (15 + t * (-45 + 31 * t)); };
  const double root = std::sqrt(90. * 90 - 4 * 93 * 15), crest = (90 - root) / 186, trough = (90 + root) / 186;

  const MOD_FACE wall = FaceAt(WavyBar(), {0, 4, 10});
  const FRBox box = wall.get_box();
  EXPECT_NEAR(box.high().y(), wave(crest), 1e-7);
  EXPECT_NEAR(box.low().y(), wave(trough), 1e-7);

  const MOD_FACE vase = FaceAt(WavyVase(), {0, 4, 0});
  MILSurfaceType kind = MILSurfaceType::unknown;
  int simplified = 0;
  ASSERT_TRUE(vase.GetSimplifiedSurfaceType(kind, simplified));
  EXPECT_EQ(kind, MILSurfaceType::revolution);
  EXPECT_TRUE(simplified);
  EXPECT_NEAR(vase.get_box().high().z(), wave(crest), 1e-7);

  FRPosition inner, outer;
  double innerRadius, outerRadius;
  ASSERT_TRUE(vase.GetRadialExtentsOfRevolveFace(inner, innerRadius, outer, outerRadius, 5, 5));
  EXPECT_NEAR(innerRadius, wave(trough), 1e-9);
  EXPECT_NEAR(outerRadius, wave(crest), 1e-9);
  EXPECT_TRUE(vase.isOnFace(outer));
}

// Its wall closes on itself along an edge: its own neighbour for coedges, not for faces.
TEST(FacePoints, WallsMayMeetThemselvesInAnEdge) {
  const MOD_FACE wall = FaceAt(Teardrop(), {7.5, 0, 10});
  MODENT_LIST neighbours;
  EXPECT_EQ(wall.get_adjacent_faces(neighbours), 2);
  EXPECT_EQ(wall.find_common_coedge(wall).mid_pos(), FRPosition(0, 0, 10));
  EXPECT_EQ(wall.find_common_coedge_list(wall).num_ents(), 1);
  EXPECT_TRUE(wall.isOnFace(wall.get_point_on_face(), 1));
  EXPECT_TRUE(wall.isOnFace({7.5, 0, 10}, 1));
  EXPECT_FALSE(wall.isOnFace({7.5, 0, 21}));
  EXPECT_NEAR(wall.get_box().high().x(), 7.5, 1e-7);
}

TEST(SameGeometry, JoinsThePiecesOfOneSurface) {
  const Part slot = Block(60, 4, 30).At(0, 0, 10);
  const Part plate = Plate(10, 40, 40) - Drill(20, 20) - slot;
  const Part bored = Plate(10) - Drill(6, 20).Facing(0, 0, -1).At(0, 0, -10);
  const struct {
    const char* what;
    Part part;
    FRPosition one, other;
    int same;
  } cases[] = {
      {"tops beside a slot", plate, {19, 10, 0}, {19, -10, 0}, 1},
      {"top and bottom", plate, {19, 10, 0}, {19, 10, -10}, 0},
      {"halves of a bore", plate, {0, 10, -5}, {0, -10, -5}, 1},
      {"two equal bores", Plate(10) - Drill(6, 20) - Drill(6, 20).At(20, 0), {3, 0, -5}, {23, 0, -5}, 0},
      {"steps of a shaft", Cylinder(20, 10) + Cylinder(10, 20), {10, 0, -5}, {5, 0, -15}, 0},
      {"a bore and its countersink", bored - Cone(14, 6, 4), {3, 0, -7}, {5, 0, -2}, 0},
      {"halves of a cone", Cone(10, 30, 20) - slot, {0, 10, -10}, {0, -10, -10}, 1},
      {"halves of a ball", Sphere(20) - slot, {0, 10, 0}, {0, -10, 0}, 1},
      {"halves of a ring", Torus(20, 3) - slot, {0, 23, 0}, {0, -23, 0}, 1},
      {"halves of a wave", WavyBar() - Block(60, 60, 4).At(0, 0, 12), {0, 4, 5}, {0, 4, 15}, 1},
      {"a wave and its neighbour", WavyBar(), {0, 4, 10}, {10, 2, 10}, 0},
      {"moved waves", WavyBar() + WavyBar().At(0, 1, 30), {0, 4, 10}, {0, 5, 40}, 0},
  };
  for (const auto& c : cases) {
    const MOD_BODY body = c.part;
    const MOD_FACE one = FaceAt(body, c.one), other = FaceAt(body, c.other);
    ASSERT_NE(one, other) << c.what;
    EXPECT_EQ(one.geometry_is_same(other), c.same) << c.what;
    EXPECT_EQ(other.geometry_is_same(one), c.same) << c.what;
    EXPECT_EQ(one.geometry_is_same2(other), c.same) << c.what;
  }
  EXPECT_FALSE(MOD_FACE().geometry_is_same(MOD_FACE()));
}

TEST(Sheets, AreFacesOfTheirOwn) {
  const MOD_FACE top = FaceAt(Plate(5, 40, 40) - Drill(20, 9), {19, 0, 0});
  MOD_BODY sheet = top.make_sheet();
  const MOD_FACE copy = sheet.face();
  EXPECT_EQ(sheet.num_faces(), 1);
  EXPECT_EQ(copy.planar_normal(), top.planar_normal());
  EXPECT_EQ(copy.get_point_on_face(), top.get_point_on_face());
  EXPECT_EQ(copy.num_edges(), top.num_edges());
  MODENT_LIST coedges, neighbours;
  copy.GetAllCoedges(coedges);
  for (int i = 0; i < coedges.num_ents(); ++i) EXPECT_TRUE(MOD_COEDGE(coedges[i]).partner().isNULL());
  EXPECT_EQ(copy.get_adjacent_faces(neighbours), 0);
  sheet.delete_body();
  EXPECT_TRUE(MOD_FACE().make_sheet().isNULL());
}

TEST(Outlines, KnowApexAndConvexity) {
  FRPosition apex;
  MOD_LOOP none, rim;
  const MOD_FACE cone = FaceAt(Cone(0, 10, 5), {2, 0, -2});
  ASSERT_TRUE(cone.IsConeAtApex(apex, none, rim));
  EXPECT_EQ(apex, FRPosition(0, 0, 0));
  EXPECT_TRUE(none.isNULL());
  EXPECT_EQ(rim, cone.loop());
  EXPECT_FALSE(FaceAt(Cone(2, 10, 5), {3, 0, -2}).IsConeAtApex(apex, none, rim));

  EXPECT_TRUE(FaceAt(Cylinder(10, 5), {0, 0, 0}).IsConvex());
  EXPECT_TRUE(FaceAt(Block(10, 10, 5), {0, 0, 0}).IsConvex());
  EXPECT_FALSE(FaceAt(Clamp(), {-18, 0, 0}).IsConvex());
  EXPECT_FALSE(FaceAt(Plate(5, 40, 40) - Drill(20, 9), {19, 0, 0}).IsConvex());
  EXPECT_FALSE(FaceAt(Block(10, 10, 5) - Cylinder(6, 9).At(5, 0), {-4, 0, 0}).IsConvex());
}

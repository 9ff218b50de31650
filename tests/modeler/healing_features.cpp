#include <gtest/gtest.h>

#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <GeomAPI_ProjectPointOnCurve.hxx>
#include <Geom_BSplineCurve.hxx>
#include <Geom_Line.hxx>
#include <Geom_ToroidalSurface.hxx>
#include <ShapeUpgrade_UnifySameDomain.hxx>
#include <TopExp.hxx>
#include <TopExp_Explorer.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS.hxx>

#include <chrono>
#include <cmath>
#include <ctime>

#include "bench/perforated_plate.h"
#include "modeler/edits/edge_range.h"
#include "modeler/healing/requests/face_groups.h"
#include "modeler/healing/requests/one_by_one.h"
#include "modeler/healing/requests/quick_removal.h"
#include "tests/modeler/shape_checks.h"
#include "tests/modeler/snapshot.h"
#include "tests/solids.h"

namespace {

std::vector<MDLEntity*> Contents(const MOD_BODY& body) {
  std::vector<MDLEntity*> all;
  for (MDLFace* face : InOrder(body.data()->faces)) all.push_back(face);
  return all;
}

/// A block, 10 wide and deep and 5 high, whose top is flat at first and then bends up. It may have several pieces.
Part RisingBlock(const std::vector<double>& pieces = {1, 3}) {
  TColgp_Array1OfPnt poles(1, 4);
  poles(1) = {0, 0, 5}, poles(2) = {3, 0, 5}, poles(3) = {6, 0, 5}, poles(4) = {10, 0, 8};
  TColStd_Array1OfReal knots(1, 3);
  TColStd_Array1OfInteger times(1, 3);
  for (int i = 1; i <= 3; ++i) knots(i) = i, times(i) = i == 2 ? 1 : 3;
  const Handle(Geom_BSplineCurve) top = new Geom_BSplineCurve(poles, knots, times, 2);
  BRepBuilderAPI_MakeWire outline;
  for (std::size_t i = 1; i < pieces.size(); ++i)
    outline.Add(BRepBuilderAPI_MakeEdge(top, pieces[i - 1], pieces[i]).Edge());
  const gp_Pnt corners[] = {{10, 0, 8}, {10, 0, 0}, {0, 0, 0}, {0, 0, 5}};
  for (int i = 0; i < 3; ++i) outline.Add(BRepBuilderAPI_MakeEdge(corners[i], corners[i + 1]));
  return Part(BRepPrimAPI_MakePrism(BRepBuilderAPI_MakeFace(outline.Wire()).Face(), gp_Vec(0, 10, 0)).Shape());
}

/// As deep as a nut sits.
Part Hexagon(double side, double depth) {
  const double across = side * std::sqrt(3);
  Part hexagon = Block(2 * side, across, depth);
  for (const double x : {-1, 1})
    for (const double y : {-1, 1}) {
      const double out[] = {x * std::sqrt(0.75), y * 0.5};
      hexagon =
          hexagon -
          Block(9 * side, 9 * side, side).Facing(-out[0], -out[1], 0).At(out[0] * across / 2, out[1] * across / 2);
    }
  return hexagon;
}

/// The straight edge between the points misses its end, as some do in files.
Part WithLooseEdge(const Part& part, const gp_Pnt& start, const gp_Pnt& end) {
  constexpr double kOff = 2e-4;
  const gp_Pnt missed = end.Translated(gp_Vec(0, 0, kOff));
  const BRep_Builder builder;
  TopTools_IndexedMapOfShape edges;
  TopExp::MapShapes(part.Shape(), TopAbs_EDGE, edges);
  for (int i = 1; i <= edges.Extent(); ++i) {
    const TopoDS_Edge& edge = TopoDS::Edge(edges(i));
    const TopoDS_Vertex ends[] = {TopExp::FirstVertex(edge), TopExp::LastVertex(edge)};
    const bool along = BRep_Tool::Pnt(ends[0]).IsEqual(start, kOff);
    if (!BRep_Tool::Pnt(ends[!along]).IsEqual(start, kOff) || !BRep_Tool::Pnt(ends[along]).IsEqual(end, kOff)) continue;
    const gp_Pnt &from = along ? start : missed, &to = along ? missed : start;
    builder.UpdateEdge(edge, new Geom_Line(from, gp_Vec(from, to)), 2 * kOff);
    builder.Range(edge, 0, from.Distance(to));
    for (const TopoDS_Vertex& vertex : ends) builder.UpdateVertex(vertex, 2 * kOff);
  }
  return part;
}

/// The edge at the point lies beside its faces, as the edges of free forms do in files.
Part WithShiftedEdge(const Part& part, const gp_Pnt& point) {
  constexpr double kOff = 2e-4;
  const BRep_Builder builder;
  TopTools_IndexedMapOfShape edges;
  TopExp::MapShapes(part.Shape(), TopAbs_EDGE, edges);
  for (int i = 1; i <= edges.Extent(); ++i) {
    const TopoDS_Edge& edge = TopoDS::Edge(edges(i));
    double first, last;
    const Handle(Geom_Curve) curve = BRep_Tool::Curve(edge, first, last);
    const GeomAPI_ProjectPointOnCurve foot(point, curve, first, last);
    if (foot.NbPoints() == 0 || foot.LowerDistance() > kOff) continue;
    const auto shifted = Handle(Geom_Curve)::DownCast(curve->Translated(gp_Vec(0, 0, kOff)));
    builder.UpdateEdge(edge, shifted, 2 * kOff);
    for (const TopoDS_Vertex& vertex : {TopExp::FirstVertex(edge), TopExp::LastVertex(edge)})
      builder.UpdateVertex(vertex, BRep_Tool::Pnt(vertex).Translated(gp_Vec(0, 0, kOff)), 2 * kOff);
  }
  return part;
}

/// Rounds turn about an axis that misses that of their bore by as little as the last digits in a file.
Part WithRoundedDigits(const Part& part) {
  TopLoc_Location place;
  for (TopExp_Explorer faces(part.Shape(), TopAbs_FACE); faces.More(); faces.Next())
    if (const auto round =
            Handle(Geom_ToroidalSurface)::DownCast(BRep_Tool::Surface(TopoDS::Face(faces.Current()), place)))
      round->Translate(gp_Vec(4e-11, 0, 0));
  return part;
}

/// Without the edges that united solids leave within their faces.
Part WithWholeFaces(const Part& part) {
  ShapeUpgrade_UnifySameDomain whole(part.Shape());
  whole.Build();
  return Part(whole.Shape());
}

}  // namespace

// Each part without the feature is made directly, so its volume is known. How a part lies makes no difference.
TEST(Healing, ClosesTheGapOfAWholeFeature) {
  const Part block = Block(60, 40, 20), halves = Block(30, 40, 20).At(-15, 0) + Block(30, 40, 20).At(15, 0);
  const Part shaft = Cylinder(30, 60), post = Cylinder(10, 8).At(0, 0, 8);
  const Part side = Block(20, 20, 40).At(0, 10, 10), rod = Cylinder(6, 20),
             drill = (rod - side) + (rod - side.At(0, -10, 10)), drilled = block - drill.At(-15, 0) - drill.At(15, 0),
             passage = Block(4, 4, 20).At(0, 15),
             clamp = block - Drill(16, 20) - Cylinder(4, 60).Facing(0, 1, 0).At(20, 30, -10);
  const Part lug = (Cylinder(18, 10).At(20, -1) - Block(60, 30, 10).At(0, 15)) +
                   (Cylinder(18, 10).At(20, 1) - Block(60, 30, 10).At(0, -15)) + Block(20, 20, 10).At(10, 0),
             ears = WithWholeFaces(Cylinder(30, 20) + lug.At(0, 0, -5)) - Drill(16, 20) - Cone(18, 16, 1);
  const Part bore = Drill(8, 20).At(23.5, 0), screw = Drill(4, 28).At(0, 7, 8),
             angle = WithWholeFaces(block + Block(60, 10, 20).At(0, 15, 20));
  const struct {
    const char* what;
    Part part;
    std::vector<FRPosition> faces;
    Part without;
    int left;
  } cases[] = {
      {"through hole", block - Drill(8, 20), {{4, 0, -10}}, block, 6},
      {"drilled hole", block - Drill(8, 10).Pointed(118), {{4, 0, -5}, {0, 0, -12.4}}, block, 6},
      {"counterbore alone", block - Drill(8, 20) - Drill(16, 5), {{8, 0, -2}, {6, 0, -5}}, block - Drill(8, 20), 7},
      {"pocket over a hole with draft",
       block - Cone(3, 8, 20) - Block(20, 10, 5),
       {{10, 0, -2}, {-10, 0, -2}, {0, 5, -2}, {0, -5, -2}, {8, 0, -5}},
       block - Cone(3, 8, 20),
       7},
      {"waist between two countersinks",
       block - Drill(4, 20) - Cone(12, 4, 8) - Cone(4, 12, 8).At(0, 0, -12),
       {{2, 0, -10}},
       block - Cone(12, 0, 12) - Cone(0, 12, 12).At(0, 0, -8),
       8},
      {"cross hole", shaft - Cylinder(6, 60).Facing(1, 0, 0).At(30, 0, -30), {{0, 3, -30}}, shaft, 3},
      {"holes that cross, together",
       block - Drill(8, 20) - Cylinder(6, 60).Facing(1, 0, 0).At(30, 0, -10),
       {{4, 0, -2}, {20, 3, -10}, {-20, 3, -10}},
       block,
       6},
      {"bore across holes in two halves",
       drilled - Cylinder(8, 60).Facing(1, 0, 0).At(30, 0, -10),
       {{0, 4, -10}},
       drilled,
       10},
      {"bore that touches another along an edge",
       block - Drill(12, 20) - Drill(12, 20).At(12, 0),
       {{-6, 0, -10}},
       block - Drill(12, 20).At(12, 0),
       8},
      {"hole through a ring",
       Torus(30, 8) - Cylinder(3, 30).Facing(1, 0, 0).At(45, 0),
       {{30, 1.5, 0}},
       Torus(30, 8),
       1},
      {"ball with a flat", Sphere(20) - Block(30, 30, 5).At(0, 0, 12), {{0, 0, 7}}, Sphere(20), 1},
      {"groove round a ball",
       Sphere(20) - (Cylinder(30, 2) - Cylinder(16, 2)).At(0, 0, 5),
       {{8, 0, 4}, {8.5, 0, 5}, {8.5, 0, 3}},
       Sphere(20),
       1},
      {"ring on a ball",
       Sphere(60) + (Cylinder(6, 12) - Cylinder(4, 12)).At(0, 8, 35),
       {{0, 11, 32}, {0, 10, 32}, {0, 10.5, 35}},
       Sphere(60),
       1},
      {"pocket", block - Block(20, 10, 5), {{10, 0, -2}, {-10, 0, -2}, {0, 5, -2}, {0, -5, -2}, {0, 0, -5}}, block, 6},
      {"slot", block - Block(10, 40, 5), {{5, 0, -2}, {-5, 0, -2}, {0, 0, -5}}, block, 6},
      {"slot in a divided top", halves - Block(60, 10, 5), {{0, 5, -2}, {0, -5, -2}, {0, 0, -5}}, halves, 10},
      {"slot over two holes", drilled - Block(60, 10, 5), {{0, 5, -2}, {0, -5, -2}, {0, 0, -5}}, drilled, 10},
      {"step over a square passage",
       block - passage - Block(60, 10, 5).At(0, 15),
       {{0, 10, -2}, {20, 15, -5}},
       block - passage,
       10},
      {"step", block - Block(60, 10, 5).At(0, 15), {{0, 10, -2}, {0, 15, -5}}, block, 6},
      {"corner notch", block - Block(10, 10, 5).At(25, 15), {{20, 15, -2}, {25, 10, -2}, {25, 15, -5}}, block, 6},
      {"boss", block + post, {{5, 0, 4}, {0, 0, 8}}, block, 6},
      {"boss with a rounded foot",
       Fillet(block + post, 2, {{0, 5, 0}}),
       {{5, 0, 4}, {0, 0, 8}, {5.6, 0, 0.6}},
       block,
       6},
      {"screw boss beside a wall",
       WithWholeFaces(angle + Cylinder(10, 8).At(0, 7, 8)) - screw,
       {{0, 2, 4}, {3, 7, 8}},
       angle - screw,
       9},
      {"lug with a hole, as high as the block",
       WithWholeFaces(block + Block(10, 10, 5).At(35, 0)) - Drill(4, 5).At(35, 0),
       {{40, 0, -2}, {35, 5, -2}, {35, -5, -2}, {31, 0, -5}, {37, 0, -2}},
       block,
       6},
      {"foot alone", Fillet(block + post, 2, {{0, 5, 0}}), {{5.6, 0, 0.6}}, block + post, 8},
      {"edge fillet", Fillet(block, 3, {{0, 20, 0}}), {{0, 19.1, -0.9}}, block, 6},
      {"chamfer beside an edge that misses its far end",
       WithLooseEdge(Chamfer(block, 1, {{0, 20, 0}}), {30, 19, 0}, {30, -20, 0}),
       {{0, 19.5, -0.5}},
       block,
       6},
      {"rim chamfer", Chamfer(shaft, 2, {{0, 15, 0}}), {{14, 0, -1}}, shaft, 3},
      {"round bevel through the corners of a square recess",
       block - Block(10, 10, 5) - Cone(std::sqrt(200), 10, std::sqrt(50) - 5),
       {{6, 1, -1}, {6, -1, -1}, {-6, 0, -1}, {0, 6, -1}, {0, -6, -1}},
       block - Block(10, 10, 5),
       11},
      {"groove",
       shaft - (Cylinder(40, 5) - Cylinder(24, 5)).At(0, 0, -20),
       {{12, 0, -22}, {14, 0, -20}, {14, 0, -25}},
       shaft,
       3},
      {"flat on a shaft", shaft - Block(10, 40, 60).At(17, 0), {{12, 0, -30}}, shaft, 3},
      {"flat on a shaft in two halves", shaft - Block(10, 40, 60).At(-17, 0), {{-12, 0, -30}}, shaft, 3},
      {"notch in an edge that is straight on one side of it only",
       RisingBlock() - Block(4, 2, 9).At(5, 0, 13),
       {{3, 0.5, 4.5}, {7, 0.5, 4.5}, {5, 1, 4.5}, {5, 0.5, 4}},
       RisingBlock(),
       6},
      {"keyway",
       shaft - Block(10, 6, 20).At(15, 0, -20),
       {{12, 3, -30}, {12, -3, -30}, {10, 0, -30}, {12, 0, -20}, {12, 0, -40}},
       shaft,
       3},
      {"edge chamfer and the countersink that cuts into it",
       Chamfer(block, 2, {{30, 0, 0}}) - bore - Cone(11, 8, 1.5).At(23.5, 0),
       {{29, 10, -1}, {18.8, 0, -0.75}},
       block - bore,
       7},
      {"three edge fillets and their corner",
       Fillet(block, 3, {{0, 20, 0}, {30, 0, 0}, {30, 20, -10}}),
       {{0, 19.1, -0.9}, {29.1, 0, -0.9}, {29.1, 19.1, -10}, {28.7, 18.7, -1.3}},
       block,
       6},
      {"slit of a clamp, with the screw's hole across it",
       clamp - Block(30, 2, 20).At(15, 0),
       {{20, 1, -2}, {20, -1, -2}},
       clamp,
       8},
      {"slit of a clamp with a rounded end, of which it takes the middle",
       ears - Block(40, 2.5, 20).At(20, 0),
       {{20, 1.25, -8}, {20, -1.25, -8}},
       ears,
       11},
  };
  constexpr double third = 1.0 / 3;
  const double askew[3][3] = {
      {2 * third, -third, 2 * third}, {2 * third, 2 * third, -third}, {-third, 2 * third, 2 * third}};
  const double shift[] = {70, -30, 500};
  for (const auto& c : cases)
    for (const bool isTurned : {false, true}) {
      SCOPED_TRACE(std::string(c.what) + (isTurned ? ", turned" : ""));
      MOD_BODY body = c.part;
      const MODENT_LIST faces = PickedFaces(body, c.faces);
      ASSERT_EQ(faces.num_ents(), static_cast<int>(c.faces.size()));
      if (isTurned) body.transform(FRTransf(askew, shift));
      const std::vector<MDLEntity*> before = Contents(body);
      EXPECT_EQ(body.delete_faces_heal(faces), 1);
      EXPECT_EQ(body.num_faces(), c.left);
      EXPECT_NEAR(OcctVolumeOf(body), OcctVolumeOf(c.without.Shape()), 1e-6 * OcctVolumeOf(body));
      EXPECT_TRUE(IsValid(body));
      for (MDLEntity* face : Contents(body))
        EXPECT_TRUE(std::find(before.begin(), before.end(), face) != before.end()) << "a face that wasn't there";
    }
}

// Where nothing but the edges around them can close the gap.
// The ground inside the wall takes the hole in it along.
TEST(Healing, ClosesTheLastGapInAWallThatGoesAllTheWayRound) {
  const Part fence = Block(30, 20, 5).At(0, 0, 5) - Block(26, 16, 5).At(0, 0, 5);
  const Part whole = (Block(60, 40, 20) + fence) - Drill(4, 20).At(5, 0) - Drill(4, 20).At(22, 0);
  MOD_BODY body = WithWholeFaces(whole - Block(4, 4, 5).At(0, 9, 5));
  EXPECT_EQ(body.delete_faces_heal(PickedFaces(body, {{2, 9, 2}, {-2, 9, 2}})), 1);
  EXPECT_EQ(body.num_faces(), 18);
  EXPECT_NEAR(OcctVolumeOf(body), OcctVolumeOf(whole.Shape()), 1e-6 * OcctVolumeOf(body));
  EXPECT_TRUE(IsValid(body));
  EXPECT_NEAR(FaceAt(body, {-5, 0, 0}).area(1e-6), 26 * 16 - 4 * FR_PI, 1e-3);
}

/// How far edges miss their ends.
double WidestGap(const MOD_BODY& body) {
  double widest = 0;
  for (const MDLEdge* edge : InOrder(body.data()->edges))
    for (const MDLVertex* end : {edge->start, edge->end})
      if (end) widest = std::max(widest, GapTo(*edge->curve, end));
  return widest;
}

TEST(Healing, TakesBlendsOff) {
  const Part block = Block(60, 40, 20), undercut = block - Block(30, 60, 20).Facing(0, -4, 1).At(15, 20);
  const Part floor = Block(40, 40, 10), wall = Block(40, 10, 10).At(0, 15, 10);
  const Part filled = Chamfer(floor + wall, 1.75, {{0, 10, 0}}) - Block(80, 80, 20);
  const Part slope = Block(200, 200, 100).Facing(0.364, 0, -1).At(-17.2, 0);
  const Part slant = Block(200, 200, 100).Facing(1, -1, 0).At(-17.2, 8);
  const Part lug = Block(40, 10, 13).At(-20, 0, 8) + Cylinder(10, 13).At(0, 0, 8), boss = Cylinder(10, 8).At(0, 0, 8);
  const Part above = Block(40, 20, 8).At(-20, 0, 8) - boss,
             foot = Cylinder(14, 2).At(0, 0, 2) - Torus(7, 2).At(0, 0, 2);
  const Part ledge = Block(40, 40, 10) - Block(15, 21, 5).At(-12.5, -9.5) + Block(10, 20, 10).At(0, -10, 10);
  const Part cove = Block(10, 2, 2).At(0, 1, 2) - Cylinder(4, 10).Facing(1, 0, 0).At(5, 2, 2);
  const Part head = Block(20, 24, 18), arm = Block(60, 16, 10).At(-30, 0, -3);
  const Part eared = WithWholeFaces(block + Cylinder(14, 20).At(0, 16));
  const Part recess = block - Hexagon(2, 5), sunk = Cone(4, 0, 2),
             angle = Block(40, 40, 1) - Block(20, 20, 1).At(10, 10);
  const Part rounded = Fillet(block, 2.5, {{30, 0, 0}, {-30, 0, 0}});
  const struct {
    const char* what;
    Part part;
    FRPosition face;
    Part without;
  } cases[] = {
      {"alone from round a small mouth, where edges would meet below it too",
       Chamfer(recess, 0.5,
               {{0, 1.732, 0}, {0, -1.732, 0}, {1.5, 0.866, 0}, {1.5, -0.866, 0}, {-1.5, 0.866, 0}, {-1.5, -0.866, 0}}),
       {0, 1.98, -0.25},
       Chamfer(recess, 0.5, {{0, -1.732, 0}, {1.5, 0.866, 0}, {1.5, -0.866, 0}, {-1.5, 0.866, 0}, {-1.5, -0.866, 0}})},
      {"alone from round a socket, where round bevels meet in points",
       recess - sunk,
       {0, -1.87, -0.13},
       WithWholeFaces(recess - (sunk - Block(4, 4, 4).At(0, -2 - std::sqrt(3))))},
      {"alone from round an ear",
       Chamfer(eared, 1, {{0, 23, 0}, {20, 20, 0}, {-20, 20, 0}}),
       {0, 22.5, -0.5},
       Chamfer(eared, 1, {{20, 20, 0}, {-20, 20, 0}})},
      {"from the inner corner of a sheet that is thinner than it is wide",
       Chamfer(angle, 4, {{0, 0, -0.5}}),
       {2, 2, -0.5},
       angle},
      {"from the ends of rounds that run smoothly into the sides",
       rounded - Block(80, 20, 10).Facing(0, -1, -1).At(0, 17.25, -2.75),
       {0, 17.25, -2.75},
       rounded},
      {"over a corner of four faces",
       undercut - Block(80, 20, 10).Facing(0, -1, -1).At(0, 19, -1),
       {-15, 19, -1},
       undercut},
      {"from the foot of a boss that is as wide as the lug under it",
       lug - (above - foot),
       {-5.6, 0, 0.6},
       lug - above},
      {"from where it ends over a ledge that is narrower",
       WithWholeFaces(ledge + cove),
       {0, 0.6, 0.6},
       WithWholeFaces(ledge)},
      {"beside an edge that misses its faces",
       WithShiftedEdge(Chamfer(block, 1, {{0, 20, 0}}), {30, 0, 0}),
       {0, 19.5, -0.5},
       block},
      {"beside a free form with an edge that misses it",
       WithShiftedEdge(Chamfer(RisingBlock(), 1, {{10, 5, 8}}), {3, 0, 5}),
       {9.7, 5, 7.3},
       RisingBlock()},
      {"beside an arm that parts the face below", Fillet(head, 3, {{-10, 0, 0}}) + arm, {-9.12, 10, -0.88}, head + arm},
      {"where the nearest corner is the wrong one",
       filled - slope + floor - slant,
       {0, 9.1, 0.9},
       wall - slope + floor - slant},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    MOD_BODY body = c.part;
    EXPECT_EQ(body.delete_blends(PickedFaces(body, {c.face})), 1);
    EXPECT_EQ(body.num_faces(), c.without.Body().num_faces());
    EXPECT_NEAR(OcctVolumeOf(body), OcctVolumeOf(c.without.Shape()), 1e-5 * OcctVolumeOf(body));
    EXPECT_LT(WidestGap(body), WidestGap(c.part) + 1e-6);
    EXPECT_TRUE(IsValid(body));
  }
}

// The union with the feature's solid shows what has to come out.
TEST(Healing, EndsTheHollowsThatCanNotRunOn) {
  const Part block = Block(60, 40, 20), pocket = Block(20, 10, 12), slot = Block(20, 15, 3).At(0, 12.5, -12);
  const Part below = Cylinder(4, 6).At(0, 15, -14), above = Cylinder(6, 12).At(0, 15);
  const Part rod = Cylinder(16, 20), side = Block(20, 20, 40).At(0, 10, 10);
  const struct {
    const char* what;
    Part part;
    std::vector<FRPosition> faces;
    Part fill;
    int left;
  } cases[] = {
      {"pocket with a bore in its wall and one in its floor",
       block - pocket - Cylinder(4, 30).Facing(1, 0, 0).At(35, 0, -6) - Drill(4, 20),
       {{10, 0, -2}, {-10, 0, -2}, {0, 5, -2}, {0, -5, -2}, {4, 0, -12}},
       pocket - Drill(4, 20),
       9},
      {"slot for a nut between bores of two sizes",
       block - slot - below - above,
       {{10, 15, -13}, {-10, 15, -13}, {0, 5, -13}, {5, 10, -12}, {5, 10, -15}},
       slot,
       10},
      {"bore of a clamp",
       Chamfer(block - Drill(16, 20), 1, {{0, 8, 0}}) - Block(30, 2, 20).At(15, 0),
       {{-8, 0, -10}, {-8.5, 0, -0.5}},
       Cone(18, 16, 1) + Drill(16, 20),
       11},
      {"seat of a screw at the end of a deeper slot",
       block - (Block(30, 14, 8.5).At(15, 0) - rod) - Cylinder(16, 8) - Cone(10, 6, 2).At(0, 0, -8) - Drill(6, 20),
       {{-8, 0, -4}, {-6, 0, -8}},
       Cylinder(16, 8),
       14},
      {"bore in halves with a slit that is less deep",
       block - ((rod - side) + (rod - side.At(0, -10, 10))) - Block(30, 2, 12).At(15, 0),
       {{0, 8, -10}, {0, -8, -10}},
       Drill(16, 20),
       10},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    MOD_BODY body = c.part;
    EXPECT_EQ(body.delete_faces_heal_loop_independent(PickedFaces(body, c.faces)), 1);
    EXPECT_EQ(body.num_faces(), c.left);
    EXPECT_NEAR(OcctVolumeOf(body), OcctVolumeOf((c.part + c.fill).Shape()), 1e-6 * OcctVolumeOf(body));
    EXPECT_TRUE(IsValid(body));
  }
}

TEST(Healing, JoinsBanksThatAFilePutsAHairApart) {
  constexpr double kHair = 5e-6;
  MOD_BODY body = Block(40, 30, 20) - Block(40, 10, 5) - Block(40, 20, 20).At(0, -15, 20 - kHair);
  EXPECT_EQ(body.delete_faces_heal(PickedFaces(body, {{0, 5, -2}, {0, -5, -2}, {0, 0, -5}})), 1);
  EXPECT_EQ(body.num_faces(), 6);
  EXPECT_NEAR(OcctVolumeOf(body), 40 * 30 * 20, 40 * 30 * kHair);
  EXPECT_TRUE(IsValid(body));
}

TEST(Healing, TakesRoundsOffThatRunOverOthers) {
  const Part block = Block(60, 40, 10);
  const Part upright = Fillet(block, 5, {{30, 20, -5}, {-30, 20, -5}, {30, -20, -5}, {-30, -20, -5}});
  MOD_BODY body = Fillet(upright, 1);
  MODENT_LIST rounds;
  for (MDLFace* face : InOrder(body.data()->faces))
    if (!MOD_FACE(face).is_planar()) rounds.add(MOD_FACE(face));
  EXPECT_EQ(rounds.num_ents(), 4 + 2 * 8);
  EXPECT_EQ(body.delete_faces_heal(rounds), 1);
  EXPECT_EQ(body.num_faces(), 6);
  EXPECT_NEAR(OcctVolumeOf(body), 60 * 40 * 10, 1e-3);
}

// Each ends at others, so they close in one plan or hardly at all.
TEST(Healing, TakesRoundsOffTogetherThatMeetInPatches) {
  const Part arm = Cylinder(16, 14).At(-6, 5, 11) + RisingBlock() + Cylinder(16, 14).At(16, 5, 11);
  MOD_BODY body = Fillet(arm, 0.5);
  MODENT_LIST rounds;
  for (MDLFace* face : InOrder(body.data()->faces))
    if (const MOD_FACE round(face); !round.is_planar() && round.area(0.01) < 10) rounds.add(round);
  EXPECT_TRUE(RemoveQuickly(LiveFaces(body.data(), rounds)));
  EXPECT_EQ(body.num_faces(), arm.Body().num_faces() + 4);  // the rims of both ends stay
  EXPECT_TRUE(IsValid(body));
}

// In sharp corners they meet as squarely as walls do.
TEST(Healing, TakesBevelsOffOneByOne) {
  const Part plate = Block(60, 40, 6) - (Block(30, 30, 6) - Block(80, 80, 40).Facing(1, -1, 0));
  MOD_BODY body = Chamfer(plate, 1, {{0, 0, 0}, {0, -15, 0}, {15, 0, 0}});
  const MODENT_LIST bevels = PickedFaces(body, {{-0.5, 0.5, -0.5}, {0, -15.5, -0.5}, {15.5, 0, -0.5}});
  EXPECT_TRUE(RemoveOneByOne(LiveFaces(body.data(), bevels)));
  EXPECT_EQ(body.num_faces(), 9);
  EXPECT_NEAR(OcctVolumeOf(body), OcctVolumeOf(plate.Shape()), 1e-3);
}

/// A group may take faces of the next one along, which mustn't be asked for again.
TEST(Healing, GoesOnWithWhatOtherGroupsLeft) {
  const MOD_BODY body = Plate(20) - Drill(6, 30).At(-20, 0) - Drill(6, 30).At(20, 0);
  const MODENT_LIST walls = PickedFaces(body, {{-17, 0, -10}, {23, 0, -10}});
  const std::vector<FaceGroup> groups{{MOD_FACE(walls[0]).data()}, {MOD_FACE(walls[1]).data()}};
  int asked = 0;
  const auto removeBoth = [&](const FaceGroup&) { return ++asked, MOD_BODY(body).delete_faces_heal(walls) != 0; };
  EXPECT_TRUE(RemoveInTurn(body.data(), groups, removeBoth));
  EXPECT_EQ(asked, 1);
}

TEST(Healing, RefusesWhatIsNoWholeFeature) {
  const Part block = Block(60, 40, 20);
  const struct {
    const char* what;
    Part part;
    std::vector<FRPosition> faces;
  } cases[] = {
      {"wall of a pocket", block - Block(20, 10, 5), {{10, 0, -2}}},
      {"floor of a hole", block - Drill(8, 10), {{0, 0, -10}}},
      {"one of all edge fillets", Fillet(block, 3), {{0, 19.1, -0.9}}},
      {"rounds at both ends of one that stays",
       Fillet(RisingBlock({1, 1.8, 2.2, 3}), 0.5, {{2, 0, 5}, {5, 0, 5.3}, {8, 0, 6.5}}),
       {{1, 0.15, 4.85}, {9, 0.15, 7}}},
      {"bevel of a rounded corner, beside which the others would run on into the part",
       Chamfer(Fillet(block - Block(20, 20, 20), 5, {{10, 10, -10}}), 1, {{10, 0, 0}}),
       {{8.89, 8.89, -0.5}}},
      {"back of a wall whose bevel would run on over a hole in the foot",
       Chamfer(block - Block(60, 30, 14).At(0, 5), 1, {{0, -10, 0}, {0, -20, 0}, {30, -15, 0}, {-30, -15, 0}}) -
           Drill(4, 20).At(0, -4),
       {{20, -10, -7}}},
      {"sides of a rib, without which the rounds on its top would run on into a rod",
       Fillet(block - Block(50, 30, 10) + Block(50, 4, 8).At(0, 0, -2), 1, {{0, 2, -2}, {0, -2, -2}}),
       {{0, 2, -5}, {0, -2, -5}}},
      {"side of a block", block, {{0, 20, -10}}},
      {"wall of a disc", Cylinder(40, 10), {{0, 20, -5}}},
      {"every face", Sphere(10), {{5, 0, 0}}},
      {"boss round a void", block + Cylinder(10, 8).At(0, 0, 8) - Sphere(4).At(0, 0, 4), {{5, 0, 4}, {0, 0, 8}}},
      {"skin of a hollow ball", Sphere(20) - Sphere(10), {{0, 0, 10}}},
      {"bore of which the end of a slit takes a piece",
       block - (Drill(16, 20) + Block(8, 10, 20).At(10, 0) - Cylinder(12, 20).At(13, 0)),
       {{-8, 0, -10}}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    MOD_BODY body = c.part;
    const std::string before = Snapshot(body);
    EXPECT_EQ(body.delete_faces_heal(PickedFaces(body, c.faces)), 0);
    EXPECT_TRUE(Snapshot(body) == before);
  }
  MOD_BODY body = block;
  EXPECT_EQ(body.delete_faces_heal({}), 1);
  EXPECT_EQ(MOD_BODY().delete_faces_heal({}), 0);
}

// Recognisers keep the sides of edges while features go one after the other.
TEST(Healing, KeepsTheCoedgesOfWhatStays) {
  const Part hollow = Fillet(Block(20, 12, 8), 3, {{10, 6, -4}, {-10, 6, -4}, {10, -6, -4}, {-10, -6, -4}});
  MOD_BODY body = Block(60, 40, 20) - Fillet(hollow, 1, {{0, 6, -8}});
  ASSERT_EQ(body.num_faces(), 6 + 8 + 8 + 1);
  const MOD_EDGE upright = EdgeAt(body, {7, 6, -3});
  const MOD_COEDGE side = upright.coedge(), across = side.partner();
  MODENT_LIST blends;
  for (MDLFace* face : InOrder(body.data()->faces)) {
    const FRBox box = MOD_FACE(face).get_box();
    if (box.low().z() < -7.9 && box.high().z() < -6.9 && box.low().z() > -8.1 && box.high().z() > -7.9)
      blends.add(MOD_FACE(face));
  }
  ASSERT_EQ(blends.num_ents(), 8);
  ASSERT_EQ(body.delete_faces_heal(blends), 1);
  EXPECT_NEAR(OcctVolumeOf(body), OcctVolumeOf((Block(60, 40, 20) - hollow).Shape()), 1e-3);
  EXPECT_TRUE(upright.is_live() && side.is_live() && across.is_live());
  EXPECT_EQ(side.edge(), upright);
  EXPECT_EQ(side.partner(), across);
  EXPECT_NEAR(upright.length(), 8, 1e-6);
}

// Without care a single hole among hundreds takes a second, and among thousands minutes.
TEST(Healing, TakesNoLongerOnAPlateFullOfHoles) {
  MOD_BODY plate = BodyFromShape(PerforatedPlate(400));
  MODENT_LIST wall, notch, before;
  for (MDLFace* face : InOrder(plate.data()->faces))
    if (!MOD_FACE(face).is_planar() && wall.num_ents() == 0) wall.add(MOD_FACE(face));
  plate.all_faces(before);
  ASSERT_EQ(plate.subtract(Cylinder(4, 2).At(-5, -5, 5)), 1);
  for (MDLFace* face : InOrder(plate.data()->faces))
    if (!before.find(MOD_FACE(face))) notch.add(MOD_FACE(face));

  const auto start = std::chrono::steady_clock::now();
  EXPECT_EQ(plate.delete_faces_heal(wall), 1);
  EXPECT_EQ(plate.delete_faces_heal(notch), 1);
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(500));
  EXPECT_EQ(plate.num_faces(), 6 + 399);
  plate.delete_body();
}

// Open CASCADE would walk along the touching surfaces for a minute.
TEST(Healing, TakesHalfTheWallOfABoreAndTheRoundAtItsMouthAtOnce) {
  const Part bored = Block(60, 40, 20) - Drill(18.7, 6) - Cone(18.7, 11, 2.5).At(0, 0, -6) - Drill(11, 20);
  MOD_BODY body = InHalves(WithRoundedDigits(Fillet(bored, 0.25, {{9.35, 0, 0}})));
  const MODENT_LIST faces = PickedFaces(body, {{0, 9.4, -0.1}, {0, -9.4, -0.1}, {0, 9.35, -3}});
  const std::clock_t start = std::clock();
  EXPECT_EQ(body.delete_faces_heal(faces), 1);
  EXPECT_LT(std::clock() - start, CLOCKS_PER_SEC);
  EXPECT_NEAR(OcctVolumeOf(body), OcctVolumeOf(bored.Body()), 1e-6 * OcctVolumeOf(body));
  EXPECT_TRUE(IsValid(body));
}

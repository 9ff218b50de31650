#include <gtest/gtest.h>

#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <Geom_BezierCurve.hxx>

#include "tests/modeler/euler_steps.h"
#include "tests/modeler/snapshot.h"
#include "tests/solids.h"

namespace {

using Set = MilSetGeometry;

constexpr double kShort = 10 * 0.9272952180016122;  // of a circle of radius 5 beyond x = 3: acos(3/5)
const FRPosition kOrigin;

/// A shaft of radius 5 about z with a flat at x = 3.
Part FlatShaft() {
  return Cylinder(10, 20) - Block(10, 20, 20).At(8, 0, 0);
}

TEST(SetGeometry, EdgeRunsFromStartToEndInItsDirection) {
  const MOD_BODY body = FlatShaft();
  const MOD_EDGE arc = EdgeAt(body, {-5, 0, 0});
  FRPosition centre;
  FRUnitVector axis;
  double radius;
  ASSERT_EQ(arc.getAnalyticCircleParams(centre, axis, radius), 1);
  const int sense = arc.sense();
  const struct {
    const char* what;
    FRPosition seam;
    int sense;
    double length, middle;  // x there
  } cases[] = {
      {"seam outside", {5, 0, 0}, sense, 10 * FR_PI - kShort, -5},
      {"over the seam", {-5, 0, 0}, sense, 10 * FR_PI - kShort, -5},
      {"the other way", {-5, 0, 0}, 1 - sense, kShort, 5},
      {"over the seam the other way", {5, 0, 0}, 1 - sense, kShort, 5},
  };
  for (const auto& c : cases) {
    ASSERT_EQ(Set::SetEdgeGeometry(arc, mil_modeler->CreateCircle(centre, axis, radius, c.seam), c.sense), 1);
    EXPECT_NEAR(arc.length(), c.length, 1e-9) << c.what;
    EXPECT_NEAR(arc.mid_pos().x(), c.middle, 1e-9) << c.what;
  }
}

TEST(SetGeometry, EdgeWithoutLengthStaysSo) {
  const MOD_BODY body = FlatShaft();
  const MOD_COEDGE side = EdgeAt(body, {-5, 0, 0}).coedge();
  MOD_EDGE spur;
  MOD_VERTEX tip;
  ASSERT_EQ(MilEulerOperators::CreateEdgeAndVertex(side.loop(), side, spur, tip), 1);
  const FRPosition root = side.GetEndVertex().get_point();
  const MOD_CURVE circle = mil_modeler->CreateCircle(kOrigin, FRZAxis, 5, {-5, 0, 0});
  ASSERT_EQ(Set::SetVertexGeometry(tip, root), 1);
  for (const int sense : {1, 0}) {
    ASSERT_EQ(Set::SetEdgeGeometry(spur, circle, sense), 1);
    EXPECT_EQ(spur.length(), 0);
    const FRUnitVector forwards = normalise(FRZAxis * (root - kOrigin));
    EXPECT_EQ(spur.coedge().start_dir(), sense ? forwards : -forwards);
  }
  EXPECT_EQ(Set::SetEdgeGeometry(spur, spur, 1), 1);

  ASSERT_EQ(Set::SetEdgeGeometry(spur, circle, root.y() > 0), 1);
  ASSERT_EQ(Set::SetVertexGeometry(tip, {-5, 0, 0}), 1) << "now it has some";
  EXPECT_NEAR(spur.length(), (10 * FR_PI - kShort) / 2, 1e-9);
}

TEST(SetGeometry, ClosedEdgeGoesAllTheWayRound) {
  const MOD_BODY body = Cylinder(10, 20);
  const MOD_EDGE rim = EdgeAt(body, {5, 0, 0});
  const MOD_CURVE circle = mil_modeler->CreateCircle(kOrigin, FRZAxis, 5, {0, 5, 0});
  for (const int vertices : {1, 0}) {
    ASSERT_EQ(Set::SetEdgeGeometry(rim, circle, 1), 1);
    EXPECT_NEAR(rim.length(), 10 * FR_PI, 1e-9);
    if (vertices) {
      EXPECT_EQ(rim.mid_pos(), kOrigin - (rim.start_pos() - kOrigin));
      ASSERT_EQ(MilEulerOperators::DeleteVertexMergeEdges(rim.start_vertex(), rim), 1);
    }
  }

  MOD_VERTEX vertex;
  MOD_EDGE piece;
  ASSERT_EQ(MilEulerOperators::CreateVertexSplitEdge(rim.coedge(), vertex, piece), 1);
  EXPECT_EQ(piece.start_vertex(), rim.end_vertex());
  EXPECT_EQ(rim.end_pos(), FRPosition(0, 5, 0)) << "where the curve starts";
}

TEST(SetGeometry, LimitsStayUntilTheEdgeIsResetFromItself) {
  const MOD_BODY body = Block(20, 20, 20);
  const MOD_EDGE edge = EdgeAt(body, {0, -10, 0});
  MOD_CURVE longer = edge.geometry().copy();
  mil_modeler->SetMaxLimits(longer);
  ASSERT_EQ(Set::SetEdgeGeometry(edge, longer, edge.sense()), 1);
  FRInterval limits;
  edge.geometry().getInterval(limits);
  EXPECT_GT(limits.length(), 1000);
  EXPECT_EQ(edge.length(), 20);
  ASSERT_EQ(Set::SetEdgeGeometry(edge, edge, edge.sense()), 1);
  edge.geometry().getInterval(limits);
  EXPECT_NEAR(limits.length(), 20, 1e-9);
}

TEST(SetGeometry, FaceTakesSurfaceAndShownSense) {
  const MOD_BODY body = Block(20, 20, 20);
  const MOD_FACE top = FaceAt(body, {0, 0, 0}), bottom = FaceAt(body, {0, 0, -20});
  const FRUnitVector normal = bottom.geometry().EvalNormalAtPos(kOrigin);
  for (const int bodySense : {1, 0}) {
    mil_set_control_state(MIL_CONTROL_TYPE::bodySense, bodySense);
    for (const int sense : {1, 0}) {
      EXPECT_EQ(Set::SetFaceGeometry(top, bottom, sense), 1);
      EXPECT_EQ(top.sense(), sense);
      EXPECT_EQ(top.planar_normal(), sense ? normal : -normal);
    }
  }
  mil_set_control_state(MIL_CONTROL_TYPE::bodySense, 1);
  EXPECT_EQ(Set::SetFaceGeometry(top, MOD_SURFACE(), 1), 1);
  EXPECT_EQ(top.geometry().data(), nullptr);
}

// Two splines on one border, neither of which reaches over the other.
TEST(SetGeometry, JoinedEdgeGetsOneCurve) {
  const auto parabola = [](double from, double to) {
    TColgp_Array1OfPnt poles(1, 3);
    poles(1) = {from, from * from, 0};
    poles(2) = {(from + to) / 2, from * to, 0};
    poles(3) = {to, to * to, 0};
    return BRepBuilderAPI_MakeEdge(new Geom_BezierCurve(poles)).Edge();
  };
  BRepBuilderAPI_MakeWire wire(parabola(0, 1), parabola(1, 3), BRepBuilderAPI_MakeEdge(gp_Pnt(3, 9, 0), gp_Pnt()));
  const MOD_BODY body = Part(BRepBuilderAPI_MakeFace(wire.Wire()));
  const MOD_EDGE edge = EdgeAt(body, {0.5, 0.25, 0}), other = EdgeAt(body, {2, 4, 0});
  const double length = edge.length() + other.length();
  MOD_VERTEX between = edge.end_vertex();
  if (between != other.start_vertex() && between != other.end_vertex()) between = edge.start_vertex();
  ASSERT_EQ(MilEulerOperators::DeleteVertexMergeEdges(between, edge), 1);
  ASSERT_EQ(Set::SetEdgeGeometry(edge, edge, edge.sense()), 1);
  EXPECT_NEAR(edge.length(), length, 1e-6);
  for (const double x : {0.0, 0.7, 2.0, 3.0}) EXPECT_EQ(edge.is_on_edge({x, x * x, 0}), 1) << x;
}

// Callers go over all that is near an edit, and over every loop of the body.
TEST(SetGeometry, WhatFitsStaysAsItIs) {
  const Part parts[] = {Fillet(Block(20, 20, 20), 3), Cylinder(20, 60) - Cylinder(8, 30).Facing(1, 0, 0).At(15, 0, -15),
                        Torus(10, 3) - Block(30, 30, 30).Facing(-1, 0, 0), Plate(20) - Drill(6, 10).Pointed(118)};
  for (const Part& part : parts) {
    const MOD_BODY body = part;
    const std::string before = Snapshot(body);
    TakeUpEdits(body);
    EXPECT_TRUE(Snapshot(body) == before);
  }
}

TEST(SetGeometry, VertexOnABorderNeverMoves) {
  MOD_BODY sheet = FaceAt(Block(20, 20, 20).Body(), {0, 0, 0}).make_sheet();
  MODENT_LIST vertices;
  sheet.all_vertices(vertices);
  const MOD_VERTEX corner(vertices[0]);
  EXPECT_EQ(Set::SetVertexGeometry(corner, corner), 1);
  const FRPosition off = corner.get_point() + FRVector(0, 0, 1);
  ASSERT_EQ(Set::SetVertexGeometry(corner, off), 1);
  EXPECT_EQ(Set::SetVertexGeometry(corner, corner), 0);
  EXPECT_EQ(corner.get_point(), off);
  sheet.delete_body();
}

}  // namespace

/*
 * Finds ribs from one picked face and checks the thickness, draft, middle plane and outline
 * measured on them. PickRib runs BuildChain and sorts the result into the feature's own faces and
 * the supporting faces around it; ParameterizeFeature then works on that feature alone. Other
 * tests cover walls with only air between them, a wall left between two pockets, a marked full
 * rounding on top, and faces that are handed over directly without BuildChain.
 */
#include "fr/parameterisers/rib.h"

#include <gtest/gtest.h>

#include <cmath>
#include <optional>

#include "fr/parameterisers.h"
#include "tests/parameterisers/marked_blends.h"
#include "tests/solids.h"

namespace {

/// The rib that the parameteriser finds from one of its faces.
TXPRibFeature PickRib(const MOD_BODY& body, const FRPosition& side) {
  MODENT_LIST faces, around;
  TXPRibFeature rib;
  // EXPECT and not ASSERT, since an assertion that returns early needs a void function. After a
  // failure the rib holds whatever faces were found.
  EXPECT_TRUE(TXPRibParameterizer().BuildChain(FaceAt(body, side), faces, around));
  for (const MOD_FACE face : faces) rib.m_FeatureFaces.Append(face);
  for (const MOD_FACE face : around) rib.m_SupportFaces.Append(face);
  return rib;
}

// An empty list gives 0, so a missing outline shows up as a wrong length.
double LengthOf(const AFREntList<FREDGE>& edges) {
  double length = 0;
  for (const MOD_EDGE edge : edges) length += edge.length();
  return length;
}

/// What lies outside a side that leans inwards and passes here.
Part Outside(double y, double z, double draft) {
  // The block's top is turned towards the rib, so its bulk lies on the outer side. Through y =
  // 1.5, z = -2 with draft 0.1, the side is at 1.5 + 2 * tan(0.1), about 1.7, at z = -4, which is
  // where the drafted case picks it.
  const double outwards = y > 0 ? 1 : -1;
  return Block(200, 200, 50).Facing(0, -outwards * std::cos(draft), -std::sin(draft)).At(0, y, z);
}

}  // namespace

TEST(RibParameterizer, TellsThicknessAndOutline) {
  const Part trough = Plate(10) - Block(80, 60, 6), rib = trough + Block(80, 3, 4).At(0, 0, -2);
  const Part drafted = Block(80, 12, 4).At(0, 0, -2) - Outside(1.5, -2, 0.1) - Outside(-1.5, -2, 0.1);
  // The cylinder has the rib's thickness as its diameter, so it runs smoothly into both sides and
  // leaves no flat top.
  const Part rounded = rib + Cylinder(3, 80).Facing(1, 0, 0).At(40, 0, -2);
  const Part freeStanding = Plate(10) + Block(60, 3, 10).At(0, 0, 10);
  // A rib with free ends has an outline of three segments: up 10, along 60 and down 10, 80 in all.
  // Unmarked fillets of radius 1 at the foot shorten both uprights to 9, hence 78; where the
  // foot's blends are marked, the full 80 is expected. Unmarked bevels count as faces of the rib,
  // so two of them turn 5 faces into 7.
  const struct {
    const char* what;
    Part part;
    FRPosition side;
    bool marked;
    double draft;
    int faces, segments;
    double length;
  } cases[] = {
      {"a plain rib", rib, {0, 1.5, -4}, false, 0, 3, 1, 80},
      {"fillets at its foot", Fillet(rib, 1, {{0, 1.5, -6}, {0, -1.5, -6}}), {0, 1.5, -4}, true, 0, 3, 1, 80},
      {"roundings on top", Fillet(rib, 0.5, {{0, 1.5, -2}, {0, -1.5, -2}}), {0, 1.5, -4}, false, 0, 3, 1, 80},
      {"a bevelled top", Chamfer(rib, 0.5, {{0, 1.5, -2}, {0, -1.5, -2}}), {0, 1.5, -4}, false, 0, 5, 1, 80},
      {"a hole", rib - Cylinder(1, 10).Facing(0, 1, 0).At(0, 5, -4), {20, 1.5, -4}, false, 0, 3, 1, 80},
      {"drafted sides", trough + drafted, {0, 1.7, -4}, false, 0.1, 3, 1, 80},
      {"no flat top", rounded, {0, 1.5, -4}, false, 0, 3, 1, 80},
      {"a marked fillet for a top", rounded, {0, 1.5, -4}, true, 0, 2, 1, 80},
      {"free ends", freeStanding, {0, 1.5, 5}, false, 0, 5, 3, 80},
      {"free ends, from its top",
       Fillet(freeStanding, 1, {{0, 1.5, 0}, {0, -1.5, 0}, {30, 0, 0}, {-30, 0, 0}}),
       {0, 0, 10},
       false,
       0,
       5,
       3,
       78},
      {"free ends and a bevelled top",
       Chamfer(freeStanding, 0.5, {{0, 1.5, 10}, {0, -1.5, 10}}),
       {0, 1.5, 5},
       false,
       0,
       7,
       3,
       80},
      {"free ends and bevels that hide one side from the others",
       Chamfer(freeStanding, 0.5, {{0, -1.5, 10}, {30, -1.5, 5}, {-30, -1.5, 5}}),
       {0, 1.5, 5},
       false,
       0,
       8,
       3,
       80},
      {"flush with a side of the part that bevels hide",
       Chamfer(Block(100, 31.5, 10).At(0, -14.25) + Block(60, 3, 10).At(0, 0, 10), 0.5, {{30, 1.5, 5}, {-30, 1.5, 5}}),
       {0, -1.5, 5},
       false,
       0,
       7,
       3,
       80},
      {"free ends and a bevelled foot",
       Chamfer(freeStanding, 1, {{0, 1.5, 0}, {0, -1.5, 0}, {30, 0, 0}, {-30, 0, 0}}),
       {0, 1.5, 5},
       true,
       0,
       5,
       3,
       80},
      {"free ends and drafted sides on fillets",
       Fillet(Plate(10) + (Block(60, 12, 10).At(0, 0, 10) - Outside(1.5, 10, 0.1) - Outside(-1.5, 10, 0.1)), 1,
              {{0, 2.5, 0}, {0, -2.5, 0}, {30, 0, 0}, {-30, 0, 0}}),
       {0, 2, 5},
       true,
       0.1,
       7,
       3,
       80},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const MOD_BODY body = c.part;
    std::optional<MarkedBlends> blends;
    // Without marks the optional stays empty, and the same part can be expected to give other
    // faces: the rounded top counts 3 unmarked and 2 marked.
    if (c.marked) blends.emplace(body);
    TXPRibFeature feature = PickRib(body, c.side);
    EXPECT_EQ(feature.m_FeatureFaces.Count(), c.faces);
    ASSERT_TRUE(TXPRibParameterizer().ParameterizeFeature(&feature));
    // For drafted sides this is the thickness at the top; the sides are further apart at the foot.
    EXPECT_NEAR(feature.m_Thickness, 3, 1e-9);
    EXPECT_NEAR(feature.m_DraftAngle, c.draft, 1e-9);
    EXPECT_NEAR(feature.m_MidPlanePoint.y(), 0, 1e-9);
    // The outline is checked on a copy, which must hold the same segments and edges.
    const TXPRibFeature copy = feature;
    EXPECT_EQ(copy.m_ProfileSegments.Count(), c.segments);
    EXPECT_EQ(copy.m_ProfileEdges.Count(), c.segments);
    EXPECT_NEAR(LengthOf(copy.m_ProfileEdges), c.length, 1e-6);
  }
}

TEST(RibParameterizer, FindsNoRibOfAir) {
  const Part plate = Plate(20);
  const struct {
    const char* what;
    Part part;
  } cases[] = {
      {"an open slot", plate - Block(100, 10, 10)},
      {"a pocket", plate - Block(40, 10, 10)},
  };
  for (const auto& c : cases) {
    MODENT_LIST faces, around;
    const MOD_BODY body = c.part;
    // The walls at y = 5 and y = -5 face each other across the gap, with the material behind them,
    // so there is no rib although they are parallel and 10 apart.
    EXPECT_FALSE(TXPRibParameterizer().BuildChain(FaceAt(body, {0, 5, -5}), faces, around)) << c.what;
  }
}

TEST(RibParameterizer, FindsTheWallBetweenTwoPockets) {
  // The pockets cover y from -5 to 5 and from 9 to 19, which leaves a wall 4 thick between them.
  const MOD_BODY body = Plate(20) - Block(40, 10, 10) - Block(40, 10, 10).At(0, 14);
  TXPRibFeature wall = PickRib(body, {0, 5, -5});
  ASSERT_TRUE(TXPRibParameterizer().ParameterizeFeature(&wall));
  EXPECT_NEAR(wall.m_Thickness, 4, 1e-9);
}

TEST(RibParameterizer, TellsTheSharpEdgesUnderAMarkedTop) {
  // The rib's sides are at y = 2 and y = -2, and the cylinder of radius 2 about z = 10 tops out at
  // z = 12. Extended sides and a flat top at that height would meet in two sharp edges, which the
  // fillet has to report.
  const MOD_BODY body = Plate(10) + Block(60, 4, 10).At(0, 0, 10) + Cylinder(4, 60).Facing(1, 0, 0).At(30, 0, 10);
  const MarkedBlends blends(body);
  TXPRibFeature rib = PickRib(body, {0, 2, 5});
  ASSERT_TRUE(TXPRibParameterizer().ParameterizeFeature(&rib));
  ASSERT_EQ(rib.m_TriTangentFillets.Count(), 1);
  const AFRList<CflEdgeFeature*> edges = rib.m_TriTangentFillets[0]->GetTreeData()->GetEdgeFeatures();
  ASSERT_EQ(edges.Count(), 2);
  for (const CflEdgeFeature* edge : edges) {
    double point[3];
    edge->GetPoint(point);
    EXPECT_NEAR(std::abs(point[1]), 2, 1e-9);
    EXPECT_NEAR(point[2], 12, 1e-9);
  }
}

TEST(RibParameterizer, MeasuresBetweenTheFacesThatTheHostGives) {
  // The cut covers y from -25 to 25 of a plate that ends at 30, so each leg is 5 thick. The outer
  // face runs down to z = -30 and the inner one only to -25.
  const MOD_BODY channel = Plate(30) - Block(100, 50, 25);
  TXPRibFeature leg;
  for (const FRPosition& point : {FRPosition(0, 30, -10), FRPosition(0, 25, -10), FRPosition(0, 28, 0)})
    leg.m_FeatureFaces.Append(FaceAt(channel, point));
  ASSERT_TRUE(TXPRibParameterizer().ParameterizeFeature(&leg));
  EXPECT_NEAR(leg.m_Thickness, 5, 1e-9);

  TXPRibFeature none;
  // The top of the leg alone gives no pair of sides to measure between.
  none.m_FeatureFaces.Append(FaceAt(channel, {0, 28, 0}));
  EXPECT_FALSE(TXPRibParameterizer().ParameterizeFeature(&none));
}

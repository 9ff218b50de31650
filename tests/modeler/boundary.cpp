#include <gtest/gtest.h>

#include "tests/solids.h"

// How loops, coedges and edges of real solids answer, also while bodies are shown reversed.

namespace {

using C = mil_ed_convexity;

const double kDraft = std::tan(5 * FR_PI / 180);

const Part& Bracket() {
  static const Part part = Plate(10) - Drill(12, 20) - Drill(8, 5).Pointed(90).At(30, 0) +
                           Cylinder(10, 6).At(-30, 0, 6) - Block(10, 8, 4).At(0, 20);
  return part;
}

/// A boss that leans out of a plate.
Part LeaningBoss() {
  return Plate(10) + Cylinder(10, 26).Facing(1, 0, 2).At(10, 0, 20);
}

/// A boss whose wall consists of two halves, which meet at (5, 0) and (-5, 0).
Part SplitBoss() {
  const Part half = Cylinder(10, 10) - Block(20, 20, 20).At(0, -10, 5);
  return half + (Cylinder(10, 10) - Block(20, 20, 20).At(0, 10, 5));
}

mil_ed_convexity Mirrored(mil_ed_convexity code) {
  static const C other[] = {C::concave, C::convex, C::smoothConcave, C::smoothConvex, C::smooth, C::slit, C::knife};
  return code == C::unknown ? code : other[static_cast<int>(code)];
}

class BothSenses : public testing::TestWithParam<int> {
 protected:
  void SetUp() override { mil_set_control_state(MIL_CONTROL_TYPE::bodySense, GetParam()); }
  void TearDown() override { mil_set_control_state(MIL_CONTROL_TYPE::bodySense, 1); }
};

}  // namespace

INSTANTIATE_TEST_SUITE_P(Boundary, BothSenses, testing::Values(1, 0));

TEST_P(BothSenses, EdgesTellHowTheirFacesMeet) {
  const struct {
    const char* what;
    Part part;
    FRPosition edge;
    C code;
    double angle;
  } cases[] = {
      {"edge of a block", Block(10, 10, 10), {5, 0, 0}, C::convex, FR_PI / 2},
      {"rim of a hole", Bracket(), {6, 0, 0}, C::convex, FR_PI / 2},
      {"foot of a boss", Bracket(), {-25, 0, 0}, C::concave, 3 * FR_PI / 2},
      {"floor of a pocket", Bracket(), {5, 20, -4}, C::concave, 3 * FR_PI / 2},
      {"corner of a pocket", Bracket(), {5, 16, -2}, C::concave, 3 * FR_PI / 2},
      {"bore into its drill point", Bracket(), {34, 0, -5}, C::concave, 2 * FR_PI - FR_PI / 4},
      {"mouth of a pit with 5 degrees of draft",
       Plate(10) - Cone(20, 20 - 10 * kDraft, 5),
       {10, 0, 0},
       C::convex,
       FR_PI / 2 - std::atan(kDraft)},
      {"its floor",
       Plate(10) - Cone(20, 20 - 10 * kDraft, 5),
       {9, 0, -5},
       C::concave,
       3 * FR_PI / 2 + std::atan(kDraft)},
      {"wall in two halves", SplitBoss(), {5, 0, -5}, C::smoothConvex, 0},
      {"fillet on its support", Fillet(Block(10, 10, 10), 2, {{5, 0, 0}}), {3, 0, 0}, C::smoothConvex, 0},
      {"fillet at a foot", Fillet(Bracket(), 2, {{-25, 0, 0}}), {-23, 0, 0}, C::smoothConcave, 0},
  };
  for (const auto& c : cases) {
    const MOD_COEDGE coedge = EdgeAt(c.part.Body(), c.edge).coedge();
    const bool reversed = GetParam() == 0;
    for (const MOD_COEDGE& side : {coedge, coedge.partner()}) {
      double angle = -1;
      EXPECT_EQ(side.edge_mid_convexity(&angle), reversed ? Mirrored(c.code) : c.code) << c.what;
      EXPECT_NEAR(angle, reversed && c.angle > 0 ? 2 * FR_PI - c.angle : c.angle, 1e-9) << c.what;
    }
  }
}

// The face lies on the left of its loops, and partners run against each other.
TEST_P(BothSenses, LoopsRunRoundTheirFaces) {
  MODENT_LIST faces;
  Bracket().Body().all_faces(faces);
  for (int i = 0; i < faces.num_ents(); ++i) {
    const MOD_FACE face(faces[i]);
    MODENT_LIST coedges;
    face.GetAllCoedges(coedges);
    for (int j = 0; j < coedges.num_ents(); ++j) {
      const MOD_COEDGE coedge(coedges[j]), partner = coedge.partner();
      EXPECT_EQ(coedge.end_pos(), coedge.next().start_pos());
      EXPECT_EQ(coedge.next().previous(), coedge);
      EXPECT_EQ(partner.partner(), coedge);
      EXPECT_EQ(partner.start_pos(), coedge.end_pos());
      EXPECT_EQ(coedge.mid_tangent(), -partner.mid_tangent());
      EXPECT_EQ(coedge.GetStartVertex(), partner.GetEndVertex());
      EXPECT_NE(coedge.sense(), partner.sense());
      const FRVector intoFace = coedge.mid_norm() * coedge.mid_tangent();
      EXPECT_LT(face.get_shortest_distance(coedge.mid_pos() + intoFace * 1e-3), 1e-5);
      double t0, t1, u, v;
      ASSERT_TRUE(coedge.start_end_params_pos(t0, t1));
      ASSERT_TRUE(coedge.GetSurfaceParams(t0 + 0.25 * (t1 - t0), u, v));
      FRPosition onSurface;
      face.geometry().eval_UVparam(u, v, &onSurface);
      EXPECT_EQ(onSurface, coedge.param_pos(t0 + 0.25 * (t1 - t0)));
    }
  }
}

TEST(Boundary, LoopsKnowWhetherTheyAreOuter) {
  const struct {
    const char* what;
    Part part;
    FRPosition onFace;
    int external, inner;
  } cases[] = {
      {"top of a plate with a hole, a bore, a boss and a pocket", Bracket(), {45, 25, 0}, 1, 4},
      {"wall of a through hole", Bracket(), {6, 0, -5}, 2, 0},
      {"drill point", Bracket(), {31, 0, -8}, 1, 0},
      {"shaft with a cross hole", Cylinder(20, 40) - Drill(6, 30).Facing(1, 0, 0).At(15, 0, -20), {0, 10, -20}, 2, 2},
      {"root of a leaning boss, filleted", Fillet(LeaningBoss(), 2, {{0, 5, 0}}), {0, 5.6, 0.6}, 2, 0},
      {"whole sphere", Sphere(10), {5, 0, 0}, 0, 0},
      {"half a sphere", Sphere(10) - Block(20, 20, 10).At(0, 0, 10), {0, 0, -5}, 1, 0},
  };
  for (const auto& c : cases) {
    const MOD_FACE face = FaceAt(c.part.Body(), c.onFace);
    EXPECT_EQ(face.num_external_loops(), c.external) << c.what;
    EXPECT_EQ(face.num_internal_loops(), c.inner) << c.what;
    int walked = 0;
    for (MOD_LOOP loop = face.loop(); loop.data(); loop = loop.next(), ++walked)
      EXPECT_EQ(loop.external(), walked < c.external) << c.what;
    EXPECT_EQ(walked, c.external + c.inner) << c.what;
  }
}

// Where solids touch along an edge, a side's partner is the next face of the same solid, or
// the one that faces it across the air.
TEST_P(BothSenses, SolidsThatTouchArePairedAcrossMaterialOrAir) {
  const Part roller = Cylinder(10, 10);
  const struct {
    const char* what;
    Part part;
    FRPosition edge;
    C material, air;
  } cases[] = {
      {"blocks, corner to corner", Block(10, 10, 10) + Block(10, 10, 10).At(10, 10), {5, 5, -5}, C::convex, C::concave},
      {"rollers", roller + roller.At(-10, 0), {-5, 0, -5}, C::smoothConvex, C::slit},
      {"rollers, the other one first", roller.At(0, 10) + roller, {0, 5, -5}, C::smoothConvex, C::slit},
      {"bores", Plate(10) - roller - roller.At(10, 0), {5, 0, -5}, C::knife, C::smoothConcave},
  };
  for (const auto& c : cases) {
    const MOD_EDGE edge = EdgeAt(c.part.Body(), c.edge);
    MODENT_LIST sides;
    ASSERT_EQ(edge.GetAllCoEdges(sides), 4) << c.what;
    EXPECT_TRUE(edge.IsNonManifold());
    for (const int acrossAir : {0, 1}) {
      MILControls::setPartnerAcrossAirFlag(acrossAir);
      const C code = acrossAir ? c.air : c.material;
      for (int i = 0; i < 4; ++i) {
        const MOD_COEDGE side(sides[i]);
        EXPECT_EQ(side.edge_mid_convexity(), GetParam() ? code : Mirrored(code)) << c.what;
        EXPECT_EQ(side.partner().partner(), side) << c.what;
      }
    }
    EXPECT_EQ(MILControls::setPartnerAcrossAirFlag(0), 1);
  }
}

TEST_P(BothSenses, SheetsEndAtOpenEdges) {
  MOD_BODY sheet = FaceAt(Plate(10) - Drill(12, 20), {40, 20, 0}).make_sheet();
  const MOD_FACE face = sheet.face();
  for (MOD_LOOP loop = face.loop(); loop.data(); loop = loop.next()) {
    MODENT_LIST across;
    EXPECT_EQ(loop.all_adjacent_faces(across), 0);
    double angle = -1;
    EXPECT_EQ(loop.start().edge_mid_convexity(&angle), C::unknown);
    EXPECT_EQ(angle, 0);
    MOD_FACE own, other;
    loop.start().edge().adjacent_faces(own, other);
    EXPECT_EQ(own, face);
    EXPECT_TRUE(other.isNULL());
  }
  sheet.delete_body();
}

TEST(Boundary, EdgesMeasureThemselves) {
  const MOD_BODY body = Cylinder(20, 5).Facing(0, 1, 1).Body();
  const MOD_EDGE rim = EdgeAt(body, {10, 0, 0});
  FRBox box;
  ASSERT_TRUE(rim.GetBox(box));
  const double reach = 10 / std::sqrt(2.0);
  EXPECT_EQ(box.low(), FRPosition(-10, -reach, -reach));
  EXPECT_EQ(box.high(), FRPosition(10, reach, reach));
  EXPECT_NEAR(rim.length(), 20 * FR_PI, 1e-9);

  FRPosition farthest, nearest;
  rim.coedge().get_maxmin_points(FRXAxis, farthest, nearest);
  EXPECT_EQ(farthest, FRPosition(10, 0, 0));
  EXPECT_EQ(nearest, FRPosition(-10, 0, 0));
  EXPECT_TRUE(rim.is_on_edge({0, reach, -reach}));
  EXPECT_FALSE(rim.is_on_edge({0, 0, 0}));
}

TEST(Boundary, EmptyAndDeletedHandlesAnswerNeutrally) {
  MOD_BODY body = Block(1, 1, 1).Body();
  const MOD_COEDGE coedge = EdgeAt(body, {0.5, 0, 0}).coedge();
  body.delete_body();
  for (const MOD_COEDGE& none : {MOD_COEDGE(), coedge}) {
    EXPECT_EQ(none.partner().previous().partner(), MOD_COEDGE());
    EXPECT_EQ(none.edge_mid_convexity(), C::unknown);
    EXPECT_EQ(none.mid_pos(), FRPosition());
    EXPECT_EQ(none.edge().length(), 0);
    EXPECT_EQ(none.curve_type(), mil_curve_type::general);
  }
}

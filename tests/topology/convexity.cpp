/*
 * Checks convexity at edges and at corners of faces, and then that attributes which remember such
 * answers don't alter them. Edges and coedges are found by a point on them, mostly their middle,
 * so the tables give positions worked out from the measurements of the parts. The last test
 * switches a global setting of the modeler back and forth, and sets it to 1 again before each
 * check that could leave the function.
 */
#include <gtest/gtest.h>

#include "tests/topology/parts.h"

namespace {

constexpr auto kNeither = FRConvexity::undetermined, kConcave = FRConvexity::concave, kConvex = FRConvexity::convex;

Part Pocketed() {
  return Block(60, 40, 20) - Block(20, 10, 5);
}

/// The top consists of two faces that meet at x = 0.
Part SplitBlock() {
  return Block(10, 10, 10).At(-5, 0) + Block(10, 10, 10).At(5, 0);
}

TEST(Convexity, OfEdges) {
  const struct {
    const char* what;
    Part part;
    FRPosition edge;
    FRConvexity convexity;
    int smooth;
  } cases[] = {
      {"outline", Pocketed(), {30, 0, 0}, kConvex, 0},
      {"rim of a pocket", Pocketed(), {10, 0, 0}, kConvex, 0},
      {"round its floor", Pocketed(), {10, 0, -5}, kConcave, 0},
      {"corner of its walls", Pocketed(), {10, 5, -3}, kConcave, 0},
      {"foot of a boss", Plate(5) + Block(8, 8, 5).At(0, 0, 5), {4, 0, 0}, kConcave, 0},
      {"fillet on an outer edge", Fillet(Block(20, 20, 10), 2, {{10, 0, 0}}), {8, 0, 0}, kConvex, 1},
      {"fillet round a floor", Fillet(Pocketed(), 1, {{10, 0, -5}}), {9, 0, -5}, kConcave, 1},
      {"split face", SplitBlock(), {0, 0, 0}, kNeither, 1},
  };
  for (const auto& c : cases) {
    // The fillet of radius 2 on the edge at x = 10 meets the top at x = 8. The faces are tangent
    // there, so the edge is smooth and yet convex, because the fillet bends away. Between two
    // halves of one plane nothing bends, and the answer is neither.
    const MOD_EDGE edge = EdgeAt(c.part, c.edge);
    EXPECT_EQ(FREdgeUtil::GetMidConvexityType(edge), c.convexity) << c.what;
    EXPECT_EQ(FREdgeUtil::IsSmooth(edge), c.smooth) << c.what;
  }
}

TEST(Convexity, AnglesAreThoseAtTheMiddle) {
  // The cut is the plane x + 2 * (z + 10) = 0, which gives z = -15 at x = 10. The angle between it
  // and the shaft's side changes along the rim, so it matters where on the edge it is measured.
  const Part slanted = Cylinder(20, 30) - Block(50, 50, 50).Facing(-1, 0, -2).At(0, 0, -10);
  const MOD_EDGE rim = EdgeAt(slanted, {10, 0, -15});
  double angle = 0;
  FREdgeUtil::GetMidConvexity(rim, &angle);
  // One function gives the angle by which the faces turn, the other the angle between them.
  // Together they make half a turn.
  EXPECT_NEAR(FR_PI - angle, FREdgeUtil::GetAngleBetweenFaces(rim), 1e-9);
}

TEST(Convexity, OfCorners) {
  const Part ell = Block(20, 20, 5) - Block(10, 10, 5).At(5, 5);
  // The round has its axis at (8, 3), so its middle lies at 8 + 1.41 and 3 + 1.41, which is the
  // point (9.41, 4.41) in the table. The block's corner goes the same way: 7 + 2.12 = 9.12.
  const Part rounded = Fillet(Pocketed(), 2, {{10, 5, -3}});
  const struct {
    const char* what;
    Part part;
    FRPosition before, after;  // sides of the top
    FRConvexity convexity;
  } cases[] = {
      {"outline", ell, {10, -5, 0}, {5, 0, 0}, kConvex},
      {"inner corner", ell, {5, 0, 0}, {0, 5, 0}, kConcave},
      {"corner of a pocket", Pocketed(), {10, 0, 0}, {0, 5, 0}, kConcave},
      {"start of a round", Fillet(Block(20, 20, 5), 3, {{10, 10, -3}}), {10, 0, 0}, {9.12, 9.12, 0}, kConvex},
      {"start of a pocket's round", rounded, {10, 0, 0}, {9.41, 4.41, 0}, kConcave},
      {"sides that don't meet", ell, {10, -5, 0}, {0, 5, 0}, kNeither},
  };
  for (const auto& c : cases) {
    const MOD_BODY body = c.part;
    // This point is on the top of all the parts in the table, outside both the notch and the
    // pocket.
    const MOD_FACE top = FaceAt(body, {-9, -9, 0});
    const MOD_COEDGE before = CoedgeAt(body, top, c.before), after = CoedgeAt(body, top, c.after);
    EXPECT_EQ(FRVertexUtil::GetVertexConvexity(before, after), c.convexity) << c.what;
    // The order in which the two sides are given must not matter.
    EXPECT_EQ(FRVertexUtil::GetVertexConvexity(after, before), c.convexity) << c.what;
  }
}

TEST(Convexity, OfTheTipOfAHalfCone) {
  const MOD_BODY body = Cone(0, 20, 10) - Block(40, 20, 20).At(0, 10);
  const MOD_FACE cone = FaceAt(body, {0, -5, -5});
  MODENT_LIST coedges;
  cone.GetAllCoedges(coedges);
  // Two straight sides and half a circle. With a different number the pairs below wouldn't be the
  // corners meant, so the test stops here.
  ASSERT_EQ(coedges.num_ents(), 3);
  for (const MOD_COEDGE c : ListOf<FRCOEDGE>(coedges)) {
    EXPECT_EQ(FRVertexUtil::GetVertexConvexity(c, c.next()), kConvex);
  }
}

/// Everything that a run remembers.
using Answers = std::pair<std::vector<std::pair<mil_ed_convexity, double>>, std::vector<const MDLCoEdge*>>;

Answers AnswersFor(const MOD_BODY& body) {
  Answers answers;
  MODENT_LIST edges, faces, coedges, inner;
  body.all_edges(edges);
  body.all_faces(faces);
  for (int i = 0; i < edges.num_ents(); ++i) {
    double angle = 0;
    const mil_ed_convexity convexity = FREdgeUtil::GetMidConvexity(edges[i], &angle);
    answers.first.emplace_back(convexity, angle);
  }
  for (int i = 0; i < faces.num_ents(); ++i) FRFaceUtil::GetAllCoedges(faces[i], &coedges, &inner);
  coedges.push(inner);
  // Kept as addresses in the order of the lists, so that a changed order counts as a changed
  // answer.
  for (int i = 0; i < coedges.num_ents(); ++i) answers.second.push_back(MOD_COEDGE(coedges[i]).data());
  return answers;
}

TEST(UtilityAttributes, ChangeNoAnswer) {
  const MOD_BODY body = Fillet(Pocketed(), 1, {{10, 0, -5}});
  const auto turn = [](int sense) { mil_set_control_state(MIL_CONTROL_TYPE::bodySense, sense); };
  const Answers plain = AnswersFor(body);
  turn(0);
  const Answers reversed = AnswersFor(body);
  turn(1);
  // The two settings must give different answers, or the rounds below couldn't show an answer
  // remembered under the wrong one.
  ASSERT_NE(plain, reversed);

  FRUtilAttrib::init(body);
  // The second round asks again under each setting after the other was in force, when answers may
  // already be remembered from the first.
  for (int round = 0; round < 2; ++round) {
    EXPECT_EQ(AnswersFor(body), plain);
    turn(0);
    EXPECT_EQ(AnswersFor(body), reversed);
    turn(1);
  }
  FRUtilAttrib::cleanup(body);
  // Without the attributes the answers must be the plain ones again.
  EXPECT_EQ(AnswersFor(body), plain);
}

}  // namespace

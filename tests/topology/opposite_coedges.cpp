/*
 * Checks which coedges FRCoedgeUtil finds on the far side of a face, seen from a coedge or from a
 * point. The builders at the top make walls whose rims are cut into arcs, since a round wall has
 * no plain opposite side. Later tests cover stepping over a fillet to the next face, choosing a
 * coedge by distance, and the curvature and parameter direction of a coedge. Faces and coedges are
 * looked up by a point on them, so the dimensions and the points have to change together.
 */
#include <gtest/gtest.h>

#include "tests/topology/parts.h"

namespace {

/// A round bar of diameter 20 whose wall has a rim of three arcs at z = 0, where two quarters
/// stand on it.
Part ThreeArcs() {
  return Cylinder(20, 10) + Quarter(20, 5, 1, 1).At(0, 0, 5) + Quarter(20, 3, -1, 1).At(0, 0, 3);
}

/// The rim at z = 0 is cut in half along y, the one at z = -10 along x.
Part TwoAndTwoArcs() {
  // Removing x > 0 leaves the half that stands on top, and removing y < 0 leaves the half that
  // hangs below. An arc of one rim therefore faces half of each arc of the other.
  const Part above = Cylinder(20, 5) - Block(20, 40, 5).At(10, 0);
  const Part below = Cylinder(20, 5) - Block(40, 20, 5).At(0, -10);
  return Cylinder(20, 10) + above.At(0, 0, 5) + below.At(0, 0, -10);
}

/// Three quarters of a bar; a block on top cuts the upper arc in two.
Part OpenWall() {
  // The cut takes the quarter with x > 0 and y > 0, so the wall has two straight sides, at (0, 10)
  // and (10, 0), that face each other along 270 degrees of wall.
  return Cylinder(20, 10) - Block(10, 10, 10).At(5, 5) + Quarter(20, 5, -1, -1).At(0, 0, 5);
}

/// A groove with slanting sides runs along y, 5 deep at x = 30.
Part Grooved() {
  const double half = 5 / std::sqrt(2);
  // The tool is a square with a diagonal of 10, turned by 45 degrees and centred on (30, 0, 0).
  // Its lower corner reaches z = -5, and its length of 60 carries it through the full 40 of the
  // block.
  return Block(100, 40, 15) - Block(2 * half, 60, 2 * half).Facing(1, 0, 1).At(32.5, 0, 2.5);
}

TEST(OppositeCoedges, LieAcrossTheFace) {
  const Part plate = Block(40, 20, 5);
  const Part ell = Block(40, 40, 5) - Block(20, 20, 5).At(10, 10);
  // With inner set, the loops inside the face count too, and a hole does not hide the side behind
  // it. Without it they are skipped, though a search may still start from one, as round the boss.
  // From the window's side the way leads round the back of the bar, because the face lies on that
  // side of the coedge.
  const struct {
    const char* what;
    Part part;
    FRPosition face, from;
    int inner;
    std::vector<FRPosition> across;
  } cases[] = {
      {"rectangle", plate, {0, 0, 0}, {0, 10, 0}, 0, {{0, -10, 0}}},
      {"hole between the sides", plate - Drill(6, 5), {9, 0, 0}, {0, 10, 0}, 1, {{0, -10, 0}, {3, 0, 0}}},
      {"hole left out", plate - Drill(6, 5), {9, 0, 0}, {0, 10, 0}, 0, {{0, -10, 0}}},
      {"round a boss",
       plate + Cylinder(6, 5).At(0, 0, 5),
       {9, 0, 0},
       {3, 0, 0},
       0,
       {{0, 10, 0}, {0, -10, 0}, {20, 0, 0}, {-20, 0, 0}}},
      {"arm of an L", ell, {-10, -10, 0}, {10, 0, 0}, 0, {{0, -20, 0}}},
      {"slanting side of a groove", Grooved(), {0, -20, -10}, {32.5, -20, -2.5}, 0, {{0, -20, -15}}},
      {"from the single rim to three arcs",
       ThreeArcs(),
       {kHalf, kHalf, -5},
       {10, 0, -10},
       0,
       {{kHalf, kHalf, 0}, {-kHalf, kHalf, 0}, {0, -10, 0}}},
      {"from one of three arcs", ThreeArcs(), {kHalf, kHalf, -5}, {kHalf, kHalf, 0}, 0, {{10, 0, -10}}},
      {"from one of two arcs to two",
       TwoAndTwoArcs(),
       {kHalf, kHalf, -5},
       {10, 0, 0},
       0,
       {{0, 10, -10}, {0, -10, -10}}},
      {"round a bar, from a window's side",
       Cylinder(20, 30) - Block(10, 12, 6).At(10, 0, -12),
       {-10, 0, -15},
       {8, 6, -15},
       1,
       {{8, -6, -15}}},
      {"along an open round wall", OpenWall(), {-kHalf, kHalf, -5}, {0, 10, -5}, 0, {{10, 0, -5}}},
      {"back along it", OpenWall(), {-kHalf, kHalf, -5}, {10, 0, -5}, 0, {{0, 10, -5}}},
  };
  for (const auto& c : cases) {
    const MOD_BODY body = c.part;
    const MOD_FACE face = FaceAt(body, c.face);
    AFREntList<FRCOEDGE> expected;
    for (const FRPosition& point : c.across) expected.Append(CoedgeAt(body, face, point));
    const MOD_COEDGE from = CoedgeAt(body, face, c.from);
    // A point on an edge belongs to two faces, so this makes sure that the coedge is the one on
    // the wanted face.
    ASSERT_EQ(from.owner_face(), face) << c.what;

    MODENT_LIST across, atPosition, reversed;
    FRCoedgeUtil::GetOppositeFacingCoedges(from, &across, c.inner);
    FRCoedgeUtil::GetOppositeFacingCoedgesAtPos(from, &atPosition, from.mid_pos(), c.inner);
    EXPECT_TRUE(HoldSame(ListOf<FRCOEDGE>(across), expected)) << c.what << ": " << across.num_ents();
    EXPECT_TRUE(HoldSame(ListOf<FRCOEDGE>(atPosition), expected)) << c.what << ": " << atPosition.num_ents();

    // This state is global, so it is set back to 1 right after the call; otherwise the following
    // cases would run with it as well.
    mil_set_control_state(MIL_CONTROL_TYPE::bodySense, 0);
    FRCoedgeUtil::GetOppositeFacingCoedges(from, &reversed, c.inner);
    mil_set_control_state(MIL_CONTROL_TYPE::bodySense, 1);
    EXPECT_TRUE(HoldSame(ListOf<FRCOEDGE>(reversed), expected)) << c.what << ", body reversed";
  }
}

TEST(OppositeCoedges, LieAcrossARoundWallFromASlantingRim) {
  // The two blocks cut away all above z = -|x|, which leaves a gable with its ridge along y. The
  // rim for x > 0 falls from the ridge to (10, 0, -10).
  const Part roof = Block(60, 60, 60).Facing(-1, 0, -1), otherSide = Block(60, 60, 60).Facing(1, 0, -1);
  const MOD_BODY body = Cylinder(20, 50) - roof - otherSide;
  const MOD_FACE wall = FaceAt(body, {0, 10, -30});
  const MOD_COEDGE rim = CoedgeAt(body, wall, {10, 0, -10}), foot = CoedgeAt(body, wall, {10, 0, -50});
  // The angles stay within a quarter turn to each side, where x > 0, so (x, y, -x) lies on this
  // rim. Its slope is the sine of the angle, from 0 in the middle to almost 1 near the ridge, and
  // the foot must be found regardless.
  for (const double angle : {-1.4, -0.8, -0.1, 0.0, 0.5, 1.2}) {
    MODENT_LIST across;
    const double x = 10 * std::cos(angle), y = 10 * std::sin(angle);
    FRCoedgeUtil::GetOppositeFacingCoedgesAtPos(rim, &across, {x, y, -x}, 0);
    ASSERT_EQ(across.num_ents(), 1) << angle;
    EXPECT_EQ(MOD_COEDGE(across[0]), foot) << angle;
  }
}

TEST(OppositeCoedges, AreSoughtFromAPointOfTheFace) {
  const MOD_BODY body = Block(40, 40, 5) - Block(20, 20, 5).At(10, 10);
  const MOD_FACE top = FaceAt(body, {-10, -10, 0});
  MODENT_LIST across;
  // The axis gives the direction in which the wanted edges run, not the way to look: the answer is
  // the side of the notch at y = 0.
  FRCoedgeUtil::GetOppositeFacingCoedgesAtPos(top, &across, {10, -10, 0}, FRXAxis, 0);
  EXPECT_TRUE(HoldSame(ListOf<FRCOEDGE>(across), ListOf<FRCOEDGE>([&] {
                         MODENT_LIST side;
                         side.push(CoedgeAt(body, top, {10, 0, 0}));
                         return side;
                       }())));

  const MOD_BODY plate = Block(40, 40, 5);
  across.clear();
  FRCoedgeUtil::GetOppositeFacingCoedgesAtPos(FaceAt(plate, {0, 0, 0}), &across, {5, 5, 0}, FRXAxis, 0);
  EXPECT_EQ(across.num_ents(), 2) << "on both sides of the point where no corner hides one";
}

TEST(OppositeCoedges, LeadOverABlend) {
  // A radius of 2 moves the edge of the top from x = 10 to x = 8, with the blend between the top
  // and the side.
  const MOD_BODY body = Fillet(Block(20, 20, 10), 2, {{10, 0, 0}});
  const MOD_FACE top = FaceAt(body, {0, 0, 0}), side = FaceAt(body, {10, 0, -5});
  const MOD_COEDGE atBlend = CoedgeAt(body, top, {8, 0, 0});
  // With the flag set, the result lies on the face beyond the blend; with 0 it is the direct
  // partner.
  EXPECT_EQ(FRCoedgeUtil::GetPartnerIgnoringFillets(atBlend, 1, 0).owner_face(), side);
  EXPECT_EQ(FRCoedgeUtil::GetPartnerIgnoringFillets(atBlend, 0, 0), atBlend.partner());
  const MOD_COEDGE sharp = CoedgeAt(body, top, {-10, 0, 0});
  EXPECT_EQ(FRCoedgeUtil::GetPartnerIgnoringFillets(sharp, 1, 0), sharp.partner());
}

TEST(Coedges, AreChosenByDistance) {
  const MOD_BODY body = Block(40, 20, 5) - Drill(6, 5).At(10, 0);
  const MOD_FACE top = FaceAt(body, {0, 0, 0});
  const MOD_COEDGE left = CoedgeAt(body, top, {-20, 0, 0}), right = CoedgeAt(body, top, {20, 0, 0}),
                   hole = CoedgeAt(body, top, {7, 0, 0});
  MODENT_LIST candidates;
  for (const MOD_COEDGE& c : {right, hole}) candidates.push(c);

  double distance = 0;
  FRPosition point;
  EXPECT_EQ(FRCoedgeUtil::GetClosestCoedgeIn3D(left, candidates, &distance, &point), hole);
  // The hole begins at x = 10 - 3 = 7, which is 27 from the side at x = -20; the other side is 40
  // away.
  EXPECT_NEAR(distance, 27, 1e-6);
  EXPECT_EQ(point, FRPosition(7, 0, 0));
  EXPECT_EQ(FRCoedgeUtil::GetFarthestCoedgeIn3D(left, candidates), right);
  // The coedge is among its own candidates here, and yet it must not be returned as its own
  // nearest.
  EXPECT_EQ(FRCoedgeUtil::GetClosestCoedgeIn2D(right, candidates, &distance), hole);
  // No candidates give a null coedge and a distance of -1.
  EXPECT_TRUE(FRCoedgeUtil::GetClosestCoedgeIn3D(left, MODENT_LIST(), &distance).isNULL());
  EXPECT_EQ(distance, -1);
}

TEST(Coedges, KnowTheirFaceAndDirection) {
  const MOD_BODY body = Cylinder(20, 10);
  const MOD_FACE wall = FaceAt(body, {10, 0, -5});
  const MOD_COEDGE rim = CoedgeAt(body, wall, {10, 0, 0});

  FRCoedgeCrvt crvt;
  FRCoedgeUtil::GetCoedgeCrvts(rim, 0.3, &crvt);
  // A wall that bulges outwards counts as positive here, so radius 10 gives 0.1 along the rim and
  // nothing along the straight lines of the bar.
  EXPECT_NEAR(crvt.AlongCurvature(), 0.1, 1e-9);
  EXPECT_NEAR(crvt.AcrossCurvature(), 0, 1e-9);
  EXPECT_TRUE(parallel(crvt.AcrossPrincipalDirection(), FRZAxis));

  double value = 0;
  // It starts with the wrong value to show that the call sets it: a rim keeps its height, which is
  // v.
  MIL_PARAM_ENUM constant = MIL_PARAM_ENUM::constantU;
  EXPECT_EQ(FRCoedgeUtil::CheckIsoParametericCoedge(rim, value, constant, 1e-3), 1);
  EXPECT_EQ(constant, MIL_PARAM_ENUM::constantV);

  const MOD_BODY hole = Block(40, 40, 10) - Drill(20, 10);
  const MOD_FACE bore = FaceAt(hole, {10, 0, -5});
  FRCoedgeUtil::GetCoedgeCrvts(CoedgeAt(hole, bore, {10, 0, 0}), 0.3, &crvt);
  EXPECT_NEAR(crvt.AlongCurvature(), -0.1, 1e-9);  // bends towards the air
}

}  // namespace

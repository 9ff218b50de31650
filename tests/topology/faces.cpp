/*
 * Checks the questions asked of faces: what their boundary is like, which faces surround them, how
 * they sort by size, where their points lie in parameters, and which count as setup faces. It ends
 * with the counts of FRDts and the attribute that keeps such values on an entity. The solids are
 * small blocks and bars whose tops lie at z = 0, and faces and edges are picked by a point on
 * them. Most expected values can therefore be read off the dimensions.
 */
#include <gtest/gtest.h>

#include "modeler/records/records.h"
#include "tests/topology/parts.h"

namespace {

// The pocket is 20 by 10 and 5 deep, so its floor lies at z = -5 and its walls at x = 10 and -10
// and y = 5 and -5.
Part Pocketed() {
  return Block(60, 40, 20) - Block(20, 10, 5);
}

const std::vector<FRPosition> kPocketWalls = {{10, 0, -2}, {-10, 0, -2}, {0, 5, -2}, {0, -5, -2}};

TEST(Faces, AreToldByTheirBoundary) {
  // The chamfer of 9 leaves the top ending at x = 11 with a slanting neighbour, which is why its
  // side faces are not all vertical.
  const Part wedge = Chamfer(Block(40, 40, 10), 9, {{20, 0, 0}});
  const struct {
    const char* what;
    Part part;
    FRPosition face;
    int concave, convex_inner, protrusion, vertical, degenerate;
  } cases[] = {
      {"pocket floor", Pocketed(), {0, 0, -5}, 4, 0, 0, 1, 0},
      {"top round a pocket", Pocketed(), {25, 0, 0}, 0, 4, 0, 1, 0},
      {"top round a boss", Plate(5) + Cylinder(8, 5).At(0, 0, 5), {25, 0, 0}, 0, 0, 1, 1, 0},
      {"top of a wedge", wedge, {0, 0, 0}, 0, 0, 0, 0, 0},
      {"disc", Cylinder(10, 5), {0, 0, 0}, 0, 0, 0, 1, 0},
  };
  for (const auto& c : cases) {
    const MOD_FACE face = FaceAt(c.part, c.face);
    MODENT_LIST concave, convex;
    // The first list takes the outer loop and the second the inner loops; a null pointer leaves
    // one out. That is why the top round a boss shows no concave coedge here, although the foot of
    // the boss is concave.
    FRFaceUtil::GetConcaveCoedges(face, &concave, nullptr);
    FRFaceUtil::GetConvexCoedges(face, nullptr, &convex);
    EXPECT_EQ(concave.num_ents(), c.concave) << c.what;
    EXPECT_EQ(convex.num_ents(), c.convex_inner) << c.what;
    EXPECT_EQ(FRFaceUtil::CheckInnerLoopOfFaceForProtusions(face), c.protrusion) << c.what;
    EXPECT_EQ(FRFaceUtil::AreAllSideFacesVertical(face), c.vertical) << c.what;
    EXPECT_EQ(FRFaceUtil::IsDegenerate(face), c.degenerate) << c.what;
  }
}

TEST(Faces, HaveNeighboursAndAnOutline) {
  const MOD_BODY body = Pocketed();
  const AFREntList<FRFACE> floor = FacesAt(body, {{0, 0, -5}}), walls = FacesAt(body, kPocketWalls);
  // The list of enclosed faces goes in holding the floor and must come out holding just that,
  // without the walls.
  AFREntList<FRFACE> adjacent, enclosed = floor, pocket = walls;
  FRFaceUtil::GetAdjacentFaces(floor, adjacent);
  EXPECT_TRUE(HoldSame(adjacent, walls));
  FRFaceUtil::GetFacesBoundedByFaceList(walls, enclosed);
  EXPECT_TRUE(HoldSame(enclosed, floor));

  MODENT_LIST inside, outside;
  pocket.AddList(floor);
  FaceListToModentList(pocket, inside);
  FRFaceUtil::GetNeighbourFaces(inside, outside);
  EXPECT_TRUE(HoldSame(ListOf<FRFACE>(outside), FacesAt(body, {{25, 0, 0}})));

  EXPECT_EQ(FRFaceUtil::GetUnionBox(pocket), FRBox({-10, -5, -5}, {10, 5, 0}));
  EXPECT_TRUE(FRFaceUtil::AreConnected(pocket));
  // The floor and the top share no edge, as the walls lie between them.
  EXPECT_FALSE(FRFaceUtil::AreConnected(FacesAt(body, {{0, 0, -5}, {25, 0, 0}})));

  AFREntList<FREDGE> outline;
  FRFaceUtil::GetOuterBoundaryEdges(FacesAt(body, {{25, 0, 0}}), outline);
  // The top has eight edges, but the four round the pocket belong to an inner loop and don't
  // count.
  EXPECT_EQ(outline.Count(), 4);
  EXPECT_TRUE(outline.Contains(EdgeAt(body, {30, 0, 0})));
}

TEST(Faces, AreSortedBySize) {
  const MOD_BODY body = Block(60, 40, 5);
  // The areas are 2400, 200 and 300, so the order must become 200, 300, 2400.
  AFREntList<FRFACE> faces = FacesAt(body, {{0, 0, 0}, {30, 0, -2}, {0, 20, -2}});
  const AFREntList<FRFACE> expected = FacesAt(body, {{30, 0, -2}, {0, 20, -2}, {0, 0, 0}});
  FRFaceUtil::SortFacesBasedOnSize(faces);
  for (int i = 0; i < 3; ++i) EXPECT_EQ(faces[i], expected[i]);
  EXPECT_EQ(FRFaceUtil::GetLargerFace(faces[0], faces[2]), MOD_FACE(faces[2]));

  AFREntList<FRFACE> few = FacesAt(body, {{0, 0, 0}});
  AFRList<AFREntList<FRFACE>*> lists;
  lists.Append(&few).Append(&faces);
  FRFaceUtil::SortFaceListBasedOnSize(lists);
  // Lists go the other way from single faces: the one with three faces comes before the one with a
  // single face.
  EXPECT_EQ(lists[0], &faces);

  AFREntList<FREDGE> edges;
  // The lengths are 60, 5 and 40, and they sort upwards like the faces.
  for (const FRPosition& p : {FRPosition(0, 20, 0), {30, 20, -2}, {30, 0, 0}}) edges.Append(EdgeAt(body, p));
  FREdgeUtil::SortEdgesBasedOnLength(edges);
  EXPECT_EQ(edges[0], EdgeAt(body, {30, 20, -2}));
  EXPECT_EQ(edges[2], EdgeAt(body, {0, 20, 0}));
}

TEST(Faces, OfOneSizeStayInOrder) {
  const MOD_BODY cube = Block(20, 20, 20);
  MODENT_LIST all;
  cube.all_faces(all);
  AFREntList<FRFACE> faces;
  for (const MOD_FACE face : all) faces.Append(face);
  FRFaceUtil::SortFacesBasedOnSize(faces);
  // All six areas are equal, so the sort must be stable to pass.
  for (int i = 0; i < 6; ++i) EXPECT_EQ(faces[i], MOD_FACE(all[i]));
}

TEST(Faces, GiveTheParametersOfTheirPoints) {
  // The block takes away the half with x > 0, so the wall spans half a turn and the points (0, 10)
  // and (0, -10) lie on its borders.
  const MOD_BODY body = Cylinder(20, 10) - Block(10, 20, 10).At(5, 0);
  const MOD_FACE wall = FaceAt(body, {-10, 0, -5});
  double bounds[4] = {};
  wall.GetUVBounds(bounds);
  for (const FRPosition& point : {FRPosition(-10, 0, -3), {0, 10, -5}, {0, -10, -5}}) {
    double uv[2] = {};
    FRPosition back;
    EXPECT_EQ(FRFaceUtil::GetSurfaceParam(wall, point, uv), 1);
    // An angle is fixed only up to a full turn, so the result has to be brought into the range of
    // the face. The slack lets points on the border pass.
    EXPECT_GE(uv[0], bounds[0] - 1e-6);
    EXPECT_LE(uv[0], bounds[1] + 1e-6);
    wall.geometry().eval_UVparam(uv[0], uv[1], &back);
    EXPECT_EQ(back, point);
  }

  MODENT_LIST circles, lines;
  // An absurd number of curves is refused with 0.
  EXPECT_EQ(FRFaceUtil::generateUVCurvesfromFace(wall, 2'000'000'000, 2, lines, circles), 0);
  EXPECT_EQ(FRFaceUtil::generateUVCurvesfromFace(wall, 4, 2, lines, circles), 1);
  ASSERT_EQ(lines.num_ents(), 4);
  ASSERT_EQ(circles.num_ents(), 2);
  EXPECT_EQ(MOD_CURVE(lines[1]).type(), mil_curve_type::line);
  // Four lines over half a turn put the second one 45 degrees from a border. Either border may be
  // the first, so both places are accepted.
  EXPECT_TRUE(MOD_CURVE(lines[1]).TestPointOnCurve({-kHalf, kHalf, -5}, 0) ||
              MOD_CURVE(lines[1]).TestPointOnCurve({-kHalf, -kHalf, -5}, 0));
}

TEST(SetupFaces, FillTheSpaceBetweenTheWalls) {
  const MOD_BODY body = Pocketed() - Drill(4, 3).At(0, 0, -5);
  const FRUnitVector down = -FRZAxis;
  const struct {
    const char* what;
    FRPosition face;
    int visible, side;
  } cases[] = {
      {"floor", {5, 0, -5}, 1, 0},
      {"underside", {0, 0, -20}, 0, 0},
      {"wall", {10, 0, -2}, 0, 1},
      {"bore", {2, 0, -6}, 0, 1},
  };
  for (const auto& c : cases) {
    // Starting from -1 shows that the call sets the value in every case, also when it is 0.
    int side = -1;
    EXPECT_EQ(FRFaceUtil::BasicVisibiltyTest(FaceAt(body, c.face), down, side), c.visible) << c.what;
    EXPECT_EQ(side, c.side) << c.what;
  }

  AFREntList<FRFACE> found;
  // One wall and the floor are enough to bring in all four walls, while the underside stays out.
  FRFaceUtil::CollectSetupFaces(body, FacesAt(body, {{5, 0, -5}, {10, 0, -2}}), found, down);
  EXPECT_TRUE(found.ContainsAll(FacesAt(body, kPocketWalls)));
  EXPECT_FALSE(found.Contains(FaceAt(body, {0, 0, -20})));
}

TEST(Dts, CountWhatAFaceLooksLike) {
  const Part ell = Block(20, 20, 5) - Block(10, 10, 5).At(5, 5);
  // The floor of the step meets the riser in one concave edge and has three convex ones, so a walk
  // round its loop changes convexity twice. The L has six sides and one corner that turns inwards.
  const struct {
    const char* what;
    Part part;
    FRPosition face;
    int edges, outer, inner_loops, concave, transitions, concave_corners;
  } cases[] = {
      {"rectangle with a hole", Pocketed(), {25, 0, 0}, 8, 4, 1, 0, 0, 0},
      {"L", ell, {-5, -5, 0}, 6, 6, 0, 0, 0, 1},
      {"step", Block(20, 20, 10) - Block(10, 20, 5).At(5, 0), {5, 0, -5}, 4, 4, 0, 1, 2, 0},
  };
  for (const auto& c : cases) {
    const MOD_FACE face = FaceAt(c.part, c.face);
    EXPECT_EQ(FRDts::GetNumEdges(face), c.edges) << c.what;
    EXPECT_EQ(FRDts::GetNumEdgesOnOuterLoops(face), c.outer) << c.what;
    EXPECT_EQ(FRDts::GetNumInnerLoops(face), c.inner_loops) << c.what;
    EXPECT_EQ(FRDts::GetCoedgesOfConvexityType(face, FRConvexity::concave), c.concave) << c.what;
    EXPECT_EQ(FRDts::GetNumConvexityTransitions(face), c.transitions) << c.what;
    EXPECT_EQ(FRDts::GetNumChainsOfConcaveVertices(face), c.concave_corners) << c.what;
  }

  // A wall whose rim is cut in two where nothing but the split top ends.
  const MOD_BODY split = Block(10, 10, 10).At(-5, 0) + Block(10, 10, 10).At(5, 0);
  MODENT_LIST coedges;
  FaceAt(split, {5, 0, 0}).GetAllCoedges(coedges);
  EXPECT_EQ(FRDts::GetNumRedundantEdges(coedges), 0);
}

TEST(Dts, CountRunsOfCornersWhereverTheLoopStarts) {
  // The notch cuts into the side at x = 10 and leaves two neighbouring concave corners at (5, -5)
  // and (5, 5), which form one run.
  const MOD_BODY notched = Block(20, 20, 5) - Block(10, 10, 5).At(10, 0);
  const MOD_FACE top = FaceAt(notched, {-5, 0, 0});
  MDLLoop* loop = top.loop().data();
  // Moving the start of the loop visits every coedge as the first one. When the loop starts
  // between the two corners, the run must be joined across the end, or it would count as two.
  for (int i = 0; i < top.num_edges(); ++i, loop->start = loop->start->next)
    EXPECT_EQ(FRDts::GetNumChainsOfConcaveVertices(top), 1) << i;
}

TEST(Dts, AreKeptOnTheEntity) {
  const MOD_FACE face = Block(10, 10, 10).Body().face();
  EXPECT_EQ(CreateFRDtsAttrib(face)->GetDts6(), -1);
  // A second call hands back the attribute already on the face, so the value set here is still
  // there on the next line.
  CreateFRDtsAttrib(face)->SetDts6(3);
  EXPECT_EQ(CreateFRDtsAttrib(face)->GetDts6(), 3);
  EXPECT_EQ(CreateFRDtsAttrib(MOD_ENT()), nullptr);
}

}  // namespace

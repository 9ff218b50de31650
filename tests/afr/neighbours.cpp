/*
 * Tests how a face finds those next to it: across an edge, at a corner only, and beyond a fillet.
 * It also removes the coedges of a face with 100 edges one after the other, to see that lookups
 * from both sides keep up. Expected neighbours are counted from the shapes, and lookups are
 * compared with what the body itself answers.
 */
#include <gtest/gtest.h>

#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakePolygon.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <cmath>

#include "afr/adjacency.h"
#include "tests/afr/support.h"

namespace {

// A filter for get_adj_face_list(): the result 0 leaves the face out, and goOn turns 0 at a face
// that looks upwards, which ends the walk.
int LeaveOutAndStopAtTheTop(AFR_FACE*& face, int& goOn) {
  goOn = face->get_part_face().planar_normal().z() < 0.5;
  return 0;
}

}  // namespace

/// Where the corner of a block on a plate stands over the plate's, four faces meet.
TEST(Neighbours, AcrossEdgesAndCorners) {
  const MOD_BODY body = Block(20, 20, 20) + Block(10, 10, 10).At(5, 5, 10);
  AFR_BODY view(body);
  ASSERT_EQ(view.init(), 1);
  const auto at = [&](double x, double y, double z) { return view.get_afr_face(FaceAt(body, {x, y, z})); };
  const AFR_FACE* side = at(10, -5, -10);

  AFR_Lin_List across, touching;
  EXPECT_EQ(side->get_adj_face_list(across, 0, 0), 1);
  // The top, the bottom, the two sides next to it and the upper block's face at x = 10, which lies
  // in the same plane but is a face of its own.
  EXPECT_EQ(across.num_entry(), 5);
  // The upper block's faces at y = 10 and y = 0 touch this side only in the points (10, 10, 0) and
  // (10, 0, 0).
  EXPECT_EQ(side->get_vtx_adj_faces_on_ext_loop(touching), 2);
  EXPECT_TRUE(touching.find(at(5, 10, 5)));
  EXPECT_TRUE(touching.find(at(5, 0, 5)));

  AFR_Lin_List none;
  // The walk was broken off at the top, hence 0, and the filter had let nothing into the list.
  EXPECT_EQ(side->get_adj_face_list(none, 0, 0, LeaveOutAndStopAtTheTop), 0);
  EXPECT_EQ(none.num_entry(), 0);
  EXPECT_EQ(at(0, 0, -20)->distance_from_parallel_planar_face(at(-5, -5, 0)), 20);
}

TEST(Neighbours, BeyondAFillet) {
  const Part boss = Block(100, 60, 20) + Cylinder(20, 10).At(0, 0, 10);
  const MOD_BODY body = Fillet(boss, 2, {{10, 0, 0}});
  for (bool seenThrough : {false, true}) {
    const SeenThroughFillets control(body);
    afr_controls::m_bFilletedFeature = seenThrough;
    AFR_BODY view(body);
    ASSERT_EQ(view.init(), 1);
    AFR_FACE* top = view.get_afr_face(FaceAt(body, {40, 20, 0}));
    AFR_FACE* wall = view.get_afr_face(FaceAt(body, {10, 0, 6}));
    // Wall and top share no edge, whichever way the switch is set; only the lookup that skips
    // fillets may join them.
    EXPECT_EQ(is_adjacent_face(wall, top), 0);
    EXPECT_EQ(is_nonfillet_adjacent_face(wall, top), seenThrough);
    ASSERT_EQ(get_adjacency_coedge(top, wall) != nullptr, seenThrough);
    if (!seenThrough) continue;

    AFR_COEDGE* rim = get_adjacency_coedge(top, wall);
    // The fillet fills the concave foot of the boss, so the edge it stands for isn't convex.
    EXPECT_EQ(rim->get_fillet_edge_type(), AFR_EDGE_NOT_CONVEX);
    EXPECT_EQ(rim->get_nonfillet_partner()->get_owner(), wall);
    AFR_Lin_List neighbours;
    top->get_nonfillet_adj_face_list(neighbours, 1, 0);
    EXPECT_TRUE(neighbours.find(wall));
    // The four sides of the block and the wall, which takes the place of the fillet.
    EXPECT_EQ(neighbours.num_entry(), 5);
  }
}

/// A face with many edges finds its coedges through an index, which must keep up with changes.
TEST(Neighbours, OfAFaceWithManyEdges) {
  BRepBuilderAPI_MakePolygon outline;
  for (int i = 0; i < 100; ++i) outline.Add(gp_Pnt(10 * std::cos(i * FR_PI / 50), 10 * std::sin(i * FR_PI / 50), 0));
  outline.Close();
  const TopoDS_Face base = BRepBuilderAPI_MakeFace(outline.Wire());
  const MOD_BODY body = Part(BRepPrimAPI_MakePrism(base, gp_Vec(0, 0, 1)).Shape());
  AFR_BODY view(body);
  ASSERT_EQ(view.init(), 1);
  AFR_FACE* cap = view.get_afr_face(FaceAt(body, {0, 0, 1}));
  ASSERT_EQ(cap->get_dts1(), 100);
  // The faces include the cap itself and the base, which share no edge with the cap. For these
  // both lookups must come back empty, as the body's own does.
  for (int i = 0; i < view.no_of_faces(); ++i) {
    AFR_FACE* face = view.get_afr_face_from_index(i);
    const MOD_COEDGE common = cap->get_part_face().find_common_coedge(face->get_part_face());
    AFR_COEDGE* towards = cap->coedge_towards(face);
    ASSERT_EQ(towards ? towards->get_part_coedge() : MOD_COEDGE(), common);
    EXPECT_EQ(cap->afrcoed_from_coed(common), towards);
    if (!towards) continue;
    if (i % 2) {  // from the other side first
      // Taking away the partner must already hide the neighbour from the cap, although the cap's
      // own coedge is still in its loop.
      face->loop()->remove_coedge(face->coedge_towards(cap));
      EXPECT_EQ(cap->coedge_towards(face), nullptr);
    }
    cap->loop()->remove_coedge(towards);
    EXPECT_EQ(cap->coedge_towards(face), nullptr);
    EXPECT_EQ(cap->afrcoed_from_coed(common), nullptr);
    EXPECT_EQ(face->coedge_towards(cap), nullptr);
  }
  // Each of the 100 coedges was reached through its neighbour and removed once, so none may be
  // left.
  EXPECT_EQ(cap->loop()->num_coedges(), 0);
}

TEST(Neighbours, ACopyOfAFaceHasNone) {
  const MOD_BODY body = Block(10, 10, 10) - Drill(2, 10);
  AFR_BODY view(body);
  ASSERT_EQ(view.init(), 1);
  const AFR_FACE* top = view.get_afr_face(FaceAt(body, {3, 3, 0}));
  AFR_FACE copy(*top);
  copy.compute_dts1();
  copy.compute_dts3();
  // 4 outer edges and the rim of the hole. The copy can count these and its one inner loop from
  // its own coedges, which have no neighbours.
  EXPECT_EQ(copy.get_dts1(), 5);
  EXPECT_EQ(copy.get_dts3(), 1);
  EXPECT_EQ(copy.loop()->first_coedge()->get_neighbour(), nullptr);
}

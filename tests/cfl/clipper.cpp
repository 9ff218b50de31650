/*
 * Checks that a stretch of a blend can be replaced by its sharp edge and then put back. Each test
 * clips a body in place, compares volumes and faces, and reverses the clip with the same clipper
 * and the record that the clip filled. The cases cover constant and growing radii, chamfers,
 * closed rims and free-form neighbours. Further tests check that a refused call leaves the body as
 * it was, and that damage elsewhere on the body doesn't matter.
 */
#include <gtest/gtest.h>
#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepBuilderAPI_NurbsConvert.hxx>
#include <BRepPrimAPI_MakePrism.hxx>
#include <gp_Elips.hxx>

#include "fr/cfl.h"
#include "tests/cfl/blends.h"

namespace {

/// A fillet of radius 3 at the foot of a step that is only 2 high: it ends on the step's upper edge.
Part FilletOnCliff() {
  // The fillet's axis is 3 above the floor and √8 before the step. At the step the arc is
  // therefore at 3 - √(9 - 8) = 2, just its height.
  const double width = std::sqrt(8.0);
  const Part corner = Block(width, 30, 2).At(-width / 2, 0, 2) - Cylinder(6, 40).Facing(0, 1, 0).At(-width, 20, 3);
  return Block(40, 30, 10) + (Block(20, 30, 2).At(10, 0, 2) + corner);
}

}  // namespace

TEST(CflClipper, CutsTheMiddleOutOfABlendAndPutsItBack) {
  const Part block = Block(40, 30, 20), step = block - Block(20, 40, 10).At(10, 0, 0);
  const Part bores = Cylinder(4, 60).Facing(0, 1, 0).At(-10, 20, -10) + Cylinder(4, 40).At(-10, 0, 10);
  const Part disc = Cylinder(20, 8), rounded = Fillet(disc, 2, {{0, 10, 0}});
  const Part pocket = Fillet(Block(30, 20, 8), 5, {{15, 10, -4}, {15, -10, -4}, {-15, 10, -4}, {-15, -10, -4}});
  const double corner = (1 - FR_PI / 4) * 9;  // between a fillet of radius 3 and its sharp edge
  // This is Pappus' rule for the fillet's section, swept around the pocket's corner of radius 5.
  // The section lies inside that radius, so its first moment about the wall, 27(5/6 - π/4), is
  // taken off.
  const double turned = FR_PI / 10 * (5 * corner - 27 * (5. / 6 - FR_PI / 4));  // a fifth of a quarter turn
  // A clip takes a fifth of the blend's length: 6 of 30, 4.8 of the 24 left between rounded
  // corners, 8 of 40. The volume is that length times the section, for instance 3 x 3 / 2 = 4.5
  // for a chamfer of 3. It is negative where a concave blend gives up material.
  const struct {
    const char* what;
    Part part;
    FRPosition on_blend;
    double volume;  // that the clip adds
    int new_faces, blend_pieces;
    double sharp_length;
  } cases[] = {
      {"a convex fillet", Fillet(block, 3, {{20, 0, 0}}), {19.1, 0, -0.9}, 6 * corner, 3, 2, 6},
      {"far from bores that cross", Fillet(block, 3, {{20, 0, 0}}) - bores, {19.1, 0, -0.9}, 6 * corner, 3, 2, 6},
      {"a concave fillet", Fillet(step, 3, {{0, 0, -10}}), {0.9, 0, -9.1}, -6 * corner, 3, 2, 6},
      {"a fillet between rounded corners", Fillet(block, 3), {19.1, 0, -0.9}, 4.8 * corner, 3, 2, 4.8},
      {"a fillet around a pocket's corner",
       block - Fillet(pocket, 3, {{15, 0, -8}}),
       {12.914, 7.914, -7.121},
       -turned,
       3,
       2,
       FR_PI_by_2},
      {"a chamfer", Chamfer(block, 3, {{20, 0, 0}}), {18.5, 0, -1.5}, 6 * 4.5, 3, 2, 6},
      {"a chamfer beside a narrow face", Chamfer(Block(40, 4, 20), 2, {{0, 2, 0}}), {0, 1, -1}, 16, 3, 2, 8},
      {"a fillet on a cliff", FilletOnCliff(), {-1.6, 0, 0.47}, -6 * 0.82464365, 4, 2, 6},
      {"a rounded rim", rounded, {0, 9.4, -0.6}, 0.2 * (VolumeOf(disc) - VolumeOf(rounded)), 2, 1, 4 * FR_PI},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const MOD_BODY body = c.part;
    const double volume = VolumeOf(body);
    const int faces = body.num_faces();
    // Taken before the clip, since the face at that place is cut afterwards. The recorded blend
    // surface must still pass through this point.
    const FRPosition onBlend = FaceAt(body, c.on_blend).get_point_on_face();
    CflClipper clipper;
    CflClipperFeat clip;
    ASSERT_TRUE(clipper.ClipChamfil(body, FaceAt(body, c.on_blend), FREDGE(), clip));
    EXPECT_NEAR(VolumeOf(body) - volume, c.volume, 1e-6);
    // A blend cut in the middle gives two caps and one more piece, so three faces are added. A
    // closed rim stays in one piece and adds only the caps.
    EXPECT_EQ(body.num_faces(), faces + c.new_faces);
    EXPECT_EQ(clip.GetCapFaces().Count(), 2);
    EXPECT_EQ(clip.GetBlendPieces().Count(), c.blend_pieces);
    EXPECT_NEAR(clip.GetSharpEdge().length(), c.sharp_length, 1e-6);
    EXPECT_EQ(clip.GetBlendSurface().GetClosestPoint(onBlend), onBlend);
    ASSERT_EQ(clip.GetClipCurves().num_ents(), 2);
    // Both clip curves must lie on the old blend surface, which is tested at the point of each
    // that is nearest to the middle of the blend.
    for (const MOD_CURVE side : clip.GetClipCurves()) {
      FRPosition onSide;
      side.GetClosestPoint(onBlend, onSide);
      EXPECT_EQ(clip.GetBlendSurface().GetClosestPoint(onSide), onSide);
    }
    EXPECT_EQ(clipper.GetNewFaces().Count(), c.new_faces);
    EXPECT_EQ(clipper.GetClippedFaces().Count(), 0);

    ASSERT_TRUE(clipper.UnclipChamfil(body, clip));
    EXPECT_NEAR(VolumeOf(body), volume, 1e-6);
    EXPECT_EQ(body.num_faces(), faces);
    EXPECT_EQ(clipper.GetClippedFaces().Count(), c.new_faces);
    // The record is used up: a second attempt must refuse rather than cut the restored body.
    EXPECT_FALSE(clipper.UnclipChamfil(body, clip));
  }
}

TEST(CflClipper, CutsFilletsWhoseRadiusGrows) {
  // The radius grows from 2 to 4 along one edge in each of the three directions.
  for (const FRPosition& edge : {FRPosition(20, 0, 0), FRPosition(0, 15, 0), FRPosition(20, 15, -10)}) {
    const MOD_BODY body = Rounded(Block(40, 30, 20), {{edge, {2, 4}}});
    const double volume = VolumeOf(body);
    Blends fillets(body);
    CflClipper clipper;
    CflClipperFeat clip;
    ASSERT_TRUE(clipper.ClipChamfil(body, fillets.features[0], FREDGE(), clip));
    EXPECT_GT(VolumeOf(body), volume + 1);
    ASSERT_TRUE(clipper.UnclipChamfil(body, clip));
    EXPECT_NEAR(VolumeOf(body), volume, 1e-4);
    // The feature dates from before the first clip, so it must still find its face after the body
    // was put back.
    EXPECT_TRUE(clipper.ClipChamfil(body, fillets.features[0], FREDGE(), clip)) << "as it was recognised at first";
  }
}

TEST(CflClipper, ExtendsFreeFormsThatEndAtTheBlend) {
  const gp_Elips outline(gp::XOY(), 20, 12);
  const TopoDS_Wire wire = BRepBuilderAPI_MakeWire(BRepBuilderAPI_MakeEdge(outline, 0, FR_PI),
                                                   BRepBuilderAPI_MakeEdge(gp_Pnt(-20, 0, 0), gp_Pnt(20, 0, 0)));
  const Part half(BRepPrimAPI_MakePrism(BRepBuilderAPI_MakeFace(wire), gp_Vec(0, 0, 10)).Shape());
  // The conversion turns the faces into spline surfaces. To restore the sharp edge, the clipper
  // has to extend the elliptical wall as a free form, not as a known analytic surface.
  const MOD_BODY body = Part(BRepBuilderAPI_NurbsConvert(Chamfer(half, 2, {{20, 0, 5}}).Shape()).Shape());
  const double volume = VolumeOf(body);
  Blends chamfers(body);
  ASSERT_EQ(chamfers.features.Count(), 1);
  CflClipper clipper;
  CflClipperFeat clip;
  ASSERT_TRUE(clipper.ClipChamfil(body, chamfers.features[0], FREDGE(), clip));
  EXPECT_GT(VolumeOf(body), volume + 1);
  EXPECT_TRUE(body.check());
  EXPECT_TRUE(clipper.UnclipChamfil(body, clip));
  EXPECT_NEAR(VolumeOf(body), volume, 1e-4);
}

TEST(CflClipper, LeavesTheBodyWhenItRefuses) {
  const Part block = Block(40, 30, 20);
  const MOD_BODY sharp = block;
  CflClipperFeat none;
  CflClipper clipper;
  EXPECT_FALSE(clipper.ClipChamfil(sharp, FaceAt(sharp, {0, 0, 0}), FREDGE(), none));
  // The neighbours were gathered before the call found that a plain top face is no blend.
  EXPECT_EQ(clipper.GetNeighborFaces().Count(), 5);
  // A fresh clipper with a record that no clip has filled has nothing to put back.
  EXPECT_FALSE(CflClipper().UnclipChamfil(sharp, none));
  EXPECT_EQ(sharp.num_faces(), 6);

  CflClipperControls exact;
  exact.SetPositionTol(0);
  const MOD_BODY rounded = Fillet(block, 3, {{20, 0, 0}});
  const double volume = VolumeOf(rounded);
  EXPECT_FALSE(CflClipper(exact).ClipChamfil(rounded, FaceAt(rounded, {19.1, 0, -0.9}), FREDGE(), none));
  // The copy has the same geometry but its own faces, so a face of the original is foreign to it
  // even though it lies in the same place.
  MOD_BODY copy = rounded.copy();
  EXPECT_FALSE(clipper.ClipChamfil(copy, FaceAt(rounded, {19.1, 0, -0.9}), FREDGE(), none)) << "a face of another body";
  for (const MOD_BODY& body : {rounded, copy}) EXPECT_NEAR(VolumeOf(body), volume, 1e-9);
  copy.delete_body();
}

TEST(CflClipper, WorksBesideADamagedFace) {
  const MOD_BODY body = Fillet(Block(40, 30, 20), 3, {{20, 0, 0}});
  const MOD_EDGE far = EdgeAt(body, {-20, 0, -20});
  // The vertex moves 1 down, away from the edges that end in it, which makes the body fail its
  // check. The damage is at x = -20, and the fillet to be clipped at x = 20.
  MilSetGeometry::SetVertexGeometry(far.start_vertex(), far.start_pos() + FRVector(0, 0, -1));
  ASSERT_EQ(body.check(), 0);
  CflClipper clipper;
  CflClipperFeat clip;
  EXPECT_TRUE(clipper.ClipChamfil(body, FaceAt(body, {19.1, 0, -0.9}), FREDGE(), clip));
  EXPECT_TRUE(clipper.UnclipChamfil(body, clip));
}

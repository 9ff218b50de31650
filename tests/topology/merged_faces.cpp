/*
 * Checks how faces that were split apart are treated as one again, in two ways. The fixture tests
 * leave the body's faces as they are and gather them into FRMergedFace objects, which live inside
 * a session that must be opened first. The last test stitches copies of faces into a sheet and
 * lets FRSimplifyTopology join them there.
 */
#include <gtest/gtest.h>

#include "tests/topology/parts.h"

namespace {

/// The top of an L in three faces: x < 0, x > 0 and y < 0 below the first.
Part SplitEll() {
  return Block(20, 20, 10).At(-10, 10) + Block(20, 20, 10).At(10, 10) + Block(20, 20, 10).At(-10, -10);
}

class MergedFaces : public testing::Test {
 protected:
  void SetUp() override { InitializeFRMergedFaceSession(m_body.face()); }
  // The merged faces are deleted while their session is still open; the session ends last.
  void TearDown() override {
    DeleteMergedFaces(m_merged);
    TerminateFRMergedFaceSession();
  }

  // The body has to be declared before the list of top faces, because members are initialized in
  // this order and the list is looked up in the body.
  MOD_BODY m_body = SplitEll();
  AFREntList<FRFACE> m_top = FacesAt(m_body, {{-10, 10, 0}, {10, 10, 0}, {-10, -10, 0}});
  AFRList<FRMergedFace*> m_merged;
};

TEST_F(MergedFaces, GatherThePiecesOfOneFace) {
  AFREntList<FRFACE> members, first;
  GetMergedFaces(m_top, m_merged);
  // The second call must find the merged face already made and not add another.
  GetMergedFaces(m_top, m_merged);
  ASSERT_EQ(m_merged.Count(), 1);
  GetConstituentFaces(m_merged, members);
  GetRepresentativeFaces(m_merged, first);
  EXPECT_TRUE(HoldSame(members, m_top));
  EXPECT_EQ(first[0], m_top[0]);
  EXPECT_EQ(GetCreatedMergedFace(m_top[2]), m_merged[0]);
  EXPECT_EQ(GetCreatedMergedFace(FaceAt(m_body, {0, 0, -10})), nullptr);

  // TearDown passes the same list again, so this call has to leave it fit for a second round.
  DeleteMergedFaces(m_merged);
  EXPECT_EQ(GetCreatedMergedFace(m_top[0]), nullptr);
}

TEST_F(MergedFaces, AreEmptyForANullFace) {
  m_merged.Append(CreateMergedFace(FRFACE()));
  AFREntList<FRFACE> members;
  GetConstituentFaces(m_merged, members);
  EXPECT_EQ(members.Count(), 0);
  EXPECT_TRUE(MOD_FACE(m_merged[0]->GetMergedFace()).isNULL());
}

TEST_F(MergedFaces, HaveOneFaceWithTheOutlineOfAll) {
  GetMergedFaces(m_top, m_merged);
  const MOD_FACE whole = m_merged[0]->GetMergedFace();
  ASSERT_FALSE(whole.isNULL());
  // Three squares of 20 by 20 make 1200.
  EXPECT_NEAR(whole.area(0.001), 1200, 1e-3);
  // Sides are joined where only a split ended, and kept apart at real corners.
  EXPECT_EQ(whole.num_edges(), 6);

  AFREntList<FREDGE> edges;
  m_merged[0]->GetExternalEdges(edges);
  // The outline consists of eight edges of the pieces, as two of its sides are split, but each
  // side counts once.
  EXPECT_EQ(edges.Count(), 6);
  EXPECT_TRUE(edges.Contains(EdgeAt(m_body, {20, 10, 0})));
}

TEST_F(MergedFaces, HoldThePiecesInsideOthers) {
  const MOD_BODY body = Plate(10) - Cylinder(20, 10) + Cylinder(20, 10);
  const AFREntList<FRFACE> top = FacesAt(body, {{30, 0, 0}, {0, 0, 0}});
  ASSERT_EQ(top.Count(), 2);
  GetMergedFaces(top, m_merged);
  ASSERT_EQ(m_merged.Count(), 1);
  // The ring alone would have about 5686, as the disc of radius 10 covers 314.
  EXPECT_NEAR(MOD_FACE(m_merged[0]->GetMergedFace()).area(0.001), 6000, 1e-3);
}

TEST(SimplifyTopology, MergesWhatOneSurfaceCovers) {
  // The notch spans x from -5 to 15 and y from -5 to 5. The disc of radius 4 round (5, -1) reaches
  // down to y = -5 and so touches the notch's border in one point.
  const Part notch = Block(20, 10, 5).At(5, 0), notched = Block(30, 30, 5) - notch;
  const Part disc = Cylinder(8, 5).At(5, -1), torus = Torus(20, 4), half = Block(60, 60, 30);
  const struct {
    const char* what;
    Part part;
    std::vector<FRPosition> faces;
    int simplified, left, edges;
  } cases[] = {
      {"one face", Block(10, 10, 10), {{0, 0, 0}}, 1, 1, 4},
      {"faces that no surface covers", Block(10, 10, 10), {{0, 0, 0}, {5, 0, -5}}, 0, 2, 7},
      {"two patches", Block(10, 10, 10), {{0, 0, 0}, {0, 0, -10}}, 1, 2, 8},
      {"all round a hole",
       Quarter(20, 5, 1, 1) + Quarter(20, 5, -1, 1) + Quarter(20, 5, 1, -1) + Quarter(20, 5, -1, -1) - Drill(6, 5),
       {{5, 5, 0}, {-5, 5, 0}, {5, -5, 0}, {-5, -5, 0}},
       1,
       1,
       2},
      {"a notch filled in two pieces",
       notched + Block(10, 10, 5) + Block(10, 10, 5).At(10, 0),
       {{-10, 0, 0}, {0, 0, 0}, {10, 0, 0}},
       1,
       1,
       4},
      {"a disc that touches the border of its neighbour",
       notched + (notch - disc) + disc,
       {{-10, 0, 0}, {0, 0, 0}, {5, -1, 0}},
       1,
       1,
       4},
      {"the halves of a torus", (torus - half) + (torus - half.At(0, 0, 30)), {{20, 0, 4}, {20, 0, -4}}, 1, 1, 0},
  };
  for (const auto& c : cases) {
    MODENT_LIST sheets, faces, edges;
    for (const MOD_FACE face : FacesAt(c.part, c.faces)) sheets.push(face.make_sheet());
    MOD_BODY sheet;
    mil_modeler->StitchBodies(sheets, sheet, 0);
    EXPECT_EQ(FRSimplifyTopology::SimplifySheetBody(sheet), c.simplified) << c.what;
    sheet.all_faces(faces);
    sheet.all_edges(edges);
    EXPECT_EQ(faces.num_ents(), c.left) << c.what;
    EXPECT_EQ(edges.num_ents(), c.edges) << c.what;
    // The stitched body is separate from the sheets it was made from, so both are deleted.
    sheet.delete_body();
    for (int i = 0; i < sheets.num_ents(); ++i) MOD_BODY(sheets[i]).delete_body();
  }
}

}  // namespace

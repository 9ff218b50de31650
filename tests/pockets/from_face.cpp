/*
 * Tests the calls that start from single faces: recognising a pocket from its floor, finding the
 * top faces around a floor, and collecting flat faces that no known pocket has claimed. Faces are
 * picked by points on simple solids. Pockets found from a face belong to the caller, who deletes
 * them before the session ends.
 */
#include <gtest/gtest.h>

#include "tests/pockets/recognised.h"

namespace {

AFREntList<FRFACE> AllFaces(const MOD_BODY& body) {
  MODENT_LIST all;
  body.all_faces(all);
  AFREntList<FRFACE> faces;
  for (const MOD_FACE face : all) faces.Append(face);
  return faces;
}

}  // namespace

TEST(PocketsFromFace, AreAddedToThoseOfFormerCalls) {
  const PocketSession session;
  const MOD_BODY body = Plate(20) - Block(20, 30, 8).At(-30, 0) - Block(20, 20, 5).At(30, 0);
  AFRList<FRMcPocketFeature*> pockets;
  EXPECT_TRUE(FRMcPocketRecognizePocketsFromFace(FaceAt(body, {-30, 0, -8}), pockets).ok());
  EXPECT_TRUE(FRMcPocketRecognizePocketsFromFace(FaceAt(body, {30, 0, -5}), pockets).ok());
  // A null face is accepted and adds nothing, so the count stays at two.
  EXPECT_TRUE(FRMcPocketRecognizePocketsFromFace(FRFACE(), pockets).ok());
  ASSERT_EQ(pockets.Count(), 2);
  for (FRMcPocketFeature* pocket : pockets) {
    EXPECT_EQ(pocket->GetCreatedShellFaces().Count(), 4);
    EXPECT_TRUE(FRMcPocketDeleteFeature(pocket).ok());
  }
}

TEST(PocketsFromFace, NeedWallsButNoRimOfTheirOwn) {
  const PocketSession session;
  const auto wallsAround = [](const MOD_BODY& body, const FRPosition& floor) {
    AFRList<FRMcPocketFeature*> pockets;
    FRMcPocketRecognizePocketsFromFace(FaceAt(body, floor), pockets);
    // Anything but exactly one pocket counts as no walls, which is also the answer for the bare
    // plate.
    const int walls = pockets.Count() == 1 ? pockets[0]->GetCreatedShellFaces().Count() : 0;
    for (FRMcPocketFeature* pocket : pockets) delete pocket;
    return walls;
  };
  EXPECT_EQ(wallsAround(Plate(20), {0, 0, 0}), 0);
  // Raised by 5, the tub has its bottom at z = -10, and chamfers of 10 reach its full width of 60
  // at z = 0. The walls thus end in the outer edges of the block, with no top face left around
  // them.
  const Part tub = Chamfer(Block(60, 60, 15), 10, {{30, 0, -15}, {-30, 0, -15}, {0, 30, -15}, {0, -30, -15}});
  EXPECT_EQ(wallsAround(Block(60, 60, 20) - tub.At(0, 0, 5), {0, 0, -10}), 4)
      << "its rim is the sharp edge of the block";
}

TEST(PocketsFromFace, TopFacesAreThoseAtTheEndOfTheWalls) {
  const PocketSession session;
  const Part plate = Plate(20), pocket = plate - Block(40, 30, 8);
  const struct {
    const char* what;
    Part part;
    FRPosition face;
    // The code is 1 when tops are found and 0 otherwise. A slot along the whole length of 100
    // splits the top in two, while a closed pocket leaves one.
    int code, tops;
  } cases[] = {
      {"floor of a pocket", pocket, {0, 0, -8}, 1, 1},
      {"floor with rounded edges", Fillet(pocket, 3, {{20, 0, -8}, {0, 15, -8}}), {0, 0, -8}, 1, 1},
      {"floor of a slot", plate - Block(100, 30, 8), {0, 0, -8}, 1, 2},
      {"nothing rises", plate, {0, 0, 0}, 0, 0},
      {"only an island rises", plate + Block(20, 20, 5).At(0, 0, 5), {40, 0, 0}, 0, 0},
      {"not flat", plate - Drill(20, 8), {10, 0, -4}, 0, 0},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const MOD_BODY body = c.part;
    AFREntList<FRFACE> tops;
    EXPECT_EQ(FRMcPocketFindVisibileTopFaces(FaceAt(body, c.face), {}, tops).GetErrorCode(), c.code);
    EXPECT_EQ(tops.Count(), c.tops);
  }
}

TEST(PocketsFromFace, FlatFacesOfKnownPocketsAreLeftOut) {
  const RecognisedPockets found(Plate(20) - Block(40, 30, 8) - Drill(6, 15).At(40, 0));
  AFREntList<FRFACE> faces = AllFaces(found.body), planar;
  // The list is added to itself, yet each flat face may come out just once.
  faces.AddList(faces);
  EXPECT_TRUE(FRMcPocketColletPlanarFaces(faces, planar).ok());
  // Twelve faces are flat: six of the plate, five of the pocket and the hole's bottom. The
  // pocket's floor and four walls are left out.
  EXPECT_EQ(planar.Count(), 7);  // six of the plate, and the bottom of the hole
  EXPECT_FALSE(planar.Contains(FaceAt(found.body, {0, 0, -8})));
}

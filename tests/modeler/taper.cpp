#include <gtest/gtest.h>

#include "tests/modeler/shape_checks.h"
#include "tests/modeler/snapshot.h"
#include "tests/solids.h"

namespace {

constexpr double kDraft = 5 * FR_PI / 180;

/// Faces that don't look along z.
MODENT_LIST WallsOf(const MOD_BODY& body) {
  MODENT_LIST faces, walls;
  body.all_faces(faces);
  for (int i = 0; i < faces.num_ents(); ++i)
    if (!parallel(MOD_FACE(faces[i]).planar_normal(), FRZAxis)) walls.add(faces[i]);
  return walls;
}

/// Which records the body has, in order.
std::vector<MOD_ENT> FacesAndEdges(const MOD_BODY& body) {
  std::vector<MOD_ENT> all;
  MODENT_LIST faces, edges;
  body.all_faces(faces), body.all_edges(edges);
  for (const MODENT_LIST* list : {&faces, &edges})
    for (int i = 0; i < list->num_ents(); ++i) all.push_back((*list)[i]);
  return all;
}

void ExpectLean(const MOD_BODY& body, const FRUnitVector& up, double draft) {
  const MODENT_LIST walls = WallsOf(body);
  for (int i = 0; i < walls.num_ents(); ++i) {
    const MOD_FACE wall = walls[i];
    EXPECT_NEAR(wall.normal(wall.get_point_on_face()) % up, -std::sin(draft), 1e-9);
  }
  EXPECT_TRUE(IsValid(body));
  EXPECT_EQ(body.check(), 1);
  EXPECT_NEAR(OcctVolumeOf(body), VolumeOf(body), 1e-6 * VolumeOf(body));
}

}  // namespace

/// A smooth outline that moves out by s encloses its area, its length times s and pi s^2;
/// a square has corners instead of the last.
TEST(Taper, LeansThePrismOfAProfile) {
  const struct {
    const char* what;
    Part part;
    double area, length, corners;
  } cases[] = {
      {"square", Block(20, 20, 5), 400, 80, 4},
      {"circle", Cylinder(20, 5), 100 * FR_PI, 20 * FR_PI, FR_PI},
      {"rounded square", Fillet(Block(20, 20, 5), 4, {{10, 10, -2}, {10, -10, -2}, {-10, 10, -2}, {-10, -10, -2}}),
       400 - (4 - FR_PI) * 16, 48 + 8 * FR_PI, FR_PI},
      {"square with a round hole", Block(20, 20, 5) - Drill(8, 10), 400 - 16 * FR_PI, 80 + 8 * FR_PI, 4 - FR_PI},
  };
  for (const auto& c : cases)
    for (const double draft : {kDraft, -kDraft, 0.})
      for (const double height : {10., -10.}) {
        SCOPED_TRACE(std::string(c.what) + (draft > 0 ? " widening" : " narrowing") + (height > 0 ? " up" : " down"));
        const MOD_BODY part = c.part;
        MOD_BODY sheet = FaceAt(part, {9, 0, 0}).make_sheet(), prism;
        ASSERT_EQ(sheet.Sweep({0, 0, height}, draft, prism), 1);
        const double s = 10 * std::tan(draft);
        EXPECT_NEAR(VolumeOf(prism), 10 * (c.area + c.length * s / 2 + c.corners * s * s / 3), 1e-5);
        ExpectLean(prism, FRUnitVector(0, 0, height), draft);
        prism.delete_body();
        sheet.delete_body();
      }
}

// Coordinates are rounded more the larger they are.
TEST(Taper, LeansRoundProfilesFarFromTheOrigin) {
  for (const double away : {100., 200., 300., 400., 500.})
    for (const FRUnitVector& up : {FRUnitVector(1, 2, 3), FRUnitVector(-3, 1, 1), FRUnitVector(1, -4, 2)}) {
      const Part part = Cylinder(20, 5).Facing(up.x(), up.y(), up.z()).At(away, -away / 3, away / 7);
      MOD_BODY sheet = FaceAt(part, {away, -away / 3, away / 7}).make_sheet(), prism;
      EXPECT_EQ(sheet.Sweep(up * 10, kDraft, prism), 1) << away;
      prism.delete_body();
      sheet.delete_body();
    }
}

TEST(Taper, LeansWallsWithWhateverTheyCarry) {
  const Part dShape = Cylinder(20, 10) - Block(20, 40, 10).At(15, 0);
  const Part slotted = Block(40, 30, 20) - Block(20, 10, 8);
  const struct {
    const char* what;
    Part part;
    FRPosition wall;
    int lean;       // walls that do
    double change;  // of the volume
  } cases[] = {
      {"one side of a block", Block(40, 30, 20), {20, 0, -10}, 1, -30 * 200 * std::tan(kDraft)},
      {"a flat that cuts a cylinder", dShape, {5, 0, -5}, 1, 0},
      {"the round side of that", dShape, {-10, 0, -5}, 1, 0},
      {"a side with a cross hole",
       Block(40, 30, 20) - Drill(6, 10).Facing(1, 0, 0).At(20, 0, -10),
       {20, 10, -10},
       1,
       0},
      {"a wall of a pocket", slotted, {10, 0, -4}, 1, -10 * 32 * std::tan(kDraft)},
      {"a straight side between fillets",
       Fillet(Block(40, 30, 20), 4, {{20, 15, -10}, {20, -15, -10}}),
       {20, 0, -10},
       5,
       0},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    MOD_BODY body = c.part;
    const double before = VolumeOf(body);
    MODENT_LIST wall, faces;
    const std::vector<MOD_ENT> records = FacesAndEdges(body);
    wall.add(FaceAt(body, c.wall));
    const std::string upright = Snapshot(body);
    MilRollback undo;
    undo.SetMark(body);
    ASSERT_EQ(body.taper_faces(wall, {0, 0, 0}, FRZAxis, kDraft), 1);
    EXPECT_TRUE(FacesAndEdges(body) == records);
    body.all_faces(faces);
    int leaning = 0;
    for (int i = 0; i < faces.num_ents(); ++i) {
      const MOD_FACE face = faces[i];
      leaning += std::abs(face.normal(face.get_point_on_face()) % FRZAxis + std::sin(kDraft)) < 1e-9;
    }
    EXPECT_EQ(leaning, c.lean);
    EXPECT_TRUE(IsValid(body));
    EXPECT_EQ(body.check(), 1);
    EXPECT_NEAR(OcctVolumeOf(body), VolumeOf(body), 1e-6 * before);
    if (c.change != 0) {
      EXPECT_NEAR(VolumeOf(body) - before, c.change, 1e-5);
    }

    const std::string once = Snapshot(body);
    EXPECT_EQ(body.taper_faces(wall, {0, 0, 0}, FRZAxis, kDraft), 1);
    EXPECT_TRUE(Snapshot(body) == once) << "the angle is absolute";
    EXPECT_EQ(body.taper_faces(wall, {0, 0, 0}, FRZAxis, 0), 1);
    EXPECT_NEAR(VolumeOf(body), before, 1e-6 * before);
    EXPECT_TRUE(IsValid(body));
    undo.Rollback(body);
    EXPECT_TRUE(Snapshot(body) == upright);
  }
}

TEST(Taper, RefusesWithoutChange) {
  const Part block = Block(40, 30, 20);
  const struct {
    const char* what;
    Part part;
    FRPosition wall;
    double draft;
  } cases[] = {
      {"a wall across the direction", block, {0, 0, 0}, kDraft},
      {"a side that would vanish below", block, {20, 0, -10}, 1.2},
      {"a round wall that closes", Cylinder(10, 20), {5, 0, -10}, 0.4},
      {"a lying cylinder", Cylinder(10, 20).Facing(1, 0, 0), {-10, 0, 5}, kDraft},
      {"a wall that ends in a fillet", Fillet(block, 3, {{20, 0, 0}}), {20, 0, -10}, kDraft},
      {"a wall that would run into a hole", block - Drill(6, 30).At(16, 0), {20, 0, -10}, 0.2},
      {"a right angle", block, {20, 0, -10}, FR_PI_by_2},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    MOD_BODY body = c.part;
    MODENT_LIST wall;
    wall.add(FaceAt(body, c.wall));
    const std::string before = Snapshot(body);
    EXPECT_EQ(body.taper_faces(wall, {0, 0, 0}, FRZAxis, c.draft), 0);
    EXPECT_TRUE(Snapshot(body) == before);
  }
  const MOD_BODY plate = Plate(10);
  MOD_BODY sheet = FaceAt(plate, {0, 0, 0}).make_sheet(), prism;
  EXPECT_EQ(sheet.Sweep({0, 0, 40}, -FR_PI / 4, prism), 0) << "the profile vanishes on the way";
  EXPECT_TRUE(prism.isNULL());
  sheet.delete_body();
}

TEST(Taper, ASweptLoopKnowsItsCaps) {
  const MOD_BODY plate = Plate(10) - Drill(8, 20);
  MOD_FACE caps[2];
  MOD_BODY plug = FaceAt(plate, {20, 0, 0}).loop().next().sweep({0, 0, -10}, kDraft, caps);
  ASSERT_FALSE(plug.isNULL());
  const double far = 4 + 10 * std::tan(kDraft);
  EXPECT_NEAR(caps[1].area(1e-6), 16 * FR_PI, 1e-6);
  EXPECT_NEAR(caps[0].area(1e-6), far * far * FR_PI, 1e-6);
  EXPECT_TRUE(caps[1].isOnFace({0, 0, 0}) && caps[0].isOnFace({0, 0, -10}));
  plug.delete_body();
}

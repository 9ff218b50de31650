/*
 * Builds plates and shafts with pockets, bosses, slots and collars of known size, recognizes an
 * extrusion from picked faces or edges, and compares its sweep, draft, volume and faces with
 * values worked out by hand. Several tests then suppress the feature and compare what is left with
 * a part built without it. Faces and edges are picked by points, so the numbers depend on
 * Plate(20) being 100 x 60 x 20 with its top at z = 0. Suppression changes the body, so each case
 * converts its part into a new one.
 */
#include <gtest/gtest.h>

#include <BRepBuilderAPI_MakeFace.hxx>
#include <gp_Pln.hxx>

#include "fr/interactive.h"
#include "fr/suppression.h"
#include "tests/solids.h"

namespace {

// The edges come in the order of the points, which lets a case hand over an outline out of
// sequence.
AFREntList<FREDGE> EdgesAt(const MOD_BODY& body, std::initializer_list<FRPosition> points) {
  AFREntList<FREDGE> edges;
  for (const FRPosition& point : points) edges.Append(EdgeAt(body, point));
  return edges;
}

// Together with FaceNumber this finds a face again in a turned copy of the body, where the point
// that picked it no longer helps. The -1 stands unless find() writes an index.
int IndexOf(const MOD_FACE& face, const MOD_BODY& body) {
  MODENT_LIST faces;
  body.all_faces(faces);
  int index = -1;
  faces.find(face, &index);
  return index;
}
// The index isn't checked here. It must come from IndexOf on a body that lists its faces in the
// same order.
MOD_FACE FaceNumber(int index, const MOD_BODY& body) {
  MODENT_LIST faces;
  body.all_faces(faces);
  return faces[index];
}

// The vector carries the depth as its length, so comparing it checks direction and depth at once.
FRVector SweepOf(const IfrExtrusionFeature& feature) {
  double sweep[3];
  feature.GetSweepDir(sweep);
  return FRVector(sweep);
}

/// 40 x 30 x 8, cut into a plate or standing on it. Its far end lies at -8 or 8.
struct Sample {
  const char* what;
  Part part;
  VOLUME_TYPE type;
  double far;
};
// Built on first use and then shared between tests, so callers work on a body converted from its
// part.
const Sample& Pocket() {
  static const Sample pocket{"pocket", Plate(20) - Block(40, 30, 8), FEA_DEPRESSION, -8};
  return pocket;
}
const Sample& Boss() {
  static const Sample boss{"boss", Plate(20) + Block(40, 30, 8).At(0, 0, 8), FEA_PROTRUSION, 8};
  return boss;
}
// Lies outside the 40 x 30 outline, which ends at x = 20, so the same point finds the plate's top
// beside the pocket and beside the boss.
constexpr FRPosition kTop(45, 0, 0);

}  // namespace

TEST(Extrusions, AreFoundFromWhateverIsPicked) {
  using Pick = FROutcome (*)(const MOD_BODY&, const Sample&, IfrExtrusionFeature&);
  const struct {
    const char* what;
    Pick pick;
    // Decides which way the sweep must run. From the pocket's floor at -8 it is (0, 0, 8), from
    // its mouth (0, 0, -8). For the boss the signs are reversed.
    bool from_far_end;
  } cases[] = {
      {"the end face",
       [](const MOD_BODY& body, const Sample& s, IfrExtrusionFeature& feature) {
         return ExtrudeFromFace(FaceAt(body, {0, 0, s.far}), s.type, feature);
       },
       true},
      {"both ends",
       [](const MOD_BODY& body, const Sample& s, IfrExtrusionFeature& feature) {
         return ExtrudeFromEndFaces(FaceAt(body, {0, 0, s.far}), FaceAt(body, kTop), s.type, feature);
       },
       true},
      {"one edge of the mouth",
       [](const MOD_BODY& body, const Sample& s, IfrExtrusionFeature& feature) {
         return ExtrudeFromEdges(EdgesAt(body, {{20, 0, 0}}), s.type, feature);
       },
       false},
      {"the outline at the far end, in any order",
       [](const MOD_BODY& body, const Sample& s, IfrExtrusionFeature& feature) {
         return ExtrudeFromEdges(EdgesAt(body, {{20, 0, s.far}, {-20, 0, s.far}, {0, 15, s.far}, {0, -15, s.far}}),
                                 s.type, feature);
       },
       true},
      {"the mouth up to the far end",
       [](const MOD_BODY& body, const Sample& s, IfrExtrusionFeature& feature) {
         return ExtrudeFromEdgesUptoFace(EdgesAt(body, {{20, 0, 0}, {0, 15, 0}, {-20, 0, 0}, {0, -15, 0}}),
                                         FaceAt(body, {0, 0, s.far}), s.type, feature);
       },
       false},
  };
  for (const Sample* sample : {&Pocket(), &Boss()}) {
    for (const auto& c : cases) {
      SCOPED_TRACE(std::string(sample->what) + " from " + c.what);
      const MOD_BODY body = sample->part;
      IfrExtrusionFeature feature;
      ASSERT_EQ(c.pick(body, *sample, feature).GetErrorCode(), 0);
      EXPECT_EQ(SweepOf(feature), FRVector(0, 0, c.from_far_end ? -sample->far : sample->far));
      EXPECT_NEAR(feature.GetDraftAngle(), 0, 1e-9);
      EXPECT_NEAR(VolumeOf(feature.GetSolid()), 9600, 1e-6);
      // Four walls and the end at the far side. The plate's top at the other end counts as a
      // support and not as created.
      EXPECT_EQ(feature.GetCreatedFaces().Count(), 5);
      EXPECT_EQ(feature.GetCreatedShellFaces().Count(), 4);
      EXPECT_EQ(feature.GetSweepEdges().Count(), 4);
      EXPECT_TRUE(feature.GetCreatedEndFaces().Contains(FaceAt(body, {0, 0, sample->far})));
      EXPECT_TRUE(feature.GetSupportEndFaces().Contains(FaceAt(body, kTop)));
      EXPECT_EQ(feature.GetSharedShellFaces().Count() + feature.GetSharedEndFaces().Count(), 0);

      EXPECT_EQ(SuppressIfrExtrusionFeature(body, feature, sample->type).GetErrorCode(), 0);
      // Back to the bare plate, with six faces and a volume of 100 x 60 x 20.
      EXPECT_EQ(body.num_faces(), 6);
      EXPECT_NEAR(VolumeOf(body), 120000, 1e-6);
    }
  }
}

TEST(Extrusions, LeaveTheRecordAloneWhenTheyFail) {
  const MOD_BODY body = Pocket().part;
  IfrExtrusionFeature feature;
  // A mark to be found again at the end. The calls in the table share this record, so one that
  // wrote its sweep before failing would show.
  const double sweep[] = {1, 2, 3};
  feature.SetSweepDir(sweep);
  // A face made from a plane alone has no wires, so there is nothing to sweep.
  const MOD_BODY datum = Part(BRepBuilderAPI_MakeFace(gp_Pln()).Shape());
  const FRFACE floor = FaceAt(body, {0, 0, -8}), top = FaceAt(body, kTop), wall = FaceAt(body, {20, 0, -4});
  // The calls run while the table is built. For the edges apart, one lies at the pocket's mouth
  // and the other at the bottom of the plate, so they don't form one outline.
  const struct {
    const char* what;
    FROutcome outcome;
    FRMsg error;
  } cases[] = {
      {"a floor is no top", ExtrudeFromFace(floor, FEA_PROTRUSION, feature), FRMsg::IFR_ERROR_height_check_failed},
      {"ends of the wrong kind", ExtrudeFromEndFaces(floor, top, FEA_PROTRUSION, feature),
       FRMsg::IFR_ERROR_wrong_inputs},
      {"a datum plane has no outline", ExtrudeFromFace(datum.face(), FEA_DEPRESSION, feature),
       FRMsg::IFR_ERROR_wrong_inputs},
      {"edges apart", ExtrudeFromEdges(EdgesAt(body, {{20, 0, 0}, {50, 0, -20}}), FEA_DEPRESSION, feature),
       FRMsg::IFR_ERROR_wrong_inputs},
      {"the rim is no boss",
       ExtrudeFromEdgesUptoFace(EdgesAt(body, {{20, 0, 0}, {0, 15, 0}, {-20, 0, 0}, {0, -15, 0}}), floor,
                                FEA_PROTRUSION, feature),
       FRMsg::IFR_ERROR_wrong_inputs},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    EXPECT_EQ(c.outcome.GetErrorCode(), static_cast<int>(c.error));
  }
  EXPECT_EQ(SweepOf(feature), FRVector(1, 2, 3));
  EXPECT_EQ(feature.GetCreatedFaces().Count(), 0);
}

TEST(Extrusions, KeepIslandsRoundWallsAndDraft) {
  // Taking the cylinder out of the block before the cut leaves it standing in the pocket, level
  // with the plate's top.
  const Part island = Plate(20) - (Block(40, 30, 8) - Cylinder(10, 8)), round = Plate(20) - Drill(20, 12);
  const struct {
    const char* what;
    Part part;
    FRPosition at;
    // The island has radius 5, so its pocket loses 8 * 25 * pi. The cone narrows from radius 10 to
    // 5 over a depth of 10, hence 10 * pi * (100 + 50 + 25) / 3.
    double volume;
  } cases[] = {
      {"an island as high as the pocket", island, {15, 10, -8}, 9600 - 8 * 25 * FR_PI},
      {"a round pocket", round, {0, 0, -12}, 1200 * FR_PI},
      {"its wall", round, {10, 0, -6}, 1200 * FR_PI},
      {"a conical wall", Plate(20) - Cone(20, 10, 10), {0, 0, -10}, 10 * FR_PI * (100 + 50 + 25) / 3},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const MOD_BODY body = c.part;
    IfrExtrusionFeature feature;
    ASSERT_EQ(ExtrudeFromFace(FaceAt(body, c.at), FEA_DEPRESSION, feature).GetErrorCode(), 0);
    EXPECT_NEAR(VolumeOf(feature.GetSolid()), c.volume, 1e-4 * c.volume);
    EXPECT_EQ(SuppressIfrExtrusionFeature(body, feature, FEA_DEPRESSION).GetErrorCode(), 0);
    EXPECT_NEAR(VolumeOf(body), 120000, 1e-4);
  }
}

TEST(Extrusions, HaveWholeRimsWhereRoundFacesComeInHalves) {
  // The mouth lies at 0 and the floor at -12. The picked edge is half a rim, and the volume of a
  // full cylinder shows that the other half was added.
  for (const double end : {0, -12}) {
    SCOPED_TRACE(end);
    const MOD_BODY body = InHalves(Plate(20) - Drill(20, 12));
    IfrExtrusionFeature feature;
    ASSERT_TRUE(ExtrudeFromEdges(EdgesAt(body, {{0, 10, end}}), FEA_DEPRESSION, feature).ok());
    EXPECT_NEAR(VolumeOf(feature.GetSolid()), 1200 * FR_PI, 1e-3);
  }
}

TEST(Extrusions, AreFoundFromAnyWall) {
  // Runs the length of the plate at half the pocket's depth and misses the wall at y = 15 that is
  // picked. Filling the pocket must leave this hole running through the new material, so it is
  // also cut from the expected rest.
  const Part across = Cylinder(4, 100).Facing(1, 0, 0).At(50, 0, -4);
  // The slot is twice as long as the plate, which leaves it open at both ends.
  const Part slot = Block(200, 30, 6), deep = Drill(8, 20), shaft = Cylinder(30, 60);
  const Part acrossShaft = Cylinder(8, 60).Facing(1, 0, 0).At(30, 0, -30);
  const Part bushing = Cylinder(40, 20) - Drill(16, 20);
  const Part wedge = Block(300, 60, 30), lying = Cylinder(40, 80).Facing(1, 0, 0).At(40, 0, 0);
  // The wedges trim the block at 45 degrees through y = 11 and y = -11 at z = -4. The half width
  // is then 7 at the mouth and 15 at the floor, so the walls overhang.
  const Part dovetail =
      Block(200, 30, 8) - wedge.Facing(0, -1, -1).At(0, 11, -4) - wedge.Facing(0, 1, -1).At(0, -11, -4);
  const Part pin = Cylinder(3, 60).Facing(1, 0, 0).At(30, 0, -30), earHole = Drill(8, 20).At(60, 0);
  // Starts at x = 45, inside the plate that ends at 50, and shares the planes of its top and
  // bottom, so no step shows there where the ear begins.
  const Part ear = Block(20, 20, 20).At(55, 0) + Cylinder(20, 20).At(65, 0);
  // The pointed drill reaches 4 + 4 / tan 59 degrees = 6.4 deep and so breaks into the bore
  // across, whose highest line lies at -5. The post in the pocket stands from -8 to 6, and what
  // rises above 0 has to remain.
  const struct {
    const char* what;
    Part part;
    VOLUME_TYPE type;
    FRPosition at;
    // What must be left after the removal. The drill that goes 20 deep from the boss's top at 8
    // leaves a hole 12 deep in the plate, whereas the holes in the slot's floor and in the ear go
    // with their feature.
    Part rest;
  } cases[] = {
      {"a pocket", Pocket().part, FEA_DEPRESSION, {20, 0, -4}, Plate(20)},
      {"a boss", Boss().part, FEA_PROTRUSION, {20, 0, 4}, Plate(20)},
      {"a pocket with a hole across", Pocket().part - across, FEA_DEPRESSION, {0, 15, -4}, Plate(20) - across},
      {"that hole also nicks a rib",
       Pocket().part + Block(2, 30, 4).At(0, 0, -4) - across,
       FEA_DEPRESSION,
       {0, 15, -4},
       Plate(20) - across},
      {"the neck of a T-slot",
       Plate(20) - slot - Block(200, 40, 6).At(0, 0, -6),
       FEA_DEPRESSION,
       {0, 15, -4},
       Plate(20)},
      {"a slot with holes, one at its open end",
       Plate(20) - slot - Cone(12, 8, 2).At(0, 0, -6) - deep - deep.At(50, 0),
       FEA_DEPRESSION,
       {0, 15, -4},
       Plate(20)},
      {"the floor of a dovetail", Plate(20) - dovetail, FEA_DEPRESSION, {0, 0, -8}, Plate(20)},
      {"the floor of a keyway", lying - Block(20, 6, 10).At(0, 0, 24), FEA_DEPRESSION, {0, 0, 14}, lying},
      {"the side of a groove",
       shaft - (Cylinder(40, 5) - Cylinder(20, 5)).At(0, 0, -20),
       FEA_DEPRESSION,
       {12, 0, -20},
       shaft},
      {"a boss with a hole that leads on",
       Boss().part - deep.At(0, 0, 8),
       FEA_PROTRUSION,
       {20, 0, 4},
       Plate(20) - Drill(8, 12)},
      {"a notch under a slope in the side of a bushing",
       bushing - (Block(99, 99, 99).Facing(0, -1, 1).At(0, 6, -16) - Block(200, 200, 200).At(0, -94, 100)),
       FEA_DEPRESSION,
       {12, 6, -18},
       bushing},
      {"a slot in a side at which the chamfers above it end",
       Chamfer(Plate(20) - Block(200, 20, 4).At(0, 30, -8), 1, {{50, 30, -4}, {-50, 30, -4}}),
       FEA_DEPRESSION,
       {0, 20, -10},
       Plate(20)},
      {"a bevelled pocket nearly as wide as the side in which it opens",
       Chamfer(Plate(20) - Block(90, 50, 12).At(10, 0), 1,
               {{50, 27, 0},
                {50, -27, 0},
                {50, 30, -10},
                {50, -30, -10},
                {50, 0, -20},
                {50, 25, -6},
                {50, -25, -6},
                {50, 0, -12},
                {0, 25, 0},
                {0, -25, 0},
                {-35, 0, 0}}),
       FEA_DEPRESSION,
       {0, 0, -12},
       Chamfer(Plate(20), 1, {{50, 0, 0}, {50, 30, -10}, {50, -30, -10}, {50, 0, -20}})},
      {"a bore that meets another one",
       Plate(20) - Cylinder(10, 100).Facing(1, 0, 0).At(50, 0, -10) - Drill(8, 4).Pointed(118),
       FEA_DEPRESSION,
       {-40, 5, -10},
       Plate(20) - Drill(8, 4).Pointed(118)},
      {"a hole in two halves across a shaft",
       shaft - (acrossShaft - Block(80, 40, 40).At(0, 20, -10)) - (acrossShaft - Block(80, 40, 40).At(0, -20, -10)),
       FEA_DEPRESSION,
       {0, 4, -30},
       shaft},
      {"a bore with a wide chamfer in a large part",
       Chamfer(Plate(100, 400, 300) - Drill(50, 100), 15, {{25, 0, 0}}),
       FEA_DEPRESSION,
       {25, 0, -50},
       Plate(100, 400, 300)},
      {"an island with a hole through the part",
       Pocket().part + Cylinder(10, 4).At(0, 0, -4) - Drill(4, 20),
       FEA_DEPRESSION,
       {5, 0, -6},
       Plate(20)},
      {"a collar that a pin holds on its shaft",
       shaft + Cylinder(50, 20).At(0, 0, -20) - pin,
       FEA_PROTRUSION,
       {0, 25, -30},
       shaft - pin},
      {"a pocket with a higher post",
       Pocket().part + Block(10, 10, 14).At(0, 0, 6),
       FEA_DEPRESSION,
       {15, 0, -8},
       Plate(20) + Block(10, 10, 6).At(0, 0, 6)},
      {"a drilled ear as thick as its plate", Plate(20) + ear - earHole, FEA_PROTRUSION, {55, 10, -10}, Plate(20)},
      {"a round groove around a shaft, in halves",
       InHalves(Cylinder(40, 60) - Torus(20, 3).At(0, 0, -30)),
       FEA_DEPRESSION,
       {0, 17, -30},
       Cylinder(40, 60)},
  };
  for (const auto& c : cases) {
    const MOD_BODY upright = c.part;
    // The point fits the upright part only. The index picks the same face in the turned body as
    // long as turning keeps the order of the faces.
    const int picked = IndexOf(FaceAt(upright, c.at), upright);
    // The second round tilts the part away from the coordinate axes, so that a result which holds
    // only along them is noticed.
    for (const bool isTurned : {false, true}) {
      SCOPED_TRACE(c.what + std::string(isTurned ? ", turned" : ""));
      const MOD_BODY body = isTurned ? c.part.Facing(3, 5, 8) : c.part;
      IfrExtrusionFeature feature;
      ASSERT_TRUE(ExtrudeFromFace(FaceNumber(picked, body), c.type, feature).ok());
      EXPECT_EQ(SuppressIfrExtrusionFeature(body, feature, c.type).GetErrorCode(), 0);
      // Turning doesn't change a volume, so the turned body can be compared with the upright rest.
      EXPECT_NEAR(VolumeOf(body), VolumeOf(c.rest), 1e-3);
    }
  }
}

/// From the floor to the mouth, or from the top to the foot, whichever face is picked.
TEST(Extrusions, AreAsDeepAsTheyOpen) {
  // The drill goes 12 deep plus its tip, further than the pocket's 8. The expected sweep stays at
  // 8, since a hole in the floor doesn't add to the depth.
  const Part drill = Drill(6, 12).Pointed(118), plate = Plate(20);
  // The axis passes through the origin, 30 degrees off the vertical, and the hole ends 10 further
  // down along it. The plate's top cuts the mouth at a slant, which raises one side of the rim by
  // 2 * tan 30 degrees = 1.1547. The expected sweep has a length of 11.1547, up to the highest
  // point of the rim.
  const Part leaning = Cylinder(4, 30).Facing(0.5, 0, 0.8660254).At(10, 0, 17.320508);
  const Part collar = Cylinder(20, 60) + Cylinder(30, 10).At(0, 0, -25);
  // Above the collar the shaft is 24 wide and below it 20, so the two supports differ in size.
  const Part shoulder = Cylinder(20, 60) + Cylinder(24, 30) + Cylinder(30, 10).At(0, 0, -25);
  // Covers x from -35 to 65 and y from 2 to 58, past the plate's sides at 50 and 30, so the notch
  // has two walls and two open sides.
  const Part notch = plate - Block(100, 56, 11.5).At(15, 30);
  // The two cuts leave a block of 20 x 10 x 15 standing in the corner at (50, 30). A later case
  // fuses the same block onto the plate instead.
  const Part cornered = Plate(35).At(0, 0, 15) - Block(100, 50, 15).At(0, -5, 15) - Block(80, 60, 15).At(-10, 0, 15);
  const struct {
    const char* what;
    Part part;
    VOLUME_TYPE type;
    FRPosition at;
    // Runs up to the mouth for a cut with a floor and down to the foot for a boss. The window has
    // no floor, and its sweep goes down through the plate.
    FRVector sweep;
    // The drafted pocket's radius falls from 16 to 15 over a depth of 8, which gives atan(1 / 8).
    double draft;
  } cases[] = {
      {"a pocket with a hole in its floor", Pocket().part - drill, FEA_DEPRESSION, {20, 0, -4}, {0, 0, 8}, 0},
      {"a boss with a hole that leads on", Boss().part - drill.At(0, 0, 8), FEA_PROTRUSION, {20, 0, 4}, {0, 0, -8}, 0},
      {"a slot with a hole in its floor", plate - Block(200, 30, 6) - drill, FEA_DEPRESSION, {0, 15, -3}, {0, 0, 6}, 0},
      {"a drafted pocket with a hole in its floor",
       plate - Cone(32, 30, 8) - drill,
       FEA_DEPRESSION,
       {10, 0, -8},
       {0, 0, 8},
       std::atan(1 / 8.0)},
      {"a lug at the edge with a countersunk hole",
       plate + Block(20, 10, 15).At(0, 25, 15) - Cone(6, 4, 1).At(0, 25, 15) - Drill(4, 5).At(0, 25, 15),
       FEA_PROTRUSION,
       {-8, 25, 15},
       {0, 0, -15},
       0},
      {"a lug at the edge with a bevelled top",
       Chamfer(plate + Block(20, 10, 15).At(0, 25, 15), 0.5, {{0, 20, 15}, {0, 30, 15}, {10, 25, 15}, {-10, 25, 15}}),
       FEA_PROTRUSION,
       {0, 25, 15},
       {0, 0, -15},
       0},
      {"a boss in a corner with bevelled edges",
       Chamfer(cornered, 0.5, {{40, 20, 15}, {40, 30, 15}, {30, 25, 15}, {50, 25, 15}, {50, 30, 0}}),
       FEA_PROTRUSION,
       {40, 25, 15},
       {0, 0, -15},
       0},
      {"a boss in a corner whose sides are in pieces",
       Chamfer(plate + Block(20, 10, 15).At(40, 25, 15), 0.5, {{40, 20, 15}, {40, 30, 15}, {30, 25, 15}, {50, 25, 15}}),
       FEA_PROTRUSION,
       {40, 25, 15},
       {0, 0, -15},
       0},
      {"a pocket with a corner that can't be closed",
       Pocket().part - Cone(5, 2.5, 2.5).At(19, 15.75),
       FEA_DEPRESSION,
       {-20, 0, -4},
       {0, 0, 8},
       0},
      {"a window", plate - Block(40, 30, 20), FEA_DEPRESSION, {20, 0, -10}, {0, 0, -20}, 0},
      {"a leaning hole in halves", InHalves(plate - leaning), FEA_DEPRESSION, {4, 2, -7}, {5.5773503, 0, 9.6602540}, 0},
      {"a dome", plate + Sphere(10), FEA_PROTRUSION, {0, 3, 4}, {0, 0, -5}, 0},
      {"a collar in the middle of a shaft", collar, FEA_PROTRUSION, {0, 15, -30}, {0, 0, -10}, 0},
      {"a collar in halves", InHalves(collar), FEA_PROTRUSION, {0, 15, -30}, {0, 0, -10}, 0},
      {"a shoulder between unlike ends with broken edges",
       Fillet(shoulder, 1, {{0, 15, -25}, {0, 15, -35}}),
       FEA_PROTRUSION,
       {0, 15, -30},
       {0, 0, -10},
       0},
      {"a notch with broken edges at its open sides",
       Chamfer(notch, 0.4, {{0, 2, 0}, {0, 30, -11.5}, {-35, 30, -6}, {50, 2, -6}}),
       FEA_DEPRESSION,
       {0, 20, -11.5},
       {0, 0, 11.5},
       0},
      {"a void inside", plate - Block(40, 30, 6).At(0, 0, -5), FEA_DEPRESSION, {0, 0, -11}, {0, 0, 6}, 0},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const MOD_BODY body = c.part;
    IfrExtrusionFeature feature;
    ASSERT_TRUE(ExtrudeFromFace(FaceAt(body, c.at), c.type, feature).ok());
    EXPECT_EQ(SweepOf(feature), c.sweep);
    EXPECT_NEAR(feature.GetDraftAngle(), c.draft, 1e-6);
  }
}

// Without the plate's upper half and its sides, the face behind the notch ends at a line that crosses its old border.
TEST(Extrusions, HaveSolidsThatDontRunThroughThemselves) {
  // The plate's 120000, plus 4000 for the block on top and less 6000 for the notch, make 118000.
  // The solid expected below is smaller than the whole part.
  const MOD_BODY body = Plate(20) + Block(20, 20, 10).At(0, 0, 10) - Block(20, 20, 15).At(10, 20, -5);
  IfrExtrusionFeature feature;
  ASSERT_TRUE(ExtrudeFromFace(FaceAt(body, {0, 30, -2.5}), FEA_PROTRUSION, feature).ok());
  EXPECT_TRUE(MOD_BODY(feature.GetSolid()).check());
  EXPECT_NEAR(VolumeOf(feature.GetSolid()), 106000, 1e-3);
  FRVolumeFeature faces(feature.GetCreatedFaces(), {}, FRVolumeType::neither);
  MOD_BODY removed;
  ASSERT_TRUE(FRSuppressor().DeleteFacesAndCreateSolid(body, &faces, FRDeleteFacesControls(), removed));
  // It is fine if no body comes back, but one that does must be valid. The test deletes it itself.
  EXPECT_TRUE(removed.isNULL() || removed.check());
  removed.delete_body();
}

TEST(Extrusions, AreCheckedWhenTheirSidesArentKnown) {
  const MOD_BODY body = Pocket().part;
  IfrExtrusionFeature feature;
  ASSERT_TRUE(ExtrudeFromFace(FaceAt(body, {0, 0, -8}), FEA_DEPRESSION, feature).ok());
  const IfrSuppressor suppressor;
  // Starts at the opposite of what is expected, so the test notices if AnalyzeFeature writes
  // nothing.
  int needsCheck = 1;
  suppressor.AnalyzeFeature(feature, FEA_DEPRESSION, FRZAxis, needsCheck);
  EXPECT_EQ(needsCheck, 0);

  // The end faces stay in the record, so they can still be tagged while the shell faces can't.
  // That is enough to make AnalyzeFeature ask for a check.
  feature.SetCreatedShellFaces({});
  EXPECT_EQ(suppressor.TagShellFaces(feature, FRZAxis), 0);
  EXPECT_EQ(suppressor.TagEndFaces(feature, FRZAxis), 1);
  suppressor.AnalyzeFeature(feature, FEA_DEPRESSION, FRZAxis, needsCheck);
  EXPECT_EQ(needsCheck, 1);
}

TEST(Extrusions, EmptyRecordsRemoveNothing) {
  const MOD_BODY body = Pocket().part;
  IfrExtrusionFeature empty;
  EXPECT_FALSE(SuppressIfrExtrusionFeature(body, empty, FEA_DEPRESSION).ok());
  // Six faces of the plate, four walls and the floor: nothing was touched.
  EXPECT_EQ(body.num_faces(), 11);
}

TEST(Extrusions, RecordsOwnTheirBodies) {
  const MOD_BODY body = Pocket().part;
  MOD_BODY solid;
  {
    IfrExtrusionFeature copy;
    {
      IfrExtrusionFeature feature;
      ASSERT_TRUE(ExtrudeFromFace(FaceAt(body, {0, 0, -8}), FEA_DEPRESSION, feature).ok());
      // The source is destroyed right after this, and the copy's solid has to survive it.
      copy = feature;
    }
    solid = copy.GetSolid();
    EXPECT_NEAR(VolumeOf(solid), 9600, 1e-6);
    EXPECT_EQ(copy.GetDepth(), 8);
  }
  // The handle outlives the record but its body doesn't. Whoever needs the solid must keep a
  // record that holds it.
  EXPECT_TRUE(solid.isNULL());
}

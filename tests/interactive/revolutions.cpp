/*
 * Recognizes shafts, bores, grooves and partial turns from picked faces, and checks their angle,
 * volume and chained faces against values worked out from the profile. The helpers at the top
 * build such parts around the z axis. Some tests suppress the feature and compare the body with
 * one that never had it. Others go to the classes beneath and check the order in which faces are
 * collected, who owns bodies and features after a copy, and what the angle functions report when
 * nothing turns.
 */
#include <gtest/gtest.h>

#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepBuilderAPI_MakeWire.hxx>
#include <BRepPrimAPI_MakeRevol.hxx>
#include <GeomAPI_PointsToBSpline.hxx>
#include <Geom_BSplineCurve.hxx>

#include "fr/interactive.h"
#include "tests/scratch_file.h"
#include "tests/solids.h"

namespace {

// Cylinders of radius 8, 10 and 15 stacked along z. The steps at z = 0 and z = -30 are the two
// shoulders that the chain has to include.
Part Shaft() {
  return Cylinder(20, 30) + Cylinder(30, 10).At(0, 0, -30) + Cylinder(16, 10).At(0, 0, 10);
}
// The wide drill takes the upper 8 of the narrow one's 20, which leaves 12 at radius 5 and the tip
// below.
Part Bore() {
  return Plate(30) - Drill(10, 20).Pointed(118) - Drill(20, 8);
}
/// Half a disc on a plate.
Part HalfTurn() {
  return Plate(20) + (Cylinder(30, 15) - Block(40, 20, 15).At(0, -10, 0)).At(0, 0, 15);
}
/// Two rows of ports, which leave no half plane free.
Part Ported(Part part) {
  // Ports in one row are 45 degrees apart, and the rows are offset by 22.5. At radius 20 a port of
  // radius 5.5 covers asin(5.5 / 20) = 16 degrees to each side, more than the 11.25 needed to
  // close the gaps between neighbours.
  for (int i = 0; i < 16; ++i) {
    const double angle = i * FR_PI / 8, x = std::cos(angle), y = std::sin(angle);
    part = part - Cylinder(11, 40).Facing(x, y, 0).At(40 * x, 40 * y, i % 2 ? -15 : -30);
  }
  return part;
}
// The cutter reaches radius 25, beyond the shaft's 20, so the groove is open all around. Its floor
// lies at radius 15 and its sides at -15 and -21.
Part Grooved() {
  return Cylinder(40, 40) - (Cylinder(50, 6) - Cylinder(30, 6)).At(0, 0, -15);
}

/// A ring with a free-form inside.
Part Ring() {
  TColgp_Array1OfPnt points(1, 4);
  // The curve begins and ends at x = 21, just outside the shafts of radius 20 from which the ring
  // is cut, so the straight edge that closes the outline lies clear of them.
  points(1) = {21, 0, -10}, points(2) = {16, 0, -16}, points(3) = {18, 0, -24}, points(4) = {21, 0, -30};
  BRepBuilderAPI_MakeWire outline(BRepBuilderAPI_MakeEdge(GeomAPI_PointsToBSpline(points).Curve()),
                                  BRepBuilderAPI_MakeEdge(points(4), points(1)));
  return Part(BRepPrimAPI_MakeRevol(BRepBuilderAPI_MakeFace(outline.Wire()), gp::OZ()).Shape());
}

// The cone at the tip of a drill of radius 5. Its height is 5 / tan 59 degrees = 3, as 59 is half
// of the 118 degree point.
constexpr double kTip = 25 * FR_PI * 5 / 1.6642794823505178 / 3;  // tan 59 degrees

/// Less what the fillet leaves in the corner: 3 x 3 without a quarter of a disc, about its centroid.
constexpr double kRoundBore = FR_PI * (225 * 50 - 2 * (9 * 13.5 - 9 * FR_PI / 4 * (12 + 4 / FR_PI)));

}  // namespace

TEST(Revolutions, GrowOverTheirAxis) {
  const struct {
    const char* what;
    Part part;
    FRPosition picked;
    VOLUME_TYPE type;
    // The ports don't reduce the volume: the strainer counts as a full tube with 20 * 20 - 15 * 15
    // = 175 times pi as its section.
    double angle, volume;
    // Turned faces, and the flat ones between them. The shaft's outer ends don't count, but the
    // strainer's two ends do, since they join its outer wall to its inner one.
    int revolved, shoulders;
  } cases[] = {
      {"a stepped shaft", Shaft(), {10, 0, -10}, FEA_PROTRUSION, 2 * FR_PI, FR_PI * (3000 + 2250 + 640), 3, 2},
      {"a counterbored hole", Bore(), {5, 0, -15}, FEA_DEPRESSION, 2 * FR_PI, FR_PI * (800 + 300) + kTip, 3, 1},
      {"half a turn", HalfTurn(), {0, 15, 7}, FEA_PROTRUSION, FR_PI, FR_PI * 225 * 15 / 2, 1, 0},
      {"a strainer",
       Ported(Cylinder(40, 60) - Drill(30, 60)),
       {0, 20, -1},
       FEA_PROTRUSION,
       2 * FR_PI,
       FR_PI * 175 * 60,
       2,
       2},
      {"a ported bore with a round floor",
       Ported(Fillet(Cylinder(40, 60) - Drill(30, 50), 3, {{15, 0, -50}})),
       {0, 15, -1},
       FEA_DEPRESSION,
       2 * FR_PI,
       kRoundBore,
       2,
       0},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const MOD_BODY body = c.part;
    IfrRevolveFeature feature;
    IfrRevFaceChain chain;
    ASSERT_EQ(RevolveFromFacesWithChaining(FacesAt(body, {c.picked}), c.type, feature, chain).GetErrorCode(), 0);
    EXPECT_NEAR(feature.GetRevolveAngle(), c.angle, 1e-9);
    // The axis may point up or down.
    EXPECT_EQ(std::abs(parallel(FRVector(feature.GetRevolveAxis()), FRZAxis)), 1);
    EXPECT_NEAR(VolumeOf(feature.GetSolid()), c.volume, 1e-6 * c.volume);
    EXPECT_EQ(chain.GetRevFaceList().Count(), c.revolved);
    EXPECT_EQ(chain.GetIntmPlanarFaceList().Count(), c.shoulders);

    AFREntList<FRFACE> faces;
    // This call returns the turned faces and the shoulders in a single list.
    EXPECT_TRUE(IfrBuildRevChain(FaceAt(body, c.picked), c.type, faces).ok());
    EXPECT_EQ(faces.Count(), c.revolved + c.shoulders);
  }
}

TEST(Revolutions, AreRemoved) {
  // The fillet of radius 5 in the corner at (20, 15) has its axis at (15, 10), where the hole is
  // drilled. The hole must go without taking the fillet along.
  const Part rounded = Fillet(Plate(20) - Block(40, 30, 8), 5, {{20, 15, -4}});
  // The drill goes from the boss's top at 10 down to 2, and its tip another 3 to about -1.
  // Removing the boss therefore leaves a small dent in the plate.
  const Part pointed = Drill(10, 8).Pointed(118).At(0, 0, 10);
  const Part stepped = Cylinder(40, 40) + Cylinder(60, 10).At(0, 0, 10), taper = Cone(50, 40, 40);
  const Part ring = (Cylinder(70, 6) - Cylinder(30, 6)).At(0, 0, -15);
  // The array behind the list lives as long as rims itself, so the table can still read its first
  // entry to round the upper rim alone.
  const std::initializer_list<FRPosition> rims = {{20, 0, -15}, {20, 0, -21}};
  const struct {
    const char* what;
    Part part;
    FRPosition picked;
    VOLUME_TYPE type;
    Part rest;
  } cases[] = {
      {"a counterbored hole", Bore(), {5, 0, -15}, FEA_DEPRESSION, Plate(30)},
      {"half a turn", HalfTurn(), {0, 15, 7}, FEA_PROTRUSION, Plate(20)},
      {"a boss with a hole through the part",
       Plate(20) + Cylinder(24, 10).At(0, 0, 10) - Drill(10, 30).At(0, 0, 10),
       {12, 0, 5},
       FEA_PROTRUSION,
       Plate(20) - Drill(10, 20)},
      {"a boss with a hole whose tip lies below its foot",
       Plate(20) + Cylinder(24, 10).At(0, 0, 10) - pointed,
       {12, 0, 5},
       FEA_PROTRUSION,
       Plate(20) - pointed},
      {"a hole on whose axis a rounded corner is centred",
       rounded - Drill(6, 20).At(15, 10),
       {18, 10, -15},
       FEA_DEPRESSION,
       rounded},
      {"a hole with a round end, in halves",
       InHalves(Plate(20) - Cylinder(10, 8) - Sphere(10).At(0, 0, -8)),
       {0, 5, -4},
       FEA_DEPRESSION,
       Plate(20)},
      {"a free-form groove", Cylinder(40, 40) - Ring(), {0, 16, -18}, FEA_DEPRESSION, Cylinder(40, 40)},
      {"a groove with chamfered rims", Chamfer(stepped - ring, 1, rims), {0, 15, -18}, FEA_DEPRESSION, stepped},
      {"a groove with one round rim",
       Fillet(stepped - ring, 1, {rims.begin()[0]}),
       {0, 15, -18},
       FEA_DEPRESSION,
       stepped},
      {"a groove in a taper", taper - ring, {0, 15, -18}, FEA_DEPRESSION, taper},
      {"half a torus on a plate, in halves", InHalves(Plate(20) + Torus(20, 4)), {0, 20, 4}, FEA_PROTRUSION, Plate(20)},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const MOD_BODY body = c.part;
    IfrRevolveFeature feature;
    IfrRevFaceChain chain;
    ASSERT_TRUE(RevolveFromFacesWithChaining(FacesAt(body, {c.picked}), c.type, feature, chain).ok());
    EXPECT_EQ(SuppressIfrRevolveFeature(body, feature, c.type).GetErrorCode(), 0);
    const MOD_BODY rest = c.rest;
    EXPECT_NEAR(VolumeOf(body), VolumeOf(rest), 1e-3);
    // Faces left in pieces wouldn't change the volume, but they do change the count.
    EXPECT_EQ(body.num_faces(), rest.num_faces());
  }
}

TEST(Revolutions, GroovesAreClosedOutside) {
  const MOD_BODY body = Grooved();
  constexpr double kVolume = 6 * FR_PI * (400 - 225);
  IfrRevolveFeature fromBottom, fromFaces;
  // The floor alone is given here, and the sides have to be found from it.
  ASSERT_TRUE(RecognizeGroove(FaceAt(body, {15, 0, -18}), FEA_DEPRESSION, fromBottom).ok());
  EXPECT_NEAR(VolumeOf(fromBottom.GetSolid()), kVolume, 1e-6);
  ASSERT_TRUE(IfrRecognizeGrooveFromFaces(FacesAt(body, {{15, 0, -18}, {18, 0, -15}, {18, 0, -21}}), fromFaces).ok());
  EXPECT_NEAR(VolumeOf(fromFaces.GetSolid()), kVolume, 1e-6);
  EXPECT_EQ(fromFaces.GetCreatedFaces().Count(), 3);
  EXPECT_EQ(SuppressIfrRevolveFeature(body, fromFaces, FEA_DEPRESSION).GetErrorCode(), 0);
  EXPECT_EQ(body.num_faces(), 3);
}

TEST(Revolutions, GroovesAreWholeFromOneSide) {
  // This groove opens inwards, so its solid ends at the bore's radius of 10.
  const Part tube = Cylinder(40, 40) - Drill(20, 40) - Cylinder(30, 6).At(0, 0, -15);
  // The picked wall is one half of a round face, yet the whole ring between radius 12 and 20 is
  // expected.
  const Part channel = InHalves(Plate(20) - (Cylinder(40, 8) - Cylinder(24, 8)));
  const struct {
    const char* what;
    Part part;
    FRPosition side;
    double volume;
  } cases[] = {
      {"around a shaft", Grooved(), {18, 0, -15}, 6 * FR_PI * (400 - 225)},
      {"in a bore", tube, {12, 0, -15}, 6 * FR_PI * (225 - 100)},
      {"in a plate, in halves", channel, {-12, 0, -4}, 8 * FR_PI * (400 - 144)},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const MOD_BODY body = c.part;
    IfrRevolveFeature groove;
    ASSERT_TRUE(RecognizeGroove(FaceAt(body, c.side), FEA_DEPRESSION, groove).ok());
    EXPECT_NEAR(VolumeOf(groove.GetSolid()), c.volume, 1e-6);
  }
}

TEST(Revolutions, AGrooveMayBeHalfRoundButAShaftIsNoCut) {
  const Part shaft = Cylinder(40, 40);
  // The torus is centred on the shaft's surface, so its inner half does the cutting, down to
  // radius 17. The groove has no flat sides.
  const MOD_BODY grooved = shaft - Torus(20, 3).At(0, 0, -20);
  IfrRevolveFeature groove, none;
  IfrRevFaceChain chain;
  ASSERT_TRUE(RevolveFromFacesWithChaining(FacesAt(grooved, {{17, 0, -20}}), FEA_DEPRESSION, groove, chain).ok());
  EXPECT_EQ(SuppressIfrRevolveFeature(grooved, groove, FEA_DEPRESSION).GetErrorCode(), 0);
  EXPECT_NEAR(VolumeOf(grooved), 16000 * FR_PI, 1e-6);

  const MOD_BODY plain = shaft;
  // The wall of a plain shaft has its material inside, so there is no cut for it to bound.
  EXPECT_FALSE(RevolveFromFacesWithChaining(FacesAt(plain, {{20, 0, -20}}), FEA_DEPRESSION, none, chain).ok());

  const MOD_BODY inThirds = InThirds(shaft - Ring());
  IfrExtrusionFeature cut;
  EXPECT_FALSE(ExtrudeFromFace(FaceAt(inThirds, {-20, 0, -35}), FEA_DEPRESSION, cut).ok());
}

TEST(Revolutions, PiecesOfAFaceComeDepthFirst) {
  Part row = Block(10, 20, 5);
  for (const double x : {10, -10, 20, -20}) row = row + Block(10, 20, 5).At(x, 0);
  const MOD_BODY body = row;
  // Numbers the tops from -2 to 2 by their place along x.
  const auto place = [](const MOD_FACE& piece) { return std::lround(piece.get_point_on_face().x() / 10); };

  AFREntList<FRFACE> acrossEdges, aroundVertices;
  MOD_FACE middle = FaceAt(body, {0, 0, 0});
  ASSERT_EQ(CollectSplitPlanarFaces(middle, acrossEdges), 1);
  ASSERT_EQ(acrossEdges.Count(), 5);
  // Either side may come first. What is checked is the pattern 0, 1, 2, -1, -2 or its mirror
  // image, with one side finished before the other begins.
  EXPECT_EQ(place(acrossEdges[0]), 0);
  EXPECT_EQ(place(acrossEdges[2]), 2 * place(acrossEdges[1]));
  EXPECT_EQ(place(acrossEdges[4]), 2 * place(acrossEdges[3]));

  ASSERT_EQ(CollectSplitHolesFaces(middle, aroundVertices), 1);
  ASSERT_EQ(aroundVertices.Count(), 5);
  // For this function the test fixes just the first step, which must lead to a direct neighbour.
  EXPECT_EQ(std::abs(place(aroundVertices[1]) - place(aroundVertices[0])), 1);
}

TEST(Revolutions, ChainsGrowToOneEndFirst) {
  Part shaft = Cylinder(50, 10);
  for (const int side : {1, -1}) {
    for (const int step : {1, 2}) shaft = shaft + Cylinder(50 - 10 * step, 10).At(0, 0, 10 * side * step);
  }
  AFRRevFaceChain chain;
  ASSERT_EQ(chain.BuildChain(FaceAt(shaft, {25, 0, -5})), 1);
  const AFREntList<FRFACE> faces = chain.GetRevFaceList();
  ASSERT_EQ(faces.Count(), 5);
  // A point between z = -10 and 0 gives 0 for the middle. The steps above give 1 and 2, those
  // below -1 and -2, wherever on the wall the point lies.
  const auto place = [&](int i) { return std::lround((MOD_FACE(faces[i]).get_point_on_face().z() + 5) / 10); };
  EXPECT_EQ(place(2), 2 * place(1));
  EXPECT_EQ(place(3), -place(1));
  EXPECT_EQ(place(4), -place(2));
}

TEST(Revolutions, VolumesOutliveWhatTheyWereCopiedFrom) {
  struct Volume : AFRRevFeature {
    using AFRRevFeature::setCreatedFaceList;
  };
  const MOD_BODY body = Grooved();
  Volume copy;
  {
    Volume volume;
    AFREntList<FRFACE> faces = FacesAt(body, {{15, 0, -18}, {18, 0, -15}, {18, 0, -21}});
    ASSERT_TRUE(volume.init2(faces, nullptr, nullptr, nullptr, nullptr, 1));
    FRFACE top = FaceAt(body, {0, 0, 0});
    AFR_Lin_List added;
    // The list takes an address, so top has to live until the list has been read.
    added.push(&top);
    volume.setCreatedFaceList(added);
    copy = volume;
  }
  // Three faces from init2 and the added top, although the source is gone by now.
  EXPECT_EQ(copy.getCreatedFaceList().Count(), 4);
  EXPECT_NEAR(VolumeOf(copy.getSolid()->getSolid()), 6 * FR_PI * (400 - 225), 1e-6);
  double angle = 0;
  copy.getParam().getRevAngle(angle);
  EXPECT_NEAR(angle, 2 * FR_PI, 1e-9);
  // Its bodies are the caller's.
  MOD_BODY(copy.getSolid()->getSolid()).delete_body();
  MOD_BODY(copy.GetRevSheetBody()).delete_body();
}

TEST(Revolutions, SolidsTellWhetherTheyWereRevolved) {
  const MOD_BODY body = Grooved();
  AFREntList<FRFACE> faces = FacesAt(body, {{15, 0, -18}, {18, 0, -15}, {18, 0, -21}});
  AFRRevFeature volume;
  ASSERT_TRUE(volume.init2(faces, nullptr, nullptr, nullptr, nullptr, 1));
  EXPECT_EQ(volume.getSolid()->getSolidCreationType(), SOLID_BY_REVOLUTION);
  EAFRRevSolid given;
  given.SetSolid(body);
  // A body that is merely handed in isn't reported as revolved, even though this one is round.
  EXPECT_EQ(given.getSolidCreationType(), SOLID_NOT_CREATED);
  MOD_BODY(volume.getSolid()->getSolid()).delete_body();
  MOD_BODY(volume.GetRevSheetBody()).delete_body();
}

TEST(Revolutions, SolidsReportIntoAFileOfTheHost) {
  const ScratchFile file("report");
  EAFRRevSolid solid;
  // Even without a solid the call must leave a file that can be opened.
  solid.OutputAutoTestInfo(file.path.c_str());
  ASSERT_TRUE(std::ifstream(file.path));
  solid.SetSolid(Block(1, 2, 3).Body());
  solid.OutputAutoTestInfo(file.path.c_str());
  // The area is 2 * (2 + 3 + 6) = 22, and the mass equals the volume. The centre lies at -1.5
  // because the block hangs down from z = 0.
  EXPECT_EQ(file.Text(), "\nVolume: \n6 \n\nSurface Area: \n22 \n\nMass: \n6\n\nCenter of Mass: \n0 \n0 \n-1.5");
}

TEST(Revolutions, MetFeaturesGoOnceWithTheLastCopy) {
  struct Counted : AFRRevFeature {
    explicit Counted(int& deleted) : m_deleted(deleted) {}
    ~Counted() override { ++m_deleted; }
    int& m_deleted;
  };
  int deleted = 0;
  {
    auto* const second = new Counted(deleted);
    EAFRInterFeat chain(new Counted(deleted), INTER_NONE, new EAFRInterFeat(second, INTER_NONE, nullptr));
    {
      const EAFRInterFeat copy = chain;
      // The right side belongs to the chain that is being overwritten, so its content must survive
      // the release of the old one. The first feature lives on through copy.
      chain = *chain.next();
      EXPECT_EQ(chain.feature(), second);
      EXPECT_EQ(chain.next(), nullptr);
      EXPECT_EQ(deleted, 0);
    }
    EXPECT_EQ(deleted, 1);
    chain = EAFRInterFeat(chain);
    EXPECT_EQ(deleted, 1);
  }
  EXPECT_EQ(deleted, 2);
}

TEST(Revolutions, RefuseWhatHasNoAxis) {
  const MOD_BODY body = Bore();
  IfrRevolveFeature feature;
  AFREntList<FRFACE> faces;
  const FRFACE top = FaceAt(body, {40, 0, 0});
  EXPECT_EQ(RevolveFromFaces(FacesAt(body, {{40, 0, 0}}), FEA_DEPRESSION, feature).GetErrorCode(),
            static_cast<int>(FRMsg::IFR_ERROR_boolean_failed));
  EXPECT_EQ(IfrBuildRevChain(top, FEA_DEPRESSION, faces).GetErrorCode(),
            static_cast<int>(FRMsg::IFR_ERROR_wrong_inputs));
  // The same face is accepted as a protrusion elsewhere, so the refusal comes from the volume
  // type.
  EXPECT_EQ(IfrBuildRevChain(FaceAt(Shaft(), {10, 0, -10}), VOLUME_TYPE(3), faces).GetErrorCode(),
            static_cast<int>(FRMsg::IFR_ERROR_geometry_check_failed));
  EXPECT_EQ(faces.Count(), 0);
  EXPECT_TRUE(MOD_BODY(feature.GetSolid()).isNULL());

  // A value to be cleared: unlike a failed extrusion, a failed groove resets the record.
  feature.SetRevolveAngle(1);
  EXPECT_FALSE(RecognizeGroove(top, FEA_DEPRESSION, feature).ok());
  EXPECT_EQ(feature.GetRevolveAngle(), 0);
}

TEST(Revolutions, FullTurnsEndWhereTheyStart) {
  const MOD_BODY body = Cylinder(20, 30);
  double angle = 0;
  FRPosition start, end, middle;
  ASSERT_TRUE(InterAFRUtils::CalculateRevolveAngle(FacesAt(body, {{0, 0, -30}}), angle, FRPosition(), FRZAxis, start,
                                                   end, middle));
  EXPECT_NEAR(angle, 2 * FR_PI, 1e-9);
  EXPECT_EQ(start, end);
  // Half a turn from the start lies the opposite point of the rim.
  EXPECT_EQ(middle, FRPosition(-start.x(), -start.y(), -30));

  // Nothing turns about an axis far off.
  start = end = middle = FRPosition(1, 2, 3);
  // The call still succeeds. It sets the angle to 0 and leaves the points as they were.
  EXPECT_TRUE(InterAFRUtils::ComputeRevolveAngleForNonLoopPiercingCase(
      FacesAt(body, {{0, 0, -30}}), FRPosition(50, 0, 0), FRZAxis, angle, start, end, middle));
  EXPECT_EQ(angle, 0);
  for (const FRPosition& untouched : {start, end, middle}) EXPECT_EQ(untouched, FRPosition(1, 2, 3));
}

TEST(Revolutions, AWallWithASingleEdgeTurnsAsFarAsThatReaches) {
  const Part rod = Cylinder(20, 40).At(0, 0, 20);
  // The rod without what lies outside the sphere is the space that both share, and this is what
  // gets cut from the plate.
  const MOD_BODY body = Plate(20) - (rod - (rod - Sphere(22).At(-3, 0, -10)));
  const MOD_FACE wall = FaceAt(body, {-10, 0, -10});
  ASSERT_EQ(wall.num_edges(), 1);
  AFREntList<FRFACE> faces;
  faces.Append(wall);
  double angle = 0;
  FRPosition start, end, middle;
  ASSERT_TRUE(InterAFRUtils::CalculateRevolveAngle(faces, angle, FRPosition(), FRZAxis, start, end, middle));
  // At z = -10 the wall of radius 10 meets the sphere where 100 + 6x + 9 = 121, at x = 2. Measured
  // from the -x side that is acos(-0.2), about 101.5 degrees each way.
  EXPECT_NEAR(angle, 2 * std::acos(-0.2), 1e-4);
}

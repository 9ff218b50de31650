/*
 * Builds parts with a round hole, groove or boss, grows a chain of faces from one picked face, and
 * checks the revolve measured from it. The chain goes from BuildChain through Faces into the
 * feature, and ParameterizeFeature then fills in axis, angle, solid and blends. Expected volumes
 * are worked out by hand from the sizes of the parts. Two shorter tests check that a refusal
 * leaves an earlier result alone and that marks set by the caller survive.
 */
#include <gtest/gtest.h>

#include <optional>

#include "fr/parameterisers.h"
#include "tests/parameterisers/marked_blends.h"
#include "tests/solids.h"

namespace {

AFREntList<FRFACE> Faces(const MODENT_LIST& entities) {
  AFREntList<FRFACE> faces;
  for (const MOD_FACE face : entities) faces.Append(face);
  return faces;
}

}  // namespace

TEST(RevolveParameterizer, TellsAxisAngleAndVolume) {
  const Part hole = Plate(30) - Drill(10, 20) - Drill(20, 8);
  const Part groove = Cylinder(40, 40) - (Cylinder(50, 6) - Cylinder(30, 6)).At(0, 0, -15);
  const Part chamfered = Chamfer(hole, 1, {{10, 0, 0}});
  // In the hole, radius 10 over a depth of 8 gives 100 * 8 = 800, and radius 5 over the remaining
  // 12 gives 25 * 12 = 300. The chamfer adds a ring with a triangular section of area 1/2 and its
  // centroid at radius 10 + 1/3, hence 2 * pi * (10 + 1/3) / 2.
  const double whole = FR_PI * (800 + 300), chamfer = FR_PI * (10 + 1.0 / 3);
  const Part half = Plate(20) + (Cylinder(30, 15) - Block(40, 20, 15).At(0, -10, 0)).At(0, 0, 15);
  // The hole with the cut tip counts its cone down to z = -12. There the cone has radius 4, and
  // the crossing bore, of radius 5 about z = -15, reaches just as far to each side. A frustum of
  // height 2 between radii 6 and 4 holds pi * 2 * (36 + 24 + 16) / 3.
  const struct {
    const char* what;
    Part part;
    FRPosition picked;
    TXPRevolveType type;
    bool marked;
    int others;
    double angle, volume;
  } cases[] = {
      {"a counterbored hole", hole, {5, 0, -15}, TXP_REVOLVE_CUT, false, 1, 2 * FR_PI, whole},
      {"a chamfered mouth", chamfered, {5, 0, -15}, TXP_REVOLVE_CUT, false, 1, 2 * FR_PI, whole + chamfer},
      {"a marked chamfer there", chamfered, {5, 0, -15}, TXP_REVOLVE_CUT, true, 1, 2 * FR_PI, whole},
      {"a marked fillet inside",
       Fillet(hole, 2, {{10, 0, -8}}),
       {5, 0, -15},
       TXP_REVOLVE_CUT,
       true,
       1,
       2 * FR_PI,
       whole},
      {"a marked fillet at the foot",
       Fillet(Plate(20) + Cylinder(30, 15).At(0, 0, 15), 2, {{15, 0, 0}}),
       {0, 15, 7},
       TXP_REVOLVE_BOSS,
       true,
       1,
       2 * FR_PI,
       FR_PI * 225 * 15},
      {"a groove", groove, {15, 0, -18}, TXP_REVOLVE_CUT, false, 2, 2 * FR_PI, 6 * FR_PI * (400 - 225)},
      {"a drilled hole whose tip is cut in two by another",
       Plate(30) - Drill(12, 10).Pointed(90) - Cylinder(10, 100).Facing(1, 0, 0).At(50, 0, -15),
       {0, 6, -5},
       TXP_REVOLVE_CUT,
       false,
       2,
       2 * FR_PI,
       FR_PI * (36 * 10 + 2 * (36 + 24 + 16) / 3.0)},
      {"half a turn", half, {0, 15, 7}, TXP_REVOLVE_BOSS, false, 1, FR_PI, FR_PI * 225 * 15 / 2},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const MOD_BODY body = c.part;
    std::optional<MarkedBlends> blends;
    // Declared after body, so the marks are gone before the body is.
    if (c.marked) blends.emplace(body);
    TXPRevolveParameterizer parameterizer;
    parameterizer.SetCFLRecognitionFlag(1);
    MODENT_LIST chain, others;
    ASSERT_TRUE(parameterizer.BuildChain(FaceAt(body, c.picked), c.type, chain, others));
    EXPECT_EQ(others.num_ents(), c.others);
    TXPRevolveFeature feature;
    feature.m_FeatureFaces = Faces(chain);
    feature.m_RevolveType = c.type;
    ASSERT_TRUE(parameterizer.ParameterizeFeature(&feature));
    // A bool stands for the count here: one blend when they are marked, none otherwise.
    EXPECT_EQ(feature.m_Chamfils.Count(), c.marked);
    EXPECT_NEAR(feature.m_RevolveAngle, c.angle, 1e-9);
    EXPECT_NEAR(VolumeOf(feature.m_FeatureSolid), c.volume, 1e-6 * c.volume);
    // Either sense of the axis will do, so the sign is dropped.
    EXPECT_EQ(std::abs(parallel(feature.m_RevolveAxis, FRZAxis)), 1);
  }
}

// The volume that was tried ends with the refusal, the one found before stays.
TEST(RevolveParameterizer, FindsNoCutInABoss) {
  const MOD_BODY body = Plate(20) + Cylinder(20, 10).At(0, 0, 10);
  TXPRevolveFeature feature;
  feature.m_FeatureFaces = FacesAt(body, {{10, 0, 5}, {0, 0, 10}});
  feature.m_RevolveType = TXP_REVOLVE_BOSS;
  ASSERT_TRUE(TXPRevolveParameterizer().ParameterizeFeature(&feature));
  const double volume = VolumeOf(feature.m_FeatureSolid);
  feature.m_RevolveType = TXP_REVOLVE_CUT;
  EXPECT_FALSE(TXPRevolveParameterizer().ParameterizeFeature(&feature));
  // The same solid is measured twice, so the match can be exact.
  EXPECT_EQ(VolumeOf(feature.m_FeatureSolid), volume);
}

TEST(RevolveParameterizer, LeavesTheMarksOfTheHost) {
  const MOD_BODY body = Chamfer(Plate(20) - Drill(20, 20), 1, {{10, 0, 0}});
  AFRList<CflFeature*> blends;
  CflRecognizeFilletsAndChamfers(body, blends);
  CflAddFeatureFaceAttribs(blends);
  TXPRevolveParameterizer parameterizer;
  parameterizer.SetCFLRecognitionFlag(1);
  MODENT_LIST chain, others;
  parameterizer.BuildChain(FaceAt(body, {10, 0, -10}), TXP_REVOLVE_CUT, chain, others);
  // The chamfer runs from radius 11 at the top to radius 10 at z = -1; this point is its middle.
  EXPECT_EQ(QueryCflFeatureFaceAttrib(FRFACE(FaceAt(body, {10.5, 0, -0.5}))), blends[0]);
  // The marks refer to the features, so they go first.
  CflRemoveFeatureFaceAttribs(blends);
  CflDeleteFeatures(blends);
}

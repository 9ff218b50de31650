/*
 * Measures revolves and ribs on small parts of known size. In both loops a picked face goes
 * through BuildChain, the faces that come back are put into a feature, and ParameterizeFeature
 * derives the axis, angle and volume of a revolve or the thickness, draft, middle plane and
 * outline of a rib. The remaining code checks that marks set by the caller stay in place and that
 * a single face makes no rib.
 */
#include <gtest/gtest.h>

#include "fr/parameterisers.h"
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
  // The block covers y from -20 to 0 and takes away that half of the cylinder. What is left is
  // half a turn of radius 15 and height 15, so its volume is pi * 225 * 15 / 2.
  const Part half = Plate(20) + (Cylinder(30, 15) - Block(40, 20, 15).At(0, -10, 0)).At(0, 0, 15);
  const struct {
    const char* what;
    Part part;
    FRPosition picked;
    TXPRevolveType type;
    double angle, volume;
  } cases[] = {
      {"a counterbored hole", hole, {5, 0, -15}, TXP_REVOLVE_CUT, 2 * FR_PI, FR_PI * (800 + 300)},
      {"the same with a chamfered mouth",
       Chamfer(hole, 1, {{10, 0, 0}}),
       {5, 0, -15},
       TXP_REVOLVE_CUT,
       2 * FR_PI,
       FR_PI * (800 + 300)},
      {"a groove", groove, {15, 0, -18}, TXP_REVOLVE_CUT, 2 * FR_PI, 6 * FR_PI * (400 - 225)},
      {"half a turn", half, {0, 15, 7}, TXP_REVOLVE_BOSS, FR_PI, FR_PI * 225 * 15 / 2},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const MOD_BODY body = c.part;
    TXPRevolveParameterizer parameterizer;
    parameterizer.SetCFLRecognitionFlag(1);
    MODENT_LIST chain, others;
    // An assertion, because the feature below is filled from the chain.
    ASSERT_TRUE(parameterizer.BuildChain(FaceAt(body, c.picked), c.type, chain, others));
    EXPECT_GT(others.num_ents(), 0);
    TXPRevolveFeature feature;
    feature.m_FeatureFaces = Faces(chain);
    feature.m_RevolveType = c.type;
    ASSERT_TRUE(parameterizer.ParameterizeFeature(&feature));
    EXPECT_NEAR(feature.m_RevolveAngle, c.angle, 1e-9);
    EXPECT_NEAR(VolumeOf(feature.m_FeatureSolid), c.volume, 1e-6 * c.volume);
    EXPECT_EQ(std::abs(parallel(feature.m_RevolveAxis, FRZAxis)), 1);
  }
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
  EXPECT_EQ(QueryCflFeatureFaceAttrib(FRFACE(FaceAt(body, {10.5, 0, -0.5}))), blends[0]);
  // Marks first, then the features they refer to.
  CflRemoveFeatureFaceAttribs(blends);
  CflDeleteFeatures(blends);
}

TEST(RibParameterizer, TellsThicknessAndOutline) {
  // The trough is 80 long between its end walls and has its floor at z = -6. The rib spans that
  // length, is 3 thick about y = 0 and has its top at z = -2, which gives the thickness and the
  // edge length expected below.
  const Part trough = Plate(10) - Block(80, 60, 6), rib = trough + Block(80, 3, 4).At(0, 0, -2);
  const struct {
    const char* what;
    Part part;
  } cases[] = {
      {"a plain rib", rib},
      {"fillets at its foot", Fillet(rib, 1, {{0, 1.5, -6}, {0, -1.5, -6}})},
      {"a rounded top", Fillet(rib, 0.5, {{0, 1.5, -2}, {0, -1.5, -2}})},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    const MOD_BODY body = c.part;
    const TXPRibParameterizer parameterizer;
    MODENT_LIST faces, others;
    ASSERT_TRUE(parameterizer.BuildChain(FaceAt(body, {0, 1.5, -4}), faces, others));
    // Two sides and the top; fillets at the foot or along the top do not add to the count.
    EXPECT_EQ(faces.num_ents(), 3);
    TXPRibFeature feature;
    feature.m_FeatureFaces = Faces(faces);
    ASSERT_TRUE(parameterizer.ParameterizeFeature(&feature));
    EXPECT_NEAR(feature.m_Thickness, 3, 1e-9);
    EXPECT_NEAR(feature.m_DraftAngle, 0, 1e-9);
    EXPECT_NEAR(feature.m_MidPlanePoint.y(), 0, 1e-9);
    // Read from a copy, so that copying a feature has to carry its outline along.
    const TXPRibFeature copy = feature;
    ASSERT_EQ(copy.m_ProfileEdges.Count(), 1);
    EXPECT_NEAR(MOD_EDGE(copy.m_ProfileEdges[0]).length(), 80, 1e-9);
  }
  TXPRibFeature none;
  const MOD_BODY plate = Plate(10);
  // The top of a plate has no second side to measure a thickness to.
  none.m_FeatureFaces.Append(FaceAt(plate, {0, 0, 0}));
  EXPECT_FALSE(TXPRibParameterizer().ParameterizeFeature(&none));
}

#include <gtest/gtest.h>

#include "fr/udf.h"
#include "tests/solids.h"

TEST(Templates, FindCopiesOnAnotherPart) {
  ASSERT_TRUE(UdfInitializeSession().ok());
  const MOD_BODY shown = Plate(10) - Drill(6, 5);
  AFREntList<FRFACE> faces;
  faces.Append(FaceAt(shown, {3, 0, -2})).Append(FaceAt(shown, {0, 0, -5}));
  UdfFacesetTemplate* blind_hole = nullptr;
  ASSERT_TRUE(UdfDefineFacesetTemplate({shown, faces, "blind hole", {}, {}}, blind_hole).ok());
  AFRList<UdfFacesetTemplate*> templates;
  templates.Append(blind_hole);
  AFRList<UdfFacesetFeature*> features;
  const MOD_BODY part = Plate(20) - Drill(4, 5).At(20, 0) - Drill(8, 30).At(-20, 0) - Drill(5, 10).At(0, 20) -
                        Drill(5, 10).At(0, -20).Pointed(118);
  UdfRecognizeFacesetFeatures(part, templates, features);
  EXPECT_EQ(features.Count(), 2);
  UdfDeleteFeatures(features);
  UdfDeleteTemplates(templates);
  UdfTerminateSession();
}

/*
 * Passes null pointers where vectors, points and arrays are expected. Setters and constructors
 * must take them as zero or empty, and getters must leave them alone and still return their usual
 * result. Several calls have no check of their own and only have to come through without a crash.
 */
#include <gtest/gtest.h>

#include "fr/afr.h"
#include "fr/cfl.h"
#include "fr/holes.h"
#include "fr/pockets.h"
#include "fr/profiles.h"
#include "fr/ribs.h"
#include "tests/solids.h"

// Directions and points that a host doesn't have are null pointers.

TEST(MissingNumbers, StandForNull) {
  const double* const none = nullptr;
  FRMcPocketRecognitionOptions options;
  options.SetSetup(none);
  options.SetTurnAxisInfo(none, none);
  FRHoleRecognizerControls controls;
  controls.SetSetup(none, 1);
  FRRibParam rib;
  rib.SetRibMidPlane(none, none);
  FRMcPocketCluster cluster(none);
  CflVariableEdgeFillet fillet(none, nullptr, 2, none);
  fillet.SetStartEndRadiusSamples(none);
  EXPECT_EQ(fillet.GetNumSamples(), 2);
  // Two samples without values: the count stays and the last radius reads 0.
  EXPECT_EQ(fillet.GetRadiusSamples()[1], 0);

  // Filled with ones first, so the check shows that zeros were written.
  double setup[3] = {1, 1, 1};
  controls.GetSetup(setup);
  EXPECT_EQ(FRVector(setup), FRNullVector);
}

TEST(MissingNumbers, AreNotWritten) {
  FRHoleParam hole;
  FRRibParam().GetRibMidPlane(nullptr, nullptr);
  FRMcPocketFeature().GetAxis(nullptr);
  FRTransf().get(nullptr, nullptr);
  hole.GetAxis(nullptr);
  hole.SetAxis(FRZAxis);
  EXPECT_EQ(hole.Axis(), FRZAxis);
  const MOD_BODY plate = Plate(5);
  EXPECT_EQ(FaceAt(plate, {0, 0, 0}).GetUVBounds(nullptr), 0);
  EXPECT_EQ(afr_get_lpface_inf(FaceAt(plate, {0, 0, 0}), nullptr), SHAPE_RECTANGLE);
}

TEST(MissingNumbers, LeaveSketchesEmpty) {
  const FRSketchSpline spline(nullptr, nullptr, nullptr);
  EXPECT_EQ(spline.GetKnotValueArraySize() + spline.GetControlPointArraySize(), 0);
  EXPECT_EQ(FRSketchUnknown(3, static_cast<const double*>(nullptr)).GetPointCount(), 0);
  EXPECT_EQ(FRRibFeature(nullptr).GetRibEndFaces().Count(), 0);
}

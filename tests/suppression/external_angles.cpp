#include "suppression/smart/external_angles.h"

#include <gtest/gtest.h>

#include "suppression/smart/steps.h"
#include "tests/solids.h"

/// The new face in a hole has no surface yet, so turns are measured on the face that runs on there.
TEST(ExternalAngles, AreMeasuredOnTheFaceThatRunsOn) {
  const MOD_BODY block = Block(20, 20, 5), plate = Plate(10);
  AFREntList<FRFACE> removed, covers;
  removed.Append(FaceAt(block, {0, 0, 0}));
  ASSERT_TRUE(MergeInnerFaces(removed, covers, 1));
  MODENT_LIST rim;
  MOD_FACE(covers[0]).all_coedges(&rim, nullptr);
  const MOD_COEDGE drawn(rim[0]);

  FRLoopHole hole;
  hole.Add(FRExternalFace(drawn.partner().owner_face(), {}, drawn.partner()));
  const FRExternalFace* const last = hole.Add(FRExternalFace(FaceAt(plate, {0, 0, 0}), {}, drawn.next()));
  ASSERT_TRUE(CloseExternalAngles(hole));
  EXPECT_TRUE(last->start == drawn);
  EXPECT_NEAR(last->totalAngle, FR_PI / 2, 1e-9);
}

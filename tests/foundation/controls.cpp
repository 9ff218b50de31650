#include <gtest/gtest.h>

#include "fr/foundation.h"
#include "fr/values.h"

namespace {

AFR_CONTROL_TYPE Code(int code) {
  return static_cast<AFR_CONTROL_TYPE>(code);
}

TEST(Controls, AreSetAndReadByCode) {
  int value = -1;
  EXPECT_EQ(afr_get_control_state(AFR_CONTROL_FTREE_CREATION, value), 1);
  EXPECT_EQ(value, 1);

  EXPECT_EQ(afr_set_control_state(AFR_CONTROL_FILLETED_FEATURE, 1), 1);
  EXPECT_EQ(afr_controls::getFilletedFeature(), 1);
  EXPECT_EQ(afr_controls::afr_ctrl_get_set_state(AFR_CONTROL_FILLETED_FEATURE, value, 2, 5), 1);
  EXPECT_EQ(value, 1);
  EXPECT_EQ(afr_set_control_state(AFR_CONTROL_FILLETED_FEATURE, 0), 1);
  EXPECT_EQ(afr_controls::getFilletedFeature(), 0);
}

TEST(Controls, RefuseUnknownCodes) {
  for (const int code : {-1, 5, 99, 107, 154, 203, 307, 410, 414}) {
    int value = -1;
    EXPECT_EQ(afr_get_control_state(Code(code), value), 0) << code;
    EXPECT_EQ(afr_set_control_state(Code(code), 1), 0) << code;
    EXPECT_EQ(value, -1) << code;
  }
}

TEST(Controls, HoldOneRealNumber) {
  double value = -1;
  EXPECT_EQ(afr_set_control_value(AFR_CONTROL_VOL_TOLERANCE_FACTOR, 0.05), 1);
  EXPECT_EQ(afr_get_control_value(AFR_CONTROL_VOL_TOLERANCE_FACTOR, value), 1);
  EXPECT_EQ(value, 0.05);
  EXPECT_EQ(afr_set_control_value(Code(7), 3.0), 1);
  EXPECT_EQ(afr_controls::getVolToleranceFactor(), 0.01);
  EXPECT_EQ(afr_get_control_value(AFR_CONTROL_RECOGNISE_BASE_FEATURE, value), 1);
  EXPECT_EQ(value, 0.0);
}

TEST(RunGlobals, LiveAsLongAsTheRun) {
  EXPECT_EQ(afr_glob_ptr, nullptr);
  {
    afr_globals run;
    ASSERT_EQ(afr_glob_ptr, &run);
    EXPECT_EQ(run.afr_get_fea_id(), 1);
    EXPECT_EQ(run.afr_get_fea_id(), 2);
    EXPECT_EQ(run.pass, 0);
    EXPECT_EQ(run.queue->num_entry() + run.stack->num_entry(), 0);
  }
  EXPECT_EQ(afr_glob_ptr, nullptr);
}

}  // namespace

#include <gtest/gtest.h>

#include "fr/foundation.h"
#include "tests/scratch_file.h"

namespace {

TEST(OutputLog, WritesTextsAsTheyAre) {
  const ScratchFile file("fr_callbacks.log");
  const std::string directory = testing::TempDir(), name = file.path.substr(directory.size());
  FRCallbackOutput log;
  EXPECT_EQ(log.FRCallbackLog("too early"), 0);
  ASSERT_EQ(log.FRCallbackStart(directory.c_str(), name.c_str()), 0);
  FRCallbackOutput copy = log;
  EXPECT_EQ(log.FRCallbackLog("100%d\n"), 1);
  EXPECT_EQ(copy.FRCallbackLog("and on"), 1);
  EXPECT_EQ(copy.FRCallbackEnd(), 1);
  EXPECT_EQ(file.Text(), "100%d\nand on");
  EXPECT_EQ(log.FRCallbackLog("too late"), 0);
  EXPECT_EQ(log.FRCallbackEnd(), 0);

  FROutputLogManager manager;
  EXPECT_EQ(manager.FRLogOutputStart(directory.c_str(), name.c_str()), 1);
  EXPECT_EQ(manager.FRLogOutput(FROutputType(), FRMessageType(), "%s", "ignored"), 1);
  EXPECT_EQ(manager.FRLogOutputEnd(), 1);
  EXPECT_EQ(file.Text(), "%s");
  manager.NameOfFile("first run");
  EXPECT_STREQ(manager.GetNameOfFile(), "first run");
}

TEST(OutputLog, TellsOfAFileThatDoesNotOpen) {
  EXPECT_EQ(FRCallbackOutput().FRCallbackStart("/no/such/directory/", "log"), 1);
  EXPECT_EQ(FROutputLogManager().FRLogOutputStart("/no/such/directory/", "log"), 1);
}

}  // namespace

#include <gtest/gtest.h>

#include <cstdio>
#include <fstream>
#include <iterator>

#include "fr/foundation.h"

namespace {

std::string Content(const std::string& path) {
  std::ifstream file(path);
  return {std::istreambuf_iterator<char>(file), {}};
}

TEST(OutputLog, WritesTextsAsTheyAre) {
  const std::string directory = testing::TempDir();
  const std::string path = directory + "fr_callbacks.log";
  FRCallbackOutput log;
  EXPECT_EQ(log.FRCallbackLog("too early"), 0);
  ASSERT_EQ(log.FRCallbackStart(directory.c_str(), "fr_callbacks.log"), 0);
  FRCallbackOutput copy = log;
  EXPECT_EQ(log.FRCallbackLog("100%d\n"), 1);
  EXPECT_EQ(copy.FRCallbackLog("and on"), 1);
  EXPECT_EQ(copy.FRCallbackEnd(), 1);
  EXPECT_EQ(Content(path), "100%d\nand on");
  EXPECT_EQ(log.FRCallbackLog("too late"), 0);
  EXPECT_EQ(log.FRCallbackEnd(), 0);

  FROutputLogManager manager;
  EXPECT_EQ(manager.FRLogOutputStart(directory.c_str(), "fr_callbacks.log"), 1);
  EXPECT_EQ(manager.FRLogOutput(FROutputType(), FRMessageType(), "%s", "ignored"), 1);
  EXPECT_EQ(manager.FRLogOutputEnd(), 1);
  EXPECT_EQ(Content(path), "%s");
  manager.NameOfFile("first run");
  EXPECT_STREQ(manager.GetNameOfFile(), "first run");
  std::remove(path.c_str());
}

TEST(OutputLog, TellsOfAFileThatDoesNotOpen) {
  EXPECT_EQ(FRCallbackOutput().FRCallbackStart("/no/such/directory/", "log"), 1);
  EXPECT_EQ(FROutputLogManager().FRLogOutputStart("/no/such/directory/", "log"), 1);
}

}  // namespace

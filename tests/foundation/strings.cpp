#include <gtest/gtest.h>

#include <climits>
#include <sstream>

#include "fr/foundation.h"

namespace {

TEST(Strings, AreSearchedCutAndReplaced) {
  const FRString text = "abcdef";
  EXPECT_EQ(text.find("cd"), 2);
  EXPECT_EQ(text.find("abcdefg"), -1);
  EXPECT_EQ(text.find('f'), 5);

  const struct {
    int pos, count;
    const char *part, *replaced;
  } cases[] = {
      {2, 3, "cde", "abZf"}, {0, 0, "", "Zabcdef"}, {4, 10, "ef", "abcdZ"},  {6, 1, "", "abcdefZ"},
      {7, 0, "", "abcdef"},  {2, -1, "", "abZ"},    {-1, 2, "ab", "abcdef"},
  };
  for (const auto& c : cases) {
    EXPECT_STREQ(text.substr(c.pos, c.count).c_str(), c.part) << c.pos << ", " << c.count;
    EXPECT_STREQ(FRString(text).replace(c.pos, c.count, "Z").c_str(), c.replaced) << c.pos << ", " << c.count;
  }
}

TEST(Strings, GrowAndCompare) {
  FRString text = "ab";
  text += text;
  EXPECT_STREQ(('<' + text + '>').c_str(), "<abab>");
  EXPECT_TRUE(FRString("ab") < FRString("abc") && FRString("b") > FRString("abc"));
  EXPECT_TRUE(FRString("\xe9") > FRString("z"));  // bytes are unsigned
  EXPECT_STREQ(FRLogUtil::Itoa(INT_MAX).c_str(), "2147483647");
}

TEST(Time, RunsFromItsStamp) {
  FRTime time;
  const long long now = time.SetTimeStamp(0);
  EXPECT_EQ(time.SetTimeStamp(now - 3725), 0);
  std::ostringstream out;
  FRTime::PrintTimeElapsed(time, out);
  EXPECT_TRUE(out.str() == "1 : 2 : 5" || out.str() == "1 : 2 : 6") << out.str();
}

}  // namespace

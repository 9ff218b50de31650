#include <gtest/gtest.h>

#include <string>

#include "fr/foundation.h"

namespace {

TEST(Attributes, KeepTheKindOfAName) {
  FRFeature feature;
  FRAttribSet* const values = feature.GetAttrib();
  ASSERT_EQ(feature.GetAttrib(), values);

  EXPECT_EQ(values->AddValue("ChainDegree", 3LL), 1);
  EXPECT_EQ(values->AddValue("ChainDegree", 4LL), 1);
  EXPECT_EQ(values->AddValue("ChainDegree", 5), 0);
  EXPECT_EQ(values->AddValue("chaindegree", 0.5), 1);
  EXPECT_EQ(values->AddValue("Name", std::string("a passing text").c_str()), 1);
  EXPECT_EQ(values->Count(), 3);

  int number = -1;
  long long degree = -1;
  double half = -1;
  const char* text = nullptr;
  EXPECT_EQ(values->GetValue("ChainDegree", number), 0);
  EXPECT_EQ(number, -1);
  EXPECT_EQ(values->GetValue("ChainDegree", degree), 1);
  EXPECT_EQ(degree, 4);
  EXPECT_EQ(values->GetValue("chaindegree", half), 1);
  EXPECT_EQ(half, 0.5);
  EXPECT_EQ(values->GetValue("Name", text), 1);
  EXPECT_STREQ(text, "a passing text");

  EXPECT_EQ(values->RemoveValue("Name"), 1);
  EXPECT_EQ(values->RemoveValue("Name"), 0);
  EXPECT_EQ(values->GetValue("Name", text), 0);
  EXPECT_EQ(values->AddValue(nullptr, 1), 0);
  EXPECT_EQ(values->AddValue("Name", static_cast<const char*>(nullptr)), 0);
}

TEST(Attributes, AreCopiedAsASet) {
  FRAttribSet copy;
  const char* text = nullptr;
  {
    FRAttribSet values;
    values.AddValue("Name", "a text of the set's own");
    values.AddValue("Degree", 3LL);
    copy.AddValue("Degree", 1);
    copy = values;
    EXPECT_EQ(FRAttribSet(values).Count(), 2);
  }
  long long degree = 0;
  EXPECT_EQ(copy.Count(), 2);
  EXPECT_EQ(copy.GetValue("Degree", degree), 1);
  EXPECT_EQ(degree, 3);
  EXPECT_EQ(copy.GetValue("Name", text), 1);
  EXPECT_STREQ(text, "a text of the set's own");
}

TEST(Attributes, BelongToOneObject) {
  FRFeature marked;
  marked.GetAttrib()->AddValue("MergeChain", 1);
  FRFeature copy = marked;
  EXPECT_EQ(copy.GetAttrib()->Count(), 0);
  copy.GetAttrib()->AddValue("MergeChain", 2);
  copy = marked;
  EXPECT_EQ(copy.GetAttrib()->Count(), 0);
  EXPECT_EQ(marked.GetAttrib()->Count(), 1);
}

}  // namespace

#include "fr/foundation/hash_table.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

namespace {

void* P(std::size_t number) {
  return reinterpret_cast<void*>(number);
}

/// The live values in the order of the slots.
std::vector<void*> Walk(const hash_table& table, std::size_t& end) {
  std::vector<void*> values;
  std::size_t before = 0;
  for (std::size_t i = 0;; before = i) {
    if (void* value = table.getnext(i)) {
      values.push_back(value);
    } else if (i == before) {
      end = i;
      return values;
    }
  }
}

TEST(HashTable, AnswersNothingWhenEmpty) {
  hash_table table;
  std::size_t end = 1;
  EXPECT_EQ(table.get(P(10)), nullptr);
  EXPECT_EQ(table.remove(P(10)), 0);
  EXPECT_TRUE(Walk(table, end).empty());
  EXPECT_EQ(end, 0u);
}

TEST(HashTable, ReplacesRemovesAndForgets) {
  hash_table table;
  table.add(P(1), P(10));
  table.add(P(2), P(15));  // starts at the same slot
  table.add(P(3), nullptr);
  table.add(P(4), P(10));
  EXPECT_EQ(table.get(P(10)), P(4));
  EXPECT_EQ(table.get(P(15)), P(2));
  EXPECT_EQ(table.get(nullptr), P(3));

  EXPECT_EQ(table.remove(P(10)), 1);
  EXPECT_EQ(table.remove(P(10)), 0);
  EXPECT_EQ(table.get(P(10)), nullptr);
  EXPECT_EQ(table.get(P(15)), P(2)) << "behind the removed one";

  table.add(nullptr, P(77));
  EXPECT_EQ(table.get(P(77)), nullptr);

  const hash_table copy(table);
  EXPECT_EQ(copy.get(P(15)), nullptr);
  table.clear();
  EXPECT_EQ(table.get(P(15)), nullptr);
}

TEST(HashTable, GrowsEightfoldWithItsLiveValues) {
  hash_table table;
  std::size_t end = 0;
  for (std::size_t i = 1; i <= 4; ++i) table.add(P(i), P(16 * i));
  EXPECT_EQ(Walk(table, end).size(), 4u);
  EXPECT_EQ(end, 8u);

  table.remove(P(16));
  table.add(P(5), P(80));
  std::vector<void*> values = Walk(table, end);
  std::sort(values.begin(), values.end());
  EXPECT_EQ(values, (std::vector<void*>{P(2), P(3), P(4), P(5)}));
  EXPECT_EQ(end, 64u);
}

TEST(HashTable, StaysSmallWhenEntriesOnlyPassThrough) {
  hash_table table;
  table.add(P(1), P(1));
  for (std::size_t i = 1; i <= 100000; ++i) {
    table.add(P(i), P(16 * i));
    EXPECT_EQ(table.remove(P(16 * i)), 1);
  }
  std::size_t end = 0;
  EXPECT_EQ(Walk(table, end).size(), 1u);
  EXPECT_LE(end, 512u);
  EXPECT_EQ(table.get(P(1)), P(1));
}

}  // namespace

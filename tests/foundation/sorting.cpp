#include <gtest/gtest.h>

#include "fr/foundation.h"

namespace {

TEST(Sorting, PutsTheLargestKeyFirst) {
  TXContainer one, two, three;
  EXPECT_EQ(one.key, 0.0);
  one.key = 1.0;
  two.key = 2.0;
  three.key = 3.0;
  AFRList<TXContainer*> list;
  SortContainerList(list);
  list.Append(&one).Append(&three).Append(&two);
  SortContainerList(list);
  EXPECT_EQ(list[0], &three);
  EXPECT_EQ(list[1], &two);
  EXPECT_EQ(list[2], &one);
}

TEST(Sorting, WeighsLaterNumbersMore) {
  const double values[] = {2.0, 1.0, 4.0};
  EXPECT_EQ(CreatureFeatureSortingKey(values, 3), 16.0);
  EXPECT_EQ(CreatureFeatureSortingKey(values, 0), 0.0);
}

}  // namespace

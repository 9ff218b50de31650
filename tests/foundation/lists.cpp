#include <gtest/gtest.h>

#include <algorithm>
#include <new>
#include <random>
#include <vector>

#include "fr/foundation.h"
#include "modeler/records/records.h"

namespace {

using Numbers = AFRList<int>;

Numbers List(std::initializer_list<int> numbers) {
  Numbers list;
  for (const int number : numbers) list.Append(number);
  return list;
}

std::vector<int> Elements(const Numbers& list) {
  return {list.begin(), list.end()};
}

/// Takes memory away from all lists and maps while it lives.
class NoMemory {
 public:
  NoMemory() {
    afrAlloc = [](std::size_t) -> void* { return nullptr; };
  }
  ~NoMemory() { afrAlloc = afrAllocMem; }
};

// Whatever is done to a list, it keeps the order that an array would have, from both ends.
TEST(Lists, BehaveLikeAnArray) {
  std::mt19937 random(1);
  const auto below = [&](int end) { return static_cast<int>(random() % static_cast<unsigned>(end)); };
  for (const bool repeats : {false, true}) {
    Numbers list;
    std::vector<int> array;
    for (int step = 0; step < 20000; ++step) {
      const int number = repeats ? below(20) : step;
      const int size = static_cast<int>(array.size());
      const int place = below(size + 1);
      const int known = size ? array[below(size)] : -1;
      switch (below(size > 50 ? 12 : 9)) {
        case 0:
        case 1:
        case 2:
          list.Append(number);
          array.push_back(number);
          break;
        case 3:
        case 4:
          list.Insert(number, place);
          array.insert(array.begin() + place, number);
          break;
        case 5:
          list.Reverse();
          std::reverse(array.begin(), array.end());
          break;
        case 6: {
          Numbers copy = list;
          list = Numbers();
          list = copy;
          break;
        }
        case 7:
          EXPECT_EQ(list.RemoveAt(place), place < size);
          if (place < size) array.erase(array.begin() + place);
          break;
        case 8:
          EXPECT_EQ(list.Remove(known), size != 0);
          if (size) array.erase(std::find(array.begin(), array.end(), known));
          break;
        case 9:
          EXPECT_EQ(list.Pop(), array.back());
          array.pop_back();
          break;
        case 10: {
          const Numbers some = List({known, array.front(), -5});
          list.RemoveList(some);
          for (const int gone : some) {
            const auto found = std::find(array.begin(), array.end(), gone);
            if (found != array.end()) array.erase(found);
          }
          break;
        }
        case 11:
          list.Sort([](int a, int b) { return b - a; });
          std::sort(array.begin(), array.end());
          break;
      }
      ASSERT_EQ(list.Count(), static_cast<int>(array.size()));
      const int i = below(list.Count() + 1);
      ASSERT_EQ(list[i], i < list.Count() ? array[i] : 0);
      if (step % 16 == 0) {
        ASSERT_EQ(Elements(list), array) << step;
      }
      if (!repeats) {
        ASSERT_EQ(list.Contains(known), std::count(array.begin(), array.end(), known) == 1);
      }
    }
  }
}

TEST(Lists, AnswerNullOutsideTheirElements) {
  AFRList<int*> list;
  EXPECT_EQ(list.Pop(), nullptr);
  EXPECT_EQ(list.RemoveAt(0), 0);
  EXPECT_EQ(list[0], nullptr);
  int number = 0;
  list.Append(&number).Insert(&number, 3).Insert(&number, -1);
  EXPECT_EQ(list.Count(), 1);
  EXPECT_EQ(list[-1], nullptr);
  EXPECT_EQ(list[1], nullptr);
}

TEST(Lists, HoldNullLikeAnyElement) {
  int number = 0;
  AFRList<int*> list;
  list.Append(nullptr).Append(&number);
  EXPECT_TRUE(list.Contains(nullptr));
  EXPECT_EQ(list.AddUnique(nullptr), 0);
  list.Sort([](int* a, int* b) { return a == b ? 0 : a ? 1 : -1; });
  EXPECT_EQ(list[0], &number);
  EXPECT_EQ(list.Remove(nullptr), 1);
  EXPECT_EQ(list.Count(), 1);
}

TEST(Lists, ForgetARepeatedElementOnceACopyIsRemoved) {
  Numbers list = List({7, 8, 7});
  list.RemoveAt(0);
  EXPECT_FALSE(list.Contains(7));
  EXPECT_EQ(Elements(list), (std::vector<int>{8, 7}));
  EXPECT_EQ(list.Remove(7), 1);
  EXPECT_EQ(Elements(list), (std::vector<int>{8}));
}

TEST(Lists, WorkAsSets) {
  Numbers list = List({1, 2});
  EXPECT_EQ(list.AddUnique(2), 0);
  EXPECT_EQ(list.AddUnique(3), 1);
  list.AddUniqueList(List({9, 1, 9}));
  EXPECT_EQ(Elements(list), (std::vector<int>{1, 2, 3, 9}));

  EXPECT_EQ(list.ContainsAll(List({})), 1);
  EXPECT_EQ(list.ContainsAll(List({9, 1})), 1);
  EXPECT_EQ(list.ContainsAll(List({9, 4})), 0);
  EXPECT_EQ(List({1}).ContainsAll(List({1, 1})), 0);

  list.AddList(list);
  EXPECT_EQ(Elements(list), (std::vector<int>{1, 2, 3, 9, 1, 2, 3, 9}));
  list.RemoveList(list);
  EXPECT_EQ(list.Count(), 0);
}

TEST(Lists, FindElementsFromAPlaceOn) {
  Numbers list = List({5, 6, 5, 7});
  int place = 1;
  EXPECT_EQ(list.Find(5, &place), 1);
  EXPECT_EQ(place, 2);
  EXPECT_EQ(list.Find(6, &place), 0);
  EXPECT_EQ(place, 2);
  EXPECT_EQ(list.Find(6), 1);

  EXPECT_EQ(list.Remove(5, &place), 1);
  EXPECT_EQ(Elements(list), (std::vector<int>{5, 6, 7}));
  place = list.Count();
  EXPECT_EQ(list.Remove(7, &place), 0);
}

TEST(Lists, SortARangeWithAnyComparator) {
  const auto ascending = [](int a, int b) { return b - a; };
  Numbers list = List({9, 5, 3, 4, 1});
  EXPECT_EQ(Elements(list.Sort(ascending, 1, 3)), (std::vector<int>{9, 3, 4, 5, 1}));
  EXPECT_EQ(Elements(list.Sort([](int a, int b) { return a - b; })), (std::vector<int>{9, 5, 4, 3, 1}));

  // A comparator without an answer for equal elements, and far too many of these for a
  // sort that degenerates on them.
  Numbers many;
  for (int i = 0; i < 200000; ++i) many.Append(i % 2);
  for (const int tie : {-1, 0, 1}) {
    many.Sort([&](int a, int b) { return a == b ? tie : b - a; });
    EXPECT_EQ(many.Count(), 200000);
    EXPECT_EQ(many[99999], 0);
    EXPECT_EQ(many[100000], 1);
  }
}

TEST(EntityLists, KnowAnEntityByAnyOfItsHandles) {
  const FRFACE wall(new MDLFace(nullptr));
  const FRFACE floor(new MDLFace(nullptr));
  AFREntList<FRFACE> faces;
  faces.Append(wall);
  EXPECT_EQ(faces.AddUnique(MOD_FACE(wall)), 0);
  EXPECT_EQ(faces.AddUnique(floor), 1);
  faces.Append(FRFACE());
  EXPECT_TRUE(faces.Contains(MOD_FACE()));

  MODENT_LIST entities;
  FaceListToModentList(faces, entities);
  ASSERT_EQ(entities.num_ents(), 3);
  EXPECT_EQ(entities[1], floor);

  EXPECT_EQ(faces.Remove(wall), 1);
  EXPECT_EQ(faces.Pop().data(), nullptr);
  EXPECT_EQ(faces.Pop(), floor);
  EXPECT_EQ(faces.Pop(), FRFACE());
}

TEST(Maps, KeepTheOrderOfTheirKeys) {
  int keys[4] = {};
  FRMap<int*, double> map;
  EXPECT_EQ(map.Find(&keys[0]), nullptr);
  EXPECT_EQ(map[&keys[2]], 0.0);
  map[&keys[0]] = 10;
  map[nullptr] = 30;
  map[&keys[2]] = 12;
  EXPECT_EQ(map.Count(), 3);

  FRMap<int*, double> copy = map;
  EXPECT_EQ(copy.Remove(&keys[2]), 1);
  EXPECT_EQ(copy.Remove(&keys[2]), 0);
  copy[&keys[2]] = 99;

  const auto walk = [](const FRMap<int*, double>& walked) {
    std::vector<double> values;
    for (const auto& [key, value] : walked) {
      EXPECT_EQ(*walked.Find(key), value);
      values.push_back(value);
    }
    return values;
  };
  EXPECT_EQ(walk(map), (std::vector<double>{12, 10, 30}));
  EXPECT_EQ(walk(copy), (std::vector<double>{10, 30, 99}));
  map = copy;
  EXPECT_EQ(walk(map), walk(copy));
  map.Clear();
  EXPECT_EQ(map.Count(), 0);
  map[&keys[1]] = 1;
  EXPECT_EQ(walk(map), (std::vector<double>{1}));
}

TEST(Memory, RunsOutWithoutHarm) {
  Numbers list = List({1, 2, 3});
  FRMap<int, int> map;
  map[1] = 10;
  {
    const NoMemory none;
    EXPECT_THROW(list.Append(4), std::bad_alloc);
    EXPECT_THROW(list.Insert(4, 1), std::bad_alloc);
    EXPECT_THROW(list.Sort([](int a, int b) { return a - b; }), std::bad_alloc);
    EXPECT_THROW(Numbers copy(list), std::bad_alloc);
    EXPECT_THROW(map[2], std::bad_alloc);
    EXPECT_THROW(delete new hash_table, std::bad_alloc);
  }
  EXPECT_EQ(Elements(list), (std::vector<int>{1, 2, 3}));
  EXPECT_FALSE(list.Contains(4));
  EXPECT_EQ(map.Count(), 1);
  EXPECT_EQ(map.Find(2), nullptr);
}

TEST(Memory, ComesFromTheHostAndGoesBack) {
  static int held;
  held = 0;
  afrAlloc = [](std::size_t size) { return ++held, afrAllocMem(size); };
  afrFree = [](void* memory) { --held, afrFreeMem(memory); };
  {
    Numbers list = List({1, 2, 3});
    list.Pop();
    list = List({4, 5});
    FRMap<int, int> map;
    map[1] = 2;
    const std::unique_ptr<hash_table> table(new hash_table);
    EXPECT_EQ(held, 4);
  }
  EXPECT_EQ(held, 0);
  afrAlloc = afrAllocMem;
  afrFree = afrFreeMem;
}

}  // namespace

/*
 * Checks the order, the lookup and the sorting of a list of untyped pointers. The short lists
 * point into one array of letters, so their contents can be written and compared as text. The long
 * list holds a thousand distinct addresses, to see that lookups stay right while entries come and
 * go.
 */
#include <gtest/gtest.h>

#include <string>

#include "fr/values.h"

namespace {

char letters[] = "abcdefgh";

// The letter must be from a to h, as the index is not checked.
void* Entry(char letter) {
  return &letters[letter - 'a'];
}
AFR_Lin_List List(const std::string& text) {
  AFR_Lin_List list;
  for (char letter : text) list.push(Entry(letter));
  return list;
}
std::string Text(const AFR_Lin_List& list) {
  std::string text;
  for (int i = 0; i < list.num_entry(); ++i) text += *static_cast<char*>(list[i]);
  return text;
}

}  // namespace

TEST(PointerList, KeepsOrder) {
  AFR_Lin_List list = List("bcb");
  EXPECT_EQ(list.add(Entry('b')), 0);
  EXPECT_EQ(list.add(Entry('d')), 1);
  list.ins(Entry('a'), 0);
  list.ins(Entry('e'), 2);
  EXPECT_EQ(Text(list), "abecbd");
  EXPECT_EQ(list.pop(), Entry('a'));
  EXPECT_EQ(list.remove(Entry('b')), 1);
  EXPECT_EQ(Text(list), "ecbd");
  EXPECT_EQ(list.remove(Entry('a')), 0);
  EXPECT_EQ(list.remove_at(1), Entry('c'));
  EXPECT_EQ(list.remove_at(3), nullptr);
  EXPECT_EQ(list[3], nullptr);
  EXPECT_EQ(list[-1], nullptr);
  // The list is pushed onto itself and must read its old entries just once: ebd becomes ebdebd,
  // and reversed dbedbe.
  list.push(list);
  list.reverse();
  EXPECT_EQ(Text(list), "dbedbe");
  EXPECT_EQ(list.index_of(Entry('b')), 1);
  while (list.pop()) {
  }
  list.push(Entry('h'));
  EXPECT_EQ(Text(list), "h");
}

TEST(PointerList, FindsInLongListsWhileTheyChange) {
  std::vector<char> many(1000);
  AFR_Lin_List list;
  for (char& c : many) list.add(&c);
  for (char& c : many) EXPECT_EQ(list.add(&c), 0);
  // This puts a duplicate at the end, past the check in add. The pop then takes the first one from
  // the front, so the address must still be found.
  list.push(&many[0]);
  EXPECT_EQ(list.pop(), &many[0]);
  EXPECT_TRUE(list.find(&many[0])) << "a second one is left";
  EXPECT_EQ(list.pop(), &many[1]);
  EXPECT_FALSE(list.find(&many[1]));
  list.remove(&many[500]);
  EXPECT_FALSE(list.find(&many[500]));
  list.ins(&many[500], 3);
  EXPECT_TRUE(list.find(&many[500]));
}

TEST(PointerList, SortsWithAComparatorThatContradictsItself) {
  AFR_Lin_List list = List("hbabgcbabdebfa");
  list.pop();
  // Equal letters never compare as 0: for two b's either one is said to come after the other.
  list.qsort([](void* a, void* b) { return *static_cast<char*>(a) < *static_cast<char*>(b) ? -1 : 1; });
  EXPECT_EQ(Text(list), "aaabbbbbcdefg");
  list.qsort([](void*, void*) { return -1; });
  EXPECT_EQ(list.num_entry(), 13);
}

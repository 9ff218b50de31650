/*
 * Checks the compound feature and the templates apart from any part or recognition. A feature
 * keeps its own measures and text through copying and assignment, and can be grouped with others
 * by a callback. Templates are chosen from the default list by number and may be renamed.
 */
#include "fr/compound/feature.h"

#include <gtest/gtest.h>

#include "tests/compound/found_compholes.h"

namespace {

std::string Dump(const COMPOUND_FEATURE& feature) {
  // The dump is a new array that the caller frees; the returned string is copied from it first.
  const std::unique_ptr<char[]> text(feature.dump_param());
  return text.get();
}

int HaveSameName(COMPOUND_FEATURE* a, COMPOUND_FEATURE* b) {
  return std::string(a->get_compfeat_name()) == b->get_compfeat_name();
}

}  // namespace

TEST(CompoundFeature, ListsItsMeasuresNewestFirst) {
  // Only the addresses are used, as two distinct members; the values are never read.
  int holes[2];
  AFR_Lin_List members;
  COMPOUND_FEATURE empty("HOLE", members, FRZAxis);
  EXPECT_EQ(Dump(empty), "2#Name#HOLE#Basic Feature Ids# ");

  for (int& hole : holes) members.push(&hole);
  COMPOUND_FEATURE feature("HOLE", members, FRZAxis);
  feature.setChainID(7);
  FRCompHoleParamValue count, note;
  count.integer = 3;
  std::string longNote(300, 'x');
  note.kind = 3;
  note.text = longNote.data();
  feature.set_param("HD", 2.5);
  // A second HD does not replace the first: both appear in the dump, which starts with 5 for name,
  // ids and three measures.
  feature.set_param("HD", count);
  feature.set_param("NOTE", note);
  // The copy must own its measures, since the source text is changed and the source feature
  // overwritten before the copy is dumped.
  const COMPOUND_FEATURE copy = feature;
  longNote[0] = '?';
  feature = empty;
  EXPECT_EQ(Dump(copy), "5#Name#HOLE#Basic Feature Ids# 7  7  #NOTE#" + std::string(300, 'x') + "#HD#3#HD#2.500000");

  AFR_Lin_List list;
  list.push(const_cast<COMPOUND_FEATURE*>(&copy));
  char name[8] = {};
  FRCompHoleParamValue read;
  ASSERT_EQ(afr_get_comphole_parameter(&list, 0, 1, name, 8, read), 1);
  EXPECT_EQ(read.text, std::string(300, 'x'));
  // The text was allocated for the reader, who has to free it as an array.
  delete[] read.text;
}

TEST(CompoundFeature, GroupsWhatIsAlike) {
  COMPOUND_FEATURE a("A", {}, FRZAxis), b("B", {}, FRZAxis), c("A", {}, FRZAxis);
  AFR_Lin_List features, groups;
  for (COMPOUND_FEATURE* feature : {&a, &b, &c}) features.push(feature);
  ASSERT_EQ(generate_compound_hole_patterns(features, groups, HaveSameName), 2);
  // Each group is a list that passes to the caller, while the features in it stay where they are.
  std::unique_ptr<AFR_Lin_List> first(static_cast<AFR_Lin_List*>(groups[0]));
  std::unique_ptr<AFR_Lin_List> second(static_cast<AFR_Lin_List*>(groups[1]));
  ASSERT_EQ(first->num_entry(), 2);
  EXPECT_EQ((*first)[1], &c);
  EXPECT_EQ((*second)[0], &b);
}

TEST(CompoundTemplates, AreChosenByNumber) {
  const struct {
    int number;
    const char* name;
    std::vector<int> symbols;
  } cases[] = {{12, "HOLE", {2, 6}}, {10, "HOLECTRBORE", {2, 2}}, {1, "HOLE", {4, 2, 4, 2, 6}}};
  Templates all;
  void* found = nullptr;
  const char* name = nullptr;
  for (const auto& c : cases) {
    // Templates are numbered from 1 but fetched from 0, so number 12 is at index 11 and index 12
    // is past the end.
    ASSERT_EQ(afr_get_comphole_template(all, c.number - 1, found, name), 1);
    EXPECT_STREQ(name, c.name);
    const reg_expression& word = static_cast<COMPFEAT_TEMPLATE*>(found)->get_reg_expression();
    std::vector<int> symbols;
    for (int i = 0; i < word.get_num_symbols(); ++i) symbols.push_back(word.get_symbol(i));
    EXPECT_EQ(symbols, c.symbols) << c.number;
  }
  EXPECT_EQ(afr_get_comphole_template(all, 12, found, name), 0);

  // Numbers 0 and 13 are out of range and skipped without failing the call, so two calls leave two
  // templates of the same number.
  const int numbers[] = {12, 0, 13};
  const char* names[] = {"POINTED", "?", "?"};
  void* chosen = nullptr;
  EXPECT_EQ(afr_make_default_comphole_templates2(chosen, 3, numbers, names), 1) << "makes a list";
  EXPECT_EQ(afr_make_default_comphole_templates2(chosen, 3, numbers, names), 1) << "adds to it";
  EXPECT_EQ(static_cast<AFR_Lin_List*>(chosen)->num_entry(), 2);
  EXPECT_EQ(afr_get_comphole_template(chosen, 1, found, name), 1);
  EXPECT_STREQ(name, "POINTED");
  afr_delete_comphole_templates(chosen);

  void* none = nullptr;
  EXPECT_EQ(afr_make_user_comphole_templates(none, "MINE", names, 0, nullptr, nullptr, 0), 0);
  EXPECT_EQ(afr_delete_comphole_templates(none), 0);
}

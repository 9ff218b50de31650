/*
 * Pins the numbers of three symbols, and the 1 that any unknown, empty or differently cased word
 * gets here.
 */
#include "compound/symbol_table.h"

#include <gtest/gtest.h>

namespace {

TEST(SymbolTable, NumbersTheAlphabetOfHoles) {
  EXPECT_EQ(afr_symbols.lookup_sym("EMPTY_STRING"), 0);
  EXPECT_EQ(afr_symbols.lookup_sym("CYL"), 2);
  EXPECT_EQ(afr_symbols.lookup_sym("-"), 8);
  for (const char* unknown : {"cyl", "TOR", ""}) EXPECT_EQ(afr_symbols.lookup_sym(unknown), 1) << unknown;
}

}  // namespace

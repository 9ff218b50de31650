/*
 * Gives each symbol its place in the list as id, so CYL is 2. UNDEFINED_SYMBOL has to stay second,
 * because kUndefined is fixed at 1.
 */
#include "compound/symbol_table.h"

#include <algorithm>

namespace {

constexpr int kUndefined = 1;

}  // namespace

const symbol_table afr_symbols;

symbol_table::symbol_table() {
  for (const char* name : {"EMPTY_STRING", "UNDEFINED_SYMBOL", "CYL", "CONE", "COND", "CONI", "CONAPX", "+", "-"}) {
    m_symbols.push_back({name, static_cast<int>(m_symbols.size())});
  }
}

int symbol_table::lookup_sym(const std::string& name) const {
  const auto found =
      std::find_if(m_symbols.begin(), m_symbols.end(), [&](const symbol& known) { return known.name == name; });
  return found == m_symbols.end() ? kUndefined : found->id;
}

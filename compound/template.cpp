/*
 * Turns symbol names into ids; without names the expression stays empty.
 */
#include "fr/compound/template.h"

#include "compound/symbol_table.h"

reg_expression::reg_expression(const char* const* names, int count) {
  for (int i = 0; names && i < count; ++i) m_ids.push_back(afr_symbols.lookup_sym(names[i] ? names[i] : ""));
}

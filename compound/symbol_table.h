#pragma once

#include <string>
#include <vector>

/// One letter of the alphabet below.
struct symbol {
  std::string name;
  int id;
};

/// The alphabet in which holes and the templates of compound holes are spelled.
class symbol_table {
 public:
  symbol_table();

  /// The id of a symbol; that of "UNDEFINED_SYMBOL" for a name that is not in the table.
  int lookup_sym(const std::string& name) const;

 private:
  std::vector<symbol> m_symbols;
};

/// The one table that all templates use, made when the library is loaded.
extern const symbol_table afr_symbols;

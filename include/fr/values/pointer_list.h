#pragma once

#include <cstddef>
#include <unordered_map>
#include <vector>

#include "fr/export.h"

/// An ordered list of pointers that owns nothing. Duplicates and null entries are allowed.
class FR_API AFR_Lin_List {
 public:
  AFR_Lin_List() = default;
  AFR_Lin_List(const AFR_Lin_List&) = default;
  AFR_Lin_List& operator=(const AFR_Lin_List&) = default;
  virtual ~AFR_Lin_List() = default;

  int num_entry() const { return static_cast<int>(m_entries.size() - m_first); }
  /// Entry i from 0; null when out of range.
  void* operator[](int i) const { return i < 0 || i >= num_entry() ? nullptr : m_entries[m_first + i]; }
  void* mloc(int i) const { return (*this)[i]; }

  /// Append at the end.
  void push(void* entry);
  void push(const AFR_Lin_List& other);
  /// Append what is not there yet; 1 when added.
  int add(void* entry);
  void add(const AFR_Lin_List& other);
  /// Insert so that the entry gets index i.
  void ins(void* entry, int i);

  /// Takes the first entry: candidates are sorted best first and then popped.
  void* pop();
  /// Removes the first occurrence; 1 when found.
  int remove(void* entry);
  int remove(int) = delete;  // an index 0 would pass for a null pointer
  void* remove_at(int i);
  void clear();

  int find(void* entry) const;
  /// -1 when absent.
  int index_of(void* entry) const;

  void reverse();
  /// Ascending and stable; negative puts `a` first. Any comparator is safe, also one that
  /// never answers 0 and contradicts itself on equal entries.
  void qsort(int (*compare)(void* a, void* b));

 private:
  void Forget(void* entry);

  std::vector<void*> m_entries;
  std::size_t m_first = 0;  // entries before this one were popped
  // How often each entry occurs; kept from the first search of a long list on.
  mutable std::unordered_map<void*, int> m_occurrences;
};

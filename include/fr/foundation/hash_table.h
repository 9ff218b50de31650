#pragma once

#include <cstddef>
#include <vector>

#include "fr/export.h"

/// Finds a pointer by a pointer-sized key in constant time. Keys are compared as numbers and
/// never followed. A null value cannot be stored: it marks an empty slot.
class FR_API hash_table {
 public:
  hash_table() = default;
  /// A copy starts empty: its owner fills it with what belongs to the copy.
  hash_table(const hash_table&) {}
  hash_table& operator=(const hash_table&);

  /// Stores the value under the key, in place of an earlier one.
  void add(void* value, void* key);
  /// The value under the key, null when there is none.
  void* get(void* key) const;
  /// 1 when the key was there.
  int remove(void* key);
  void clear();
  void swap(hash_table& other) noexcept;

  /// Steps through the values, from index 0. Null stands for a removed value, or for the end
  /// when a further call leaves the index where it is.
  void* getnext(std::size_t& index) const;

  static void* operator new(std::size_t size);
  static void operator delete(void* table);

 private:
  struct Slot {
    void* value;
    void* key;
    bool removed;
  };
  static constexpr std::size_t kNone = static_cast<std::size_t>(-1);

  static bool IsLive(const Slot& slot) { return slot.value && !slot.removed; }
  std::size_t hash_function(void* key) const;
  std::size_t jump_index(std::size_t i) const;
  std::size_t find_index(void* key) const;
  std::size_t get_free_index(void* key) const;
  void correct_size();

  std::vector<Slot> m_slots;
  std::size_t m_count = 0;  // insertions, never fewer than the slots taken
};

#include "fr/foundation/hash_table.h"

#include <algorithm>
#include <cstdint>
#include <utility>

#include "fr/foundation/allocation.h"

// Open addressing over powers of 8. All keys step by the same odd distance, which visits every
// slot, and at most half of the slots are ever taken, removed ones included, so that paths stay
// short. A removed entry keeps its slot until the table grows: later entries may lie behind it.

hash_table& hash_table::operator=(const hash_table&) {
  clear();
  return *this;
}

void hash_table::add(void* value, void* key) {
  correct_size();
  m_slots[get_free_index(key)] = {value, key, false};
  ++m_count;
}

void* hash_table::get(void* key) const {
  const std::size_t i = find_index(key);
  return i == kNone ? nullptr : m_slots[i].value;
}

int hash_table::remove(void* key) {
  const std::size_t i = find_index(key);
  if (i == kNone) return 0;
  m_slots[i].removed = true;
  return 1;
}

void hash_table::clear() {
  std::vector<Slot>().swap(m_slots);
  m_count = 0;
}

void hash_table::swap(hash_table& other) noexcept {
  m_slots.swap(other.m_slots);
  std::swap(m_count, other.m_count);
}

void* hash_table::getnext(std::size_t& index) const {
  while (index < m_slots.size() && !m_slots[index].value) ++index;
  if (index >= m_slots.size()) return nullptr;
  const Slot& slot = m_slots[index++];
  return IsLive(slot) ? slot.value : nullptr;
}

void* hash_table::operator new(std::size_t size) {
  void* const memory = afrAlloc(size);
  if (!memory) throw std::bad_alloc();
  return memory;
}

void hash_table::operator delete(void* table) {
  afrFree(table);
}

std::size_t hash_table::hash_function(void* key) const {
  return reinterpret_cast<std::uintptr_t>(key) / 10 & (m_slots.size() - 1);
}

std::size_t hash_table::jump_index(std::size_t i) const {
  const std::size_t step = m_slots.size() == 8 ? 7 : m_slots.size() / 8 - 1;
  return (i + step) & (m_slots.size() - 1);
}

std::size_t hash_table::find_index(void* key) const {
  if (m_slots.empty()) return kNone;
  for (std::size_t i = hash_function(key); m_slots[i].value; i = jump_index(i)) {
    if (m_slots[i].key == key && IsLive(m_slots[i])) return i;
  }
  return kNone;
}

/// Where a new entry for the key goes: into the first slot of its path that is empty, removed,
/// or its own.
std::size_t hash_table::get_free_index(void* key) const {
  std::size_t i = hash_function(key);
  while (IsLive(m_slots[i]) && m_slots[i].key != key) i = jump_index(i);
  return i;
}

/// Makes room for one more entry and leaves the removed ones behind. A table that entries only
/// pass through, such as that of a work list, is swept instead of growing for ever.
void hash_table::correct_size() {
  const std::size_t size = m_slots.size();
  if (m_count < size / 2) return;

  const std::size_t live = std::count_if(m_slots.begin(), m_slots.end(), IsLive);
  const bool swept = size >= 512 && live < size / 16;
  std::vector<Slot> old(swept ? size : std::max<std::size_t>(8, size * 8));
  old.swap(m_slots);
  m_count = live;
  for (const Slot& slot : old) {
    if (IsLive(slot)) m_slots[get_free_index(slot.key)] = slot;
  }
}

/*
 * Keeps untyped pointers in order, with a count of occurrences for fast lookup in long lists. The
 * live entries start at m_first; those before it have been popped. The index stays empty until
 * find first needs it, and from then on whatever adds or takes out an entry must update it too.
 */
#include "fr/values/pointer_list.h"

#include <algorithm>

namespace {
// From here on a hash index beats walking the list.
constexpr int kLong = 100;
}  // namespace

void AFR_Lin_List::push(void* entry) {
  m_entries.push_back(entry);
  if (!m_occurrences.empty()) ++m_occurrences[entry];
}

void AFR_Lin_List::push(const AFR_Lin_List& other) {
  for (int i = 0, n = other.num_entry(); i < n; ++i) push(other[i]);
}

int AFR_Lin_List::add(void* entry) {
  if (find(entry)) return 0;
  push(entry);
  return 1;
}

void AFR_Lin_List::add(const AFR_Lin_List& other) {
  for (int i = 0, n = other.num_entry(); i < n; ++i) add(other[i]);
}

void AFR_Lin_List::ins(void* entry, int i) {
  // A place out of range is moved to the nearest end.
  m_entries.insert(m_entries.begin() + m_first + std::clamp(i, 0, num_entry()), entry);
  if (!m_occurrences.empty()) ++m_occurrences[entry];
}

void* AFR_Lin_List::pop() {
  if (num_entry() == 0) return nullptr;
  // Steps over the entry instead of shifting the rest, so popping stays cheap; the slot is freed
  // when the list runs empty.
  void* entry = m_entries[m_first++];
  Forget(entry);
  if (num_entry() == 0) clear();
  return entry;
}

int AFR_Lin_List::remove(void* entry) {
  // Takes out the first occurrence; later ones stay.
  const int i = index_of(entry);
  if (i < 0) return 0;
  remove_at(i);
  return 1;
}

void* AFR_Lin_List::remove_at(int i) {
  if (i < 0 || i >= num_entry()) return nullptr;
  void* entry = (*this)[i];
  m_entries.erase(m_entries.begin() + m_first + i);
  Forget(entry);
  return entry;
}

void AFR_Lin_List::clear() {
  m_entries.clear();
  m_first = 0;
  m_occurrences.clear();
}

int AFR_Lin_List::find(void* entry) const {
  if (num_entry() < kLong) return index_of(entry) >= 0;
  if (m_occurrences.empty()) {
    // Counts from m_first, so popped entries aren't found. The index is filled although the method
    // is const.
    for (std::size_t i = m_first; i < m_entries.size(); ++i) ++m_occurrences[m_entries[i]];
  }
  return m_occurrences.count(entry) != 0;
}

int AFR_Lin_List::index_of(void* entry) const {
  const auto begin = m_entries.begin() + m_first;
  const auto found = std::find(begin, m_entries.end(), entry);
  return found == m_entries.end() ? -1 : static_cast<int>(found - begin);
}

void AFR_Lin_List::reverse() {
  std::reverse(m_entries.begin() + m_first, m_entries.end());
}

/// A merge sort: the library's sorts may run out of bounds with a comparator that
/// contradicts itself.
void AFR_Lin_List::qsort(int (*compare)(void* a, void* b)) {
  std::vector<void*> from(m_entries.begin() + m_first, m_entries.end()), to(from.size());
  const std::size_t n = from.size();
  for (std::size_t width = 1; width < n; width *= 2) {
    for (std::size_t begin = 0; begin < n; begin += 2 * width) {
      // The last runs may be short: with 5 entries and width 2, the run at 4 has middle and end at
      // 5 and is just copied.
      const std::size_t middle = std::min(begin + width, n), end = std::min(begin + 2 * width, n);
      std::size_t left = begin, right = middle;
      for (std::size_t i = begin; i < end; ++i) {
        // Takes the right one only when it is strictly less, so equal entries keep their order.
        // Bounds are tested before comparing.
        const bool takeRight = left == middle || (right < end && compare(from[right], from[left]) < 0);
        to[i] = from[takeRight ? right++ : left++];
      }
    }
    from.swap(to);
  }
  std::copy(from.begin(), from.end(), m_entries.begin() + m_first);
}

void AFR_Lin_List::Forget(void* entry) {
  const auto found = m_occurrences.find(entry);
  // An entry whose count reaches 0 must go, because find asks only whether it is there.
  if (found != m_occurrences.end() && --found->second == 0) m_occurrences.erase(found);
}

#include "fr/values/pointer_list.h"

#include <algorithm>

namespace {
// From here on a hash index beats walking the list.
constexpr int kLong = 100;
}  // namespace

void AFR_Lin_List::push(void* entry) {
  entries_.push_back(entry);
  if (!occurrences_.empty()) ++occurrences_[entry];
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
  entries_.insert(entries_.begin() + first_ + std::clamp(i, 0, num_entry()), entry);
  if (!occurrences_.empty()) ++occurrences_[entry];
}

void* AFR_Lin_List::pop() {
  if (num_entry() == 0) return nullptr;
  void* entry = entries_[first_++];
  Forget(entry);
  if (num_entry() == 0) clear();
  return entry;
}

int AFR_Lin_List::remove(void* entry) {
  const int i = index_of(entry);
  if (i < 0) return 0;
  remove_at(i);
  return 1;
}

void* AFR_Lin_List::remove_at(int i) {
  if (i < 0 || i >= num_entry()) return nullptr;
  void* entry = (*this)[i];
  entries_.erase(entries_.begin() + first_ + i);
  Forget(entry);
  return entry;
}

void AFR_Lin_List::clear() {
  entries_.clear();
  first_ = 0;
  occurrences_.clear();
}

int AFR_Lin_List::find(void* entry) const {
  if (num_entry() < kLong) return index_of(entry) >= 0;
  if (occurrences_.empty()) {
    for (std::size_t i = first_; i < entries_.size(); ++i) ++occurrences_[entries_[i]];
  }
  return occurrences_.count(entry) != 0;
}

int AFR_Lin_List::index_of(void* entry) const {
  const auto begin = entries_.begin() + first_;
  const auto found = std::find(begin, entries_.end(), entry);
  return found == entries_.end() ? -1 : static_cast<int>(found - begin);
}

void AFR_Lin_List::reverse() {
  std::reverse(entries_.begin() + first_, entries_.end());
}

/// A merge sort: the library's sorts may run out of bounds with a comparator that
/// contradicts itself.
void AFR_Lin_List::qsort(int (*compare)(void* a, void* b)) {
  std::vector<void*> from(entries_.begin() + first_, entries_.end()), to(from.size());
  const std::size_t n = from.size();
  for (std::size_t width = 1; width < n; width *= 2) {
    for (std::size_t begin = 0; begin < n; begin += 2 * width) {
      const std::size_t middle = std::min(begin + width, n), end = std::min(begin + 2 * width, n);
      std::size_t left = begin, right = middle;
      for (std::size_t i = begin; i < end; ++i) {
        const bool takeRight = left == middle || (right < end && compare(from[right], from[left]) < 0);
        to[i] = from[takeRight ? right++ : left++];
      }
    }
    from.swap(to);
  }
  std::copy(from.begin(), from.end(), entries_.begin() + first_);
}

void AFR_Lin_List::Forget(void* entry) {
  const auto found = occurrences_.find(entry);
  if (found != occurrences_.end() && --found->second == 0) occurrences_.erase(found);
}

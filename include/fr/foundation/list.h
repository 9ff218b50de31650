#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdlib>
#include <iterator>
#include <list>
#include <vector>

#include "fr/foundation/chain.h"
#include "fr/foundation/hash_table.h"
#include "fr/foundation/keys.h"

/// The list of the whole interface: ordered, of pointers or of handles, and owning neither.
/// It answers in constant time whether it holds an element, turns around in constant time,
/// and remembers where it was last read, so that a walk by index costs one step an element.
/// Elements may be appended during any walk.
///
/// An element may stand in a list several times. Once one of its copies is removed, Contains
/// and AddUnique no longer know of the others.
///
/// Without memory for an element, a list stays as it was and throws std::bad_alloc.
template <class T, int = 0, int = 1, class KeyPolicy = FRKeyOf<T>>
class AFRList {
  using Node = typename FRChain<T>::Node;

 public:
  class const_iterator {
   public:
    using iterator_category = std::forward_iterator_tag;
    using value_type = T;
    using difference_type = std::ptrdiff_t;
    using pointer = const T*;
    using reference = const T&;

    const_iterator() = default;
    const_iterator(const Node* node, bool reversed) : m_node(node), m_reversed(reversed) {}
    reference operator*() const { return m_node->value; }
    pointer operator->() const { return &m_node->value; }
    const_iterator& operator++() {
      m_node = m_reversed ? m_node->previous : m_node->next;
      return *this;
    }
    const_iterator operator++(int) {
      const const_iterator before = *this;
      ++*this;
      return before;
    }
    bool operator==(const const_iterator& other) const { return m_node == other.m_node; }
    bool operator!=(const const_iterator& other) const { return m_node != other.m_node; }

   private:
    const Node* m_node = nullptr;
    bool m_reversed = false;
  };

  AFRList() = default;
  AFRList(const AFRList& other) : AFRList() { AddList(other); }
  AFRList(AFRList&& other) noexcept : AFRList() { Swap(other); }
  AFRList& operator=(AFRList other) noexcept {
    Swap(other);
    return *this;
  }

  int Count() const { return m_nodes.Count(); }
  bool Contains(const T& element) const { return m_index.get(KeyPolicy::Key(element)) != nullptr; }
  const_iterator begin() const { return {m_reversed ? m_nodes.Last() : m_nodes.First(), m_reversed}; }
  const_iterator end() const { return {}; }

  /// Element i; a null element outside the list.
  const T& operator[](int i) const {
    if (SeekCursor(i)) return m_cursor->value;
    static const T none{};
    return none;
  }

  /// Moves to element i from whichever of the two ends and the last place is nearest.
  /// 0 outside the list.
  int SeekCursor(int i) const {
    if (i < 0 || i >= Count()) return 0;
    const int target = m_reversed ? Count() - 1 - i : i;
    const int fromLast = Count() - 1 - target;
    const int fromCursor = std::abs(target - m_position);
    if (target < fromCursor && target <= fromLast) {
      m_cursor = m_nodes.First();
      m_position = 0;
    } else if (fromLast < fromCursor) {
      m_cursor = m_nodes.Last();
      m_position = Count() - 1;
    }
    for (; m_position < target; ++m_position) m_cursor = m_cursor->next;
    for (; m_position > target; --m_position) m_cursor = m_cursor->previous;
    return 1;
  }

  /// Without a place: 1 when the list holds the element. With one: looks for the element from
  /// there on, and puts the place where it stands.
  int Find(const T& element, int* from = nullptr) const {
    if (!from) return Contains(element);
    for (int i = *from; SeekCursor(i); ++i) {
      if (!IsSame(m_cursor->value, element)) continue;
      *from = i;
      return 1;
    }
    return 0;
  }

  int ContainsAll(const AFRList& other) const {
    if (Count() < other.Count()) return 0;
    for (const T& element : other) {
      if (!Contains(element)) return 0;
    }
    return 1;
  }

  AFRList& Append(const T& element) {
    Place(element, m_reversed ? m_nodes.First() : nullptr);
    return *this;
  }

  AFRList& AddList(const AFRList& other) {
    const_iterator next = other.begin();
    for (int left = other.Count(); left > 0; --left) Append(*next++);
    return *this;
  }

  /// Appends the element unless the list holds it already; 1 when it was new.
  int AddUnique(const T& element) {
    if (Contains(element)) return 0;
    Append(element);
    return 1;
  }

  AFRList& AddUniqueList(const AFRList& other) {
    for (const T& element : other) AddUnique(element);
    return *this;
  }

  /// Puts the element where index i then finds it. Does nothing outside 0 to Count().
  AFRList& Insert(const T& element, int i) {
    if (i == Count()) return Append(element);
    if (SeekCursor(i)) Place(element, m_reversed ? m_cursor->next : m_cursor);
    return *this;
  }

  /// 1 when there was an element i.
  int RemoveAt(int i) {
    if (!SeekCursor(i)) return 0;
    Unlink(m_cursor);
    return 1;
  }

  /// Removes the first such element, at or after a place if one is given; 1 when there was one.
  int Remove(const T& element, const int* from = nullptr) {
    if (!from && !m_repeats) {
      Node* const node = static_cast<Node*>(m_index.get(KeyPolicy::Key(element)));
      if (!node) return 0;
      Unlink(node);
      return 1;
    }
    int i = from ? *from : 0;
    return Find(element, &i) && RemoveAt(i);
  }

  /// Removes, for each element of the other list, the first such element of this one.
  AFRList& RemoveList(const AFRList& other) {
    if (this == &other) {
      Clear();
      return *this;
    }
    for (const T& element : other) Remove(element);
    return *this;
  }

  /// Takes the last element away and returns it; a null element when the list is empty.
  T Pop() {
    T last = (*this)[Count() - 1];
    RemoveAt(Count() - 1);
    return last;
  }

  void Clear() {
    m_nodes.Clear();
    m_index.clear();
    m_cursor = nullptr;
    m_position = 0;
    m_repeats = false;
  }

  void Reverse() { m_reversed = !m_reversed; }

  /// Orders the elements from one index to another (-1: the last) so that compare(earlier,
  /// later) is not negative: a comparator that is negative for a smaller first argument sorts
  /// in descending order.
  template <class Compare>
  AFRList& Sort(Compare compare, int from = 0, int to = -1) {
    std::vector<T> elements(begin(), end());
    const int last = Count() - 1;
    QuickSort(elements.data(), compare, std::max(from, 0), to < 0 ? last : std::min(to, last));
    AFRList sorted;
    for (const T& element : elements) sorted.Append(element);
    Swap(sorted);
    return *this;
  }

  /// Sorts array[low] to array[high] in the order of Sort. It merges: lists often hold hundreds
  /// of equal features, on which partitioning takes quadratic time, and comparators with a
  /// tolerance contradict themselves.
  template <class Compare>
  static int QuickSort(T* array, Compare compare, int low, int high) {
    if (low >= high) return 1;
    const int middle = low + (high - low) / 2;
    QuickSort(array, compare, low, middle);
    QuickSort(array, compare, middle + 1, high);

    const std::vector<T> left(array + low, array + middle + 1);
    int right = middle + 1;
    int out = low;
    for (const T& element : left) {
      while (right <= high && compare(element, array[right]) < 0) array[out++] = array[right++];
      array[out++] = element;
    }
    return 1;
  }

 private:
  static bool IsSame(const T& a, const T& b) { return KeyPolicy::Key(a) == KeyPolicy::Key(b); }

  /// Makes a node in front of another (null: at the physical end). The cursor stays on its
  /// element, so that a walk by index may append as it goes.
  void Place(const T& element, Node* next) {
    void* const key = KeyPolicy::Key(element);
    const bool repeated = m_index.get(key) != nullptr;
    Node* const node = m_nodes.Insert(next, element);
    try {
      m_index.add(node, key);
    } catch (...) {
      m_nodes.Remove(node);
      throw;
    }
    m_repeats |= repeated;
    if (!m_cursor) {
      m_cursor = node;
    } else if (next && (next == m_cursor || next == m_nodes.First()->next)) {
      ++m_position;
    }
  }

  /// The physical successor takes the place of a removed cursor, so that a walk by index may
  /// remove as it goes.
  void Unlink(Node* node) {
    if (Count() == 1) return Clear();
    m_index.remove(KeyPolicy::Key(node->value));
    if (node != m_cursor) {
      m_cursor = node == m_nodes.First() ? node->next : m_nodes.First();
      m_position = 0;
    } else if (node->next) {
      m_cursor = node->next;
    } else {
      m_cursor = node->previous;
      --m_position;
    }
    m_nodes.Remove(node);
  }

  void Swap(AFRList& other) noexcept {
    m_nodes.Swap(other.m_nodes);
    m_index.swap(other.m_index);
    std::swap(m_cursor, other.m_cursor);
    std::swap(m_position, other.m_position);
    std::swap(m_reversed, other.m_reversed);
    std::swap(m_repeats, other.m_repeats);
  }

  FRChain<T> m_nodes;
  hash_table m_index;  // from an element's key to its node
  mutable Node* m_cursor = nullptr;
  mutable int m_position = 0;  // of the cursor, counted from the first node
  bool m_reversed = false;
  bool m_repeats = false;  // an element may stand here twice, and the index be incomplete
};

/// The same list over entity handles.
template <class Handle, int first = 0, int second = 1, class KeyPolicy = FRVirtualvoidkey<Handle>>
using AFREntList = AFRList<Handle, first, second, KeyPolicy>;

/// A plain linked list, for what needs stable iterators.
template <class T>
using FRStlList = std::list<T>;
template <class T>
using FRStlListConstIterator = typename std::list<T>::const_iterator;

class FRFACE;
class FREDGE;
class FRCOEDGE;
class MODENT_LIST;

/// Hands a list over to the modeler layer, in order.
FR_API void FaceListToModentList(const AFREntList<FRFACE>& faces, MODENT_LIST& entities);
FR_API void EdgeListToModentList(const AFREntList<FREDGE>& edges, MODENT_LIST& entities);
FR_API void CopyCoedgesToModentList(const AFREntList<FRCOEDGE>& coedges, MODENT_LIST& entities);

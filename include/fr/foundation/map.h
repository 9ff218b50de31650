#pragma once

#include <cstddef>
#include <iterator>

#include "fr/foundation/chain.h"
#include "fr/foundation/hash_table.h"
#include "fr/foundation/keys.h"

/// Values by handle, pointer or number, found in constant time and walked in the order in
/// which the keys came: `for (auto& [key, value] : map)`. Owns neither what its keys nor what
/// its values point to. Entries stay where they are until they are removed.
///
/// Without memory for an entry, a map stays as it was and throws std::bad_alloc.
template <class Key, class Value, class KeyPolicy = FRKeyOf<Key>>
class FRMap {
  struct Entry {
    const Key key;
    Value value;
  };
  using Node = typename FRChain<Entry>::Node;

  template <class Seen>
  class Iterator {
   public:
    using iterator_category = std::forward_iterator_tag;
    using value_type = Entry;
    using difference_type = std::ptrdiff_t;
    using pointer = Seen*;
    using reference = Seen&;

    explicit Iterator(Node* node = nullptr) : m_node(node) {}
    reference operator*() const { return m_node->value; }
    pointer operator->() const { return &m_node->value; }
    Iterator& operator++() {
      m_node = m_node->next;
      return *this;
    }
    bool operator==(const Iterator& other) const { return m_node == other.m_node; }
    bool operator!=(const Iterator& other) const { return m_node != other.m_node; }

   private:
    Node* m_node;
  };

 public:
  using iterator = Iterator<Entry>;
  using const_iterator = Iterator<const Entry>;

  FRMap() = default;
  FRMap(const FRMap& other) : FRMap() {
    for (const Entry& entry : other) (*this)[entry.key] = entry.value;
  }
  FRMap(FRMap&& other) noexcept : FRMap() { Swap(other); }
  FRMap& operator=(FRMap other) noexcept {
    Swap(other);
    return *this;
  }

  int Count() const { return m_entries.Count(); }
  iterator begin() { return iterator(m_entries.First()); }
  iterator end() { return iterator(); }
  const_iterator begin() const { return const_iterator(m_entries.First()); }
  const_iterator end() const { return const_iterator(); }

  /// The value of a key; a new key gets a null one.
  Value& operator[](const Key& key) {
    if (Value* value = Find(key)) return *value;
    Node* const node = m_entries.Insert(nullptr, key, Value());
    try {
      m_index.add(node, KeyPolicy::Key(key));
    } catch (...) {
      m_entries.Remove(node);
      throw;
    }
    return node->value.value;
  }

  /// The value of a key, null when the map does not know it.
  Value* Find(const Key& key) {
    Node* const node = FindNode(key);
    return node ? &node->value.value : nullptr;
  }
  const Value* Find(const Key& key) const {
    const Node* const node = FindNode(key);
    return node ? &node->value.value : nullptr;
  }

  /// 1 when the key was there.
  int Remove(const Key& key) {
    Node* const node = FindNode(key);
    if (!node) return 0;
    m_index.remove(KeyPolicy::Key(key));
    m_entries.Remove(node);
    return 1;
  }

  void Clear() {
    m_entries.Clear();
    m_index.clear();
  }

 private:
  Node* FindNode(const Key& key) const { return static_cast<Node*>(m_index.get(KeyPolicy::Key(key))); }

  void Swap(FRMap& other) noexcept {
    m_entries.Swap(other.m_entries);
    m_index.swap(other.m_index);
  }

  FRChain<Entry> m_entries;
  hash_table m_index;  // from a key to its node
};

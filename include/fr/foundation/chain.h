#pragma once

#include <utility>

#include "fr/foundation/allocation.h"

/// The doubly linked chain inside lists and maps. Its nodes come from the host's allocation
/// hooks and never move.
template <class T>
class FRChain {
 public:
  struct Node {
    T value;
    Node* previous;
    Node* next;
  };

  FRChain() = default;
  FRChain(const FRChain&) = delete;
  FRChain& operator=(const FRChain&) = delete;
  ~FRChain() { Clear(); }

  int Count() const { return m_count; }
  Node* First() const { return m_first; }
  Node* Last() const { return m_last; }

  /// Makes a value in front of a node, or at the end when that is null.
  template <class... Arguments>
  Node* Insert(Node* next, Arguments&&... arguments) {
    Node* previous = next ? next->previous : m_last;
    Node* node = FRNew<Node>(T{std::forward<Arguments>(arguments)...}, previous, next);
    (previous ? previous->next : m_first) = node;
    (next ? next->previous : m_last) = node;
    ++m_count;
    return node;
  }

  void Remove(Node* node) {
    (node->previous ? node->previous->next : m_first) = node->next;
    (node->next ? node->next->previous : m_last) = node->previous;
    --m_count;
    FRDelete(node);
  }

  void Clear() {
    while (m_last) Remove(m_last);
  }

  void Swap(FRChain& other) noexcept {
    std::swap(m_first, other.m_first);
    std::swap(m_last, other.m_last);
    std::swap(m_count, other.m_count);
  }

 private:
  Node* m_first = nullptr;
  Node* m_last = nullptr;
  int m_count = 0;
};

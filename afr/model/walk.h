#pragma once

#include <cstddef>
#include <iterator>
#include <vector>

#include "fr/afr/boundary.h"

/// The coedges of a loop once around, from its first: `for (AFR_COEDGE* coedge : Ring(loop))`.
/// The loop must not change meanwhile; make a vector of the ring for that.
class Ring {
 public:
  class iterator {
   public:
    using iterator_category = std::input_iterator_tag;
    using value_type = AFR_COEDGE*;
    using difference_type = std::ptrdiff_t;
    using pointer = AFR_COEDGE* const*;
    using reference = AFR_COEDGE*;

    explicit iterator(AFR_COEDGE* first) : m_coedge(first), m_first(first) {}
    AFR_COEDGE* operator*() const { return m_coedge; }
    iterator& operator++() {
      m_coedge = m_coedge->next() == m_first ? nullptr : m_coedge->next();
      return *this;
    }
    bool operator==(const iterator& other) const { return m_coedge == other.m_coedge; }
    bool operator!=(const iterator& other) const { return m_coedge != other.m_coedge; }

   private:
    AFR_COEDGE* m_coedge;
    AFR_COEDGE* m_first;
  };

  explicit Ring(const AFR_LOOP* loop) : m_first(loop ? loop->first_coedge() : nullptr) {}
  iterator begin() const { return iterator(m_first); }
  iterator end() const { return iterator(nullptr); }
  operator std::vector<AFR_COEDGE*>() const { return {begin(), end()}; }

 private:
  AFR_COEDGE* m_first;
};

/// The same seen through fillets: without coedges that are there only because of one.
std::vector<AFR_COEDGE*> RingThroughFillets(const AFR_LOOP* loop);

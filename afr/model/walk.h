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

    explicit iterator(AFR_COEDGE* first) : coedge_(first), first_(first) {}
    AFR_COEDGE* operator*() const { return coedge_; }
    iterator& operator++() {
      coedge_ = coedge_->next() == first_ ? nullptr : coedge_->next();
      return *this;
    }
    bool operator==(const iterator& other) const { return coedge_ == other.coedge_; }
    bool operator!=(const iterator& other) const { return coedge_ != other.coedge_; }

   private:
    AFR_COEDGE* coedge_;
    AFR_COEDGE* first_;
  };

  explicit Ring(const AFR_LOOP* loop) : first_(loop ? loop->first_coedge() : nullptr) {}
  iterator begin() const { return iterator(first_); }
  iterator end() const { return iterator(nullptr); }
  operator std::vector<AFR_COEDGE*>() const { return {begin(), end()}; }

 private:
  AFR_COEDGE* first_;
};

/// The same seen through fillets: without coedges that are there only because of one.
std::vector<AFR_COEDGE*> RingThroughFillets(const AFR_LOOP* loop);

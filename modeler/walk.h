#pragma once

#include <algorithm>

#include "modeler/controls.h"
#include "modeler/facts.h"

// Walks over a boundary in the order that callers see.

/// The coedges of a loop from its start; the other way round while bodies are shown reversed.
inline Ring Around(const MDLLoop* loop) {
  return Ring(loop->start, controls.bodySense ? &CoEdgeState::next : &CoEdgeState::previous);
}

/// The next loop of the face, external ones first.
inline MDLLoop* After(const MDLLoop* loop) {
  using Side = MDLLoop::Side;
  const std::vector<MDLLoop*>& external = ExternalLoops(loop->face);
  MDLLoop* next = loop->next;
  if (loop->side == Side::external) {
    const auto other = std::find(external.begin(), external.end(), loop) + 1;
    if (other != external.end()) return *other;
    next = loop->face->loops;
  }
  while (next && next->side == Side::external) next = next->next;
  return next;
}

/// A face's loops, or those of one group, in that order: `for (MDLLoop* loop : Loops(face))`.
class Loops {
 public:
  enum Group { all, external, inner };
  explicit Loops(const MDLFace* face, Group group = all) {
    if (!face || !face->loops) return;
    const std::vector<MDLLoop*>& outline = ExternalLoops(face);
    MDLLoop* const firstInner = After(outline.back());
    first_ = group == inner ? firstInner : outline.front();
    last_ = group == external ? firstInner : nullptr;
    const int externalCount = static_cast<int>(outline.size());
    count_ = group == all ? face->loopCount : group == external ? externalCount : face->loopCount - externalCount;
  }
  struct Iterator {
    MDLLoop* at;
    MDLLoop* operator*() const { return at; }
    Iterator& operator++() {
      at = After(at);
      return *this;
    }
    bool operator!=(const Iterator& other) const { return at != other.at; }
  };
  Iterator begin() const { return {first_}; }
  Iterator end() const { return {last_}; }
  int Count() const { return count_; }

 private:
  MDLLoop* first_ = nullptr;
  MDLLoop* last_ = nullptr;
  int count_ = 0;
};

/// The coedge on the other side of the edge; null on an open edge.
inline MDLCoEdge* Across(const MDLCoEdge* coedge) {
  return coedge->partner[controls.partnerSide];
}

/// Tells what a walk meets for the first time, by a stamp on the record. So only one of
/// these may be at work at a time.
class FirstMeeting {
 public:
  bool operator()(MDLEntity* record) {
    if (!record || record->metBy == stamp_) return false;
    record->metBy = stamp_;
    ++count_;
    return true;
  }
  int Count() const { return count_; }

 private:
  inline static unsigned lastStamp_ = 0;
  const unsigned stamp_ = ++lastStamp_;
  int count_ = 0;
};

/// Appends what a walk meets to a caller's list, each entity once.
class Gather {
 public:
  explicit Gather(MODENT_LIST& out) : out_(out), fresh_(out.num_ents() == 0) {}

  void operator()(MDLEntity* record) {
    if (isFirst_(record)) fresh_ ? out_.push(MOD_ENT(record)) : out_.add(MOD_ENT(record));
  }
  /// How many it met, in the list before or not.
  int Count() const { return isFirst_.Count(); }

 private:
  MODENT_LIST& out_;
  const bool fresh_;
  FirstMeeting isFirst_;
};

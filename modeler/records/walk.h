#pragma once

#include <algorithm>

#include "modeler/records/controls.h"
#include "modeler/records/facts.h"

// Walks over a boundary in the order that callers see.

/// The coedges of a loop from its start; the other way round while bodies are shown reversed.
inline Ring Around(const MDLLoop* loop) {
  return Ring(loop->start, controls.bodySense ? &CoEdgeState::next : &CoEdgeState::previous);
}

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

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
    if (!record || record->metBy == m_stamp) return false;
    record->metBy = m_stamp;
    ++m_count;
    return true;
  }
  int Count() const { return m_count; }

 private:
  inline static unsigned m_lastStamp = 0;
  const unsigned m_stamp = ++m_lastStamp;
  int m_count = 0;
};

/// Appends what a walk meets to a caller's list, each entity once.
class Gather {
 public:
  explicit Gather(MODENT_LIST& out) : m_out(out), m_fresh(out.num_ents() == 0) {}

  void operator()(MDLEntity* record) {
    if (m_isFirst(record)) m_fresh ? m_out.push(MOD_ENT(record)) : m_out.add(MOD_ENT(record));
  }
  /// How many it met, in the list before or not.
  int Count() const { return m_isFirst.Count(); }

 private:
  MODENT_LIST& m_out;
  const bool m_fresh;
  FirstMeeting m_isFirst;
};

#pragma once

#include <algorithm>

#include "modeler/records/facts.h"

/// The loops that bound the face from outside. Afterwards each loop knows its side.
const std::vector<MDLLoop*>& ExternalLoops(const MDLFace* face);
/// Whether the loop is a hole in its face, which covers the gap when the loop goes.
bool IsHole(const MDLLoop* loop);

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
    m_first = group == inner ? firstInner : outline.front();
    m_last = group == external ? firstInner : nullptr;
    const int externalCount = static_cast<int>(outline.size());
    m_count = group == all ? face->loopCount : group == external ? externalCount : face->loopCount - externalCount;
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
  Iterator begin() const { return {m_first}; }
  Iterator end() const { return {m_last}; }
  int Count() const { return m_count; }

 private:
  MDLLoop* m_first = nullptr;
  MDLLoop* m_last = nullptr;
  int m_count = 0;
};

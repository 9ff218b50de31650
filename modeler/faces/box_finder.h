#pragma once

#include "modeler/records/records.h"

/// Finds the records near a place without asking each where it is: a plate with thousands of
/// holes loses one in no time. Their boxes stand in a tree. A record whose box may have changed
/// is set aside and looked at by itself, until so many are that a new tree pays.
template <class Record>
class BoxFinder {
 public:
  /// The records whose box meets this one, in no particular order.
  std::vector<Record*> Near(const FRBox& box);

  // For edits only.
  void Add(Record* record);
  void Remove(Record* record);
  void SetAside(Record* record);

 protected:
  BoxFinder() = default;
  void Plant(const std::vector<Record*>& more);

 private:
  struct Entry {
    Record* record;  // null once set aside or gone
    FRBox box;
  };
  struct Node {
    FRBox box;
    std::size_t first, last;  // of entries
    std::size_t skip;         // the next node when nothing in this one is near
  };

  bool IsPlanted(const Record* record) const;
  void Grow(std::size_t first, std::size_t last);

  std::vector<Entry> m_entries;
  std::vector<Node> m_nodes;  // each before its two halves
  std::vector<Record*> m_aside;
};

/// Of a body.
class FaceFinder : public BoxFinder<MDLFace> {
 public:
  /// Faces whose box takes long to tell are set aside at first.
  explicit FaceFinder(const MDLBody* body);
};

/// Of a face. The boxes are those of the loops' edges.
class LoopFinder : public BoxFinder<MDLLoop> {
 public:
  explicit LoopFinder(const MDLFace* face);
};

#pragma once

#include "modeler/records/records.h"

/// Finds the records near a place without asking each where it is: a plate with thousands of
/// holes loses one in no time. Their boxes stand in a tree, in which a record that changed or came
/// back keeps its place. New ones are looked at by themselves, until so many are that a new tree pays.
template <class Record>
class BoxFinder {
 public:
  /// The records whose box meets this one, in no particular order.
  std::vector<Record*> Near(const FRBox& box);
  /// Those whose box the ray meets.
  std::vector<Record*> Along(const FRPosition& start, const FRUnitVector& ray);

  // For edits only.
  void Add(Record* record);
  void Remove(Record* record);
  void SetAside(Record* record);  // its box may have changed

 protected:
  BoxFinder() = default;
  void Plant(const std::vector<Record*>& more);

 private:
  struct Entry {
    Record* record;  // may be no more once it has gone
    FRBox box;
    bool isHere = true;
    bool isAside = false;
  };
  struct Node {
    FRBox box;
    std::size_t first, last;  // of entries
    std::size_t skip;         // the next node when nothing in this one is near
  };

  template <class Meets>
  std::vector<Record*> Find(const Meets& meets);
  bool IsPlanted(const Record* record) const;
  void Grow(std::size_t first, std::size_t last);
  void PutBack(std::size_t entry);

  std::vector<Entry> m_entries;
  std::vector<Node> m_nodes;         // each before its two halves
  std::vector<std::size_t> m_aside;  // entries
  std::size_t m_putBack = 0;         // since the tree was planted, which they made worse
  std::vector<Record*> m_new;
};

/// Of a body.
class FaceFinder : public BoxFinder<MDLFace> {
 public:
  /// Faces whose box takes long to tell count as new.
  explicit FaceFinder(const MDLBody* body);
};

/// Of a face. The boxes are those of the loops' edges.
class LoopFinder : public BoxFinder<MDLLoop> {
 public:
  explicit LoopFinder(const MDLFace* face);
};

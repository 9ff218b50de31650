#pragma once

#include "modeler/records/records.h"

/// Finds the faces near a place without asking each where it is: a plate with thousands of
/// holes loses one in no time. Their boxes stand in a tree. A face whose box may have changed
/// is set aside and looked at by itself, until so many are that a new tree pays.
class FaceFinder {
 public:
  /// Faces whose box takes long to tell are set aside at first.
  explicit FaceFinder(const MDLBody* body);

  /// The faces whose box meets this one, in no particular order.
  std::vector<MDLFace*> Near(const FRBox& box);

  // For edits only.
  void Add(MDLFace* face);
  void Remove(MDLFace* face);
  void SetAside(MDLFace* face);

 private:
  struct Entry {
    MDLFace* face;  // null once set aside or gone
    FRBox box;
  };
  struct Node {
    FRBox box;
    std::size_t first, last;  // of entries
    std::size_t skip;         // the next node when nothing in this one is near
  };

  void Plant(const std::vector<MDLFace*>& more);
  void Grow(std::size_t first, std::size_t last);

  std::vector<Entry> m_entries;
  std::vector<Node> m_nodes;  // each before its two halves
  std::vector<MDLFace*> m_aside;
};

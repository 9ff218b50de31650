/*
 * Wraps the library's untyped list so that faces can be pushed, popped and looped over without
 * casts. The functions below it fill such lists from the neighbours of a face and answer short
 * questions about its kind.
 */
#pragma once

#include <cstddef>
#include <initializer_list>
#include <iterator>

#include "fr/afr.h"

/// Faces in the order in which they were found: the library's plain list, read as faces.
class FaceList : public AFR_Lin_List {
 public:
  class iterator {
   public:
    using iterator_category = std::input_iterator_tag;
    using value_type = AFR_FACE*;
    using difference_type = std::ptrdiff_t;
    using pointer = AFR_FACE* const*;
    using reference = AFR_FACE*;

    iterator(const FaceList* list, int i) : m_list(list), m_i(i) {}
    // Returns the pointer by value, as the list hands out untyped entries that are cast on the
    // way. So a loop can't replace an entry through the iterator.
    AFR_FACE* operator*() const { return (*m_list)[m_i]; }
    iterator& operator++() {
      ++m_i;
      return *this;
    }
    // Compares positions alone, so both iterators must belong to the same list.
    bool operator==(const iterator& other) const { return m_i == other.m_i; }
    bool operator!=(const iterator& other) const { return m_i != other.m_i; }

   private:
    const FaceList* m_list;
    int m_i;
  };

  FaceList() = default;
  FaceList(std::initializer_list<AFR_FACE*> faces) {
    for (AFR_FACE* face : faces) push(face);
  }
  // Not explicit, so a plain list can be passed where a FaceList is expected.
  FaceList(const AFR_Lin_List& list) : AFR_Lin_List(list) {}

  AFR_FACE* operator[](int i) const { return static_cast<AFR_FACE*>(AFR_Lin_List::operator[](i)); }
  AFR_FACE* pop() { return static_cast<AFR_FACE*>(AFR_Lin_List::pop()); }
  int size() const { return num_entry(); }
  bool empty() const { return num_entry() == 0; }
  bool has(const AFR_FACE* face) const { return find(const_cast<AFR_FACE*>(face)) != 0; }
  iterator begin() const { return {this, 0}; }
  // The size is read when the loop starts: faces pushed during a range-for aren't visited.
  iterator end() const { return {this, size()}; }

  /// Takes the faces out for which `isWanted` holds, and returns them.
  template <class Predicate>
  FaceList take_if(const Predicate& isWanted) {
    // Both lists keep the order of the original: taking B and D out of A, B, C, D returns B, D and
    // leaves A, C.
    FaceList taken, kept;
    for (AFR_FACE* face : *this) (isWanted(face) ? taken : kept).push(face);
    // If nothing was taken, the list is already right and needn't be copied.
    if (!taken.empty()) *this = kept;
    return taken;
  }
};

/// How far to look around a face.
enum class Around { border, borderAndCorners, all_loops, allLoopsAndCorners };

// The two flags are independent: borderAndCorners gives allLoops 0 and corners 1, all_loops the
// reverse. Whether the search was complete isn't passed on.
inline FaceList FacesAround(const AFR_FACE* face, Around around = Around::border) {
  FaceList faces;
  const bool allLoops = around == Around::all_loops || around == Around::allLoopsAndCorners;
  const bool corners = around == Around::borderAndCorners || around == Around::allLoopsAndCorners;
  face->get_adj_face_list(faces, allLoops, corners);
  return faces;
}

/// The same, seen through fillets.
inline FaceList FacesBeyondFillets(const AFR_FACE* face, Around around = Around::border) {
  FaceList faces;
  face->get_nonfillet_adj_face_list(faces, around == Around::all_loops, 0);
  return faces;
}

inline bool IsPlane(const AFR_FACE* face) {
  return face->get_mil_face_type() == mil_surf_type::plane;
}
inline bool IsSimple(const AFR_FACE* face) {
  return face->get_dfs0() == 1;
}
inline bool HasTwoRims(const AFR_FACE* face) {
  return face->identity() == 2;
}

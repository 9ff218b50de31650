#pragma once

#include <unordered_map>
#include <utility>
#include <vector>

#include "fr/foundation.h"
#include "fr/modeler.h"

/// The faces of a copy with those that they stand for.
using Twins = std::vector<std::pair<FRFACE, FRFACE>>;

/// Numbers faces as they stand in the part, from 1; those of a later solid come after those before it.
class Numbering {
 public:
  explicit Numbering(const MOD_BODY& body, int facesBefore = 0);
  int FacesBefore() const { return m_facesBefore; }
  /// Teeth are part of the wall that they stand on: it stands for them too.
  void Attach(const AFREntList<FRFACE>& teeth, const FRFACE& wall);
  /// For the copies.
  Numbering Of(const Twins& twins) const;
  /// Faces that something parted grow together when it goes: one then stands for all. Those that were named as its own,
  /// such as a pin's shoulders in line with the floor, don't count.
  void FollowMerges(const MOD_BODY& body, const AFREntList<FRFACE>& named);
  /// The face that it has grown together with; null when there is none.
  MOD_FACE HeirOf(const FRFACE& gone) const;
  std::vector<int> operator()(const AFREntList<FRFACE>& faces) const;
  /// Whether the first rim comes before the second: by the faces around them, or the edges where these are the same.
  /// It does wherever the part lies.
  bool ComesFirst(const AFREntList<FRCOEDGE>& rim, const AFREntList<FRCOEDGE>& other) const;

 private:
  Numbering() = default;
  std::vector<int> NumbersOf(const FRFACE& face) const;
  std::pair<int, int> PlaceOf(const AFREntList<FRCOEDGE>& rim) const;

  struct Face {
    MOD_FACE face;
    FRPosition point;
    FRUnitVector normal;  // there
    int number;
  };

  int m_facesBefore = 0;
  std::unordered_map<const MDLEntity*, int> m_numbers;
  std::unordered_map<const MDLEntity*, int> m_edges;  // apart: a new face may lie where an edge was that has gone
  std::vector<Face> m_faces;                          // that haven't merged
  std::unordered_map<const MDLEntity*, std::vector<int>> m_merged;
  std::unordered_map<const MDLEntity*, MOD_FACE> m_heirs;
};

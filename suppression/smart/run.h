#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "fr/suppression/smart_suppressor.h"
#include "suppression/smart/loop_hole.h"

/// A curve with the sense in which an edge runs along it.
struct FREdgeCurve {
  MOD_CURVE curve;
  int sense = 1;
};

/// The curves that edges will have once the surfaces around a hole are extended. Until the
/// hole is closed the edges keep their old ones.
class FRExtendedEdges {
 public:
  struct Entry {
    MOD_EDGE edge;
    FREdgeCurve geometry;
  };
  void Add(const MOD_EDGE& edge, const FREdgeCurve& geometry) {
    m_index.emplace(edge.data(), m_entries.size());
    m_entries.push_back({edge, geometry});
  }
  const Entry* Find(const MOD_EDGE& edge) const {
    const auto found = m_index.find(edge.data());
    return found == m_index.end() ? nullptr : &m_entries[found->second];
  }
  auto begin() const { return m_entries.begin(); }
  auto end() const { return m_entries.end(); }

 private:
  std::vector<Entry> m_entries;
  std::unordered_map<const MDLEdge*, std::size_t> m_index;
};

/// The holes that a run is closing. A copy of the run has none.
class FRLoopHoles : public std::vector<std::unique_ptr<FRLoopHole>> {
 public:
  FRLoopHoles() = default;
  FRLoopHoles(const FRLoopHoles&) : FRLoopHoles() {}
  FRLoopHoles& operator=(const FRLoopHoles&) {
    clear();
    return *this;
  }
};

/// What the steps of one smart suppression share.
struct FRSmartRun {
  const FRVolumeFeature* feature = nullptr;
  FRSmartSuppressorControls controls;
  MOD_BODY body;
  FRBox gap;                // of the removed faces
  double searchRadius = 0;  // the size of the body, once a hole asks for it
  FRLoopHoles loopHoles;
  bool joinsHoles = false;  // one of them can't be closed by itself
  FRExtendedEdges extendedEdges;

  AFREntList<FRFACE> createdFaces;   // in place of those removed, until they are merged
  AFREntList<FRFACE> baseFaces;      // around the holes
  AFREntList<FRFACE> reshapedFaces;  // base faces whose own border runs into a hole
  AFREntList<FRFACE> mergeFaces;     // that took in a created face
  AFREntList<FREDGE> mergeEdges;     // between created faces
  AFREntList<FREDGE> externalEdges;  // of all holes
  AFREntList<FRVERTEX> mergeVertices;
};

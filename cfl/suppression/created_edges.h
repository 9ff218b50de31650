#pragma once

#include "fr/cfl/chains.h"

MODENT_LIST EdgesOf(const AFREntList<FRFACE>& faces);

/// The sharp edges that come up in place of blends. They go into the trees of the features that left them.
class CreatedEdges {
 public:
  /// Where the supports meet already is no new edge.
  void StartFrom(const AFRList<CflChain*>& chains);
  /// It is gone, or went with a blend, and may come back as a new one.
  void Forget(const FREDGE& edge);

  /// For a chain that has just been removed.
  void Record(const CflChain& chain);
  void Record(CflFeature& feature, const AFRList<CflFeature*>& onSameSupports);

 private:
  AFREntList<FREDGE> Find(const CflFeature& feature) const;

  AFREntList<FREDGE> m_former;
  AFREntList<FREDGE> m_created;  // that are in a tree
  bool m_hasDeleted = false;
};

#pragma once

#include <unordered_map>
#include <vector>

#include "fr/afr/boundary.h"

/// Finds coedges of a face that has many. Each wall of a thousand pockets asks the top of
/// their plate for a coedge: a walk round the top every time would take quadratic time.
class AFR_FACE_INDEX {
 public:
  explicit AFR_FACE_INDEX(const AFR_LOOP* firstLoop);

  AFR_COEDGE* Find(const MOD_COEDGE& coedge) const;
  /// The first in the walk round the face that has `neighbour` across its edge.
  AFR_COEDGE* Towards(const AFR_FACE* neighbour) const;

  // To be told of every change.
  void Add(const AFR_LOOP* loop);
  void Link(AFR_COEDGE* coedge);
  void Unlink(AFR_COEDGE* coedge);
  void Remove(AFR_COEDGE* coedge);

 private:
  std::unordered_map<const MDLCoEdge*, AFR_COEDGE*> m_byCoedge;
  std::unordered_map<const AFR_FACE*, std::vector<AFR_COEDGE*>> m_towards;
};

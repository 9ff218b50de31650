/*
 * Keeps two maps over the coedges of a face, one by part coedge and one by the neighbour across.
 * The neighbour map reads the coedge's current neighbour, so a coedge must be unlinked before its
 * neighbour changes and linked again afterwards.
 */
#include "afr/model/face_index.h"

#include <algorithm>

#include "afr/model/walk.h"

AFR_FACE_INDEX::AFR_FACE_INDEX(const AFR_LOOP* firstLoop) {
  for (const AFR_LOOP* loop = firstLoop; loop; loop = loop->next()) Add(loop);
}

void AFR_FACE_INDEX::Add(const AFR_LOOP* loop) {
  for (AFR_COEDGE* coedge : Ring(loop)) {
    // emplace leaves an existing entry alone, so an old coedge must be removed before its
    // successor is added.
    m_byCoedge.emplace(coedge->get_part_coedge().data(), coedge);
    Link(coedge);
  }
}

AFR_COEDGE* AFR_FACE_INDEX::Find(const MOD_COEDGE& coedge) const {
  const auto found = m_byCoedge.find(coedge.data());
  return found == m_byCoedge.end() ? nullptr : found->second;
}

AFR_COEDGE* AFR_FACE_INDEX::Towards(const AFR_FACE* neighbour) const {
  const auto found = m_towards.find(neighbour);
  if (found == m_towards.end()) return nullptr;
  // The coedges stand in the order they were linked, so the smallest place is what finds the first
  // in the walk.
  return *std::min_element(found->second.begin(), found->second.end(),
                           [](const AFR_COEDGE* a, const AFR_COEDGE* b) { return a->get_place() < b->get_place(); });
}

void AFR_FACE_INDEX::Link(AFR_COEDGE* coedge) {
  if (const AFR_FACE* neighbour = coedge->get_neighbour()) m_towards[neighbour].push_back(coedge);
}

void AFR_FACE_INDEX::Unlink(AFR_COEDGE* coedge) {
  const auto found = m_towards.find(coedge->get_neighbour());
  if (found == m_towards.end()) return;
  std::vector<AFR_COEDGE*>& coedges = found->second;
  coedges.erase(std::remove(coedges.begin(), coedges.end(), coedge), coedges.end());
  // Towards relies on there being no empty entries, as it dereferences the smallest element.
  if (coedges.empty()) m_towards.erase(found);
}

void AFR_FACE_INDEX::Remove(AFR_COEDGE* coedge) {
  Unlink(coedge);
  m_byCoedge.erase(coedge->get_part_coedge().data());
}

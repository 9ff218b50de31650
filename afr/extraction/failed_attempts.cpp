/*
 * Remembers outcomes under a key made of the candidate's type, build mode and faces, each face
 * with its count of changes, so that a changed face makes old keys miss without their being
 * erased.
 */
#include "afr/extraction/failed_attempts.h"

FailedAttempts::Attempt FailedAttempts::Describe(const FEATURE_CANDIDATE& candidate) const {
  std::vector<std::pair<const MDLFace*, int>> faces;
  for (const FaceList* list : {&candidate.base, &candidate.created, &candidate.shared}) {
    for (const AFR_FACE* face : *list) {
      const auto changes = m_changes.find(face->get_part_face().data());
      faces.emplace_back(face->get_part_face().data(), changes == m_changes.end() ? 0 : changes->second);
    }
    // The null closes each list: base A, B with created C gives another key than base A with
    // created B, C.
    faces.emplace_back(nullptr, 0);
  }
  const FEATURE_TYPE_INFO& info = candidate.info;
  return {info.type, info.subType, info.volume, candidate.mode, std::move(faces)};
}

const Extraction* FailedAttempts::Find(const Attempt& attempt) const {
  const auto outcome = m_outcomes.find(attempt);
  return outcome == m_outcomes.end() ? nullptr : &outcome->second;
}

void FailedAttempts::Note(const FEATURE_CANDIDATE& candidate, const Attempt& attempt, Extraction outcome) {
  m_outcomes.emplace(attempt, outcome);
  for (const FaceList* list : {&candidate.base, &candidate.created, &candidate.shared})
    for (const AFR_FACE* face : *list) m_held.push_back(face->get_part_face());
}

void FailedAttempts::ForgetThoseWith(const MODENT_LIST& changed) {
  // A face that changes for the first time goes from 0, the count `Describe` assumes, to 1.
  for (const MOD_FACE face : changed) ++m_changes[face.data()];
}

#include "afr/extraction/failed_attempts.h"

FAILED_ATTEMPTS::Attempt FAILED_ATTEMPTS::Describe(const FEATURE_CANDIDATE& candidate) const {
  std::vector<std::pair<const MDLFace*, int>> faces;
  for (const FaceList* list : {&candidate.base, &candidate.created, &candidate.shared}) {
    for (const AFR_FACE* face : *list) {
      const auto changes = changes_.find(face->get_part_face().data());
      faces.emplace_back(face->get_part_face().data(), changes == changes_.end() ? 0 : changes->second);
    }
    faces.emplace_back(nullptr, 0);
  }
  const FEATURE_TYPE_INFO& info = candidate.info;
  return {info.type, info.sub_type, info.volume, candidate.mode, std::move(faces)};
}

const Extraction* FAILED_ATTEMPTS::Find(const Attempt& attempt) const {
  const auto outcome = outcomes_.find(attempt);
  return outcome == outcomes_.end() ? nullptr : &outcome->second;
}

void FAILED_ATTEMPTS::Note(const FEATURE_CANDIDATE& candidate, const Attempt& attempt, Extraction outcome) {
  outcomes_.emplace(attempt, outcome);
  for (const FaceList* list : {&candidate.base, &candidate.created, &candidate.shared})
    for (const AFR_FACE* face : *list) held_.push_back(face->get_part_face());
}

void FAILED_ATTEMPTS::ForgetThoseWith(const MODENT_LIST& changed) {
  for (const MOD_FACE face : changed) ++changes_[face.data()];
}

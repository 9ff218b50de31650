#pragma once

#include <map>
#include <tuple>
#include <unordered_map>

#include "afr/extraction/extractors.h"

/// Candidates that gave no volume, or whose volume didn't come off. The searches come upon them again and again, while
/// the answer only changes with the faces.
class FailedAttempts {
 public:
  using Attempt =
      std::tuple<FEA_TYPE, FEA_SUB_TYPE, VOLUME_TYPE, BuildMode, std::vector<std::pair<const MDLFace*, int>>>;

  Attempt Describe(const FEATURE_CANDIDATE& candidate) const;
  /// What became of the attempt; null when it wasn't made yet.
  const Extraction* Find(const Attempt& attempt) const;
  void Note(const FEATURE_CANDIDATE& candidate, const Attempt& attempt, Extraction outcome);
  /// Candidates with these faces are others from now on.
  void ForgetThoseWith(const MODENT_LIST& changed);

 private:
  std::map<Attempt, Extraction> m_outcomes;
  std::vector<MOD_FACE> m_held;                       // so that no new face comes to lie where one of these was
  std::unordered_map<const MDLFace*, int> m_changes;  // how often each face changed
};

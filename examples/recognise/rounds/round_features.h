#pragma once

#include <unordered_map>

#include "round_rows.h"

/// Round walls of a body in chains, while it lives.
struct RoundWalls {
  RoundWalls(const FRBODY& body, const FRHoleRecognizerControls& controls);
  ~RoundWalls();
  RoundWalls(const RoundWalls&) = delete;
  RoundWalls& operator=(const RoundWalls&) = delete;

  FROutcome outcome;
  AFRList<FRHoleFeature*> walls;
  AFRList<FRHoleChain*> chains;
};

/// Holes, or round bosses. Walls that other features cut open are rather parts of these, but for the seats of screws.
class RoundFeatures {
 public:
  RoundFeatures(const FRBODY& body, FRHoleVolumeType type);
  const Chains& Get() const { return m_chains; }
  const FROutcome& Outcome() const { return m_whole.outcome; }

 private:
  const FRHoleChain* WithSeat(const FRHoleChain* hole) const;

  RoundWalls m_whole, m_alsoCut;
  std::unordered_map<const MDLEntity*, Chains> m_alsoCutAt;  // a face
  Chains m_chains;
};

FROutcome ChainWalls(AFRList<FRHoleFeature*> round, AFRList<FRHoleChain*>& chains);

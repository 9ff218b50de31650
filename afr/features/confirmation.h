#pragma once

#include "afr/model/candidate.h"

// How a candidate becomes a feature: its faces get their parts in it, it gets its solid, and then
// its volume comes off the body that recognition works on.

/// Features open at a side: a face that isn't there stands for it.
constexpr bool IsVirtual(FEA_TYPE type) {
  return type == FEA_VIRTUAL_HOLE || type == FEA_VIRTUAL_SLOT || type == FEA_VIRTUAL_CORNER_SLOT;
}

/// Sorts the candidate's faces into those that go with the feature and those that stay.
void distribute_candidate_faces(FEATURE_CANDIDATE& candidate);
/// Null when the ends don't fit the walls.
std::unique_ptr<ATOMIC_FORM_FEATURE> build_atomic_feature(const FEATURE_CANDIDATE& candidate);
/// Whether sweeping the loop of the base along the walls makes the volume; the angle of the walls.
bool compute_sweep_info(const FEATURE_CANDIDATE& candidate, double& angle);

/// The volume of the feature, with the solid's faces noted on the feature's own; null without one. `removal`: how the
/// feature comes off the working body, if that was tried for the solid.
MOD_BODY create_feature_solid(ATOMIC_FORM_FEATURE& feature, std::unique_ptr<TrialEdit>& removal);
/// Moves the feature from the working body's faces to those of the part. False when a boss would
/// lose a face that way.
bool relink_feature_to_part(ATOMIC_FORM_FEATURE& feature);

/// What is left when all features are gone, as a feature that owns the body.
std::unique_ptr<ATOMIC_FORM_FEATURE> make_base_solid_feature(const MOD_BODY& body);

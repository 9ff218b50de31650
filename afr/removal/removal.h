#pragma once

#include <functional>

#include "afr/model/candidate.h"

// Taking a feature's volume off the working body, and bringing the view of the body in step.

/// Consumes the tool. False when the volume doesn't fit, the host refused it, or it couldn't be
/// taken off: the body is what it was.
bool suppress_feature_volume(FEATURE_CANDIDATE& candidate, MOD_BODY tool, AFR_BODY& body);

/// Numbers the faces around the removed volume anew, and puts those that an extractor may start
/// from onto the run's stack. `seed`: the face that the feature was found from.
void update_afr_body(FEATURE_CANDIDATE& candidate, AFR_BODY& body,
                     const std::function<bool(const AFR_FACE*)>& isAccepted, AFR_FACE* seed);

// Steps of the removal.

/// Deletes the feature's faces and takes that back. Null when they don't come off, or take another volume with them
/// than the tool's.
std::unique_ptr<TrialEdit> try_to_delete_faces(const FEATURE_CANDIDATE& candidate, MOD_BODY& body,
                                               const MOD_BODY& tool);
/// Whether the host lets the volume go, once it is measured what the removal would add or take. How it went is noted in
/// the candidate.
bool PassesIntrusionTest(FEATURE_CANDIDATE& candidate, MOD_BODY& body, const MOD_BODY& tool);
enum class Combined { no, yes, overlaps };
/// Fills or cuts off the volume. Consumes the tool, unless it fails. Where the volume must balance, one that overlaps
/// the body is not tried any further.
Combined Combine(const FEATURE_CANDIDATE& candidate, MOD_BODY& body, const MOD_BODY& tool, MODENT_LIST& touched);
/// A feature of any shape has to take exactly its own faces along.
bool MayTake(const FEATURE_CANDIDATE& candidate, int numFaces);
MODENT_LIST PartFaces(const FaceList& faces);
/// Deletes the feature's faces where its volume can't be united or subtracted.
bool HealFaces(MOD_BODY& body, const MODENT_LIST& faces);
bool MayHeal(const FEATURE_CANDIDATE& candidate);
/// `touched`: the faces that changed.
void update_faces_after_removal(FEATURE_CANDIDATE& candidate, AFR_BODY& body, const MODENT_LIST& touched);

// With the control for filleted features on, fillets go on to lean on the right faces: a point on
// each shared face tells, once the volume is gone, which face it went into.
void record_shared_face_points(FEATURE_CANDIDATE& candidate);
void map_merged_faces(FEATURE_CANDIDATE& candidate, const FaceList& gone);
void redistribute_fillet_support_faces(FEATURE_CANDIDATE& candidate, const FaceList& gone);

#pragma once

#include "modeler/records/records.h"

/// Closed loops on their surface that don't meet themselves or each other, with the face
/// on their left and one outline around the others. Kept until the face changes.
bool IsSound(const MDLFace* face);
/// The same of the face with some of its loops only.
bool IsSoundWith(const MDLFace* face, const std::vector<const MDLLoop*>& loops);

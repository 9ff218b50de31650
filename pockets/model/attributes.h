#pragma once

#include "fr/modeler.h"
#include "fr/pockets/feature.h"

// Marks by which faces know the pocket that they belong to.

class McPocketAttrib;

// ---- the types; a definition leaves a type that is there alone
void DefineMcPocketFeatureFaceAttribType(const MOD_ENT& anchor);
void DefineMcPocketSupportFaceAttribType(const MOD_ENT& anchor);
void RemoveMcPocketFeatureFaceAttribType();
void RemoveMcPocketSupportFaceAttribType();

// ---- lookup: null without a mark
McPocketAttrib* QueryMcPocketFeatureFaceAttrib(const MOD_FACE& face);
McPocketAttrib* QueryMcPocketSupportFaceAttrib(const MOD_FACE& face);
/// The pocket that a face belongs to.
FRMcPocketFeature* OwningPocket(const MOD_FACE& face);

// ---- marking answers the mark of the last face, null when a face had to be given up;
// removing doesn't look at whom a mark names.
McPocketAttrib* TagFeatureFaces(FRMcPocketFeature* feature);
void UntagFeatureFaces(const FRMcPocketFeature* feature);
McPocketAttrib* TagSupportFaces(FRMcPocketFeature* feature);
void UntagSupportFaces(const FRMcPocketFeature* feature);
void UntagPocketFeature(const FRMcPocketFeature* feature);

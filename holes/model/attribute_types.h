#pragma once

#include "fr/modeler.h"

// The module's attribute types, null while undefined. They are defined by the session or on
// first use.
extern MOD_ATTRIB_DEF* g_holeAttribType;             // the kind of wall of a face
extern MOD_ATTRIB_DEF* g_holeFeatureFaceAttribType;  // the features that a face belongs to

void DefineHoleAttribTypes();
void RemoveHoleAttribTypes();
const MOD_ATTRIB_DEF& HoleAttribType(const MOD_ENT& entity);
const MOD_ATTRIB_DEF& HoleFeatureFaceAttribType(const MOD_ENT& entity);

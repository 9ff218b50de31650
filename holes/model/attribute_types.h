#pragma once

#include "fr/holes.h"
#include "holes/model/feature_face_marks.h"
#include "topology/attribute_type.h"

extern AttributeType<FRHoleAttribute> g_holeAttribType;                     // the kind of wall of a face
extern AttributeType<FRHoleFeatureFaceAttrib> g_holeFeatureFaceAttribType;  // the features that a face belongs to

#pragma once

#include "fr/cfl.h"
#include "topology/attribute_type.h"

class CflEdgeAttrib;
class CflFaceAttrib;

extern AttributeType<CflEdgeAttrib> g_cflEdgeAttribType;                // cache of an edge during recognition
extern AttributeType<CflFaceAttrib> g_cflFaceAttribType;                // cache of a face during recognition
extern AttributeType<CflAttribute> g_cflAttributeType;                  // the host's own marks
extern AttributeType<CflFeatureFaceAttrib> g_cflFeatureFaceAttribType;  // the feature that a face belongs to
extern AttributeType<CflChainAttrib> g_cflChainAttribType;              // the leaf chain of a face

void DefineCflAttribTypes();
void RemoveCflAttribTypes();

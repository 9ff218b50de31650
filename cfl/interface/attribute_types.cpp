#include "cfl/interface/attribute_types.h"

AttributeType<CflEdgeAttrib> g_cflEdgeAttribType("CflEdgeAttrib");
AttributeType<CflFaceAttrib> g_cflFaceAttribType("CflFaceAttrib");
AttributeType<CflAttribute> g_cflAttributeType("KVR_CFLFEATURE_ATTRIBUTE");
AttributeType<CflFeatureFaceAttrib> g_cflFeatureFaceAttribType("CflFeatureFaceAttrib");
AttributeType<CflChainAttrib> g_cflChainAttribType("CflChainAttrib");

namespace {

// Nothing hangs on these: they are there for hosts that look for them.
AnyAttributeType g_createdEdges("CflCreatedEdgeAttrib");
AnyAttributeType g_smartEdges("CflSmartEdgeAttrib");

AnyAttributeType* const kTypes[] = {
    &g_cflEdgeAttribType, &g_cflFaceAttribType,  &g_cflAttributeType, &g_cflFeatureFaceAttribType,
    &g_createdEdges,      &g_cflChainAttribType, &g_smartEdges,
};

}  // namespace

// The modeler layer wants an entity at hand when a type is defined; any will do.
void DefineCflAttribTypes() {
  MOD_BODY anchor = mil_modeler->create_body_from_cyl(FRPosition(0, 0, 0), FRXAxis, 1.0, 1.0);
  for (AnyAttributeType* type : kTypes) type->Define(anchor.face().entity());
  anchor.delete_body();
}

void RemoveCflAttribTypes() {
  for (AnyAttributeType* type : kTypes) type->Remove();
}

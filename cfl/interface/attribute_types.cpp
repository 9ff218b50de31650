#include "cfl/interface/attribute_types.h"

CflAttribTypeHandle g_cflEdgeAttribType("CflEdgeAttrib");
CflAttribTypeHandle g_cflFaceAttribType("CflFaceAttrib");
CflAttribTypeHandle g_cflAttributeType("KVR_CFLFEATURE_ATTRIBUTE");
CflAttribTypeHandle g_cflFeatureFaceAttribType("CflFeatureFaceAttrib");
CflAttribTypeHandle g_cflCreatedEdgeAttribType("CflCreatedEdgeAttrib");
CflAttribTypeHandle g_cflChainAttribType("CflChainAttrib");
CflAttribTypeHandle g_cflSmartEdgeAttribType("CflSmartEdgeAttrib");

namespace {

CflAttribTypeHandle* const kTypes[] = {
    &g_cflEdgeAttribType,        &g_cflFaceAttribType,  &g_cflAttributeType,       &g_cflFeatureFaceAttribType,
    &g_cflCreatedEdgeAttribType, &g_cflChainAttribType, &g_cflSmartEdgeAttribType,
};

}  // namespace

// The modeler layer wants an entity at hand when a type is defined; any will do.
void DefineCflAttribTypes() {
  MOD_BODY anchor = mil_modeler->create_body_from_cyl(FRPosition(0, 0, 0), FRXAxis, 1.0, 1.0);
  for (CflAttribTypeHandle* type : kTypes) type->Define(anchor.face().entity());
  anchor.delete_body();
}

void RemoveCflAttribTypes() {
  for (CflAttribTypeHandle* type : kTypes) type->Remove();
}

void CflDeleteAttribs(const MOD_ENT& entity, const CflAttribTypeHandle& type) {
  while (const MOD_ATTRIB* attribute = MOD_ATTRIB::find_attrib(entity, type.Get())) delete attribute;
}

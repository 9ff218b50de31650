#include "fr/holes.h"
#include "holes/model/attribute_types.h"

FRHoleAttribute::~FRHoleAttribute() = default;
FRHoleFaceAttribute::~FRHoleFaceAttribute() = default;

FRHoleAttribute* QueryFRHoleAttribOnEntity(const MOD_ENT& entity) {
  return static_cast<FRHoleAttribute*>(MOD_ATTRIB::find_attrib(entity, g_holeAttribType));
}

FRHoleFaceAttribute* AttachFRHoleFaceAttrib(const FRFACE& face, FRHoleFeatureType type) {
  return face.data() ? new FRHoleFaceAttribute(face, HoleAttribType(face), type) : nullptr;
}

void RemoveFRHoleAttribOnEntity(const MOD_ENT& entity) {
  delete QueryFRHoleAttribOnEntity(entity);
}

void RemoveFRHoleAttribsOnBody(const MOD_BODY& body) {
  MODENT_LIST faces;
  body.all_faces(faces);
  for (int i = 0; i < faces.num_ents(); ++i) RemoveFRHoleAttribOnEntity(faces[i]);
}

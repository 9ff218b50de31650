/*
 * Keeps the kind of wall on a face as an attribute that is found, attached and removed through one
 * global type.
 */
#include "fr/holes.h"
#include "holes/model/attribute_types.h"

FRHoleAttribute::~FRHoleAttribute() = default;
FRHoleFaceAttribute::~FRHoleFaceAttribute() = default;

FRHoleAttribute* QueryFRHoleAttribOnEntity(const MOD_ENT& entity) {
  return g_holeAttribType.Find(entity);
}

FRHoleFaceAttribute* AttachFRHoleFaceAttrib(const FRFACE& face, FRHoleFeatureType type) {
  return g_holeAttribType.Attach<FRHoleFaceAttribute>(face, type);
}

void RemoveFRHoleAttribOnEntity(const MOD_ENT& entity) {
  // Deleting null does nothing, so an entity without a mark is fine.
  delete QueryFRHoleAttribOnEntity(entity);
}

void RemoveFRHoleAttribsOnBody(const MOD_BODY& body) {
  MODENT_LIST faces;
  body.all_faces(faces);
  for (const MOD_FACE face : faces) RemoveFRHoleAttribOnEntity(face);
}

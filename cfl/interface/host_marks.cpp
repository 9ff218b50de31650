#include "cfl/interface/attribute_types.h"
#include "fr/cfl.h"

CflAttribute::~CflAttribute() = default;
CflFaceAttribute::~CflFaceAttribute() = default;
CflEdgeAttribute::~CflEdgeAttribute() = default;

namespace {

template <class Attribute>
Attribute* Attach(const MOD_ENT& entity) {
  return entity.data() ? new Attribute(entity, g_cflAttributeType.For(entity)) : nullptr;
}

template <class List>
void RemoveFrom(const List& entities) {
  for (int i = 0; i < entities.num_ents(); ++i)
    if (QueryCflAttribOnEntity(entities[i])) RemoveCflAttribOnEntity(entities[i]);
}

}  // namespace

CflAttribute* QueryCflAttribOnEntity(const MOD_ENT& entity) {
  return static_cast<CflAttribute*>(MOD_ATTRIB::find_attrib(entity, g_cflAttributeType.Get()));
}

CflFaceAttribute* AttachCflFaceAttrib(const FRFACE& face) {
  return Attach<CflFaceAttribute>(face);
}
CflEdgeAttribute* AttachCflEdgeAttrib(const FREDGE& edge) {
  return Attach<CflEdgeAttribute>(edge);
}

void RemoveCflAttribOnEntity(const MOD_ENT& entity) {
  MOD_ATTRIB::cleanup_attrib(entity, g_cflAttributeType.Get());
}

void RemoveCflAttribsOnBody(const MOD_BODY& body) {
  MODENT_LIST faces, edges;
  body.all_faces(faces);
  body.all_edges(edges);
  RemoveFrom(faces);
  RemoveFrom(edges);
}

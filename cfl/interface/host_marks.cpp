/*
 * Lets the host find, attach and remove its own marks. Faces and edges carry different classes but
 * share one attribute type, so a single query or removal serves both.
 */
#include "cfl/interface/attribute_types.h"
#include "fr/cfl.h"

CflAttribute::~CflAttribute() = default;
CflFaceAttribute::~CflFaceAttribute() = default;
CflEdgeAttribute::~CflEdgeAttribute() = default;

namespace {

template <class List>
void RemoveFrom(const List& entities) {
  for (const MOD_ENT& entity : entities)
    if (QueryCflAttribOnEntity(entity)) RemoveCflAttribOnEntity(entity);
}

}  // namespace

CflAttribute* QueryCflAttribOnEntity(const MOD_ENT& entity) {
  return g_cflAttributeType.Find(entity);
}

CflFaceAttribute* AttachCflFaceAttrib(const FRFACE& face) {
  return g_cflAttributeType.Attach<CflFaceAttribute>(face);
}
CflEdgeAttribute* AttachCflEdgeAttrib(const FREDGE& edge) {
  return g_cflAttributeType.Attach<CflEdgeAttribute>(edge);
}

void RemoveCflAttribOnEntity(const MOD_ENT& entity) {
  g_cflAttributeType.Detach(entity);
}

// Visits only faces and edges, the two kinds that the attach functions mark; entities without a
// mark are skipped.
void RemoveCflAttribsOnBody(const MOD_BODY& body) {
  MODENT_LIST faces, edges;
  body.all_faces(faces);
  body.all_edges(edges);
  RemoveFrom(faces);
  RemoveFrom(edges);
}

/*
 * Looks after the attributes that the module puts on faces and edges: links from a copied body to
 * its source, marks of templates, and numbers. Each kind has one type object, through which its
 * attributes are attached and found; they are removed by deleting what was found. The types
 * themselves are defined and removed together.
 */
#include "udf/faces/attributes.h"

#include "topology/attribute_type.h"
#include "udf/faces/entity_ids.h"

namespace {

AttributeType<PartlinkAttrib> g_partLinks("UDF_LNK_PARTLINK_ATTRIB");
AttributeType<UdfAttribute> g_marks("KVR_UDFFEATURE_ATTRIBUTE");
AttributeType<UdfEntityIdAttrib> g_entityIds("UDF_ENTITY_ID_ATTRIB");

// Nothing hangs on these: they are there for hosts that look for them.
AnyAttributeType g_templateFaces("UdfTemplateFaceAttrib");
AnyAttributeType g_templateNames("UdfTemplateNameAttrib");
AnyAttributeType g_clueFaces("UdfTemplateClueFaceAttrib");

// A type that is added above must be entered here too, or it is neither defined nor removed.
AnyAttributeType* const kTypes[] = {&g_partLinks, &g_templateFaces, &g_templateNames,
                                    &g_marks,     &g_clueFaces,     &g_entityIds};

template <class Work>
void ForFacesAndEdges(const MOD_BODY& body, const Work& work) {
  // The list is complete before any work starts, so the work is free to attach and delete
  // attributes.
  MODENT_LIST entities;
  body.all_faces(entities);
  body.all_edges(entities);
  for (const MOD_ENT& entity : entities) work(entity);
}

MOD_ENT SourceOf(const MOD_ENT& copy) {
  const PartlinkAttrib* const link = g_partLinks.Find(copy);
  return link ? link->source : MOD_ENT();
}

}  // namespace

void DefineUdfAttributeTypes(const MOD_ENT& anchor) {
  for (AnyAttributeType* type : kTypes) type->Define(anchor);
}
void RemoveUdfAttributeTypes() {
  for (AnyAttributeType* type : kTypes) type->Remove();
}

// ---- part links

MOD_ATTRIB* PartlinkAttrib::clone(bool) const {
  // The source goes along unchanged, and on a split as well, unlike the marks further down.
  return new PartlinkAttrib(*this);
}

MOD_BODY CopyBodyWithPartLinks(const MOD_BODY& body) {
  ForFacesAndEdges(body, [](const MOD_ENT& entity) {
    // Each entity first links to itself. Copying the body clones the link, and the same value then
    // names the original from the copy.
    if (PartlinkAttrib* const link = g_partLinks.Attach(entity)) link->source = entity;
  });
  const MOD_BODY copy = body.copy();
  // Only the links on the original go; those on the copy remain for the lookups below.
  RemovePartLinks(body);
  return copy;
}

MOD_FACE GetPartLinkFace(const MOD_FACE& face) {
  return SourceOf(face);
}
MOD_EDGE GetPartLinkEdge(const MOD_EDGE& edge) {
  return SourceOf(edge);
}

void RemovePartLinks(const MOD_BODY& body) {
  // Entities without a link need no test, since deleting null does nothing.
  ForFacesAndEdges(body, [](const MOD_ENT& entity) { delete g_partLinks.Find(entity); });
}

// ---- marks of templates

MOD_ATTRIB* UdfFaceAttribute::clone(bool split) const {
  // A plain copy takes the mark along, but a split gives no clone for the new piece.
  return split ? nullptr : new UdfFaceAttribute(*this);
}
MOD_ATTRIB* UdfEdgeAttribute::clone(bool split) const {
  return split ? nullptr : new UdfEdgeAttribute(*this);
}

UdfAttribute* QueryUdfAttibOnEntity(const MOD_ENT& entity) {
  // Face and edge marks share one type, so a single lookup, and the removal built on it, serves
  // both.
  return g_marks.Find(entity);
}
UdfFaceAttribute* AttachUdfFaceAttrib(const FRFACE& face) {
  return g_marks.Attach<UdfFaceAttribute>(face);
}
UdfEdgeAttribute* AttachUdfEdgeAttrib(const FREDGE& edge) {
  return g_marks.Attach<UdfEdgeAttribute>(edge);
}
void RemoveUdfAttribOnEntity(const MOD_ENT& entity) {
  delete QueryUdfAttibOnEntity(entity);
}
void RemoveUdfAttribsOnBody(const MOD_BODY& body) {
  ForFacesAndEdges(body, RemoveUdfAttribOnEntity);
}
void CleanUp_InitializeBody(const MOD_BODY& body) {
  RemoveUdfAttribsOnBody(body);
}

// ---- numbers

UdfEntityIdAttrib* FindUdfEntityIdAttrib(const MOD_ENT& entity) {
  return g_entityIds.Find(entity);
}
UdfEntityIdAttrib* AttachUdfEntityIdAttrib(const MOD_ENT& entity, int id) {
  // The caller has to read Id from the result: an entity that has 3 and is given 7 still has 3.
  if (UdfEntityIdAttrib* const known = FindUdfEntityIdAttrib(entity)) return known;
  UdfEntityIdAttrib* const attrib = g_entityIds.Attach(entity);
  if (attrib) attrib->Id = id;
  return attrib;
}
void RemoveUdfEntityIdAttrib(const MOD_ENT& entity) {
  delete FindUdfEntityIdAttrib(entity);
}

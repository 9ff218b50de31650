#include "udf/faces/attributes.h"

#include "udf/faces/entity_ids.h"

namespace {

enum Type { kPartLink, kTemplateFace, kTemplateName, kMark, kClueFace, kEntityId, kNumTypes };

/// The three types that nothing is attached under are there for hosts that look for them.
constexpr const char* kNames[kNumTypes] = {"UDF_LNK_PARTLINK_ATTRIB",   "UdfTemplateFaceAttrib",
                                           "UdfTemplateNameAttrib",     "KVR_UDFFEATURE_ATTRIBUTE",
                                           "UdfTemplateClueFaceAttrib", "UDF_ENTITY_ID_ATTRIB"};

class AttributeTypes {
 public:
  ~AttributeTypes() { Remove(); }
  void Remove() {
    for (MOD_ATTRIB_DEF*& type : m_types) MOD_ATTRIB_DEF::remove_attrib_type(type);
  }
  MOD_ATTRIB_DEF& Define(Type type, const MOD_ENT& anchor) {
    if (!m_types[type]) m_types[type] = MOD_ATTRIB_DEF::define_attrib_type(kNames[type], anchor);
    return *m_types[type];
  }
  MOD_ATTRIB* Find(Type type, const MOD_ENT& entity) const { return MOD_ATTRIB::find_attrib(entity, m_types[type]); }

 private:
  MOD_ATTRIB_DEF* m_types[kNumTypes] = {};
};
AttributeTypes types;

template <class Attribute>
Attribute* Attach(Type type, const MOD_ENT& entity) {
  return entity.data() ? new Attribute(entity, types.Define(type, entity)) : nullptr;
}

template <class Work>
void ForFacesAndEdges(const MOD_BODY& body, const Work& work) {
  MODENT_LIST entities;
  body.all_faces(entities);
  body.all_edges(entities);
  for (const MOD_ENT& entity : entities) work(entity);
}

MOD_ENT SourceOf(const MOD_ENT& copy) {
  const MOD_ATTRIB* const link = types.Find(kPartLink, copy);
  return link ? static_cast<const PartlinkAttrib*>(link)->source : MOD_ENT();
}

}  // namespace

void DefineUdfAttributeTypes(const MOD_ENT& anchor) {
  for (int type = 0; type < kNumTypes; ++type) types.Define(static_cast<Type>(type), anchor);
}
void RemoveUdfAttributeTypes() {
  types.Remove();
}

// ---- part links

MOD_ATTRIB* PartlinkAttrib::clone(bool) const {
  return new PartlinkAttrib(*this);
}

MOD_BODY CopyBodyWithPartLinks(const MOD_BODY& body) {
  ForFacesAndEdges(body, [](const MOD_ENT& entity) {
    if (PartlinkAttrib* const link = Attach<PartlinkAttrib>(kPartLink, entity)) link->source = entity;
  });
  const MOD_BODY copy = body.copy();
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
  ForFacesAndEdges(body, [](const MOD_ENT& entity) { delete types.Find(kPartLink, entity); });
}

// ---- marks of templates

MOD_ATTRIB* UdfFaceAttribute::clone(bool split) const {
  return split ? nullptr : new UdfFaceAttribute(*this);
}
MOD_ATTRIB* UdfEdgeAttribute::clone(bool split) const {
  return split ? nullptr : new UdfEdgeAttribute(*this);
}

UdfAttribute* QueryUdfAttibOnEntity(const MOD_ENT& entity) {
  return static_cast<UdfAttribute*>(types.Find(kMark, entity));
}
UdfFaceAttribute* AttachUdfFaceAttrib(const FRFACE& face) {
  return Attach<UdfFaceAttribute>(kMark, face);
}
UdfEdgeAttribute* AttachUdfEdgeAttrib(const FREDGE& edge) {
  return Attach<UdfEdgeAttribute>(kMark, edge);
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
  return static_cast<UdfEntityIdAttrib*>(types.Find(kEntityId, entity));
}
UdfEntityIdAttrib* AttachUdfEntityIdAttrib(const MOD_ENT& entity, int id) {
  if (UdfEntityIdAttrib* const known = FindUdfEntityIdAttrib(entity)) return known;
  UdfEntityIdAttrib* const attrib = Attach<UdfEntityIdAttrib>(kEntityId, entity);
  if (attrib) attrib->Id = id;
  return attrib;
}
void RemoveUdfEntityIdAttrib(const MOD_ENT& entity) {
  delete FindUdfEntityIdAttrib(entity);
}

/*
 * Keeps a mark on rib edges through one attribute type shared by all functions here. Finding,
 * attaching and removing all go through QueryFRRibEdgeAttrib, which defines the type first.
 */
#include "fr/ribs.h"
#include "topology/attribute_type.h"

namespace {

AttributeType<FRRibEdgeAttribute> g_marks("KVR_RIBFEATURE_ATTRIBUTE");

}  // namespace

FRRibAttribute::~FRRibAttribute() = default;
FRRibEdgeAttribute::~FRRibEdgeAttribute() = default;

void DefineRibAttribType(const MOD_ENT& anchor) {
  g_marks.Define(anchor);
}

void RemoveRibAttribType() {
  g_marks.Remove();
}

FRRibEdgeAttribute* QueryFRRibEdgeAttrib(const MOD_EDGE& edge) {
  DefineRibAttribType(edge);
  return g_marks.Find(edge);
}

FRRibEdgeAttribute* AttachFRRibEdgeAttrib(const MOD_EDGE& edge) {
  FRRibEdgeAttribute* const mark = QueryFRRibEdgeAttrib(edge);
  // An existing mark is reused, so attaching twice doesn't add a second one.
  return mark ? mark : g_marks.Attach(edge);
}

void RemoveFRRibEdgeAttrib(const MOD_ENT& entity) {
  delete QueryFRRibEdgeAttrib(MOD_EDGE(entity));
}

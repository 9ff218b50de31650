/*
 * Marks faces with the fillet feature recognized on them, and keeps copies of fillets with negated
 * radii. A mark with a null feature differs from no mark: TagFilletFaces leaves it on faces that
 * were passed in but have no fillet. The copies are made on first request and live until they are
 * cleared.
 */
#include "pockets/model/fillet_tags.h"

#include <map>

#include "cfl/interface/attribute_types.h"
#include "pockets/pool/pocket_util.h"

namespace {

CflAttribTypeHandle g_face("KVR_MCPOCKET_CFL_FACE_ATTRIBUTE");
CflAttribTypeHandle g_edge("KVR_MCPOCKET_EDGE_ATTRIBUTE");  // the session's as well; nothing hangs on edges

// Keyed by the address of the original. Clear it when originals are deleted, or a new feature at
// the same address would get the old copy.
std::map<const CflFeature*, std::unique_ptr<CflFeature>> g_negated;

/// 0 when the face can't take a mark, or has one.
int Mark(const MOD_FACE& face, CflFeature* feature) {
  if (!g_face.Get() || face.isNULL() || QueryMcPocketCflFaceAttrib(face)) return 0;
  new McPocketCflFaceAttrib(face, *g_face.Get(), feature);
  return 1;
}

}  // namespace

McPocketCflFaceAttrib::McPocketCflFaceAttrib(const MOD_ENT& face, const MOD_ATTRIB_DEF& type, CflFeature* feature)
    : MOD_ATTRIB(face, type), m_feature(feature) {}
McPocketCflFaceAttrib::~McPocketCflFaceAttrib() = default;

void DefineFilletTagTypes(const MOD_ENT& anchor) {
  g_face.Define(anchor);
  g_edge.Define(anchor);
}

void RemoveFilletTagTypes() {
  g_face.Remove();
  g_edge.Remove();
}

McPocketCflFaceAttrib* QueryMcPocketCflFaceAttrib(const MOD_FACE& face) {
  return static_cast<McPocketCflFaceAttrib*>(MOD_ATTRIB::find_attrib(face, g_face.Get()));
}

// Given faces F1, F2 and two features on F1, the first feature marks F1, the second is refused and
// deleted, and F2 gets a null mark. Afterwards features holds just the first.
void TagFilletFaces(AFREntList<FRFACE> faces, AFRList<CflFeature*>& features) {
  AFRList<CflFeature*> marked, refused;
  for (CflFeature* feature : features) {
    if (!feature) continue;
    const FRFACE face = feature->GetFeatureData()->GetFace();
    (Mark(face, feature) ? marked : refused).Append(feature);
    faces.Remove(face);
  }
  for (const FRFACE& face : faces) Mark(face, nullptr);
  CflDeleteFeatures(refused);
  features = marked;
}

void RemoveFilletFaceTags(const MOD_BODY& body) {
  MODENT_LIST faces;
  body.all_faces(faces);
  // Deleting null does nothing, so unmarked faces need no check.
  for (const MOD_ENT& face : faces) delete QueryMcPocketCflFaceAttrib(face);
}

void ClearFilletFaceTags() {
  g_face.DeleteAttributes();
}

CflFeature* NegatedFillet(CflFeature* feature) {
  // The lookup inserts an empty entry for a new feature, and the reference lets it be filled in
  // place.
  std::unique_ptr<CflFeature>& copy = g_negated[feature];
  if (!copy) {
    copy.reset(feature->Copy());
    AFRList<CflFeature*> one;
    one.Append(copy.get());
    McPocketUtil().NegateFilletRadii(one);
  }
  // The cache keeps ownership; the pointer is valid until ClearNegatedFillets.
  return copy.get();
}

void ClearNegatedFillets() {
  g_negated.clear();
}

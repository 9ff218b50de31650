#include "pockets/pool/fillet_tags.h"

#include <map>
#include <tuple>

#include "fr/modeler/body_version.h"
#include "fr/topology.h"
#include "pockets/pool/pocket_util.h"
#include "topology/attribute_type.h"

namespace {

AttributeType<McPocketCflFaceAttrib> g_face("KVR_MCPOCKET_CFL_FACE_ATTRIBUTE");
AnyAttributeType g_edge("KVR_MCPOCKET_EDGE_ATTRIBUTE");  // the session's as well; nothing hangs on edges

/// A fillet as it is now. Once it is deleted, another may come to lie at its address.
using FilletKey = std::tuple<long, const MDLFace*, const CflFeature*>;  // with the version of its body
std::map<FilletKey, std::unique_ptr<CflFeature>> g_negated;

/// What the marks tell of, as far as it is known.
struct Marked {
  long version = 0;  // of the body
  int sense = 0;
  bool operator==(const Marked& other) const { return version == other.version && sense == other.sense; }
} g_marked;

/// 0 when the face can't take a mark, or has one.
int Mark(const MOD_FACE& face, CflFeature* feature) {
  return g_face.IsDefined() && !QueryMcPocketCflFaceAttrib(face) && g_face.Attach(face, feature);
}

/// Whether the way up from the foot of a wall ends at a face that looks the same way as the floor
/// below, without a face that hangs over it.
bool LeadsUp(const MOD_COEDGE& foot, const FRUnitVector& up) {
  constexpr int kMostWalls = 4;  // one above the other, and the round of a rim
  const McPocketUtil util;
  MOD_COEDGE from = foot.partner();
  for (int i = 0; i < kMostWalls && !from.isNULL(); ++i) {
    MOD_COEDGE end;
    util.GetOppositeCoedge(from, end, 0);
    const FRUnitVector next = MOD_FACE(end.owner_face_partner()).planar_normal();
    const mil_ed_convexity edge = FREdgeUtil::GetMidConvexity(end.edge());
    if (next == up) return !util.Convexity.IsConcave(edge);
    if (edge == mil_ed_convexity::convex || next % up < -FR_RESABS) return false;
    from = end.partner();
  }
  return false;
}

/// The narrow floor of a groove with leaning sides is cut like a bevel between them. But it lies
/// between two walls, where a bevel lies between a wall and a floor.
bool IsFloor(const CflFeature& blend) {
  const CflFeatureData& where = *blend.GetFeatureData();
  if (blend.GetType() != CflFeatureType::Chamfer || !blend.GetGeom()) return false;
  const FRUnitVector up = MOD_FACE(where.GetFace()).planar_normal();
  const auto& side1 = where.GetSpringCoedges1();
  const auto& side2 = where.GetSpringCoedges2();
  return blend.GetGeom()->GetAngleType() == CflAngleType::Concave && up != FRNullVector && side1.Count() > 0 &&
         side2.Count() > 0 && LeadsUp(side1[0], up) && LeadsUp(side2[0], up);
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
  return g_face.Find(face);
}

void TagFilletFaces(AFREntList<FRFACE> faces, AFRList<CflFeature*>& features) {
  AFRList<CflFeature*> marked, refused;
  for (CflFeature* feature : features) {
    if (!feature) continue;
    if (IsFloor(*feature)) {
      refused.Append(feature);
      continue;
    }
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
  for (const MOD_ENT& face : faces) delete QueryMcPocketCflFaceAttrib(face);
  g_marked = {};
}

void ClearFilletFaceTags() {
  g_face.DeleteAttributes();
  g_marked = {};
}

int CanTagFilletFaces() {
  return g_face.IsDefined();
}

int AreFilletFacesTagged(const AFREntList<FRFACE>& faces) {
  return std::all_of(faces.begin(), faces.end(),
                     [](const MOD_FACE& face) { return QueryMcPocketCflFaceAttrib(face) != nullptr; });
}

void KeepFilletFaceTags(const MOD_BODY& body, const FRMcPocketRecognitionOptions& options) {
  const bool usesTags = options.GetAllowFilletsFlag() == 1 && options.GetFilletRecognizedFlag() != 1;
  const Marked wanted{usesTags ? VersionOf(body) : 0, options.GetBodySenseFlag()};
  if (wanted.version && wanted == g_marked) return;
  ClearFilletFaceTags();
  g_marked = wanted;
}

CflFeature* NegatedFillet(CflFeature* feature) {
  const MOD_FACE face = feature->GetFeatureData()->GetFace();
  std::unique_ptr<CflFeature>& copy = g_negated[{VersionOf(face.body()), face.data(), feature}];
  if (!copy) {
    copy.reset(feature->Copy());
    AFRList<CflFeature*> one;
    one.Append(copy.get());
    McPocketUtil().NegateFilletRadii(one);
  }
  return copy.get();
}

void ClearNegatedFillets() {
  g_negated.clear();
}

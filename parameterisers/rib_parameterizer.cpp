#include <cmath>

#include "fr/parameterisers/param_utils.h"
#include "fr/parameterisers/rib.h"
#include "fr/ribs.h"
#include "fr/topology.h"
#include "parameterisers/plain_copy.h"

namespace {

using Faces = AFREntList<FRFACE>;

/// The one rib that has a face, of any thickness.
class RibAt {
 public:
  explicit RibAt(const MOD_FACE& face) {
    constexpr double kAnyThickness = 10000.0;
    FRRibControls controls;
    controls.SetMaxAllowedRibThickness(kAnyThickness);
    controls.SetAllowFillets(1);
    Faces picked;
    picked.Append(face);
    RfrRecognizeRibsLocal(face.body(), picked, ribs_, controls);
  }
  ~RibAt() { RfrCleanupList(ribs_); }
  RibAt(const RibAt&) = delete;
  RibAt& operator=(const RibAt&) = delete;

  /// Null when there are several, or none.
  FRRibFeature* Get() const { return ribs_.Count() == 1 ? ribs_[0] : nullptr; }
  /// Takes it off its body; its outline is there afterwards.
  const FRRibProfile* Remove() {
    Get()->SetSuppressFlag(1);
    RfrSuppressRibs(MOD_FACE(Get()->GetRibEndFaces1()[0]).body(), ribs_);
    return Get()->GetRibProfile();
  }

 private:
  AFRList<FRRibFeature*> ribs_;
};

void StoreFaces(const FRRibFeature& rib, const PlainCopy& plain, TXPRibFeature& feature) {
  feature.m_EndFaces1 = plain.Originals(rib.GetRibEndFaces1());
  feature.m_EndFaces2 = plain.Originals(rib.GetRibEndFaces2());
  if (!feature.m_EndFaces1.Contains(feature.m_FeatureFaces[0])) std::swap(feature.m_EndFaces1, feature.m_EndFaces2);
  feature.m_ShellFaces = plain.Originals(rib.GetRibShellFaces());
  feature.m_AdjacentSupportFaces = plain.Originals(rib.GetRibSupportFaces());
}

/// Marked blends on the rib, by what they lean on.
void StoreBlends(TXPRibFeature& feature) {
  const TXPParamUtils utils;
  Faces own = feature.m_FeatureFaces, around;
  own.AddUniqueList(feature.m_EndFaces1).AddUniqueList(feature.m_EndFaces2).AddUniqueList(feature.m_ShellFaces);
  FRFaceUtil::GetAdjacentFaces(own, around);
  for (const FRFACE& face : around) {
    CflFeature* blend = QueryCflFeatureFaceAttrib(face);
    const bool on_first = utils.IsSpringFound(feature.m_EndFaces1, blend);
    const bool on_second = utils.IsSpringFound(feature.m_EndFaces2, blend);
    if (on_first && on_second)
      feature.m_TriTangentFillets.AddUnique(blend);
    else if (utils.IsSpringFound(feature.m_AdjacentSupportFaces, blend))
      feature.m_SupportFillets.AddUnique(blend);
    else if (on_first || on_second)
      (on_first ? feature.m_EndFillets1 : feature.m_EndFillets2).AddUnique(blend);
  }
  for (const auto* blends : {&feature.m_EndFillets1, &feature.m_EndFillets2, &feature.m_SupportFillets})
    utils.ParameterizeChamfils(*blends);
}

/// The width of a drafted rib is that of its flat top.
void StoreDraft(const FRRibFeature& rib, TXPRibFeature& feature) {
  const MOD_FACE first(feature.m_EndFaces1[0]), second(feature.m_EndFaces2[0]);
  if (std::abs(feature.m_DraftAngle) < FR_RESABS) return;
  feature.m_DraftPlaneNormal = normalise(first.planar_normal() + second.planar_normal());
  for (const MOD_FACE top : feature.m_ShellFaces) {
    if (!top.is_planar() || !parallel(top.planar_normal(), feature.m_DraftPlaneNormal)) continue;
    feature.m_DraftPlaneFace = top;
    feature.m_DraftPlanePoint = top.get_point_on_face();
    break;
  }
  feature.m_Thickness = rib.GetRibParam()->GetRibThickness();
}

void StoreSizes(const FRRibFeature& rib, TXPRibFeature& feature) {
  double point[3], normal[3];
  rib.GetRibParam()->GetRibMidPlane(point, normal);
  feature.m_MidPlanePoint = FRPosition(point);
  feature.m_MidPlaneNormal = FRUnitVector(normal);
  feature.m_Thickness = rib.GetRibParam()->GetRibThickness();
  feature.m_DraftAngle = rib.GetRibParam()->GetRibDraftAngle();
  StoreDraft(rib, feature);
}

void StoreProfile(const FRRibProfile& profile, TXPRibFeature& feature) {
  MODENT_LIST edges;
  for (const FRRibProfileEdge* record : profile.GetRibOpenEdgeList()) {
    const MOD_EDGE edge(record->GetEdge());
    edges.push(edge);
    double start[3], end[3];
    edge.start_pos().get(start);
    edge.end_pos().get(end);
    feature.m_ProfileSegments.Append(new FRProfileSegment(edge.geometry(), start, end));
  }
  MOD_BODY wire;
  mil_modeler->CreateWireBodyFromEdges(edges, wire);
  feature.m_ProfileBody.Set(wire);
  MODENT_LIST own_edges;
  wire.all_edges(own_edges);
  for (const MOD_EDGE edge : own_edges) feature.m_ProfileEdges.Append(edge);
}

}  // namespace

/// A rib whose top is blended away shows itself on the part without the blends.
int TXPRibParameterizer::BuildChain(const MOD_FACE& picked, MODENT_LIST& rib_faces, MODENT_LIST& others) const {
  if (picked.isNULL()) return 0;
  Faces start;
  start.Append(picked);
  const PlainCopy plain(start);
  const RibAt found(plain.Of(picked));
  const FRRibFeature* rib = found.Get();
  if (!rib) return 0;
  Faces own = rib->GetRibEndFaces(), around = rib->GetRibSupportFaces();
  own.AddUniqueList(rib->GetRibShellFaces()).AddUniqueList(rib->GetRibSharedFaces());
  for (const FRFACE& face : plain.Originals(own)) rib_faces.push(face);
  for (const FRFACE& face : plain.Originals(around.AddUniqueList(rib->GetRibOtherFaces()))) others.push(face);
  return 1;
}

int TXPRibParameterizer::ParameterizeFeature(TXPRibFeature* feature) const {
  if (!feature || feature->m_FeatureFaces.Count() == 0) return 0;
  TXPRibFeature result;
  result.m_FeatureFaces = feature->m_FeatureFaces;
  result.m_OtherFaces = feature->m_OtherFaces;
  result.m_SupportFaces = feature->m_SupportFaces;
  const PlainCopy plain(feature->m_FeatureFaces);
  RibAt found(plain.Of(feature->m_FeatureFaces[0]));
  if (!found.Get()) return 0;
  StoreFaces(*found.Get(), plain, result);
  StoreSizes(*found.Get(), result);
  StoreBlends(result);
  if (const FRRibProfile* profile = found.Remove()) StoreProfile(*profile, result);
  *feature = result;
  return 1;
}

#include "pockets/model/clustering.h"
#include "pockets/profile/profile_builder.h"
#include "topology/sheets.h"

// The sheet on which the pockets of a cluster are drawn: a plane beyond the part, square to the
// axis, that is larger than the part's shadow.

namespace {

/// How far beyond the last pocket's bottom the sheet lies, in extents of the part.
constexpr double kSheetDistance = 1.1;

FRMcPocketFeature* OwnerOf(const FRUtilSheetFeature* feature, const FRMcPocketCluster::Features& pockets) {
  for (FRMcPocketFeature* pocket : pockets)
    if (pocket && pocket->GetSheetFeature() == feature) return pocket;
  return nullptr;
}

/// What is left of the sheet around the pockets reaches all its sides.
int AddBaseSheetFeature(McPocketSheetMaps& maps) {
  const MOD_BODY sheet = maps.SheetBody;
  const FRBox whole = sheet.get_box();
  MODENT_LIST faces;
  sheet.all_faces(faces);
  for (const MOD_FACE face : faces) {
    if (face.get_box() != whole) continue;
    maps.BaseSheetFeature = std::make_unique<FRUtilSheetFeature>();
    maps.BaseSheetFeature->AddFeatureFace(face);
    maps.BaseSheetFeature->SetFeatureLevel(kBaseLevel);
    maps.SheetFeatures.Append(maps.BaseSheetFeature.get());
    return 1;
  }
  return 0;
}

}  // namespace

void McPocketProfileBuilder::BuildClusterPlaneSheet(McPocketClusterModel& model) const {
  const FRMcPocketCluster::Features& pockets = model.Cluster->GetFeatures();
  const FRMcPocketFeature* const last = pockets[pockets.Count() - 1];
  if (!last) return;
  const FRUnitVector axis = AxisOf(*model.Cluster);
  const double extent = ExtentAlong(axis);
  const FRPosition beyond = BottomOf(*last) - axis * (extent * kSheetDistance);
  model.SheetMaps.SheetBody.Set(SheetInPlane(beyond, axis, FRBox(m_box).expand(2 * extent)));
}

int McPocketProfileBuilder::BuildClusterSheetFeatures(McPocketClusterModel& model) const {
  const FRMcPocketCluster::Features& pockets = model.Cluster->GetFeatures();
  const FRVector sweep = AxisOf(*model.Cluster) * (-ExtentAlong(AxisOf(*model.Cluster)) * (kSheetDistance + 1));
  MOD_BODY sheet = model.SheetMaps.SheetBody;
  SheetFeatures made;
  if (m_util.Options.GetEdgeRecognitionFlag()) {
    ProjectProfiles(pockets, sweep, sheet, made);
  } else {
    if (!ImprintSweptProfiles(pockets, sweep, sheet, made)) return 0;
    const FRMcPocketFeature* const only = made.Count() == 1 ? OwnerOf(made[0], pockets) : nullptr;
    if (only && IsBareFloor(*only)) {  // its region alone says nothing about its neighbours
      made.Clear();
      ProjectProfiles(pockets, sweep, sheet, made);
    }
  }
  model.SheetMaps.SheetFeatures = made;
  return AddBaseSheetFeature(model.SheetMaps);
}

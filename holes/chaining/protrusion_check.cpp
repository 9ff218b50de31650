/*
 * Finds out whether a chain borders on a protrusion that isn't part of it. The flags on the
 * features decide first whether the geometry is looked at. After that the outer loops around the
 * chain's faces are searched for a concave edge at the hole end of a mixed feature, with face
 * marks telling the chain's own faces from others.
 */
#include "fr/topology/edge_util.h"
#include "fr/topology/region.h"
#include "holes/chaining/mixed_finishing.h"
#include "holes/model/feature_face_marks.h"
#include "holes/recognizer/mixed_feature_param.h"

namespace {

/// Whether a mixed feature is a hole at the end that the coedge bounds.
bool IsHoleAt(const FRHoleFeature& feature, const FRCOEDGE& coedge) {
  if (feature.GetVolumeType() != FRHoleVolumeType::Mixed || !feature.GetParam()) return false;
  // Stays None when the coedge bounds neither end, and the answer is then no.
  FRHoleVolumeType type = FRHoleVolumeType::None;
  if (feature.GetEndCoedges1().Contains(coedge))
    type = GetMixedTypeEndVolumeType(feature, coedge, feature.GetEndCoedges2()[0]);
  if (feature.GetEndCoedges2().Contains(coedge))
    type = GetMixedTypeEndVolumeType(feature, coedge, feature.GetEndCoedges1()[0]);
  return type == FRHoleVolumeType::Depression;
}

/// The hole end of a mixed feature stands in a corner with something outside the chain.
bool MeetsProtrusion(const FRCOEDGE& boundary) {
  const MOD_COEDGE coedge(boundary);
  if (FREdgeUtil::GetMidConvexity(coedge.edge()) != mil_ed_convexity::concave) return false;
  FRHoleFeatureFaceAttrib* const mark = FindFRHoleFeatureFaceAttrib(coedge.owner_face());
  // An unmarked partner face belongs to none of the chain's features; a marked one is a step
  // inside the chain.
  if (!mark || FindFRHoleFeatureFaceAttrib(coedge.owner_face_partner())) return false;
  const HoleFeatures& owners = mark->GetFeatures();
  return std::any_of(owners.begin(), owners.end(),
                     [&](const FRHoleFeature* owner) { return owner && IsHoleAt(*owner, boundary); });
}

}  // namespace

int CheckChainProtrusions(const FRHoleChain* chain) {
  // No chain counts as a hit, which makes the caller reject.
  if (!chain) return 1;
  const HoleFeatures& features = chain->GetFeatures();
  const bool isFlagged = std::any_of(features.begin(), features.end(), [](const FRHoleFeature* feature) {
    return feature && feature->GetInteractingProtrusion();
  });
  if (!isFlagged) return 0;
  if (features.Count() == 1) return 1;

  // The marks have to last until the loops are searched, because MeetsProtrusion finds the owners
  // of a face through them.
  const MarkedFeatureFaces marked(features);
  AFREntList<FRFACE> faces;
  chain->GetFeatureFaces(faces, 0);
  const FRRegion region(faces);
  // The search for corners is made only when the faces don't have exactly one outer loop.
  if (region.GetOuterLoops().Count() == 1) return 0;
  for (const FRBoundary* loop : region.GetOuterLoops()) {
    AFREntList<FRCOEDGE> coedges;
    loop->GetBoundaryCoedges(coedges);
    if (std::any_of(coedges.begin(), coedges.end(), MeetsProtrusion)) return 1;
  }
  return 0;
}

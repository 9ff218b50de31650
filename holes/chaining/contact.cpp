/*
 * Finds where features touch, and uses it to place and turn mixed features. FindContactCoedge is
 * the base: it looks for an edge that one feature's wall or open end shares with the wall of
 * another. Whether an end counts as open depends on the marks its face carries, so the answer can
 * change with the set of features marked at the time. OrientMixedFeaturesByContact sets these
 * marks itself, while the comparison works with those it finds.
 */
#include "holes/chaining/contact.h"

#include "fr/topology/edge_util.h"
#include "holes/model/feature_face_marks.h"
#include "holes/model/reverse_feature.h"
#include "holes/recognizer/mixed_feature_param.h"

namespace {

bool IsWallOfMarkedFeature(const FRFACE& face) {
  FRHoleFeatureFaceAttrib* const mark = FindFRHoleFeatureFaceAttrib(face);
  if (!mark) return false;
  const HoleFeatures& owners = mark->GetFeatures();
  // The mark alone isn't enough, as the face may belong to its owner in another role, such as an
  // end. Only a shell face counts as a wall.
  return std::any_of(owners.begin(), owners.end(),
                     [&](const FRHoleFeature* owner) { return owner && owner->GetShellFaces().Contains(face); });
}

bool IsMixed(const FRHoleFeature& feature) {
  return feature.GetVolumeType() == FRHoleVolumeType::Mixed;
}

FRPosition Middle(const FRHoleParam& param) {
  return interpolate(param.FeatureLowerMaxExtent(), param.FeatureUpperMaxExtent(), 0.5);
}

FRPosition OnAxis(const FRPosition& point, const FRHoleParam& param) {
  return point.project(param.AxisPostion(), param.Axis());
}

/// Where a mixed feature stands on its axis: at its contact with the other one, or at the
/// end where it is a hole. 0 without ends.
int PlaceMixedFeature(const FRHoleFeature& feature, const FRHoleFeature& other, FRPosition& place) {
  if (feature.GetEndCoedges1().Count() == 0 || feature.GetEndCoedges2().Count() == 0) return 0;
  const FRHoleParam& param = *feature.GetParam();
  const MOD_COEDGE contact = FindContactCoedge(&other, &feature);
  if (!contact.isNULL()) {
    // Between two mixed features the place stays as the caller set it, since their comparison goes
    // by radius and doesn't use it.
    if (!IsMixed(other)) place = OnAxis(contact.mid_pos(), param);
    return 1;
  }
  const MOD_COEDGE end1(feature.GetEndCoedges1()[0]), end2(feature.GetEndCoedges2()[0]);
  // If neither end is a hole, the place stays at the middle that the caller filled in.
  if (GetMixedTypeEndVolumeType(feature, end2, end1) == FRHoleVolumeType::Depression) {
    place = OnAxis(end2.mid_pos(), param);
  } else if (GetMixedTypeEndVolumeType(feature, end1, end2) == FRHoleVolumeType::Depression) {
    place = OnAxis(end1.mid_pos(), param);
  }
  return 1;
}

FRPosition FarEnd(const FRHoleParam& param, const FRUnitVector& chainAxis) {
  // The end farther along the chain is the upper extent for a feature that runs with it, and the
  // lower extent for one that runs against it.
  const bool runsAlong = (param.Axis() - chainAxis).len() < FR_KERN_RESABS;
  return runsAlong ? param.FeatureUpperMaxExtent() : param.FeatureLowerMaxExtent();
}

bool IsNull(const FRVector& v) {
  return std::abs(v.x()) < FR_KERN_RESABS && std::abs(v.y()) < FR_KERN_RESABS && std::abs(v.z()) < FR_KERN_RESABS;
}

/// Exchanges what stands at the two ends, while axis and extents stay.
void ExchangeEnds(FRHoleFeature& feature) {
  // Axis and extents are turned twice, here and by the reversal below, and so end up as they were.
  // Only the ends remain exchanged.
  TurnAxis(*feature.GetParam());
  ReverseFRHoleFeature(&feature);
}

}  // namespace

void TurnAxis(FRHoleParam& param) {
  // Kept aside, because the upper extent is overwritten before the lower one takes its value. An
  // axis +z with extents 0 and 10 becomes -z with lower extent 10 and upper extent 0.
  const FRPosition upper = param.FeatureUpperMaxExtent();
  param.SetAxis(-FRVector(param.Axis()));
  param.SetFeatureUpperMaxExtent(param.FeatureLowerMaxExtent());
  param.SetFeatureLowerMaxExtent(upper);
}

void CollectOpenEndFaces(const AFREntList<FRFACE>& shell, const AFREntList<FRFACE>& ends, AFREntList<FRFACE>& open) {
  for (const FRFACE& wall : shell)
    for (const FRFACE& end : ends)
      if (!MOD_FACE(wall).find_common_coedge(end).isNULL() && !IsWallOfMarkedFeature(end)) open.Append(end);
}

MOD_COEDGE FindContactCoedge(const FRHoleFeature* a, const FRHoleFeature* b) {
  if (!a || !b) return {};
  AFREntList<FRFACE> ends;
  for (const auto* list :
       {&a->GetEndFaces1(), &a->GetEndFaces2(), &a->GetSupportEndFaces1(), &a->GetSupportEndFaces2()})
    ends.AddList(*list);
  AFREntList<FRFACE> touching = a->GetShellFaces();
  // Starts from the shell faces and appends the open ends, so a direct contact between two walls
  // is found before one across an end face.
  CollectOpenEndFaces(a->GetShellFaces(), ends, touching);
  for (const FRFACE& face : touching)
    for (const FRFACE& wall : b->GetShellFaces()) {
      const MOD_COEDGE contact = MOD_FACE(face).find_common_coedge(wall);
      if (!contact.isNULL()) return contact;
    }
  return {};
}

bool IsConvexContact(const MOD_COEDGE& coedge) {
  const mil_ed_convexity convexity = FREdgeUtil::GetMidConvexity(coedge.edge());
  return convexity == mil_ed_convexity::convex || convexity == mil_ed_convexity::smoothConvex ||
         convexity == mil_ed_convexity::knife;
}

int CompareMixedFeaturesAlongChainAxis(const FRHoleFeature* a, const FRHoleFeature* b) {
  if (!a || !b || !a->GetParam() || !b->GetParam()) return -1;
  const FRHoleParam &paramA = *a->GetParam(), &paramB = *b->GetParam();
  FRPosition placeA = Middle(paramA), placeB = Middle(paramB);
  // Middles serve as places until a mixed feature finds a better one. One without end coedges
  // can't be placed, and the answer is -1, as for missing parameters.
  if (IsMixed(*a) && !PlaceMixedFeature(*a, *b, placeA)) return -1;
  if (IsMixed(*b) && !PlaceMixedFeature(*b, *a, placeB)) return -1;
  if (!a->GetChain()) return -1;
  double direction[3];
  a->GetChain()->GetFeatureChainAxis(direction);
  const FRUnitVector axis(direction);

  const bool isOneMixed = IsMixed(*a) || IsMixed(*b), areBothMixed = IsMixed(*a) && IsMixed(*b);
  // Plain features are compared by their far ends, not by their middles, which only serve as a
  // partner's place beside a mixed feature.
  if (!isOneMixed) {
    placeA = FarEnd(paramA, axis);
    placeB = FarEnd(paramB, axis);
  }
  // For two mixed features the difference is set to null on purpose, which sends them to the
  // comparison by radius below. A single mixed feature gets there only if it stands at the same
  // place as the other one.
  const FRVector back = areBothMixed ? FRNullVector : placeA - placeB;
  if (!isOneMixed || !IsNull(back)) return normalise(back) % axis < 0 ? 1 : -1;
  return paramA.GetRadius() > paramB.GetRadius() + FR_KERN_RESABS ? 1 : -1;
}

int OrientMixedFeaturesByContact(const HoleFeatures& features) {
  const MarkedFeatureFaces marked(features);
  // Null for the first feature, where FindContactCoedge answers a null coedge, so the first one
  // keeps its ends. The same happens after a null entry.
  const FRHoleFeature* before = nullptr;
  for (FRHoleFeature* feature : features) {
    if (feature && feature->GetParam() && IsMixed(*feature)) {
      const MOD_COEDGE contact = FindContactCoedge(before, feature);
      // The contact is a coedge of the feature before, so its partner is the one on this feature's
      // side. If that isn't among the coedges of end 2, the ends are exchanged.
      if (!contact.isNULL() && !feature->GetEndCoedges2().Contains(contact.partner())) ExchangeEnds(*feature);
    }
    before = feature;
  }
  return 1;
}

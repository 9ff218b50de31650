/*
 * Works out how features touch: as cross features on one axis, as parent and child, or as
 * intersecting neighbours. Faces are marked with their features first, so that a face found at an
 * end or beside a wall leads back to its owners. Relations across ends are settled before those
 * across sides, which take only pairs still unrelated. Once chains exist, ResolveIntersections
 * turns some of the intersections into parents and children.
 */
#include "holes/chaining/relations.h"

#include "foundation/entity_lists.h"
#include "fr/topology/face_util.h"
#include "holes/model/feature_face_marks.h"
#include "holes/model/feature_kinds.h"

namespace {

AFREntList<FRFACE> SupportEndFaces(const FRHoleFeature& feature) {
  AFREntList<FRFACE> faces = feature.GetSupportEndFaces1();
  return faces.AddUniqueList(feature.GetSupportEndFaces2());
}

// Works only while a MarkedFeatureFaces is alive; unmarked faces add no owner.
HoleFeatures OwnersOf(const AFREntList<FRFACE>& faces) {
  HoleFeatures owners;
  for (const FRFACE& face : faces)
    if (FRHoleFeatureFaceAttrib* mark = FindFRHoleFeatureFaceAttrib(face)) owners.AddUniqueList(mark->GetFeatures());
  return owners;
}

bool IsRoundedEdge(const FRHoleFeature& feature) {
  bool meetsRound = false;
  for (const FRFACE& end : SupportEndFaces(feature)) {
    // A single end face that belongs to a feature is enough to keep the torus.
    if (FindFRHoleFeatureFaceAttrib(end)) return false;
    meetsRound |= MOD_FACE(end).analytic_type() == mil_surf_type::cone;
  }
  return meetsRound;
}

double LargerEndRadius(const FRHoleParam& param) {
  return std::max(std::abs(param.GetRadiusAtExtent1()), std::abs(param.GetRadiusAtExtent2()));
}

/// The smaller of two radii that isn't 0.
double GoverningRadius(double a, double b) {
  // With one radius 0 the sum is the other one: 0 and 4 give 4, while 3 and 4 give 3. The result
  // is 0 only when both are, and the tolerances then stay unscaled.
  if (a == 0 || b == 0) return a + b;
  return std::min(a, b);
}

/// How far apart two nearly parallel axes are, measured where the features end.
double AxisDistance(const FRHoleFeature& f, const FRHoleFeature& g) {
  const FRHoleParam &p = *f.GetParam(), &q = *g.GetParam();
  double distance = 0;
  for (const auto* coedges : {&f.GetEndCoedges1(), &f.GetEndCoedges2(), &g.GetEndCoedges1(), &g.GetEndCoedges2()}) {
    if (coedges->Count() == 0) continue;
    // One point of each end is dropped onto both axes, and the gap between its two feet is
    // measured. Taking the largest gap lets a slight tilt show at the far end. Ends without
    // coedges are passed over, and with none at all the distance is 0.
    const FRPosition start = MOD_COEDGE((*coedges)[0]).start_pos();
    distance =
        std::max(distance, start.project(p.AxisPostion(), p.Axis()).distance(start.project(q.AxisPostion(), q.Axis())));
  }
  return distance;
}

/// The axis comes from geometry that is only nearly a cylinder, cone or torus.
bool HasFittedAxis(const FRHoleFeature& feature) {
  const FRHoleFeatureType type = feature.GetFeatureType();
  return type == FRHoleFeatureType::CylinderSimplified || type == FRHoleFeatureType::ConeSimplified ||
         type == FRHoleFeatureType::TorusSimplified;
}

/// An earlier call may have related the feature to others than those chained now, which may be gone.
void ForgetOthers(FRHoleFeature& feature, const HoleFeatures& features) {
  for (HoleFeatures* related : {&feature.GetCrossFeatures(), &feature.GetChildFeatures(), &feature.GetParentFeatures(),
                                &feature.GetIntersectingFeatures()}) {
    // The old pointers are only looked up in the list, not followed, as their features may no
    // longer exist.
    HoleFeatures kept;
    for (FRHoleFeature* other : *related)
      if (features.Contains(other)) kept.Append(other);
    *related = kept;
  }
}

void RelateAcrossSides(FRHoleFeature& feature) {
  AFREntList<FRFACE> around;
  FRFaceUtil::GetAdjacentFaces(feature.GetShellFaces(), around);
  around.RemoveList(feature.GetShellFaces());
  for (FRHoleFeature* other : OwnersOf(around)) {
    if (other == &feature || other->GetVolumeType() != feature.GetVolumeType()) continue;
    // Looking from one side is enough, because RelateAcrossEnds writes each relation into both
    // features.
    if (AreFeaturesRelated(&feature, other)) continue;
    feature.AddIntersectingFeature(other);
    other->AddIntersectingFeature(&feature);
  }
}

}  // namespace

void FilterToroidalFeatures(HoleFeatures& features) {
  HoleFeatures edges;
  // IsRoundedEdge tells holes from other faces by these marks, so they have to be set before the
  // loop. The edges are removed after it, which leaves the list alone while it is walked.
  const MarkedFeatureFaces marked(features);
  for (FRHoleFeature* feature : features)
    if (feature && IsToroidal(feature->GetFeatureType()) && IsRoundedEdge(*feature)) edges.Append(feature);
  features.RemoveList(edges);
}

int AreFeaturesRelated(const FRHoleFeature* f, const FRHoleFeature* g) {
  if (!f || !g) return 0;
  auto* const related = const_cast<FRHoleFeature*>(g);
  return f->GetParentFeatures().Contains(related) || f->GetChildFeatures().Contains(related) ||
         f->GetCrossFeatures().Contains(related);
}

/// Small features get tighter tolerances, so that the holes of a fine grid don't run into one.
int FRHoleChainer::AreFeaturesCoaxial(const FRHoleFeature* f, const FRHoleFeature* g) const {
  if (!f || !g || !f->GetParam() || !g->GetParam()) return 0;
  double angleTolerance = m_controls.GetAngleTolerance();
  double positionTolerance = m_controls.GetPositionTolerance();
  const double radius = GoverningRadius(LargerEndRadius(*f->GetParam()), LargerEndRadius(*g->GetParam()));
  if (radius != 0) {
    // With a factor of 10 and a radius of 0.5 neither tolerance exceeds 0.05, however large the
    // controls set it.
    angleTolerance = std::min(angleTolerance, radius / m_controls.GetToleranceFactor());
    positionTolerance = std::min(positionTolerance, radius / m_controls.GetToleranceFactor());
  }
  // The cross product of two unit vectors is as long as the sine of their angle, so axes that
  // point opposite ways pass as well.
  if ((FRVector(f->GetParam()->Axis()) * FRVector(g->GetParam()->Axis())).len() >= angleTolerance) return 0;
  // This has to follow the scaling by radius, which would otherwise shrink the allowance for
  // fitted axes again.
  if (HasFittedAxis(*f) || HasFittedAxis(*g)) positionTolerance = std::max(positionTolerance, FR_SPLINE_POS_TOL);
  return AxisDistance(*f, *g) < positionTolerance;
}

/// Where a feature's end opens into a face of another one: on one axis they go on into each
/// other, otherwise the one that ends is the child.
void FRHoleChainer::RelateAcrossEnds(FRHoleFeature& feature) const {
  const AFREntList<FRFACE> ends = SupportEndFaces(feature);
  for (FRHoleFeature* other : OwnersOf(ends)) {
    // Unless mixed chains are allowed, a hole and a boss get no relation here, not even as parent
    // and child.
    if (m_controls.GetAllowMixedChainsFlag() == 0 && other->GetVolumeType() != feature.GetVolumeType()) continue;
    if (AreFeaturesCoaxial(&feature, other)) {
      // These links are what TakeGroup follows, so they decide which features share a chain.
      feature.AddCrossFeature(other);
      other->AddCrossFeature(&feature);
      continue;
    }
    const bool endOnEachOther =
        HoldsAny(other->GetShellFaces(), ends) && HoldsAny(feature.GetShellFaces(), SupportEndFaces(*other));
    // When each ends in the other's wall, neither can be called the child. RelateAcrossSides may
    // still record the two as intersecting.
    if (endOnEachOther) continue;
    feature.AddParentFeature(other);
    other->AddChildFeature(&feature);
  }
}

int FRHoleChainer::BuildFeatureRelations(const HoleFeatures& features) const {
  for (FRHoleFeature* feature : features)
    if (feature) ForgetOthers(*feature, features);
  const MarkedFeatureFaces marked(features);
  for (FRHoleFeature* feature : features)
    if (feature) RelateAcrossEnds(*feature);
  // Needs the loop above to be complete: a relation may be found only from the later feature of a
  // pair, and the earlier one would be called intersecting too soon.
  for (FRHoleFeature* feature : features)
    if (feature) RelateAcrossSides(*feature);
  return 1;
}

void ResolveIntersections(const HoleChains& chains) {
  for (const FRHoleChain* chain : chains) {
    if (!chain) continue;
    for (FRHoleFeature* feature : HoleFeatures(chain->GetFeatures())) {
      if (!feature) continue;
      const AFREntList<FRFACE> ends = SupportEndFaces(*feature);
      // Walks a copy, since entries are taken out of the feature's own list below.
      for (FRHoleFeature* other : HoleFeatures(feature->GetIntersectingFeatures())) {
        AFREntList<FRFACE> faces;
        if (other) other->GetFeatureFaces(faces, 0);
        // An end of the feature that lies in a face of the other leaves the pair intersecting.
        if (!other || HoldsAny(faces, ends)) continue;
        other->AddParentFeature(feature);
        feature->AddChildFeature(other);
        // Both links go, so the pair isn't met again from the other side and related the opposite
        // way.
        feature->RemoveIntersectingFeature(other);
        other->RemoveIntersectingFeature(feature);
      }
    }
  }
}

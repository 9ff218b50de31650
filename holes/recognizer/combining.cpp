/*
 * Takes one feature at a time from a work list, groups it with the rest on its axis and surface,
 * and picks the deepest of the group. The members within its extent are checked against it, and a
 * copy of the deepest then collects their faces, edges, relations and end types. The caller's list
 * changes only at the end, when the combined features replace their pieces and the pieces are
 * deleted. Pieces that don't fit together stay in the list.
 */
#include "holes/model/reverse_feature.h"
#include "holes/recognizer/extents.h"
#include "holes/recognizer/recognizer.h"
#include "holes/recognizer/wall_geometry.h"
#include "holes/recognizer/wrap_angle.h"

// A hole that other features cut lengthwise comes out as several features on one surface.
// They are merged around the deepest of them.

namespace {

using Features = AFRList<FRHoleFeature*>;

// The first shell face stands for the whole wall, and the counts are checked before it is read.
bool AreCombinable(const FRHoleFeature* a, const FRHoleFeature* b) {
  if (!a || !b || a->GetVolumeType() != b->GetVolumeType() || !a->GetParam() || !b->GetParam()) return false;
  const FRHoleParam &first = *a->GetParam(), &second = *b->GetParam();
  return IdenticalAxis(first.AxisPostion(), first.Axis(), second.AxisPostion(), second.Axis(), FR_KERN_RESABS) &&
         a->GetShellFaces().Count() != 0 && b->GetShellFaces().Count() != 0 &&
         MOD_FACE(a->GetShellFaces()[0]).geometry_is_same(b->GetShellFaces()[0]);
}

// A feature has to be deeper by more than the tolerance to take over, so of equal depths the first
// in the group stays.
FRHoleFeature* DeepestOf(const Features& group) {
  FRHoleFeature* deepest = nullptr;
  for (FRHoleFeature* feature : group)
    if (feature->GetParam() &&
        (!deepest || feature->GetParam()->GetDepth() > deepest->GetParam()->GetDepth() + FR_KERN_RESABS))
      deepest = feature;
  return deepest;
}

Features WithinExtentOf(const FRHoleFeature& deepest, const Features& group) {
  const FRHoleParam& param = *deepest.GetParam();
  Features within;
  for (FRHoleFeature* feature : group)
    if (feature != &deepest &&
        HasExtentPointOnSegment(feature, param.FeatureLowerMaxExtent(), param.FeatureUpperMaxExtent()))
      within.Append(feature);
  return within;
}

/// The more open end of a hole, and the more closed one of a boss, belong to end 2.
void NormaliseDirection(FRHoleFeature* feature) {
  // A hole with a convex end 1 and a concave end 2 is turned; with two convex ends it stays. A
  // second call changes nothing.
  const FRHoleEndType end1 = feature->GetEndType1(), end2 = feature->GetEndType2();
  const bool hole = feature->GetVolumeType() == FRHoleVolumeType::Depression && end1 == FRHoleEndType::Convex &&
                    end2 != FRHoleEndType::Convex;
  const bool boss = feature->GetVolumeType() == FRHoleVolumeType::Protrusion && end1 == FRHoleEndType::Concave &&
                    end2 != FRHoleEndType::Concave;
  if (hole || boss) ReverseFRHoleFeature(feature);
}

bool MayBeOneHole(const FRHoleFeature* deepest, const Features& members) {
  for (const FRHoleFeature* member : members) {
    ExtentRelation relation = ExtentRelation::None;
    if (!ClassifyExtentRelationWithEnds(deepest, member, relation)) return false;
    // The range test relies on the order in which ExtentRelation lists its values.
    if (relation < ExtentRelation::SameSpan || relation > ExtentRelation::SharesUpperEnd) return false;
  }
  return members.Count() != 0;
}

/// Collects what the members say of one end of the combined hole.
class CombinedEnd {
 public:
  // The deepest feature's own end comes first, and distances are measured from it. With least
  // extents at 0, 2 and 5 along the axis, the one at 5 is kept.
  CombinedEnd(FRHoleEndType type, const FRPosition& least) : m_first(least), m_farthest(least) { Count(type); }
  void Add(FRHoleEndType type, const FRPosition& least) {
    Count(type);
    if (least.distance(m_first) > m_farthest.distance(m_first) + FR_KERN_RESABS) m_farthest = least;
  }
  FRHoleEndType Type() const {
    // Concave and convex together make Both, while None adds nothing: Concave and None give
    // Concave.
    if (m_both || (m_concave && m_convex)) return FRHoleEndType::Both;
    return m_concave ? FRHoleEndType::Concave : m_convex ? FRHoleEndType::Convex : FRHoleEndType::None;
  }
  const FRPosition& Least() const { return m_farthest; }

 private:
  void Count(FRHoleEndType type) {
    m_concave = m_concave || type == FRHoleEndType::Concave;
    m_convex = m_convex || type == FRHoleEndType::Convex;
    m_both = m_both || type == FRHoleEndType::Both;
  }
  bool m_concave = false, m_convex = false, m_both = false;
  FRPosition m_first, m_farthest;
};

void TakeRelations(FRHoleFeature& combined, const FRHoleFeature& member) {
  combined.GetCrossFeatures().AddUniqueList(member.GetCrossFeatures());
  combined.GetChildFeatures().AddUniqueList(member.GetChildFeatures());
  combined.GetParentFeatures().AddUniqueList(member.GetParentFeatures());
  combined.GetIntersectingFeatures().AddUniqueList(member.GetIntersectingFeatures());
}

void TakeEnd1(FRHoleFeature& combined, const FRHoleFeature& member) {
  combined.GetEndCoedges1().AddUniqueList(member.GetEndCoedges1());
  combined.GetEndFaces1().AddUniqueList(member.GetEndFaces1());
  combined.GetSupportEndFaces1().AddUniqueList(member.GetSupportEndFaces1());
}

void TakeEnd2(FRHoleFeature& combined, const FRHoleFeature& member) {
  combined.GetEndCoedges2().AddUniqueList(member.GetEndCoedges2());
  combined.GetEndFaces2().AddUniqueList(member.GetEndFaces2());
  combined.GetSupportEndFaces2().AddUniqueList(member.GetSupportEndFaces2());
}

bool HasConvexEnds(const FRHoleFeature& feature) {
  return feature.GetEndType1() == FRHoleEndType::Convex && feature.GetEndType2() == FRHoleEndType::Convex;
}

// A deepest feature that isn't partial keeps its angle if it has one. Otherwise the angle is
// worked out from the shell faces of all the pieces, so these have to be gathered first.
double WrapAngleOf(const FRHoleFeature& combined, const FRHoleFeature& deepest) {
  const FRHoleParam& param = *deepest.GetParam();
  if (!deepest.IsPartial() && param.GetWrapAngle() > FR_KERN_RESABS) return param.GetWrapAngle();
  return ComputeFeatureWrapAngle(combined.GetShellFaces(), param.AxisPostion(), param.Axis());
}

/// Null when the members don't fit together; their directions are then as they were.
FRHoleFeature* CombineFeatures(FRHoleFeature* deepest, const Features& members) {
  if (members.Count() == 0) return nullptr;
  // The deepest is turned before the test and stays turned if the test fails; the members are
  // turned only after it.
  NormaliseDirection(deepest);
  if (!MayBeOneHole(deepest, members)) return nullptr;
  // From here on end 1 of a member has to be the same end as end 1 of the deepest, because the
  // ends are merged by number below.
  for (FRHoleFeature* member : members)
    if (member->GetParam()->Axis() == -deepest->GetParam()->Axis()) ReverseFRHoleFeature(member);

  auto* combined = new FRHoleFeature(*deepest);
  const FRHoleParam& own = *deepest->GetParam();
  CombinedEnd end1(deepest->GetEndType1(), own.FirstEndMinExtent());
  CombinedEnd end2(deepest->GetEndType2(), own.SecondEndMinExtent());
  for (const FRHoleFeature* member : members) {
    // Classified again, since members may have been turned after the test.
    const ExtentRelation relation = ClassifyExtentRelation(deepest, member);
    const FRHoleParam& param = *member->GetParam();
    const bool sameSpan = relation == ExtentRelation::SameSpan;
    // The upper end is end 1 here and the lower one end 2. A member with the same span adds to
    // both, and one that shares neither adds nothing to the ends.
    if (sameSpan || relation == ExtentRelation::SharesUpperEnd) {
      TakeEnd1(*combined, *member);
      end1.Add(member->GetEndType1(), param.FirstEndMinExtent());
    }
    if (sameSpan || relation == ExtentRelation::SharesLowerEnd) {
      TakeEnd2(*combined, *member);
      end2.Add(member->GetEndType2(), param.SecondEndMinExtent());
    }
    if (sameSpan) combined->GetVirtualEndFaces().AddUniqueList(member->GetVirtualEndFaces());
    // A piece inside the span with a concave end sets the protrusion flag; one with two convex
    // ends doesn't by itself.
    const bool cutInto = relation == ExtentRelation::Inside && !HasConvexEnds(*member);
    if (member->GetInteractingProtrusion() || cutInto) combined->SetInteractingProtrusion(1);
    combined->GetShellFaces().AddUniqueList(member->GetShellFaces());
    TakeRelations(*combined, *member);
  }
  // The pieces are about to be deleted, so the combined feature must not refer to them.
  Features gone = members;
  gone.AddUnique(deepest);
  for (auto* relations : {&combined->GetCrossFeatures(), &combined->GetChildFeatures(), &combined->GetParentFeatures(),
                          &combined->GetIntersectingFeatures()})
    relations->RemoveList(gone);

  combined->SetEndType1(end1.Type());
  combined->SetEndType2(end2.Type());
  combined->GetParam()->SetFirstEndMinExtent(end1.Least());
  combined->GetParam()->SetSecondEndMinExtent(end2.Least());
  combined->GetParam()->SetWrapAngle(WrapAngleOf(*combined, *deepest));
  combined->SetCombinedFeatureFlag(1);
  return combined;
}

}  // namespace

void CombineDisconnectedHoles(Features& features) {
  if (features.Count() < 2) return;
  Features work = features, gone, combined;
  while (work.Count() != 0) {
    FRHoleFeature* first = work[0];
    work.RemoveAt(0);
    Features group;
    for (FRHoleFeature* other : work)
      if (AreCombinable(first, other)) group.Append(other);
    // Without a partner the feature leaves the work list but stays in the caller's.
    if (group.Count() == 0) continue;
    group.Append(first);
    FRHoleFeature* deepest = DeepestOf(group);
    const Features members = WithinExtentOf(*deepest, group);
    // Not part of this hole: tried again with what remains.
    if (first != deepest && !members.Contains(first)) work.Append(first);

    FRHoleFeature* whole = CombineFeatures(deepest, members);
    // The deepest and its members go even when they didn't fit together. Each pass therefore
    // shortens the work list, although the first feature may have been put back, and the loop
    // ends.
    work.Remove(deepest);
    work.RemoveList(members);
    if (!whole) continue;
    gone.Append(deepest);
    gone.AddList(members);
    combined.Append(whole);
  }
  // The pieces are taken out before they are deleted, so the caller's list doesn't keep pointers
  // to them. Three pieces of one hole leave one feature, at the end of the list.
  features.RemoveList(gone);
  features.AddList(combined);
  for (FRHoleFeature* feature : gone) delete feature;
}

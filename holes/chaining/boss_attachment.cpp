/*
 * Fits bosses into a chain of holes by following the edges at which features touch.
 * ReorderAcrossEndBoss looks past the ends of the first feature and walks from contact to contact
 * to find a better start; it leaves the bosses out of the chain. ChainByContact then adds them,
 * puts touching features side by side and hands back those it can't reach. Both rely on marks that
 * lead from a face to the features owning it, which a MarkedFeatureFaces object provides while the
 * search runs.
 */
#include "holes/chaining/boss_attachment.h"

#include "holes/chaining/chain_order.h"
#include "holes/chaining/contact.h"
#include "holes/model/feature_face_marks.h"
#include "topology/coedges.h"

namespace {

bool IsHole(const FRHoleFeature& feature) {
  return feature.GetVolumeType() == FRHoleVolumeType::Depression;
}
bool IsBoss(const FRHoleFeature& feature) {
  return feature.GetVolumeType() == FRHoleVolumeType::Protrusion;
}

struct Neighbour {
  FRHoleFeature* feature = nullptr;
  MOD_COEDGE coedge;
};

/// The feature beyond one of the end faces.
Neighbour FindNeighbourFeature(const FRHoleFeature* feature, const AFREntList<FRFACE>& ends) {
  Neighbour found;
  for (const FRFACE& end : ends) {
    for (const MOD_COEDGE& coedge : CoedgesOf(end)) {
      FRHoleFeatureFaceAttrib* const mark = FindFRHoleFeatureFaceAttrib(coedge.owner_face_partner());
      if (!mark) continue;
      const HoleFeatures& owners = mark->GetFeatures();
      const auto other =
          std::find_if(owners.begin(), owners.end(), [&](const FRHoleFeature* owner) { return owner != feature; });
      // The loop over the coedges goes on after a find, so the last neighbour along this face
      // wins. Later faces are only looked at if this one had none.
      if (other != owners.end()) found = {*other, coedge};
    }
    if (found.feature) return found;
  }
  return found;
}

/// The last hole or mixed feature on the way through touching features.
FRHoleFeature* WalkContacts(FRHoleFeature* at, const HoleFeatures& features) {
  FRHoleFeature* lastHole = nullptr;
  HoleFeatures visited;
  // The first feature counts as visited, so the walk can't lead back to it. Each step adds one
  // more, which also ends the walk when contacts form a ring.
  visited.Append(features[0]);
  while (at) {
    MOD_COEDGE contact;
    const auto next = std::find_if(++features.begin(), features.end(), [&](FRHoleFeature* feature) {
      if (!feature || visited.Contains(feature)) return false;
      contact = FindContactCoedge(at, feature);
      return !contact.isNULL();
    });
    if (next == features.end()) break;
    // A convex edge from a boss to a hole ends the walk. The answer is then the last hole passed
    // before, or null if there was none.
    if (IsBoss(*at) && IsHole(**next) && IsConvexContact(contact)) return lastHole;
    if (IsHole(*at)) lastHole = at;
    at = *next;
    visited.Append(at);
  }
  // At a dead end the feature reached is the answer, unless it is a boss. A boss is therefore
  // never returned.
  return at && IsBoss(*at) ? lastHole : at;
}

AFREntList<FRFACE> OpenEndFaces(const FRHoleFeature& feature, const AFREntList<FRFACE>& ends,
                                const AFREntList<FRFACE>& supports) {
  AFREntList<FRFACE> all = ends, open;
  CollectOpenEndFaces(feature.GetShellFaces(), all.AddList(supports), open);
  return open;
}

bool IsBossAcross(const FRHoleFeature& first, const Neighbour& neighbour) {
  // Mixed features count here as well: only holes and features without a volume type are ruled
  // out.
  return neighbour.feature && IsHole(first) && !IsHole(*neighbour.feature) &&
         neighbour.feature->GetVolumeType() != FRHoleVolumeType::None && IsConvexContact(neighbour.coedge);
}

bool CanFollow(const FRHoleFeature& feature, const FRHoleFeature& next) {
  // The order of the arguments matters, as the search looks at the end faces of the first one
  // only. A contact found from a to b may be missing from b to a.
  const MOD_COEDGE contact = FindContactCoedge(&feature, &next);
  if (contact.isNULL()) return false;
  return !(IsHole(feature) && IsBoss(next) && IsConvexContact(contact));
}

/// The mouth of a hole comes first.
bool StartsAtWrongEnd(const FRHoleFeature& first, const FRHoleFeature& last, const FRUnitVector& axis) {
  if (!first.GetParam() || !last.GetParam()) return false;
  // With radius 3 at the first feature and 5 at the last, whose end 1 is convex, the chain ends in
  // the wider mouth and has to be turned.
  const bool endsInWiderMouth = last.GetParam()->GetRadius() > first.GetParam()->GetRadius() + FR_KERN_RESABS &&
                                last.GetEndType1() == FRHoleEndType::Convex;
  const bool runsAlong = (first.GetParam()->Axis() - axis).len() < FR_KERN_RESABS;
  // A feature that runs along the axis starts at its end 2, one that runs against it at its end 1.
  const FRHoleEndType start = runsAlong ? first.GetEndType2() : first.GetEndType1();
  return endsInWiderMouth || (IsHole(first) && start == FRHoleEndType::Concave);
}

/// Moves touching features next to each other, and cuts the list at the first gap.
void LineUpContacts(HoleFeatures& features, HoleFeatures& freed) {
  for (int i = 0; i < features.Count() - 1; ++i) {
    const FRHoleFeature* const feature = features[i];
    if (!feature) continue;
    int next = i + 1;
    while (next < features.Count() && !(features[next] && CanFollow(*feature, *features[next]))) ++next;
    if (next == features.Count()) {
      // Nothing left can follow this feature, so all the rest goes. Null entries vanish without
      // being handed back.
      while (features.Count() > i + 1) {
        if (features[i + 1]) freed.Append(features[i + 1]);
        features.RemoveAt(i + 1);
      }
      return;
    }
    if (next == i + 1) continue;
    FRHoleFeature* const moved = features[next];
    // The feature comes from behind i + 1, so taking it out first doesn't shift the place it goes
    // to. If A touches only B in A, C, B, the list becomes A, B, C, and the search goes on from B.
    features.RemoveAt(next);
    features.Insert(moved, i + 1);
  }
}

void OrientLinedUp(HoleFeatures& features) {
  const FRHoleFeature *const first = features[0], *const last = features[features.Count() - 1];
  if (features.Count() < 2 || !first || !last) return;
  const bool areBothOpen = !IsBoss(*first) && !IsBoss(*last) && first->GetParam() && last->GetParam();
  if (areBothOpen && last->GetParam()->GetRadius() > first->GetParam()->GetRadius() + FR_KERN_RESABS &&
      last->GetEndType1() == FRHoleEndType::Convex)
    features.Reverse();
  // Can't undo the reversal above, which needs a first feature that is no boss.
  if (IsBoss(*first) && !IsBoss(*last)) features.Reverse();
}

}  // namespace

int ReorderAcrossEndBoss(FRHoleChain& chain, const HoleFeatures& bosses) {
  HoleFeatures features = chain.GetFeatures();
  features.AddList(bosses);
  FRHoleFeature* const first = features[0];
  if (bosses.Count() == 0 || !first) return 0;
  // Both lists are collected before the marks below are set. CollectOpenEndFaces leaves out faces
  // that are a marked feature's wall, and these are the very faces that lead to a neighbour.
  const AFREntList<FRFACE> open1 = OpenEndFaces(*first, first->GetEndFaces1(), first->GetSupportEndFaces1());
  const AFREntList<FRFACE> open2 = OpenEndFaces(*first, first->GetEndFaces2(), first->GetSupportEndFaces2());

  const MarkedFeatureFaces marked(features);
  const Neighbour below = FindNeighbourFeature(first, open2), above = FindNeighbourFeature(first, open1);
  const bool goesBelow = IsBossAcross(*first, below);
  if (!goesBelow && !IsBossAcross(*first, above)) return 1;
  FRHoleFeature* const start = WalkContacts(goesBelow ? below.feature : above.feature, features);
  // If the walk arrives at the neighbour on the other side of the first feature, the order stays
  // as it is.
  if (!start || start == (goesBelow ? above : below).feature) return 1;
  // The bosses were only needed for the walk. They join the chain in ChainByContact, which would
  // otherwise add them twice.
  features.RemoveList(bosses);
  features.Remove(start);
  features.Insert(start, 0);
  chain.SetFeatures(features);
  return 1;
}

int ChainByContact(FRHoleChain& chain, const HoleFeatures& bosses, HoleFeatures& freed) {
  HoleFeatures features = chain.GetFeatures();
  if (features.Count() > 1) {
    const FRHoleFeature *const first = features[0], *const last = features[features.Count() - 1];
    if (!first || !last) return 1;
    double axis[3];
    chain.GetFeatureChainAxis(axis);
    if (StartsAtWrongEnd(*first, *last, FRUnitVector(axis))) {
      // Axis and list turn together; turning one alone would leave the chain running against its
      // axis.
      TurnAxis(chain);
      features.Reverse();
    }
  }
  // Added before the marks are set, so that the bosses' faces are marked too.
  features.AddList(bosses);
  const MarkedFeatureFaces marked(features);
  LineUpContacts(features, freed);
  OrientLinedUp(features);
  chain.SetFeatures(features);
  return 1;
}

#include <algorithm>
#include <cmath>

#include "afr/removal/removal.h"

namespace {

/// Healing may leave a body that only its caller can judge.
class HealingChecksOff {
 public:
  HealingChecksOff() {
    m_isKnown = mil_get_control_state(MIL_CONTROL_TYPE::healingChecks, m_former);
    mil_set_control_state(MIL_CONTROL_TYPE::healingChecks, 0);
  }
  ~HealingChecksOff() {
    if (m_isKnown) mil_set_control_state(MIL_CONTROL_TYPE::healingChecks, m_former);
  }
  HealingChecksOff(const HealingChecksOff&) = delete;
  HealingChecksOff& operator=(const HealingChecksOff&) = delete;

 private:
  int m_former = 0;
  int m_isKnown = 0;
};

/// Deleting the faces where the tool can't be used only tells the volume: the real removal decides on that anew.
enum class Removed { no, overlaps, byBoolean, byHealing };

Removed RemoveForNow(const FEATURE_CANDIDATE& candidate, MOD_BODY& body, const MOD_BODY& tool, MODENT_LIST& touched) {
  MOD_BODY used = tool.copy();
  const Combined combined = Combine(candidate, body, used, touched);
  if (combined == Combined::yes) return Removed::byBoolean;
  used.delete_body();
  if (combined == Combined::overlaps) return Removed::overlaps;
  return MayHeal(candidate) && HealFaces(body, PartFaces(candidate.created)) ? Removed::byHealing : Removed::no;
}

/// Whether the body changes by the tool's own volume: otherwise the tool overlaps it, or reaches
/// out of it. 1 as well when the volumes can't be told. A change that balances is kept for the removal itself.
int DoVolumesBalance(FEATURE_CANDIDATE& candidate, MOD_BODY& body, const MOD_BODY& tool) {
  double before = 0, after = 0, own = 0;
  if (!body.volume(before) || !tool.volume(own)) return 1;
  const int numFaces = body.num_faces();
  MODENT_LIST touched;
  auto trial = std::make_unique<TrialEdit>(body);
  const Removed removed = RemoveForNow(candidate, body, tool, touched);
  const bool isMeasured = removed != Removed::no && body.volume(after);
  const int numGone = numFaces - body.num_faces();
  trial->TakeBack();
  if (removed == Removed::overlaps) return 0;
  if (!isMeasured) return 1;
  const double change = candidate.info.volume == FEA_DEPRESSION ? after - before : before - after;
  if (std::abs(change - own) >= std::min(own, before) * afr_controls::m_bVolToleranceFactor) return 0;
  if (removed == Removed::byBoolean && MayTake(candidate, numGone)) {
    candidate.removal = std::move(trial);
    candidate.touched = touched;
  }
  return 1;
}

}  // namespace

bool MayHeal(const FEATURE_CANDIDATE& candidate) {
  return candidate.info.subType == FEA_BLIND &&
         (candidate.method == FEA_SOLID_SWEPT || candidate.info.type == FEA_GENERIC_HOLE);
}

bool HealFaces(MOD_BODY& body, const MODENT_LIST& faces) {
  const HealingChecksOff control;
  return body.delete_faces_heal(faces) != 0;
}

bool PassesIntrusionTest(FEATURE_CANDIDATE& candidate, MOD_BODY& body, const MOD_BODY& tool) {
  const bool asksHost = afr_controls::m_bAfrVolumeIntrusionTest == 1;
  if (!asksHost && !candidate.mustBalance) return true;
  int isBalanced = candidate.removal || DoVolumesBalance(candidate, body, tool);
  if (candidate.mustBalance && !isBalanced) return false;
  return !asksHost || afr_notify_application(FRMsg::AFR_VOLUME_INTRUSION_TEST, &isBalanced) != 0;
}

#include <algorithm>
#include <cmath>

#include "afr/removal/removal.h"

namespace {

/// Healing may leave a body that only its caller can judge.
class HealingChecksOff {
 public:
  HealingChecksOff() {
    is_known_ = mil_get_control_state(MIL_CONTROL_TYPE::healingChecks, former_);
    mil_set_control_state(MIL_CONTROL_TYPE::healingChecks, 0);
  }
  ~HealingChecksOff() {
    if (is_known_) mil_set_control_state(MIL_CONTROL_TYPE::healingChecks, former_);
  }
  HealingChecksOff(const HealingChecksOff&) = delete;
  HealingChecksOff& operator=(const HealingChecksOff&) = delete;

 private:
  int former_ = 0;
  int is_known_ = 0;
};

/// The same faces of a copy: it has them in the same order.
MODENT_LIST FacesOnCopy(const FaceList& faces, const MOD_BODY& body, const MOD_BODY& copy) {
  MODENT_LIST wanted, originals, copies, found;
  for (const AFR_FACE* face : faces) wanted.add(face->get_part_face());
  body.all_faces(originals);
  copy.all_faces(copies);
  for (int i = 0; i < originals.num_ents(); ++i)
    if (wanted.find(originals[i])) found.push(copies[i]);
  return found;
}

bool RemoveFromCopy(const FEATURE_CANDIDATE& candidate, const MOD_BODY& body, MOD_BODY& copy, const MOD_BODY& tool) {
  MOD_BODY used = tool.copy();
  if (candidate.info.volume == FEA_DEPRESSION ? copy.unite(used) : copy.subtract(used)) return true;
  used.delete_body();
  return MayHeal(candidate) && HealFaces(copy, FacesOnCopy(candidate.created, body, copy));
}

/// Whether the body changes by the tool's own volume: otherwise the tool overlaps it, or reaches
/// out of it. 1 as well when the volumes can't be told.
int DoVolumesBalance(const FEATURE_CANDIDATE& candidate, const MOD_BODY& body, const MOD_BODY& tool) {
  double before = 0, after = 0, own = 0;
  MOD_BODY copy = body.copy();
  const bool is_measured =
      body.volume(before) && tool.volume(own) && RemoveFromCopy(candidate, body, copy, tool) && copy.volume(after);
  copy.delete_body();
  if (!is_measured) return 1;
  const double change = candidate.info.volume == FEA_DEPRESSION ? after - before : before - after;
  return std::abs(change - own) < std::min(own, before) * afr_controls::m_bVolToleranceFactor;
}

}  // namespace

bool MayHeal(const FEATURE_CANDIDATE& candidate) {
  return candidate.info.sub_type == FEA_BLIND &&
         (candidate.method == FEA_SOLID_SWEPT || candidate.info.type == FEA_GENERIC_HOLE);
}

bool HealFaces(MOD_BODY& body, const MODENT_LIST& faces) {
  const HealingChecksOff control;
  return body.delete_faces_heal(faces) != 0;
}

bool PassesIntrusionTest(const FEATURE_CANDIDATE& candidate, const MOD_BODY& body, const MOD_BODY& tool) {
  const bool asks_host = afr_controls::m_bAfrVolumeIntrusionTest == 1;
  if (!asks_host && !candidate.must_balance) return true;
  int is_balanced = candidate.removal || DoVolumesBalance(candidate, body, tool);
  if (candidate.must_balance && !is_balanced) return false;
  return !asks_host || afr_notify_application(FRMsg::AFR_VOLUME_INTRUSION_TEST, &is_balanced) != 0;
}

#include "fr/ribs.h"

#include <algorithm>
#include <cmath>
#include <iostream>

#include "print.h"

namespace {

/// Short walls with one top are the arms of a cross, which is a boss.
void LeaveOutArms(AFRList<FRRibFeature*>& ribs) {
  constexpr double kShort = 4;  // thicknesses
  std::unordered_map<const MDLEntity*, int> walls_under;
  for (const FRRibFeature* rib : ribs)
    for (const FRFACE& top : rib->GetRibShellFaces()) ++walls_under[MOD_ENT(top).data()];
  AFRList<FRRibFeature*> arms, others;
  for (FRRibFeature* rib : ribs) {
    const AFREntList<FRFACE>& tops = rib->GetRibShellFaces();
    const double square = std::pow(rib->GetRibParam()->GetRibThickness(), 2);
    const bool is_arm = std::any_of(tops.begin(), tops.end(), [&](const FRFACE& top) {
      const int count = walls_under[MOD_ENT(top).data()];
      return count > 1 && MOD_FACE(top).area(1e-3) < count * kShort * square;
    });
    (is_arm ? arms : others).Append(rib);
  }
  RfrCleanupList(arms);
  ribs = others;
}

}  // namespace

FROutcome PrintRibs(const FRBODY& body, const Numbering& number) {
  FRRibControls controls;
  controls.SetMaxAllowedRibThickness(5);
  AFRList<FRRibFeature*> ribs;
  const FROutcome outcome = RfrRecognizeRibs(body, ribs, controls);
  LeaveOutArms(ribs);
  for (const FRRibFeature* rib : ribs) {
    AFREntList<FRFACE> faces = rib->GetRibEndFaces();
    faces.AddUniqueList(rib->GetRibShellFaces());
    std::cout << "rib faces=" << number(faces) << " width=" << rib->GetRibParam()->GetRibThickness() << '\n';
  }
  FRRibSuppressionControls any;
  any.SetAllowSingleSupportFlag(1);
  any.SetAllowSharedFacesFlag(1);
  RfrSuppressRibs(body, ribs, any);
  RfrCleanupList(ribs);
  return outcome;
}

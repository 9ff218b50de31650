#include "fr/ribs.h"

#include <algorithm>
#include <cmath>
#include <iostream>

#include "print.h"

namespace {

/// Most faces around what pockets, slots and steps left standing go on beyond it.
bool IsRemainder(const FRRibFeature& rib) {
  const AFREntList<FRFACE>& shell = rib.GetRibShellFaces();
  AFREntList<FRFACE> known = rib.GetRibEndFaces();
  known.AddUniqueList(shell).AddUniqueList(rib.GetRibSupportFaces());
  const auto goesOn = [&](const MOD_FACE& face) {
    MODENT_LIST around;
    face.get_adjacent_faces(around);
    return !std::all_of(around.begin(), around.end(), [&](const MOD_FACE& other) { return known.Contains(other); });
  };
  return 2 * std::count_if(shell.begin(), shell.end(), goesOn) > shell.Count();
}

using WallsUnder = std::unordered_map<const MDLEntity*, int>;

/// Short walls with one top are the arms of a cross, which is a boss.
bool IsArm(const FRRibFeature& rib, const WallsUnder& wallsUnder) {
  constexpr double kShort = 4;  // thicknesses
  const AFREntList<FRFACE>& tops = rib.GetRibShellFaces();
  const double square = std::pow(rib.GetRibParam()->GetRibThickness(), 2);
  return std::any_of(tops.begin(), tops.end(), [&](const FRFACE& top) {
    const int count = wallsUnder.at(MOD_ENT(top).data());
    return count > 1 && MOD_FACE(top).area(1e-3) < count * kShort * square;
  });
}

void LeaveOutWhatIsNone(AFRList<FRRibFeature*>& ribs) {
  WallsUnder wallsUnder;
  for (const FRRibFeature* rib : ribs)
    for (const FRFACE& top : rib->GetRibShellFaces()) ++wallsUnder[MOD_ENT(top).data()];
  AFRList<FRRibFeature*> others, kept;
  for (FRRibFeature* rib : ribs) (IsRemainder(*rib) || IsArm(*rib, wallsUnder) ? others : kept).Append(rib);
  RfrCleanupList(others);
  ribs = kept;
}

}  // namespace

FROutcome PrintRibs(const FRBODY& body, const Numbering& number) {
  FRRibControls controls;
  controls.SetMaxAllowedRibThickness(5);
  AFRList<FRRibFeature*> ribs;
  const FROutcome outcome = RfrRecognizeRibs(body, ribs, controls);
  LeaveOutWhatIsNone(ribs);
  for (const FRRibFeature* rib : ribs) {
    AFREntList<FRFACE> faces = rib->GetRibEndFaces();
    faces.AddUniqueList(rib->GetRibShellFaces());
    std::cout << "rib faces=" << number(faces) << " width=" << rib->GetRibParam()->GetRibThickness() << std::endl;
  }
  FRRibSuppressionControls any;
  any.SetAllowSingleSupportFlag(1);
  any.SetAllowSharedFacesFlag(1);
  RfrSuppressRibs(body, ribs, any);
  RfrCleanupList(ribs);
  return outcome;
}

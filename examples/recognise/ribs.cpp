#include "fr/ribs.h"

#include <algorithm>
#include <cmath>
#include <iostream>

#include "print.h"

namespace {

/// The inner border of the face in which the side stands.
MOD_LOOP OpeningWith(const MOD_FACE& top, const MOD_FACE& side) {
  MODENT_LIST inner;
  top.all_coedges(nullptr, &inner);
  for (const MOD_COEDGE coedge : inner)
    if (coedge.owner_face_partner() == side) return coedge.loop();
  return {};
}

/// What is left between two openings of one face.
bool IsWeb(const FRRibFeature& rib) {
  const AFREntList<FRFACE>&tops = rib.GetRibShellFaces(), &side = rib.GetRibEndFaces1(), &other = rib.GetRibEndFaces2();
  return std::any_of(tops.begin(), tops.end(), [&](const FRFACE& top) {
    const MOD_LOOP first = OpeningWith(top, side[0]), second = OpeningWith(top, other[0]);
    return !first.isNULL() && !second.isNULL() && !(first == second);
  });
}

using WallsUnder = std::unordered_map<const MDLEntity*, int>;

/// Short walls with one top are the arms of a cross, which is a boss.
bool IsArm(const FRRibFeature& rib, const WallsUnder& walls_under) {
  constexpr double kShort = 4;  // thicknesses
  const AFREntList<FRFACE>& tops = rib.GetRibShellFaces();
  const double square = std::pow(rib.GetRibParam()->GetRibThickness(), 2);
  return std::any_of(tops.begin(), tops.end(), [&](const FRFACE& top) {
    const int count = walls_under.at(MOD_ENT(top).data());
    return count > 1 && MOD_FACE(top).area(1e-3) < count * kShort * square;
  });
}

void LeaveOutWhatIsNone(AFRList<FRRibFeature*>& ribs) {
  WallsUnder walls_under;
  for (const FRRibFeature* rib : ribs)
    for (const FRFACE& top : rib->GetRibShellFaces()) ++walls_under[MOD_ENT(top).data()];
  AFRList<FRRibFeature*> others, kept;
  for (FRRibFeature* rib : ribs) (IsWeb(*rib) || IsArm(*rib, walls_under) ? others : kept).Append(rib);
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

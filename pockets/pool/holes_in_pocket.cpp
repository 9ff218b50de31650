/*
 * Tests a set of faces in two stages: cheap checks of options and surface types first, then a run
 * of hole recognition over these faces, whose features are joined into chains and compared with
 * the set. The features and chains live only within the call.
 */
#include "fr/holes.h"
#include "pockets/pool/pocket_util.h"

namespace {

int CanBeHoleWall(const MOD_FACE& face) {
  const mil_surf_type type = face.analytic_type();
  return type == mil_surf_type::cone || type == mil_surf_type::sphere || type == mil_surf_type::torus;
}

FRHoleRecognizerControls HoleControls(const FRMcPocketRecognitionOptions& options) {
  FRHoleRecognizerControls controls;
  controls.SetRecognizeBossFlag(0);
  controls.SetBodySenseFlag(options.GetBodySenseFlag());
  // No diameter given means no limit: as a limit, 0 would turn every hole into a pocket.
  if (options.GetHoleDiameterControl() > FR_RESABS) controls.SetUpperLimitDiameter(options.GetHoleDiameterControl());
  return controls;
}

/// A bore that another one crosses also has walls beyond that.
int IsOneHoleWith(const AFREntList<FRFACE>& walls, const AFRList<FRHoleChain*>& chains) {
  // Only the first feature of the single chain is compared, so walls that are spread over two
  // features of one chain give 0.
  if (chains.Count() != 1 || !chains[0]) return 0;
  const FRHoleFeature* hole = chains[0]->GetFeatures()[0];
  return hole && hole->GetShellFaces().ContainsAll(walls);
}

}  // namespace

int McPocketUtil::RecognizeHolesInPocket(const Faces& faces) const {
  // With the flag set, a diameter of 0 settles the answer at once; without the flag, the same 0
  // goes on to a search without a limit.
  if (Options.GetAllowHolesFlag() && std::fabs(Options.GetHoleDiameterControl()) < FR_RESABS) return 0;
  // One planar face, such as a flat bottom, is enough for 0.
  if (!std::all_of(faces.begin(), faces.end(), CanBeHoleWall)) return 0;

  AFRList<FRHoleFeature*> holes;
  AFRList<FRHoleChain*> chains;
  FRHoleInteractiveControls spread;
  spread.SetLocalPropagation(QvbLocalPropagation::None);
  FRHoleRecognizeLocalFeatures(faces, holes, HoleControls(Options), spread);
  mil_set_control_state(MIL_CONTROL_TYPE::bodySense, Options.GetBodySenseFlag());
  FRHoleChainFeatures(holes, chains, FRHoleChainerControls());

  // Reads the chains and their features, so it has to come before both are deleted.
  const int answer = IsOneHoleWith(faces, chains);
  FRHoleDeleteChains(chains);
  FRHoleDeleteFeatures(holes);
  return answer;
}

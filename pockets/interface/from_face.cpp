/*
 * Answers requests about picked faces: the pocket on a floor, the faces above its walls, and the
 * planar faces among a list. The first two keep the body's fillet tags and set the body sense
 * before they look at any face, and the sense object lives until the request is done.
 */
#include "foundation/guarded_call.h"
#include "fr/pockets.h"
#include "fr/topology.h"
#include "pockets/model/clustering.h"
#include "pockets/pool/body_sense.h"
#include "pockets/pool/fillet_tags.h"
#include "pockets/recognizers/blind_recognizer.h"

// What a host asks about faces that its user picked.

namespace {

using Options = FRMcPocketRecognitionOptions;
using Faces = AFREntList<FRFACE>;

/// Goes up the walls around a flat face; 1 when the search went all the way round.
int FindTopFaces(const McPocketUtil& util, const MOD_FACE& floor, Faces& tops) {
  MODENT_LIST coedges;
  FRFaceUtil::GetAllCoedges(floor, &coedges, nullptr);
  if (!floor.is_planar() || !util.HasConcaveCoedge(coedges)) return 0;

  CflFeature* fillet = nullptr;
  int flag = 0;
  for (const MOD_COEDGE coedge : coedges) {
    MOD_COEDGE foot, rim, top;
    // Each step feeds the next: foot at the floor, rim across the wall, top beyond the rim. An
    // edge that isn't concave or a wall without a rim is skipped, but a rim that isn't convex ends
    // the search with 0, and tops keeps what it has by then.
    if (!util.IsConcaveAcrossFillets(coedge, foot, fillet, flag)) continue;
    util.GetOppositeCoedge(foot, rim, 1);
    if (rim.isNULL()) continue;
    if (!util.IsConvexAcrossFillets(rim, top, fillet, flag)) return 0;
    if (!top.isNULL()) tops.AddUnique(top.owner_face());
  }
  return 1;
}

}  // namespace

// Adds to features without clearing it, so the pockets of several floors can gather in one list. A
// face without a body adds nothing.
FROutcome FRMcPocketRecognizePocketsFromFace(const FRFACE& floor, Options& options,
                                             AFRList<FRMcPocketFeature*>& features) {
  return FRGuardedCall(FRMsg::MCPOCKET_ERROR_exception, [&] {
    if (MOD_FACE(floor).body().isNULL()) return;
    KeepFilletFaceTags(MOD_FACE(floor).body(), options);
    const McPocketBodySense sense(options.GetBodySenseFlag());
    // Candidates wait in a list of their own, so that the caller never gets a feature that is
    // deleted below.
    AFRList<FRMcPocketFeature*> found;
    McPocketBlindRecognizer(options).RecognizeFace(floor, found, true, McPocketFloorLoops::Outer);
    for (FRMcPocketFeature* feature : found) {
      if (StandsAlone(*feature)) {
        features.AddUnique(feature);
      } else {
        delete feature;  // a face with nothing around it
      }
    }
  });
}

FROutcome FRMcPocketRecognizePocketsFromFace(const FRFACE& floor, AFRList<FRMcPocketFeature*>& features) {
  Options options;
  return FRMcPocketRecognizePocketsFromFace(floor, options, features);
}

FROutcome FRMcPocketFindVisibileTopFaces(const FRFACE& face, const Options& options, Faces& faces) {
  return FRGuardedCall(FRMsg::MCPOCKET_ERROR_exception, [&]() -> FROutcome {
    KeepFilletFaceTags(MOD_FACE(face).body(), options);
    const McPocketBodySense sense(options.GetBodySenseFlag());
    return FindTopFaces(McPocketUtil(options), face, faces);
  });
}

FROutcome FRMcPocketColletPlanarFaces(Faces faces, Faces& planar) {
  return FRGuardedCall(FRMsg::MCPOCKET_ERROR_exception,
                       [&] { McPocketBlindRecognizer(Options()).CollectPlanarFacesByDirections(faces, planar); });
}

/*
 * Runs the recognizer on a whole body, on a surface model with a reference face, or around given
 * faces. The feature list is cleared once the host has agreed to start, and the body sense is set
 * for as long as the recognizer fills it. The two body functions ask the host only before the
 * work, the local one again after it.
 */
#include "holes/interface/guarded_call.h"
#include "holes/recognizer/recognizer.h"
#include "holes/recognizer/wall_geometry.h"

namespace {

/// Shows the body the way the caller's normals point, for as long as this lives.
class SeenWithSense {
 public:
  explicit SeenWithSense(int sense) { mil_set_control_state(MIL_CONTROL_TYPE::bodySense, sense); }
  // Goes back to 1, not to the value before, so two of these can't be nested. It also runs when
  // the work throws.
  ~SeenWithSense() { mil_set_control_state(MIL_CONTROL_TYPE::bodySense, 1); }
  SeenWithSense(const SeenWithSense&) = delete;
  SeenWithSense& operator=(const SeenWithSense&) = delete;
};

/// How the wall of a hole looks at its axis: 1 as on a solid, -1 the other way round, 0 when
/// the face can't tell.
int SenseOfReference(const MOD_FACE& face) {
  const FRHoleFeatureType type = GetFaceHoleType(face);
  if (!IsConical(type)) return 0;
  HoleSurfaceParams surface;
  GetFaceSurfaceParams(face, type, surface);
  const FRPosition point = face.get_point_on_face();
  return GetNormalSense(point, face.normal(point), surface.position, surface.axis);
}

}  // namespace

FROutcome FRHoleRecognizeFeatures(FRBODY body, AFRList<FRHoleFeature*>& features,
                                  const FRHoleRecognizerControls& controls) {
  return FRHoleGuardedCall([&]() -> FROutcome {
    if (!FRHoleMayGoOn()) return FRMsg::FRHOLE_ERROR_termination;
    // Declared before the run, so the run ends while the sense is still set.
    const SeenWithSense seen(controls.GetBodySenseFlag());
    const FRUtilAttribRun run(body);
    features.Clear();
    FRHoleRecognizer(controls).RecognizeBody(body, features);
    return {};
  });
}

FROutcome FRHoleRecognizeFeaturesOnSurfaceModels(const FRBODY& body, const FRFACE& reference,
                                                 AFRList<FRHoleFeature*>& features,
                                                 const FRHoleRecognizerControls& controls) {
  return FRHoleGuardedCall([&]() -> FROutcome {
    if (!FRHoleMayGoOn()) return FRMsg::FRHOLE_ERROR_termination;
    features.Clear();
    // Without a reference face the list stays empty and no error is returned.
    if (reference.isNULL()) return {};
    const int sense = SenseOfReference(reference);
    // Done before the next return, so that a reference that can't tell its sense loses its mark
    // too.
    RemoveFRHoleAttribOnEntity(reference);
    if (sense == 0) return {};
    // A sense of 1 gives the flag 1 and -1 gives 0; the controls' own flag isn't read here.
    const SeenWithSense seen(sense == 1);
    const FRUtilAttribRun run(body);
    FRHoleRecognizer(controls).RecognizeBody(body, features);
    return {};
  });
}

FROutcome FRHoleRecognizeLocalFeatures(AFREntList<FRFACE> faces, AFRList<FRHoleFeature*>& features,
                                       const FRHoleRecognizerControls& controls,
                                       const FRHoleInteractiveControls& spread) {
  return FRHoleAbortableCall([&] {
    const SeenWithSense seen(controls.GetBodySenseFlag());
    features.Clear();
    FRHoleRecognizer(controls).RecognizeLocal(faces, features, spread);
  });
}

#pragma once

#include "holes/recognizer/recog_info.h"

/// Turns faces into hole features: one call of the interface makes one.
class FRHoleRecognizer {
 public:
  explicit FRHoleRecognizer(const FRHoleRecognizerControls& controls);

  /// All faces of the body. 0 when the host stops it before the first face.
  int RecognizeBody(const FRBODY& body, AFRList<FRHoleFeature*>& features);
  /// Starts from picked faces and spreads to what belongs to the holes found there.
  int RecognizeLocal(AFREntList<FRFACE> faces, AFRList<FRHoleFeature*>& features,
                     const FRHoleInteractiveControls& spread);

 private:
  int RecognizeFaces(AFREntList<FRFACE> faces, AFRList<FRHoleFeature*>& features);
  bool BuildCandidate(const MOD_FACE& face, AFREntList<FRFACE>& remaining, FRHoleRecogInfo& info) const;
  bool BuildClosedWall(const MOD_FACE& face, AFREntList<FRFACE>& remaining, FRHoleRecogInfo& info) const;
  bool BuildSplitWall(const MOD_FACE& face, AFREntList<FRFACE>& remaining, FRHoleRecogInfo& info) const;
  bool IsWantedVolume(const FRHoleRecogInfo& info) const;
  bool Accept(FRHoleRecogInfo& info) const;
  void LookAcrossEnds(FRHoleRecogInfo& info) const;
  bool IsBevelAroundProtrusion(const FRHoleRecogInfo& info) const;
  bool IsClosedRim(const FRBoundary& boundary, FRHoleRecogInfo& info) const;

  void PropagateLocalRecognition(const AFRList<FRHoleFeature*>& seeds, AFRList<FRHoleFeature*>& features,
                                 const AFREntList<FRFACE>& picked, QvbLocalPropagation spread);
  void KeepCoaxialFaces(const AFRList<FRHoleFeature*>& found, AFREntList<FRFACE>& faces) const;

  const FRHoleRecognizerControls m_controls;
  FRUnitVector m_setup;  // null when any direction will do
};

/// The feature of an accepted candidate.
FRHoleFeature* CreateHoleFeature(const FRHoleRecogInfo& info);
/// Makes one feature of the pieces into which others have cut a hole lengthwise.
void CombineDisconnectedHoles(AFRList<FRHoleFeature*>& features);

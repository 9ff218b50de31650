#pragma once

#include "fr/values.h"

// Flags count as set when they are exactly 1.

struct FRDeleteFacesControls {
  int LoopIndependentHealingFlag = 0;  // the modeler closes each end of a feature by itself
  int BaseFaceCheckFlag = 1;           // whether faces around the feature, whose border changed, are still sound
  int CreatedFaceCheckFlag = 0;
  int VolumeCheckFlag = 1;
  int SingleShellCheckFlag = 1;
};

/// Which way a gap closes and what is checked doesn't depend on the caller: a closing that leaves an unsound face or
/// runs into another one is never taken. The flags and tolerances for that are kept for hosts that set them.
struct FRSmartSuppressorControls {
  int CreateFeatureSolidFlag = 1;
  int MergeCreatedFacesFlag = 1;
  int LoopIndependentFlag = 1;  // with SingleShellCheckFlag: the body must not fall into pieces
  int BacktrackFlag = 0;        // the host judges each solution; the next one is tried when he refuses it
  int BaseFaceCheckFlag = 1;
  int CreatedFaceCheckFlag = 0;
  int VolumeCheckFlag = 1;
  int ComputeExternalEdgeFlag = 1;  // a part of a hole starts at an edge of the body, not at a new one
  int SingleShellCheckFlag = 1;
  double DirectionTolerance = 0.1;
  double PositionTolerance = FR_RESABS;
  double ModelerResolution = FR_RESABS;
};

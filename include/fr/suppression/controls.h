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

struct FRSmartSuppressorControls {
  int CreateFeatureSolidFlag = 1;
  int MergeCreatedFacesFlag = 1;
  int LoopIndependentFlag = 1;  // no hole is closed with the help of another one
  int BacktrackFlag = 0;        // a failed step is undone and the next way tried; the host judges each solution
  int BaseFaceCheckFlag = 1;
  int CreatedFaceCheckFlag = 0;
  int VolumeCheckFlag = 1;
  int ComputeExternalEdgeFlag = 1;  // a part of a hole starts at an edge of the body, not at a new one
  int SingleShellCheckFlag = 1;
  double DirectionTolerance = 0.1;
  double PositionTolerance = FR_RESABS;
  double ModelerResolution = FR_RESABS;
};

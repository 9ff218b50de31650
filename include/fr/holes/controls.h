#pragma once

#include "fr/export.h"
#include "fr/values.h"

// Settings of the hole module. Every function works on its own copy.

// A field with its Get and Set.
#define FR_HOLE_CONTROL(Type, Member, Accessor, Default) \
 public:                                                 \
  Type Get##Accessor() const {                           \
    return m_##Member;                                   \
  }                                                      \
  void Set##Accessor(Type value) {                       \
    m_##Member = value;                                  \
  }                                                      \
                                                         \
 private:                                                \
  Type m_##Member = Default;

/// A direction in which holes count; the zero vector means any.
class FR_API FRHoleSetup {
 public:
  void GetSetup(double direction[3]) const { m_setup.get(direction); }
  /// `rejectOthers`: drop what doesn't run along the direction.
  void SetSetup(const double direction[3], int rejectOthers) {
    m_setup = FRVector(direction);
    m_rejectOtherDirns = rejectOthers;
  }
  int GetRejectOtherDirnsFlag() const { return m_rejectOtherDirns; }

 private:
  FRVector m_setup;
  int m_rejectOtherDirns = 1;
};

class FR_API FRHoleRecognizerControls : public FRHoleSetup {
  FR_HOLE_CONTROL(int, SplitHole, SplitHoleFlag, 1)
  FR_HOLE_CONTROL(double, PositionTolerance, PositionTolerance, 0.001)
  FR_HOLE_CONTROL(double, AngleTolerance, AngleTolerance, 0.001)
  FR_HOLE_CONTROL(int, RecognizeBoss, RecognizeBossFlag, 0)
  FR_HOLE_CONTROL(int, HolesWithProtrusions, HolesWithProtrusionsFlag, 0)
  FR_HOLE_CONTROL(int, RecognizeSphericalHoles, RecognizeSphericalHolesFlag, 0)
  FR_HOLE_CONTROL(int, RecognizePartialHolesWithInteractions, RecognizePartialHolesWithInteractionsFlag, 0)
  FR_HOLE_CONTROL(double, UpperLimitDiameter, UpperLimitDiameter, 1e100)
  FR_HOLE_CONTROL(int, RecognizePartialBosses, RecognizePartialBossesFlag, 0)
  FR_HOLE_CONTROL(int, RecognizeMixedTypeHole, RecognizeMixedTypeHoleFlag, 0)
  FR_HOLE_CONTROL(int, PropagateVertex, PropagateVertexFlag, 0)
  FR_HOLE_CONTROL(int, BodySense, BodySenseFlag, 1)
  FR_HOLE_CONTROL(int, CombineDisconnectedHoles, CombineDisconnectedHolesFlag, 0)
  FR_HOLE_CONTROL(int, NonManifoldRecognition, NonManifoldRecognitionFlag, 0)
  FR_HOLE_CONTROL(int, RecognizeRevolves, RecognizeRevolvesFlag, 0)
};

/// How local recognition spreads from the picked faces.
enum class QvbLocalPropagation { None = 0, Coaxial = 1, ThroughFeatures = 2 };

class FR_API FRHoleInteractiveControls {
  FR_HOLE_CONTROL(QvbLocalPropagation, LocalPropagation, LocalPropagation, QvbLocalPropagation::Coaxial)
  FR_HOLE_CONTROL(int, IncludeNeighbourhood, IncludeNeighbourhoodFlag, 0)
};

class FR_API FRHoleChainerControls : public FRHoleSetup {
  FR_HOLE_CONTROL(double, PositionTolerance, PositionTolerance, 0.001)
  FR_HOLE_CONTROL(double, AngleTolerance, AngleTolerance, 0.001)
  FR_HOLE_CONTROL(int, PartialHole, PartialHoleFlag, 1)
  FR_HOLE_CONTROL(int, ToleranceFactor, ToleranceFactor, 4)
  FR_HOLE_CONTROL(int, AllowMixedChains, AllowMixedChainsFlag, 0)
  FR_HOLE_CONTROL(int, AllowBossChains, AllowBossChainsFlag, 1)
  FR_HOLE_CONTROL(int, ChainRevolve, ChainRevolveFlag, 0)

 public:
  /// The wrap angle that a partial feature must exceed, in radians.
  double GetAngleOfWrap() const { return m_angleOfWrap; }
  void SetAngleOfWrap(double degrees) { m_angleOfWrap = degrees * kPi / 180.0; }

 private:
  static constexpr double kPi = 3.1415926535898;  // hosts compare angles made with it
  double m_angleOfWrap = kPi;
};

class FR_API FRHoleSuppressorControls {
  FR_HOLE_CONTROL(int, SuppressHole, SuppressHoleFlag, 1)
  FR_HOLE_CONTROL(int, SuppressBoss, SuppressBossFlag, 0)
  FR_HOLE_CONTROL(int, CheckVolumeIntrusion, CheckVolumeIntrusionFlag, 0)
  FR_HOLE_CONTROL(int, SingleShellCheck, SingleShellCheckFlag, 1)
};

class FR_API FRHoleCoaxialChainControls {
  FR_HOLE_CONTROL(int, NumObstructionCheckSamples, NumObstructionCheckSamples, 20)
  FR_HOLE_CONTROL(int, CoaxChainsAcrossLayers, CoaxChainsAcrossLayersFlag, 0)
};

class FR_API FRHoleNCInfoControls {
  FR_HOLE_CONTROL(int, NumObstructionCheckSamples, NumObstructionCheckSamples, 20)
};
#undef FR_HOLE_CONTROL

#pragma once

#include <iosfwd>

#include "fr/export.h"
#include "fr/values.h"

// Settings of the fillet and chamfer module. Every function of the interface takes an
// optional object, none meaning the defaults, and works on a private copy. Angles are radians.

// A field with its Get and Set.
#define CFL_CONTROL(Type, Name, Default) \
 public:                                 \
  Type Get##Name() const {               \
    return m_##Name;                     \
  }                                      \
  void Set##Name(Type value) {           \
    m_##Name = value;                    \
  }                                      \
                                         \
 private:                                \
  Type m_##Name = Default;

/// How fillets are recognised.
class FR_API CflFilletControls {
  CFL_CONTROL(double, MaxAngleIsolated, FR_PI / 2 + 0.25)
  CFL_CONTROL(double, MaxAngleChain, FR_PI - 0.1)
  CFL_CONTROL(double, MinCurvature, 0.001)
  CFL_CONTROL(double, DiffCurvature, 0.001)
  CFL_CONTROL(double, FilletTol, 0.01)
  CFL_CONTROL(int, NumSamples, 1)
  CFL_CONTROL(int, NumCurvatureSamples, 1)
  CFL_CONTROL(int, SupportAngleCorrection, 0)
  CFL_CONTROL(int, RecognizeFilletAtNonManifoldEdgeFlag, 0)
  CFL_CONTROL(int, RelaxForBendsFlag, 0)
};

/// How chamfers are recognised.
class FR_API CflChamferControls {
  CFL_CONTROL(double, MinEdgeAngle, 0.1)
  CFL_CONTROL(double, MaxEdgeAngle, FR_PI / 2 - 0.1)
  CFL_CONTROL(double, MaxWidth, 10.0)
  CFL_CONTROL(double, WidthRatio, 1.0)
  CFL_CONTROL(double, MinAngle, 0.2)
  CFL_CONTROL(double, MaxAngle, FR_PI / 2 + 0.25)
  CFL_CONTROL(double, MaxCurvature, 0.01)
  CFL_CONTROL(int, ConstantAngleChamferFlag, 0)
  CFL_CONTROL(int, SupportAngleCorrection, 1)

 public:
  int GetParallelSpringsCheck() const { return m_ParallelSpringsCheck; }
  void SetParrallelSpringsCheck(int value) { m_ParallelSpringsCheck = value; }

 private:
  int m_ParallelSpringsCheck = 1;
};

/// How recognition spreads from picked faces.
enum class CflLocalPropagation {
  None = 0,
  AcrossAcceptedCross = 1,  // across the cross coedges of accepted faces
  AcrossVisitedCross = 2,   // across the cross coedges of every visited face
  ToNeighbours = 3,         // to all neighbours of accepted faces
  ThroughRegions = 4,       // through whole regions, support faces after each wave
};

class FR_API CflInteractiveControls {
 public:
  CflInteractiveControls(CflLocalPropagation propagation = CflLocalPropagation::AcrossAcceptedCross)
      : m_LocalPropagation(propagation) {}

  CFL_CONTROL(CflLocalPropagation, LocalPropagation, CflLocalPropagation::AcrossAcceptedCross)
};

/// How far chains reach; each kind includes the ones before it.
enum class CflChainingType { None = 0, Cross = 1, VertexBlend = 2 };

class FR_API CflChainControls {
 public:
  CflChainingType GetChainType() const;
  void SetChainType(CflChainingType type);

  CFL_CONTROL(int, ChainCross, 1)
  CFL_CONTROL(int, ChainVertexBlend, 1)
  CFL_CONTROL(int, ChainMitter, 1)
};

class FR_API CflSuppressionControls {
  CFL_CONTROL(int, DeleteFacesOption, 1)
  CFL_CONTROL(int, DeleteBlendsOption, 1)
  CFL_CONTROL(int, VolumeIntrusionOption, 1)
  CFL_CONTROL(int, CliffChamfilSuppressionOption, 0)
  CFL_CONTROL(int, TriTangentChamfilSuppressionOption, 0)
  CFL_CONTROL(int, QuickSuppressionOption, 0)
  CFL_CONTROL(double, MinTriTangentFilletAngle, FR_PI * 17 / 18)
};

/// How chains are suppressed by extending their supports alone.
struct CflSmartSuppressionControls {
  int Unused1 = 0;
  int SkipIntrudingOption = 1;  // leaves chains that cut into others
  int Unused2 = 0;
  int CheckSupportFacesOption = 1;  // the faces around have to be sound afterwards
  int Unused3 = 0;
};

class FR_API CflMergeChainControls {
  CFL_CONTROL(int, MergeSameRadius, 0)
  CFL_CONTROL(int, MergeUnstableRadius, 1)
};

class FR_API CflClusterControls {
  CFL_CONTROL(int, SkipAnalyticConnectionsFlag, 1)
};
#undef CFL_CONTROL

/// Tolerances and streams that every call of the module reads. They apply to later calls
/// and must not change during one.
class FR_API CflGlobals {
 public:
  static double GetZeroTol() { return CflZeroTol; }
  static void SetZeroTol(double value) { CflZeroTol = value; }
  static double GetTangentTol() { return CflTangentTol; }
  static void SetTangentTol(double value) { CflTangentTol = value; }
  static std::ofstream* get_log_file() { return CflLogFile; }
  static void set_log_file(std::ofstream* file) { CflLogFile = file; }
  static std::ofstream* get_debug_file() { return CflDebugFile; }
  static void set_debug_file(std::ofstream* file) { CflDebugFile = file; }
  static int GetRecognizeFilletAtNonManifoldEdgeFlag() { return s_recognizeFilletAtNonManifoldEdge; }
  static void SetRecognizeFilletAtNonManifoldEdgeFlag(const int& flag) { s_recognizeFilletAtNonManifoldEdge = flag; }

  static double CflZeroTol;
  static double CflTangentTol;
  static std::ofstream* CflDebugFile;
  static std::ofstream* CflLogFile;
  static int s_recognizeFilletAtNonManifoldEdge;
};

#pragma once

#include <iosfwd>

#include "fr/control_field.h"
#include "fr/export.h"
#include "fr/values.h"

// Settings of the fillet and chamfer module. Every function of the interface takes an
// optional object, none meaning the defaults, and works on a private copy. Angles are radians.

/// How fillets are recognised.
class FR_API CflFilletControls {
  FR_CONTROL_FIELD(double, MaxAngleIsolated, FR_PI / 2 + 0.25)
  FR_CONTROL_FIELD(double, MaxAngleChain, FR_PI - 0.1)
  FR_CONTROL_FIELD(double, MinCurvature, 0.001)
  FR_CONTROL_FIELD(double, DiffCurvature, 0.001)
  FR_CONTROL_FIELD(double, FilletTol, 0.01)
  FR_CONTROL_FIELD(int, NumSamples, 1)
  FR_CONTROL_FIELD(int, NumCurvatureSamples, 1)
  FR_CONTROL_FIELD(int, SupportAngleCorrection, 0)
  FR_CONTROL_FIELD(int, RecognizeFilletAtNonManifoldEdgeFlag, 0)
  FR_CONTROL_FIELD(int, RelaxForBendsFlag, 0)
};

/// How chamfers are recognised.
class FR_API CflChamferControls {
  FR_CONTROL_FIELD(double, MinEdgeAngle, 0.1)
  FR_CONTROL_FIELD(double, MaxEdgeAngle, FR_PI / 2 - 0.1)
  FR_CONTROL_FIELD(double, MaxWidth, 10.0)
  FR_CONTROL_FIELD(double, WidthRatio, 1.0)  // the wider support is at least so many times as wide as the chamfer
  FR_CONTROL_FIELD(double, MinAngle, 0.2)
  FR_CONTROL_FIELD(double, MaxAngle, FR_PI / 2 + 0.25)
  FR_CONTROL_FIELD(double, MaxCurvature, 0.01)
  FR_CONTROL_FIELD(int, ConstantAngleChamferFlag, 0)
  FR_CONTROL_FIELD(int, SupportAngleCorrection, 1)

 public:
  int GetParallelSpringsCheck() const { return m_parallelSpringsCheck; }
  void SetParrallelSpringsCheck(int value) { m_parallelSpringsCheck = value; }

 private:
  int m_parallelSpringsCheck = 1;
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

  FR_CONTROL_FIELD(CflLocalPropagation, LocalPropagation, CflLocalPropagation::AcrossAcceptedCross)
};

/// How far chains reach; each kind includes the ones before it.
enum class CflChainingType { None = 0, Cross = 1, VertexBlend = 2 };

class FR_API CflChainControls {
 public:
  CflChainingType GetChainType() const;
  void SetChainType(CflChainingType type);

  FR_CONTROL_FIELD(int, ChainCross, 1)
  FR_CONTROL_FIELD(int, ChainVertexBlend, 1)
  FR_CONTROL_FIELD(int, ChainMitter, 1)
};

class FR_API CflSuppressionControls {
  FR_CONTROL_FIELD(int, DeleteFacesOption, 1)
  FR_CONTROL_FIELD(int, DeleteBlendsOption, 1)
  FR_CONTROL_FIELD(int, VolumeIntrusionOption, 1)
  FR_CONTROL_FIELD(int, CliffChamfilSuppressionOption, 0)
  FR_CONTROL_FIELD(int, TriTangentChamfilSuppressionOption, 0)
  FR_CONTROL_FIELD(int, QuickSuppressionOption, 0)
  FR_CONTROL_FIELD(double, MinTriTangentFilletAngle, FR_PI * 17 / 18)
};

/// How chains are suppressed by extending their supports alone.
struct CflSmartSuppressionControls {
  int Unused1 = 0;
  int SkipIntrudingOption = 1;  // leaves chains that cut into others
  int Unused2 = 0;
  int CheckSupportFacesOption = 1;  // changes nothing: the faces around have to be sound either way
  int Unused3 = 0;
};

class FR_API CflMergeChainControls {
  FR_CONTROL_FIELD(int, MergeSameRadius, 0)
  FR_CONTROL_FIELD(int, MergeUnstableRadius, 1)
};

class FR_API CflClusterControls {
  FR_CONTROL_FIELD(int, SkipAnalyticConnectionsFlag, 1)
};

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

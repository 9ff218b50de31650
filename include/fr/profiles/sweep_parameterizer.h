#pragma once

#include "fr/profiles/pocket_parameterizer.h"

class FR_API FRSweepControls {
 public:
  /// How much the distance between two offset curves may vary, as a part of it.
  double GetGrooveTolerance() const { return m_grooveTolerance; }
  void SetGrooveTolerance(double tolerance) { m_grooveTolerance = tolerance; }
  /// Kept for the host; nothing reads it.
  int GetRecognizeDraftFlag() const { return m_recognizeDraft; }
  void SetRecognizeDraftFlag(int flag) { m_recognizeDraft = flag; }

 private:
  double m_grooveTolerance = 0.01;
  int m_recognizeDraft = 0;
};

/// Tells grooves, sections carried along a path, from other pocket-like features, and cuts
/// their section.
class FR_API FRSweepParameterizer {
 public:
  FRSweepParameterizer() = default;
  explicit FRSweepParameterizer(const FRSweepControls& controls) : m_controls(controls) {}
  FRSweepParameterizer(const FRSweepParameterizer&) = default;
  FRSweepParameterizer& operator=(const FRSweepParameterizer&) = default;
  virtual ~FRSweepParameterizer();
  FRSweepControls& GetSweepControls() { return m_controls; }

  /// 1 for a groove, with an edge along it. A drafted one also tells its draft and axis.
  int GetGrooveParameters(const FRUtilPocketFeature* feature, MOD_EDGE& sweepEdge, double* draftAngle,
                          FRUnitVector* axis);

  /// The family of parameter lines across the first edge of the face (0: constant u, 1:
  /// constant v, -2: neither more than the other). 0 when the face has none there.
  int FindSweepDirection(const MOD_FACE& face, int& family) const;
  /// The family along an edge.
  int FindSweepDirection(const MOD_FACE& face, const MOD_EDGE& edge, int& family) const;
  /// Whether each curve is an offset of the one before it.
  int CompareIfCurvesParallel(const MODENT_LIST& curves, double tolerance) const;
  /// The same, judged by where the cross curves cut them.
  int CompareIfCurvesParallel(const MODENT_LIST& curves, double tolerance, const MODENT_LIST& across) const;

  /// The section in a plane through `point`. `profileEdges` run along the sweep between
  /// neighbouring walls; when empty they are found. Method 1 looks for the faces beside the
  /// feature at the point, method 0 follows the border of its walls.
  int CreateProfileSheetBody(const FRUtilPocketFeature* feature, AFREntList<FREDGE>& profileEdges,
                             const FRPosition& point, const FRUnitVector& normal, MOD_BODY& sheet, int method) const;
  int CreateProfileSheetBody1(const FRUtilPocketFeature* feature, AFREntList<FREDGE>& profileEdges,
                              const FRPosition& point, const FRUnitVector& normal, MOD_BODY& sheet) const;
  int CreateProfileSheetBody2(const FRUtilPocketFeature* feature, AFREntList<FREDGE>& profileEdges,
                              const FRPosition& point, const FRUnitVector& normal, MOD_BODY& sheet) const;

 private:
  int AreOffset(const AFREntList<FREDGE>& edges) const;
  int AreParallel(const MODENT_LIST& curves, const MODENT_LIST& across) const;
  int IsSweptWall(const MOD_FACE& wall, MOD_EDGE& sweepEdge) const;

  FRSweepControls m_controls;
};

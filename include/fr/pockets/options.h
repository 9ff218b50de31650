#pragma once

#include <algorithm>
#include <vector>

#include "fr/control_field.h"
#include "fr/export.h"
#include "fr/values.h"

/// Settings of the recognition of machining pockets. Every function works on its own copy.
/// Flags count as set when they aren't 0, unless their comment says more.
class FR_API FRMcPocketRecognitionOptions {
  /// Removes the pockets of a cluster on paper only while their final outlines are worked out.
  FR_CONTROL_FIELD(int, SimulatedSuppressionFlag, 1)
  /// Fillets and chamfers may bound a pocket; its edges are judged across them.
  FR_CONTROL_FIELD(int, AllowFilletsFlag, 1)
  /// Floors count only when they face one of the preferred directions.
  FR_CONTROL_FIELD(int, IgnoreOtherClueDirectionsFlag, 0)
  FR_CONTROL_FIELD(int, ClosedLoopSpuriousFlag, 0)
  /// Counts as set when it is 1.
  FR_CONTROL_FIELD(int, EdgeRecognitionFlag, 0)
  /// In radians. A sharper or flatter edge doesn't count as concave across a blend.
  FR_CONTROL_FIELD(double, MinimumConcavityAngle, 0.1)
  FR_CONTROL_FIELD(int, RecognizeThroughFeaturesFlag, 1)
  FR_CONTROL_FIELD(int, RecognizeBlindFeaturesFlag, 1)
  /// Pockets that run through a corner of the part.
  FR_CONTROL_FIELD(int, CornerThroughRecognitionFlag, 0)
  FR_CONTROL_FIELD(int, AllowGenericProtrusionsFlag, 0)
  /// Also tries flat faces on which nothing stands as floors. The flats of turned parts aren't told
  /// from others yet: one without walls is no pocket.
  FR_CONTROL_FIELD(int, AllowMillTurnFlatFlag, 0)
  /// Counts only while HoleDiameterControl is 0: round holes are pockets then, whatever their size.
  FR_CONTROL_FIELD(int, AllowHolesFlag, 0)
  /// Round holes up to this diameter are left out, larger ones are pockets. 0: all are left out,
  /// unless AllowHolesFlag is set.
  FR_CONTROL_FIELD(double, HoleDiameterControl, 0.0)
  /// Kept for the host; it changes nothing.
  FR_CONTROL_FIELD(int, RecognizeSingleShellHolesFlag, 0)
  /// 0 for a body whose faces point inwards.
  FR_CONTROL_FIELD(int, BodySenseFlag, 1)
  /// The faces carry the results of fillet recognition already.
  FR_CONTROL_FIELD(int, FilletRecognizedFlag, 0)
  FR_CONTROL_FIELD(int, AllowNonUniformDrafts, 0)
  /// Counts as set when it is 1.
  FR_CONTROL_FIELD(int, NonManifoldFeatureRecognitionFlag, 0)

 public:
  int GetNumPrefferedDirections() const { return static_cast<int>(m_prefferedDirections.size() / 3); }
  /// Three doubles for each direction.
  void GetPrefferedDirections(double* directions) const {
    if (directions) std::copy(m_prefferedDirections.begin(), m_prefferedDirections.end(), directions);
  }
  /// Directions of any length, three doubles each. Ignored without any.
  void SetPrefferedDirections(int count, const double* directions) {
    if (count >= 1 && directions) m_prefferedDirections.assign(directions, directions + 3 * count);
  }

  /// The direction for recognition along a set-up; the zero vector means none.
  void GetSetup(double direction[3]) const { m_setup.get(direction); }
  void SetSetup(const double direction[3]) { m_setup = FRVector(direction); }

  /// The axis of a turned part; a zero direction means none. Kept for the host; it changes nothing.
  void GetTurnAxisInfo(double direction[3], double point[3]) const {
    m_turnDirection.get(direction);
    m_turnPoint.get(point);
  }
  void SetTurnAxisInfo(const double direction[3], const double point[3]) {
    m_turnDirection = FRVector(direction);
    m_turnPoint = FRPosition(point);
  }

 private:
  std::vector<double> m_prefferedDirections;
  FRVector m_setup, m_turnDirection;
  FRPosition m_turnPoint;
};

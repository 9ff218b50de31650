#pragma once

#include <optional>

#include "fr/foundation.h"
#include "fr/modeler.h"

/// How a segment's curve runs as seen along the profile.
enum class ProfileOrientation { Unknown = 0, Along = 1, Against = 2 };

enum class FR_CURVE_TYPE {
  Line = 0,
  Circle = 1,
  General = 2,      // may be a circle
  NotAnalytic = 3,  // may be straight
  Other = 4,
};

/// One curve of a profile, with its ends in profile order. Reversing a segment exchanges the
/// ends; the curve stays as it is.
class FR_API FRProfileSegment {
 public:
  FRProfileSegment() = default;
  /// Takes a copy of the curve.
  FRProfileSegment(const FRCURVE& curve, const double start[3], const double end[3]);
  /// An intermediate position that was set stays with the source.
  FRProfileSegment(const FRProfileSegment& other);
  FRProfileSegment& operator=(const FRProfileSegment& other);

  FRCURVE GetCurve() const { return m_curve; }
  /// Makes the curve the segment's own.
  void SetCurve(const FRCURVE& curve) { m_curve = curve; }
  void GetStartPos(double point[3]) const { m_start.get(point); }
  void GetEndPos(double point[3]) const { m_end.get(point); }
  void SetStartPos(const double point[3]) { m_start = FRPosition(point); }
  void SetEndPos(const double point[3]) { m_end = FRPosition(point); }
  const FRPosition& StartPos() const { return m_start; }
  const FRPosition& EndPos() const { return m_end; }
  /// The point that was set, else the middle of the curve between the ends.
  int GetIntermediatePos(double point[3]) const;
  void SetIntermediatePos(const double point[3]) { m_intermediate = FRPosition(point); }
  ProfileOrientation GetCurveOrientation() const { return m_orientation; }
  void SetCurveOrientation(ProfileOrientation orientation) { m_orientation = orientation; }
  FR_CURVE_TYPE GetCurveType() const;
  void ReverseProfileCurve();

 private:
  MOD_CURVE m_curve;
  FRPosition m_start, m_end;
  std::optional<FRPosition> m_intermediate;
  ProfileOrientation m_orientation = ProfileOrientation::Unknown;
};

/// A chain of segments, which by convention belong to it.
using FRProfile = AFRList<FRProfileSegment*>;
/// Deletes the profile with its segments and empties the pointer.
FR_API void DeleteFRProfile(FRProfile*& profile);

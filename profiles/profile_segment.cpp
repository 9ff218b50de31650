/*
 * Holds one piece of an outline as its own copy of a curve, two end points and the run between
 * them. Reversing swaps the ends and flips a known run but leaves the curve alone, so the run has
 * to be read together with the ends.
 */
#include "fr/profiles/profile_segment.h"

#include <cmath>

FRProfileSegment::FRProfileSegment(const FRCURVE& curve, const double start[3], const double end[3])
    : m_curve(MOD_CURVE(curve).copy()), m_start(start), m_end(end) {}

FRProfileSegment::FRProfileSegment(const FRProfileSegment& other) {
  *this = other;
}

FRProfileSegment& FRProfileSegment::operator=(const FRProfileSegment& other) {
  if (this == &other) return *this;
  m_curve = other.m_curve.copy();
  m_start = other.m_start;
  m_end = other.m_end;
  // The copy doesn't take over a middle point that was set; it works one out from the parameters
  // when asked.
  m_intermediate.reset();
  m_orientation = other.m_orientation;
  return *this;
}

/// A full circle starts at either end of its period.
int FRProfileSegment::GetIntermediatePos(double point[3]) const {
  FRPosition middle;
  if (m_intermediate) {
    middle = *m_intermediate;
  } else {
    double start = 0, end = 0;
    m_curve.GetParam(m_start, start);
    m_curve.GetParam(m_end, end);
    // A full circle may report 0 or 2 pi for both ends. Either way it becomes 0 to 2 pi, with its
    // middle at pi.
    if (std::abs(start - 2 * FR_PI) < FR_RESABS) start = 0;
    if (std::abs(end) < FR_RESABS) end = 2 * FR_PI;
    // A stretch over the seam gives the seam point: 350 to 30 degrees yields 0, which lies on it
    // though not half way.
    m_curve.eval_position(start > end + FR_KERN_RESABS ? 0 : start + (end - start) * 0.5, middle);
  }
  middle.get(point);
  return 1;
}

FR_CURVE_TYPE FRProfileSegment::GetCurveType() const {
  switch (m_curve.type()) {
    case mil_curve_type::line:
      return FR_CURVE_TYPE::Line;
    case mil_curve_type::circle:
      return FR_CURVE_TYPE::Circle;
    case mil_curve_type::general:
      return FR_CURVE_TYPE::General;
    case mil_curve_type::notAnalytic:
      return FR_CURVE_TYPE::NotAnalytic;
    default:
      return FR_CURVE_TYPE::Other;
  }
}

void FRProfileSegment::ReverseProfileCurve() {
  std::swap(m_start, m_end);
  if (m_orientation == ProfileOrientation::Unknown) return;
  m_orientation = m_orientation == ProfileOrientation::Along ? ProfileOrientation::Against : ProfileOrientation::Along;
}

void DeleteFRProfile(FRProfile*& profile) {
  if (!profile) return;
  for (FRProfileSegment* segment : *profile) delete segment;
  delete profile;
  profile = nullptr;
}

#include <algorithm>
#include <cmath>

#include "modeler/boundary/coedge_samples.h"
#include "modeler/records/guarded.h"
#include "modeler/records/walk.h"

// How two faces meet at an edge: the most frequent geometric question of all recognisers.

namespace {

// Real files have tangent edges up to 0.32 degrees off, and sharp ones from 3 degrees.
constexpr double kSmoothAngle = 8.7e-3;  // radians
constexpr double kStraight = 1e-6;       // curvature of a section that runs straight on
constexpr double kInwards = 1e-3;        // of the range, where an end itself has no normal

struct Meeting {
  mil_ed_convexity code = mil_ed_convexity::unknown;
  double angle = 0;
};

/// The sum of both, so that the tighter curve decides: a fillet's own bend, whatever way
/// its support turns.
double SectionCurvature(const MDLCoEdge* coedge, const MDLCoEdge* partner, double t, const FRUnitVector& tangent,
                        const FRUnitVector& normal) {
  const FRUnitVector across = normalise(tangent * normal);
  return CurvatureAt(coedge, t, across) + CurvatureAt(partner, t, across);
}

Meeting MeetAt(const MDLCoEdge* coedge, const MDLCoEdge* partner, double t) {
  const FRUnitVector tangent = TangentAt(coedge, t), own = NormalAt(coedge, t), other = NormalAt(partner, t);
  if (tangent.len() == 0 || own.len() == 0 || other.len() == 0) return {};
  double angle = 0;
  own.angle(other, angle);
  if (angle < kSmoothAngle) {
    const double bend = SectionCurvature(coedge, partner, t, tangent, own);
    if (std::abs(bend) <= kStraight) return {mil_ed_convexity::smooth, 0};
    return {bend > 0 ? mil_ed_convexity::smoothConvex : mil_ed_convexity::smoothConcave, 0};
  }
  if (angle > FR_PI - kSmoothAngle) {
    const double bend = SectionCurvature(coedge, partner, t, tangent, own);
    return {bend < 0 ? mil_ed_convexity::knife : mil_ed_convexity::slit, FR_PI};
  }
  if ((own * other) % tangent > 0) return {mil_ed_convexity::convex, angle};
  return {mil_ed_convexity::concave, 2 * FR_PI - angle};
}

bool IsFlat(const MDLCoEdge* coedge) {
  return FormOf(coedge->loop->face).kind == MILSurfaceType::plane;
}

/// Files are worst near the ends of an edge: the median of three inner samples tells how the faces meet, and the middle
/// by which angle if it agrees.
Meeting MeetInside(const MDLCoEdge* coedge, const MDLCoEdge* partner) {
  const double start = StartParameter(coedge), range = EndParameter(coedge) - start;
  if (IsFlat(coedge) && IsFlat(partner)) return MeetAt(coedge, partner, start + range / 2);
  Meeting samples[3];
  const double places[] = {0.27, 0.5, 0.73};
  for (int i = 0; i < 3; ++i) samples[i] = MeetAt(coedge, partner, start + places[i] * range);
  const auto opening = [](const Meeting& m) { return std::min(m.angle, 2 * FR_PI - m.angle); };
  const Meeting middle = samples[1];
  std::sort(samples, samples + 3, [&](const Meeting& a, const Meeting& b) { return opening(a) < opening(b); });
  return middle.code == samples[1].code ? middle : samples[1];
}

mil_ed_convexity SeenReversed(mil_ed_convexity code) {
  switch (code) {
    case mil_ed_convexity::convex:
      return mil_ed_convexity::concave;
    case mil_ed_convexity::concave:
      return mil_ed_convexity::convex;
    case mil_ed_convexity::smoothConvex:
      return mil_ed_convexity::smoothConcave;
    case mil_ed_convexity::smoothConcave:
      return mil_ed_convexity::smoothConvex;
    case mil_ed_convexity::knife:
      return mil_ed_convexity::slit;
    case mil_ed_convexity::slit:
      return mil_ed_convexity::knife;
    default:
      return code;
  }
}

mil_ed_convexity Answer(const Meeting& meeting, double* angle) {
  const bool reversed = !controls.bodySense;
  if (angle) *angle = reversed && meeting.angle != 0 ? 2 * FR_PI - meeting.angle : meeting.angle;
  return reversed ? SeenReversed(meeting.code) : meeting.code;
}

mil_ed_convexity ConvexityAtEnd(const MOD_COEDGE& handle, bool atStart, double* angle) {
  const MDLCoEdge* coedge = Live(handle);
  const MDLCoEdge* partner = coedge ? Across(coedge) : nullptr;
  if (!partner) return Answer({}, angle);
  const bool storedStart = atStart == (controls.bodySense != 0);
  const double t = storedStart ? StartParameter(coedge) : EndParameter(coedge);
  const double other = storedStart ? EndParameter(coedge) : StartParameter(coedge);
  const Meeting meeting = Guarded([&] {
    const Meeting there = MeetAt(coedge, partner, t);
    return there.code != mil_ed_convexity::unknown ? there : MeetAt(coedge, partner, t + kInwards * (other - t));
  });
  return Answer(meeting, angle);
}

}  // namespace

mil_ed_convexity MOD_COEDGE::edge_mid_convexity(double* angle) const {
  const MDLCoEdge* coedge = Live(*this);
  const MDLCoEdge* partner = coedge ? Across(coedge) : nullptr;
  if (!partner) return Answer({}, angle);
  // Both sides of the edge give one answer. Only pairs across material keep it.
  const bool kept = partner == coedge->partner[0];
  if (kept && FactsOf(coedge).convexity) return Answer({*coedge->facts->convexity, coedge->facts->angle}, angle);
  const Meeting meeting = Guarded([&] { return MeetInside(coedge, partner); });
  if (kept)
    for (const MDLCoEdge* side : {coedge, partner}) {
      FactsOf(side).convexity = meeting.code;
      side->facts->angle = meeting.angle;
    }
  return Answer(meeting, angle);
}

mil_ed_convexity MOD_COEDGE::edge_start_convexity(double* angle) const {
  return ConvexityAtEnd(*this, true, angle);
}
mil_ed_convexity MOD_COEDGE::edge_end_convexity(double* angle) const {
  return ConvexityAtEnd(*this, false, angle);
}

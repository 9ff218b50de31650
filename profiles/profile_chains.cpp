/*
 * Brings the loose segments of a profile into a sequence from which a sheet can be made.
 * FilterProfileList removes points and repeats, OrderProfileList links segments that touch,
 * OrderDistProfileList goes by the nearest ends instead, and ArrangeProfileList turns neighbours
 * until one ends where the next starts. Arranging looks at neighbours in the list, so ordering has
 * to come first. The ordering methods pass on pointers to the same segments, whereas filtering
 * deletes those it drops.
 */
#include <algorithm>
#include <cmath>
#include <iterator>
#include <vector>

#include "profiles/profile_chains.h"
#include "values/entries.h"

namespace {

using Segment = FRProfileSegment*;

/// Without the null entries.
std::vector<Segment> Segments(const FRProfile& profile) {
  std::vector<Segment> segments;
  std::copy_if(profile.begin(), profile.end(), std::back_inserter(segments), [](Segment s) { return s != nullptr; });
  return segments;
}

bool Meet(const FRPosition& a, const FRPosition& b, double tolerance) {
  return POSEQ(a, b, tolerance);
}
bool Touch(const FRProfileSegment& a, const FRProfileSegment& b, double tolerance) {
  return Meet(a.StartPos(), b.StartPos(), tolerance) || Meet(a.StartPos(), b.EndPos(), tolerance) ||
         Meet(a.EndPos(), b.StartPos(), tolerance) || Meet(a.EndPos(), b.EndPos(), tolerance);
}
double Distance(const FRProfileSegment& a, const FRProfileSegment& b) {
  return std::min({a.StartPos().distance(b.StartPos()), a.StartPos().distance(b.EndPos()),
                   a.EndPos().distance(b.StartPos()), a.EndPos().distance(b.EndPos())});
}

bool IsPoint(const FRProfileSegment& segment) {
  // A full circle has coinciding ends as well, so the test is limited to lines.
  return segment.GetCurveType() == FR_CURVE_TYPE::Line && Meet(segment.StartPos(), segment.EndPos(), FR_KERN_RESABS);
}
// The direction doesn't matter, and the curves between the ends aren't compared.
bool JoinsSamePoints(const FRProfileSegment& a, const FRProfileSegment& b) {
  const auto meet = [](const FRPosition& p, const FRPosition& q) { return Meet(p, q, FR_KERN_RESABS); };
  return (meet(a.StartPos(), b.StartPos()) && meet(a.EndPos(), b.EndPos())) ||
         (meet(a.StartPos(), b.EndPos()) && meet(a.EndPos(), b.StartPos()));
}

}  // namespace

void FRParamUtils::FilterProfileList(FRProfile& profile) {
  // Two segments may rightly join the same points, as two half circles do, so a profile this short
  // is left as it is.
  if (profile.Count() <= 2) return;
  FRProfile kept;
  for (const Segment segment : Segments(profile)) {
    const auto repeats = [&](const Segment other) { return JoinsSamePoints(*other, *segment); };
    if (!IsPoint(*segment) && std::none_of(kept.begin(), kept.end(), repeats)) {
      kept.Append(segment);
      continue;
    }
    // The map is keyed by the pointer, so the entry has to go before the segment does.
    m_faceOfSegment.Remove(segment);
    delete segment;
  }
  profile = kept;
}

namespace {

/// Segments not placed yet, and the chain that grows at both ends.
class Chain {
 public:
  // Needs at least one segment; CanBeOrdered sees to that before a chain is made.
  explicit Chain(const std::vector<Segment>& segments) : m_left(segments) {
    m_chain.push_back(m_left.front());
    m_left.erase(m_left.begin());
  }
  bool IsComplete() const { return m_left.empty(); }
  const std::vector<Segment>& Segments() const { return m_chain; }

  /// Goes once over what is left, for what touches the ends as they are now; false when nothing does. A lone segment
  /// gets its first neighbour behind it and the others in front.
  bool Grow(double tolerance) {
    const std::size_t before = m_chain.size();
    // These refer to the segments and not to places in the vector, so they hold while the chain
    // grows. The pass compares with these two even after others have been put outside them.
    const FRProfileSegment &head = *m_chain.front(), &tail = *m_chain.back();
    bool atHead = false, atTail = false;
    for (std::size_t i = 0; i < m_left.size() && !(atHead && atTail); ++i) {
      const bool touchesHead = Touch(*m_left[i], head, tolerance);
      if (!touchesHead && (before == 1 || !Touch(*m_left[i], tail, tolerance))) continue;
      (touchesHead ? atHead : atTail) = true;
      // From a lone A with neighbours B and C, B goes behind and C in front: C, A, B.
      m_chain.insert(touchesHead && m_chain.size() > 1 ? m_chain.begin() : m_chain.end(), m_left[i]);
      // The next segment moves into the freed place and the loop steps past it; it gets its turn
      // in the next pass.
      m_left.erase(m_left.begin() + static_cast<std::ptrdiff_t>(i));
    }
    return m_chain.size() > before;
  }

 private:
  std::vector<Segment> m_left, m_chain;
};

/// There are segments, and none stands there twice.
bool CanBeOrdered(const std::vector<Segment>& segments) {
  FRProfile seen;
  return !segments.empty() &&
         std::all_of(segments.begin(), segments.end(), [&](Segment s) { return seen.AddUnique(s) != 0; });
}

}  // namespace

int FRParamUtils::OrderProfileList(const FRProfile& profile, AFR_Lin_List& ordered, const double* tolerance) const {
  const std::vector<Segment> segments = Segments(profile);
  if (!CanBeOrdered(segments)) return 0;
  // A tolerance hardly wider than the layer's own changes nothing.
  const bool isWider = tolerance && std::abs(*tolerance - FR_KERN_RESABS) >= FR_KERN_RESABS;
  Chain chain(segments);
  // The layer's own tolerance is tried first in each round, so a wide one bridges a gap only where
  // nothing touches closely. Each round that goes on takes a segment out of those left, so the
  // loop ends.
  while (!chain.IsComplete() && (chain.Grow(FR_KERN_RESABS) || (isWider && chain.Grow(*tolerance)))) {
  }
  // The part that could be linked is handed over even when the result is 0.
  for (const Segment segment : chain.Segments()) ordered.push(segment);
  return chain.IsComplete();
}

int FRParamUtils::OrderDistProfileList(const FRProfile& profile, AFR_Lin_List& ordered) const {
  const std::vector<Segment> segments = Segments(profile);
  if (!CanBeOrdered(segments)) return 0;
  FRProfile left;
  for (const Segment segment : segments) left.Append(segment);
  // Gaps are no obstacle here: the walk goes from each segment to the nearest one left. The
  // current one is removed before the search, or it would find itself at distance 0.
  for (Segment next = segments.front(); next; GetClosestSegment(next, left, next)) {
    ordered.push(next);
    left.Remove(next);
    if (left.Count() == 0) return 1;
  }
  return 0;
}

int FRParamUtils::GetClosestSegment(const FRProfileSegment* segment, const FRProfile& profile,
                                    FRProfileSegment*& closest) const {
  if (!segment) return 0;
  double least = 0;
  Segment nearest = nullptr;
  for (const Segment candidate : Segments(profile)) {
    const double distance = Distance(*segment, *candidate);
    // On equal distances the earlier candidate stays.
    if (nearest && distance >= least) continue;
    nearest = candidate;
    least = distance;
  }
  // With no candidates the caller's pointer keeps its value, and the result is still 1.
  if (nearest) closest = nearest;
  return 1;
}

bool PutInOrder(const FRParamUtils& utils, FRProfile& profile) {
  AFR_Lin_List ordered;
  if (!utils.OrderProfileList(profile, ordered)) return false;
  // Cleared only after the ordering has succeeded, so a failure leaves the profile as it was.
  profile.Clear();
  for (FRProfileSegment* segment : EntriesOf<FRProfileSegment>(ordered)) profile.Append(segment);
  return true;
}

int FRParamUtils::ArrangeProfileList(FRProfile& profile, double tolerance) const {
  const std::vector<Segment> segments = Segments(profile);
  if (segments.empty()) return 0;
  // A tolerance of 0 stands for the layer's own.
  const double play = tolerance == 0 ? FR_KERN_RESABS : tolerance;
  for (std::size_t i = 0; i + 1 < segments.size(); ++i) {
    FRProfileSegment &a = *segments[i], &b = *segments[i + 1];
    if (Meet(a.EndPos(), b.StartPos(), play)) continue;
    if (Meet(a.EndPos(), b.EndPos(), play)) {
      b.ReverseProfileCurve();
    } else if (Meet(a.StartPos(), b.StartPos(), play)) {
      a.ReverseProfileCurve();
    } else if (Meet(a.StartPos(), b.EndPos(), play)) {
      // Here both run backwards: 1 to 0 followed by 2 to 1 becomes 0 to 1 and 1 to 2. The segments
      // themselves are turned, so other lists that hold them see it too.
      a.ReverseProfileCurve();
      b.ReverseProfileCurve();
    }
  }
  // Tells whether the chain closes. Gaps between neighbours inside it aren't reported.
  return Meet(segments.front()->StartPos(), segments.back()->EndPos(), play);
}

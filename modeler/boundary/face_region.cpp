#include "modeler/boundary/face_region.h"

#include <algorithm>

#include "modeler/geometry/geometry.h"
#include "modeler/geometry/zero_between.h"
#include "modeler/records/facts.h"
#include "modeler/records/occt_values.h"

namespace {

constexpr double kSame = 1e-10;   // parameters this close are one
constexpr double kTie = 1e-7;     // part of the boundary's range within which two of them are met together
constexpr std::size_t kFew = 64;  // stretches that need no columns

}  // namespace

namespace {

std::vector<const MDLLoop*> LoopsOf(const MDLFace* face) {
  std::vector<const MDLLoop*> loops;
  for (const MDLLoop* loop = face->loops; loop; loop = loop->next) loops.push_back(loop);
  return loops;
}

}  // namespace

FaceRegion::FaceRegion(const MDLFace* face, const MDLSurface& surface, bool along)
    : FaceRegion(LoopsOf(face), surface, along) {}

FaceRegion::FaceRegion(const std::vector<const MDLLoop*>& loops, const MDLSurface& surface, bool along)
    : m_surface(surface),
      m_along(along),
      m_period{PeriodU(surface.geom), PeriodV(surface.geom)},
      m_boundary(CutBoundary(loops, surface, along)) {
  Survey();
  if (m_boundary.size() > kFew) FillColumns();
  for (int d : {0, 1}) m_period[d] ? FindClosedExtent(d) : FindExtent(d);
}

void FaceRegion::Survey() {
  for (const Stretch& stretch : m_boundary)
    if (stretch.coedge) m_loosest = std::max(m_loosest, stretch.coedge->edge->tolerance);
  for (int d : {0, 1}) {
    double longest = 0, low = HUGE_VAL, high = -HUGE_VAL;
    for (const Stretch& stretch : m_boundary) {
      const double length = stretch.High(d) - stretch.Low(d);
      if (length > longest) longest = length, m_passed[d] = (stretch.at[0][d] + stretch.at[1][d]) / 2;
      low = std::min(low, stretch.Low(d)), high = std::max(high, stretch.High(d));
    }
    if (m_boundary.empty()) continue;
    m_range[d] = {low, high};
    m_tie[d] = std::max(kTie * (high - low), 10 * kSame);
  }
}

// ---- what a line meets

void FaceRegion::FillColumns() {
  const std::size_t count = 2 * static_cast<std::size_t>(std::sqrt(m_boundary.size()));
  const double margin = m_period[0] ? 0 : m_range[0].length() / 1000;
  m_firstColumn = m_range[0].low() - margin;
  m_columnWidth = (m_period[0] ? m_period[0] : m_range[0].length() + 2 * margin) / static_cast<double>(count);
  m_columns.resize(count);
  for (const Stretch& stretch : m_boundary) {
    ForColumns(stretch.Low(0) - m_tie[0], stretch.High(0) + m_tie[0],
               [&](std::size_t i) { m_columns[i].push_back(&stretch); });
  }
}

/// Calls `visit` for the columns between two values of u, each once.
template <class Visit>
void FaceRegion::ForColumns(double low, double high, const Visit& visit) const {
  const long count = static_cast<long>(m_columns.size());
  long first = static_cast<long>(std::floor((low - m_firstColumn) / m_columnWidth));
  long last = static_cast<long>(std::floor((high - m_firstColumn) / m_columnWidth));
  if (m_period[0]) {
    last = std::min(last, first + count - 1);
  } else {
    first = std::max(first, 0L);
    last = std::min(last, count - 1);
  }
  for (long i = first; i <= last; ++i) visit(static_cast<std::size_t>((i % count + count) % count));
}

/// Calls `visit(stretch)` for those that may have values of u between these two.
template <class Visit>
void FaceRegion::ForStretches(double low, double high, const Visit& visit) const {
  if (m_columns.empty()) {
    for (const Stretch& stretch : m_boundary) visit(stretch);
  } else {
    ForColumns(low, high, [&](std::size_t i) {
      for (const Stretch* stretch : m_columns[i]) visit(*stretch);
    });
  }
}

/// Calls `visit(stretch, value)` for the stretches that the line of constant u (0) or v (1)
/// meets, with its value in their period.
template <class Visit>
void FaceRegion::ForStretchesAt(int direction, double value, const Visit& visit) const {
  const auto test = [&](const Stretch& stretch) {
    const double low = stretch.Low(direction) - kSame, high = stretch.High(direction) + kSame;
    const double here = IntoPeriod(value, low, m_period[direction]);
    if (here >= low && here <= high) visit(stretch, here);
  };
  if (direction == 0) return ForStretches(value, value, test);
  for (const Stretch& stretch : m_boundary) test(stretch);
}

/// The other parameter where a stretch has this one.
double FaceRegion::HeightOf(const Stretch& stretch, int d, double value) const {
  const double first = stretch.at[0][d] - value, last = stretch.at[1][d] - value;
  if (first * last >= 0) return stretch.at[std::fabs(first) < std::fabs(last) ? 0 : 1][1 - d];
  if (stretch.straight) {
    return stretch.at[0][1 - d] + first / (first - last) * (stretch.at[1][1 - d] - stretch.at[0][1 - d]);
  }
  double uv[2] = {0, 0};
  ZeroBetween(stretch.t[0], first, stretch.t[1], last, [&](double t) {
    ParametersOn(stretch, m_surface, t, uv);
    const double off = uv[d] - value;
    return std::fabs(off) < kSame / 10 ? 0 : off;
  });
  return uv[1 - d];
}

/// The first boundary farther than `beyond` on the line where u (0) or v (1) has `value`,
/// from a value of the other parameter up (1) or down (-1). Where a corner only touches the
/// line, two stretches are met together, one from each side, and their sides cancel.
FaceRegion::Meeting FaceRegion::Meet(int d, double value, double from, int way, double beyond) const {
  const int other = 1 - d;
  const auto farther = [&](const Stretch& stretch) {
    return way > 0 ? stretch.High(other) - from : from - stretch.Low(other);
  };
  const auto nearer = [&](const Stretch& stretch) {
    return way > 0 ? stretch.Low(other) - from : from - stretch.High(other);
  };
  // The ends alone tell how far the first boundary can be, which spares most of the work.
  double nearest = HUGE_VAL;
  if (!m_period[other]) {
    ForStretchesAt(d, value, [&](const Stretch& stretch, double) {
      if (stretch.High(d) - stretch.Low(d) > 2 * kSame && nearer(stretch) > beyond)
        nearest = std::min(nearest, farther(stretch));
    });
  }
  Meeting met{HUGE_VAL, 0};
  ForStretchesAt(d, value, [&](const Stretch& stretch, double here) {
    if (stretch.High(d) - stretch.Low(d) <= 2 * kSame) return;
    if (!m_period[other] && (farther(stretch) <= beyond || nearer(stretch) > nearest + m_tie[other])) return;
    const double distance = IntoPeriod(way * (HeightOf(stretch, d, here) - from), 0, m_period[other]);
    if (distance <= beyond || distance > met.distance + m_tie[other]) return;
    if (distance < met.distance - m_tie[other]) met.side = 0;
    const bool rising = stretch.at[1][d] > stretch.at[0][d];
    met.side += (rising == (d == 0)) == m_along ? 1 : -1;
    met.distance = std::min(met.distance, distance);
    nearest = std::min(nearest, distance);
  });
  return met;
}

int FaceRegion::NextSide(int d, double value, double from, int way) const {
  Meeting met = Meet(d, value, from, way, kSame);
  while (met.side == 0 && met.distance != HUGE_VAL) met = Meet(d, value, from, way, met.distance + m_tie[1 - d]);
  return (met.side > 0) - (met.side < 0);
}

bool FaceRegion::IsInside(int d, double value, double from) const {
  if (m_boundary.empty()) return true;
  for (const int way : {1, -1}) {
    if (const int side = NextSide(d, value, from, way)) return side != way;
  }
  // The line meets nothing, so all of it is in or out, and a line across it tells.
  for (const int way : {1, -1}) {
    if (const int side = NextSide(1 - d, m_passed[1 - d], value, way)) return side != way;
  }
  return false;
}

/// Whether the line where u (0) or v (1) has `value` goes through a side that runs with it.
bool FaceRegion::RunsAlongBoundary(int d, double value) const {
  bool runsAlong = false;
  const auto test = [&](const Stretch& stretch) {
    const double low = stretch.Low(d) - m_tie[d], high = stretch.High(d) + m_tie[d];
    const double here = IntoPeriod(value, low, m_period[d]);
    runsAlong |= high - low < 3 * m_tie[d] && here >= low && here <= high;
  };
  if (d == 0)
    ForStretches(value - m_tie[0], value + m_tie[0], test);
  else
    for (const Stretch& stretch : m_boundary) test(stretch);
  return runsAlong;
}

/// Of a line along a side, one end may be met and the other missed, as the corners are off by some last digits. Then
/// the line across it tells.
bool FaceRegion::Contains(double u, double v) const {
  return RunsAlongBoundary(0, u) && !RunsAlongBoundary(1, v) ? IsInside(1, v, u) : IsInside(0, u, v);
}

// ---- how far the face reaches

/// In an open direction the boundary is farthest out, unless the face closes over a pole.
void FaceRegion::FindExtent(int d) {
  const FRParBox natural = NaturalSurface(m_surface.geom).window;
  m_extent[d] = d == 0 ? natural.u_range() : natural.v_range();
  if (m_boundary.empty()) return;
  const double low = m_range[d].low(), high = m_range[d].high();
  const double beyond = 1 + high - low;
  const bool closes = m_period[1 - d] != 0;
  if (!closes || NextSide(1 - d, m_passed[1 - d], low - beyond, 1) >= 0) m_extent[d].set_low(low);
  if (!closes || NextSide(1 - d, m_passed[1 - d], high + beyond, -1) <= 0) m_extent[d].set_high(high);
}

/// In a closed direction the face leaves out one gap, in which there is no boundary either.
void FaceRegion::FindClosedExtent(int d) {
  const double period = m_period[d];
  const FRParBox natural = NaturalSurface(m_surface.geom).window;
  m_extent[d] = d == 0 ? natural.u_range() : natural.v_range();
  m_whole[d] = true;

  std::vector<FRInterval> covered;
  double reached = -HUGE_VAL;
  for (const Stretch& stretch : m_boundary) {
    const double low = IntoPeriod(stretch.Low(d), 0, period);
    covered.emplace_back(low, low + stretch.High(d) - stretch.Low(d));
    reached = std::max(reached, covered.back().high() - period);
  }
  std::sort(covered.begin(), covered.end(), [](const FRInterval& a, const FRInterval& b) { return a.low() < b.low(); });
  double widest = m_tie[d];
  for (const FRInterval& next : covered) {
    const double gap = next.low() - reached;
    if (gap > widest && !IsInside(d, reached + gap / 2, m_passed[1 - d])) {
      widest = gap;
      m_whole[d] = false;
      m_extent[d] = {next.low(), reached + period};
    }
    reached = std::max(reached, next.high());
  }
}

// ---- points of the face

/// What of the line lies in the face, cut also where a corner touches it.
std::vector<FRInterval> FaceRegion::Spans(int d, double value) const {
  const FRInterval& reach = m_extent[1 - d];
  const double tie = m_tie[1 - d], start = reach.low() - 2 * tie;
  const double end = m_period[1 - d] ? start + m_period[1 - d] : reach.high();
  std::vector<FRInterval> spans;
  bool inside = IsInside(d, value, start);
  for (double at = start; at < end;) {
    const Meeting met = Meet(d, value, at, 1, tie);
    const double to = std::min(at + met.distance, end);
    if (inside) spans.emplace_back(std::max(at, reach.low()), to);
    if (met.side != 0) inside = met.side > 0;
    at = to;
  }
  return spans;
}

FRInterval FaceRegion::SpanAround(int d, double value, double from) const {
  const double up = Meet(d, value, from, 1, kSame).distance, down = Meet(d, value, from, -1, kSame).distance;
  const FRInterval& reach = m_extent[1 - d];
  return {down == HUGE_VAL ? reach.low() : from - down, up == HUGE_VAL ? reach.high() : from + up};
}

double FaceRegion::LengthOf(const FRInterval& span, int d, double value) const {
  const double middle = span.mid_pt();
  gp_Pnt point;
  gp_Vec along[2];
  m_surface.geom->D1(d == 0 ? value : middle, d == 0 ? middle : value, point, along[0], along[1]);
  return along[1 - d].Magnitude() * span.length();
}

/// Whether a point that the spans gave is one, as an edge that runs along a line confuses them.
bool FaceRegion::IsWithin(const double uv[2]) const {
  const FRPosition point = FromOcct(m_surface.geom->Value(uv[0], uv[1]));
  return Contains(uv[0], uv[1]) && !EdgeThrough(point, uv[0], uv[1], FR_KERN_RESABS);
}

/// The middle of the longest span of a few lines, moved to the middle across as well. Of
/// nearly equal spans the first counts, so that rounding can't choose another one in a copy.
bool FaceRegion::InnerPoint(double uv[2]) const {
  struct Candidate {
    double u;
    FRInterval span;
    double length;
  };
  constexpr double kLonger = 1.001;
  std::vector<Candidate> candidates;
  for (const double part : {0.5, 0.3, 0.7, 0.1, 0.9}) {
    const double u = m_extent[0].low() + part * m_extent[0].length();
    for (const FRInterval& span : Spans(0, u))
      if (const double length = LengthOf(span, 0, u)) candidates.push_back({u, span, length});
  }
  bool isFound = false;
  for (double at[2]; !candidates.empty();) {
    auto longest = candidates.begin();
    for (auto next = longest; next != candidates.end(); ++next)
      if (next->length > kLonger * longest->length) longest = next;
    at[0] = longest->u, at[1] = longest->span.mid_pt();
    if (!m_boundary.empty()) {
      at[0] = SpanAround(1, at[1], at[0]).mid_pt();
      at[1] = SpanAround(0, at[0], at[1]).mid_pt();
    }
    const bool isWithin = IsWithin(at);
    // In a face narrower than its edges' tolerance no point is.
    if (isWithin || !isFound) uv[0] = at[0], uv[1] = at[1];
    if (isWithin) return true;
    isFound = true;
    candidates.erase(longest);
  }
  return isFound;
}

void FaceRegion::PointAt(int d, double value, double uv[2]) const {
  uv[d] = value;
  const std::vector<FRInterval> spans = Spans(d, value);
  if (!spans.empty()) {
    uv[1 - d] = spans.front().mid_pt();
    return;
  }
  double nearest = HUGE_VAL;
  for (const Stretch& stretch : m_boundary)
    for (const auto& end : stretch.at) {
      const double off = std::fabs(m_period[d] ? std::remainder(end[d] - value, m_period[d]) : end[d] - value);
      if (off < nearest - kSame) nearest = off, uv[1 - d] = end[1 - d];
    }
}

const MDLEdge* FaceRegion::EdgeThrough(const FRPosition& p, double u, double v, double tolerance) const {
  gp_Pnt point;
  gp_Vec along[2];
  m_surface.geom->D1(u, v, point, along[0], along[1]);
  const double uv[] = {u, v};
  double reach[2];
  for (int d : {0, 1}) reach[d] = 2 * std::max(tolerance, m_loosest) / std::max(along[d].Magnitude(), FR_RESNOR);
  const auto isNear = [&](const Stretch& stretch, int d) {
    const double low = stretch.Low(d) - reach[d], high = stretch.High(d) + reach[d];
    const double here = IntoPeriod(uv[d], low, m_period[d]);
    return (m_period[d] && high - low >= m_period[d]) || (here >= low && here <= high);
  };
  const MDLEdge* through = nullptr;
  ForStretches(u - reach[0], u + reach[0], [&](const Stretch& stretch) {
    if (through || !stretch.coedge || !isNear(stretch, 0) || !isNear(stretch, 1)) return;
    const MDLEdge* edge = stretch.coedge->edge;
    FRPosition foot;
    double t;
    NearestWithin(*edge->curve, stretch.t[0], stretch.t[1], p, foot, t);
    if (foot.distance(p) <= std::max(tolerance, edge->tolerance)) through = edge;
  });
  return through;
}

const FaceRegion& RegionOf(const MDLFace* face) {
  FaceFacts& facts = FactsOf(face);
  if (!facts.region) facts.region = std::make_shared<FaceRegion>(face, *face->surface, face->along);
  return *facts.region;
}

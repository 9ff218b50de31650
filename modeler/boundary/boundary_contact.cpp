#include "modeler/boundary/boundary_contact.h"

#include <algorithm>
#include <cmath>
#include <gp_Pnt.hxx>
#include <gp_Vec.hxx>
#include <gp_XY.hxx>

#include "modeler/geometry/geometry.h"

// Neither u nor v turns back on a stretch, so the ends of any part of it span its exact
// box. Two stretches are halved until their boxes part, or until they are so small that
// the stretches meet there.

namespace {

/// This close to a common vertex two edges may well run together, as an arc does that
/// leaves in the direction of a line: a part of the shorter stretch, or a length.
constexpr double kCorner = 0.02, kCornerLength = 0.05;
constexpr double kRough = 1e-3;    // margin in parameters for a first look at the boxes
constexpr double kSliver = 0.005;  // of an edge's range: what a cut leaves over this near to its end counts as the
                                   // end. An arc that leaves a line smoothly may turn back there, by its tolerance
constexpr double kSame = 1e-6;     // of an edge's range: parameters this close are one place, as are
                                   // points twice the tolerance apart

struct Part {
  const Stretch* stretch;
  double t[2];
  double at[2][2];

  double Low(int d) const { return std::min(at[0][d], at[1][d]); }
  double High(int d) const { return std::max(at[0][d], at[1][d]); }
};

/// Where a stretch ends: in a vertex, or within an edge that was cut there.
struct Joint {
  const void* place;
  double t, near;

  bool operator==(const Joint& other) const { return place == other.place && std::fabs(t - other.t) <= near; }
};

/// How far apart two parameters of the edge may be that mean one place.
double NearOn(MDLEdge* edge) {
  const double length = std::max(MOD_EDGE(edge).length(), FR_KERN_RESABS);
  return std::max(kSame, 2 * FR_KERN_RESABS / length) * std::fabs(edge->t1 - edge->t0);
}

Joint JointAt(const Stretch& stretch, int end) {
  MDLEdge* edge = stretch.coedge->edge;
  const double t = stretch.t[end], near = NearOn(edge);
  const double nearEnd = std::max(near, kSliver * std::fabs(edge->t1 - edge->t0));
  const bool isStart = std::fabs(t - edge->t0) <= nearEnd, isEnd = std::fabs(t - edge->t1) <= nearEnd;
  if (!isStart && !isEnd) return {edge, t, near};
  const MDLVertex* vertex = isStart ? edge->start : edge->end;
  return {vertex ? static_cast<const void*>(vertex) : edge, 0, 0};
}

/// Left over where an edge was cut twice at one place, or next to its end.
bool IsPoint(const Stretch& stretch) {
  const MDLEdge* edge = stretch.coedge->edge;
  return std::fabs(stretch.t[1] - stretch.t[0]) <= kSliver * std::fabs(edge->t1 - edge->t0) &&
         JointAt(stretch, 0) == JointAt(stretch, 1);
}

class Pair {
 public:
  Pair(const MDLSurface& surface, const double period[2]) : m_surface(surface), m_period{period[0], period[1]} {}

  bool Meet(const Stretch& a, const Stretch& b) {
    m_first = {&a, {a.t[0], a.t[1]}, {{a.at[0][0], a.at[0][1]}, {a.at[1][0], a.at[1][1]}}};
    m_second = {&b, {b.t[0], b.t[1]}, {{b.at[0][0], b.at[0][1]}, {b.at[1][0], b.at[1][1]}}};
    for (int d : {0, 1}) {
      const double apart = m_first.at[0][d] + m_first.at[1][d] - m_second.at[0][d] - m_second.at[1][d];
      m_shift[d] = m_period[d] ? m_period[d] * std::round(apart / 2 / m_period[d]) : 0;
      for (auto& end : m_second.at) end[d] += m_shift[d];
    }
    if (AreApart(m_first, m_second, kRough, kRough)) return false;
    Measure();
    FindCorners();
    if (a.coedge == b.coedge && !m_corners.empty()) return false;  // one edge that runs on
    if (a.straight && b.straight) return SegmentsMeet();
    m_tries = 0;
    return Meet(m_first, m_second, 0);
  }

 private:
  static constexpr int kPatience = 20000;  // for stretches that run side by side without meeting
  static constexpr int kDeepest = 100;     // twice what it takes, unless the parameters jump

  /// Lengths that a step in u and v makes here.
  void Measure() {
    gp_Pnt point;
    gp_Vec along[2];
    m_surface.geom->D1((m_first.at[0][0] + m_first.at[1][0]) / 2, (m_first.at[0][1] + m_first.at[1][1]) / 2, point,
                       along[0], along[1]);
    for (int d : {0, 1}) m_scale[d] = std::max(along[d].Magnitude(), FR_RESNOR);
  }

  double Size(const Part& part) const {
    return std::hypot((part.at[1][0] - part.at[0][0]) * m_scale[0], (part.at[1][1] - part.at[0][1]) * m_scale[1]);
  }

  bool AreApart(const Part& a, const Part& b) const {
    return AreApart(a, b, FR_KERN_RESABS / m_scale[0], FR_KERN_RESABS / m_scale[1]);
  }
  static bool AreApart(const Part& a, const Part& b, double marginU, double marginV) {
    for (int d : {0, 1}) {
      const double margin = d == 0 ? marginU : marginV;
      if (a.Low(d) > b.High(d) + margin || b.Low(d) > a.High(d) + margin) return true;
    }
    return false;
  }

  void FindCorners() {
    m_corners.clear();
    const double shorter = std::min(Size(m_first), Size(m_second));
    m_reach = std::max({kCorner * shorter, std::min(kCornerLength, shorter / 2), 10 * FR_KERN_RESABS});
    for (int i : {0, 1})
      for (int j : {0, 1})
        if (JointAt(*m_first.stretch, i) == JointAt(*m_second.stretch, j)) m_corners.push_back(m_first.at[i]);
  }

  bool IsNear(const Part& part, const double* corner) const {
    for (const auto& end : part.at)
      if (std::hypot((end[0] - corner[0]) * m_scale[0], (end[1] - corner[1]) * m_scale[1]) > m_reach) return false;
    return true;
  }

  /// Straight stretches: with a corner in common they meet elsewhere only when they leave
  /// it in one direction.
  bool SegmentsMeet() const {
    const auto at = [&](const double* uv) { return gp_XY(uv[0] * m_scale[0], uv[1] * m_scale[1]); };
    const gp_XY a = at(m_first.at[0]), b = at(m_first.at[1]), c = at(m_second.at[0]), d = at(m_second.at[1]);
    if (!m_corners.empty()) {
      const gp_XY corner = at(m_corners.front());
      const gp_XY out1 = (a + b - corner * 2), out2 = (c + d - corner * 2);
      return m_corners.size() > 1 ||
             (out1.Dot(out2) > 0 &&
              std::fabs(out1.Crossed(out2)) < FR_KERN_RESABS * std::max(out1.Modulus(), out2.Modulus()));
    }
    const auto near = [](const gp_XY& p, const gp_XY& from, const gp_XY& to) {
      const gp_XY way = to - from;
      const double part = std::clamp((p - from).Dot(way) / std::max(way.SquareModulus(), FR_RESNOR), 0.0, 1.0);
      return (from + way * part - p).Modulus() < FR_KERN_RESABS;
    };
    if (near(a, c, d) || near(b, c, d) || near(c, a, b) || near(d, a, b)) return true;
    const gp_XY ab = b - a, cd = d - c;
    return ab.Crossed(c - a) * ab.Crossed(d - a) < 0 && cd.Crossed(a - c) * cd.Crossed(b - c) < 0;
  }

  bool Meet(const Part& a, const Part& b, int depth) {
    if (AreApart(a, b) || ++m_tries > kPatience || depth > kDeepest) return false;
    for (const double* corner : m_corners)
      if (IsNear(a, corner) && IsNear(b, corner)) return false;
    const double sizes[] = {Size(a), Size(b)};
    if (std::max(sizes[0], sizes[1]) < FR_KERN_RESABS) return true;
    Part halves[2];
    Halve(sizes[0] > sizes[1] ? a : b, sizes[0] > sizes[1] ? 0 : m_shift[0], sizes[0] > sizes[1] ? 0 : m_shift[1],
          halves);
    for (const Part& half : halves)
      if (sizes[0] > sizes[1] ? Meet(half, b, depth + 1) : Meet(a, half, depth + 1)) return true;
    return false;
  }

  void Halve(const Part& part, double shiftU, double shiftV, Part halves[2]) const {
    const double middle = (part.t[0] + part.t[1]) / 2;
    double uv[2];
    if (part.stretch->straight) {
      for (int d : {0, 1}) uv[d] = (part.at[0][d] + part.at[1][d]) / 2;
    } else {
      ParametersOn(*part.stretch, m_surface, middle, uv);
      uv[0] += shiftU, uv[1] += shiftV;
    }
    halves[0] = halves[1] = part;
    halves[0].t[1] = halves[1].t[0] = middle;
    for (int d : {0, 1}) halves[0].at[1][d] = halves[1].at[0][d] = uv[d];
  }

  const MDLSurface& m_surface;
  const double m_period[2];
  Part m_first, m_second;
  double m_shift[2] = {0, 0};
  double m_scale[2] = {1, 1};
  std::vector<const double*> m_corners;
  double m_reach = 0;
  int m_tries = 0;
};

/// How many stretches lie side by side, on the average, where a line of constant u (0) or v (1) passes them.
double CrowdAt(int direction, const std::vector<Stretch>& boundary) {
  double low = HUGE_VAL, high = -HUGE_VAL, lengths = 0;
  for (const Stretch& stretch : boundary) {
    low = std::min(low, stretch.Low(direction));
    high = std::max(high, stretch.High(direction));
    lengths += stretch.High(direction) - stretch.Low(direction);
  }
  return lengths / std::max(high - low, FR_RESNOR);
}

/// Where a stretch lies along one parameter.
struct Item {
  double low, high;
  const Stretch* stretch;
};

/// From low to high. What reaches over the end of the period also lies at its start.
std::vector<Item> ItemsAlong(int d, const std::vector<Stretch>& boundary, double period) {
  double window = HUGE_VAL;
  for (const Stretch& stretch : boundary) window = std::min(window, stretch.Low(d));
  std::vector<Item> items;
  for (const Stretch& stretch : boundary) {
    if (!stretch.coedge || IsPoint(stretch)) continue;
    const double low = IntoPeriod(stretch.Low(d), window, period), high = low + stretch.High(d) - stretch.Low(d);
    items.push_back({low, high, &stretch});
    if (period && high > window + period) items.push_back({low - period, high - period, &stretch});
  }
  std::sort(items.begin(), items.end(), [](const Item& a, const Item& b) { return a.low < b.low; });
  return items;
}

}  // namespace

/// Goes along the parameter at which fewer stretches lie side by side, and compares only those that do.
bool MeetsItself(const FaceRegion& region, const MDLSurface& surface) {
  const double period[] = {PeriodU(surface.geom), PeriodV(surface.geom)};
  const int d = CrowdAt(0, region.Boundary()) <= CrowdAt(1, region.Boundary()) ? 0 : 1, other = 1 - d;
  const auto passesBy = [&](const Stretch& a, const Stretch& b) {
    return !period[other] && (a.Low(other) > b.High(other) + kRough || b.Low(other) > a.High(other) + kRough);
  };
  const std::vector<Item> items = ItemsAlong(d, region.Boundary(), period[d]);
  Pair pair(surface, period);
  std::vector<const Item*> open;
  for (const Item& item : items) {
    const auto isOver = [&](const Item* other) { return other->high + kRough < item.low; };
    open.erase(std::remove_if(open.begin(), open.end(), isOver), open.end());
    for (const Item* other : open) {
      if (item.stretch == other->stretch || passesBy(*item.stretch, *other->stretch)) continue;
      const MDLCoEdge *a = item.stretch->coedge, *b = other->stretch->coedge;
      if (a != b && a->edge == b->edge) continue;  // a face may lie on both sides
      if (pair.Meet(*item.stretch, *other->stretch)) return true;
    }
    open.push_back(&item);
  }
  return false;
}

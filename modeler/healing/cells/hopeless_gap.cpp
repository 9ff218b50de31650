#include "modeler/healing/cells/hopeless_gap.h"

#include <Geom_Line.hxx>
#include <algorithm>
#include <cmath>
#include <memory>

#include "modeler/geometry/geometry.h"
#include "modeler/intersections/clearance.h"
#include "modeler/records/occt_values.h"

// Along a line material and space take turns. Where it passes a removed face there may be no turn any more; where it
// passes the surface of a neighbour there may be one, if that face has its material behind it there; and faces that
// stay, like all beyond the region, keep theirs. So one walks along the line with what may be there, and when that
// isn't what has to be at the other end, the gap can't be closed.

namespace {

constexpr double kSamePlace = 1e-5;

struct Crossing {
  double at = 0;
  bool isGone = false, stays = false;
  bool mayEnd = false, mayBegin = false;  // material
  int ended = -1;                         // 1 where it did, 0 where it began, -1 where no face of the body is

  bool Allows(bool before, bool after) const {
    if (stays && (mayEnd || mayBegin)) return true;  // in an edge between them, as behind the middle of a chamfer
    if (stays) return before == (ended == 1) && after != before;
    return before == after || (!isGone && (before ? mayEnd : mayBegin));
  }
};

class LineThrough {
 public:
  LineThrough(const GapSurroundings& gap, const FRPosition& p, const FRUnitVector& along)
      : m_gap(gap), m_from(p), m_along(along) {
    for (MDLFace* face : gap.faces) Cross(face);
    std::sort(m_crossings.begin(), m_crossings.end(), [](const Crossing& a, const Crossing& b) { return a.at < b.at; });
  }

  bool AllowsClosing() const {
    int first = -1, last = -1;  // what was there, 1 for material
    for (const Crossing& crossing : m_crossings) {
      if (crossing.ended < 0) continue;
      if (first < 0) first = crossing.ended;
      if (last >= 0 && last != crossing.ended) return true;  // it only touched a face
      last = 1 - crossing.ended;
    }
    if (first < 0) return true;
    bool may[2] = {first == 0, first == 1};
    for (const Crossing& crossing : m_crossings) {
      bool after[2] = {false, false};
      for (const int from : {0, 1})
        for (const int to : {0, 1}) after[to] |= may[from] && crossing.Allows(from, to);
      std::copy(after, after + 2, may);
    }
    return may[last];
  }

 private:
  void Cross(MDLFace* record) {
    const MOD_FACE face(record);
    const bool isNeighbour = m_gap.neighbours.count(record) > 0;
    int count = 0;
    FRPosition* found = nullptr;
    MilIntersectors::IntersectSurfaceWithCurve(face.geometry(), Line(), count, found);
    const std::unique_ptr<FRPosition[]> points(found);
    for (int i = 0; i < count; ++i) {
      const bool isOnFace = face.isOnFace(points[i]) != 0, ends = face.normal(points[i]) % m_along > 0;
      if (!isOnFace && !isNeighbour) continue;
      Crossing& crossing = CrossingAt((points[i] - m_from) % m_along);
      if (isOnFace) crossing.ended = ends;
      if (isNeighbour)
        (ends ? crossing.mayEnd : crossing.mayBegin) = true;
      else
        (m_gap.gone.count(record) ? crossing.isGone : crossing.stays) = true;
    }
  }

  /// As far as the region reaches.
  MOD_CURVE Line() {
    if (m_line.data()) return m_line;
    CurveState line = NaturalCurve(new Geom_Line(ToPnt(m_from), ToDir(m_along)));
    const FRPosition from = FromOcct(ToPnt(m_from).Transformed(m_gap.toFrame));
    const FRVector along = FromOcct(gp_Vec(ToDir(m_along)).Transformed(m_gap.toFrame));
    const auto clip = [&line](const FRInterval& range, double start, double step) {
      if (std::fabs(step) < FR_RESNOR) return;
      const auto [low, high] = std::minmax({(range.low() - start) / step, (range.high() - start) / step});
      line.low = std::max(line.low, low), line.high = std::min(line.high, high);
    };
    clip(m_gap.region.x_range(), from.x(), along.x());
    clip(m_gap.region.y_range(), from.y(), along.y());
    clip(m_gap.region.z_range(), from.z(), along.z());
    return m_line = FreeCurve(line);
  }

  Crossing& CrossingAt(double at) {
    for (Crossing& crossing : m_crossings)
      if (std::fabs(crossing.at - at) < kSamePlace) return crossing;
    m_crossings.push_back({at});
    return m_crossings.back();
  }

  const GapSurroundings& m_gap;
  const FRPosition m_from;
  const FRUnitVector m_along;
  MOD_CURVE m_line;
  std::vector<Crossing> m_crossings;
};

}  // namespace

bool IsHopeless(const GapSurroundings& gap) {
  // Other surfaces may end before the region does.
  const auto isEndless = [](const MDLFace* face) { return ElementaryClearance(face->surface->geom) != nullptr; };
  return std::all_of(gap.neighbours.begin(), gap.neighbours.end(), isEndless) &&
         std::any_of(gap.faces.begin(), gap.faces.end(), [&](MDLFace* face) {
           if (!gap.gone.count(face)) return false;
           const FRPosition inside = MOD_FACE(face).get_point_on_face();
           return !LineThrough(gap, inside, MOD_FACE(face).normal(inside)).AllowsClosing();
         });
}
